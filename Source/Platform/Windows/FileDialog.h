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

    // Whether one was chosen. Meanwhile everything goes on; the dialog ends with its owner.
    bool DoModal();
    const std::u16string& GetFileFullName() const { return m_file; }

    // Whoever chooses in the user's place, as a test does: "" cancels. Null gives the choice back.
    static void SetChooser(std::function<std::u16string()> chooser);

private:
    std::u16string AskUser();

    const std::u16string m_filter;
    IQVWin* const m_owner;
    std::u16string m_file;
};
