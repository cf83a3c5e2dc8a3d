#pragma once

#include "Platform/Com/Types.h"

#include <functional>

struct IQVWin;

// Asks the user for a file that exists.
class CKZFileDialog
{
public:
    // The filter: "Pictures (*.png *.jpg)".
    CKZFileDialog(std::u16string_view filter, IQVWin* owner) : m_filter(filter), m_owner(owner) {}

    // True when a file was chosen. The loop goes on meanwhile, and the dialog ends with its owner.
    bool DoModal();
    // Ends the dialog, when nobody needs the file any more.
    void Cancel() { m_isCancelled = true; }
    const std::u16string& GetFileFullName() const { return m_file; }

    // Lets a test choose the file instead of the user: "" cancels. Null gives the choice back to the user.
    static void SetChooser(std::function<std::u16string()> chooser);

private:
    std::u16string AskUser();

    const std::u16string m_filter;
    IQVWin* const m_owner;
    bool m_isCancelled = false;
    std::u16string m_file;
};
