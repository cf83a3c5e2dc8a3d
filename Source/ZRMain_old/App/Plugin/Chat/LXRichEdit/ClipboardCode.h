#pragma once

#include "Platform/Gui/IQVRichEdit.h"

class CKZOleDataSource;
class CKZRichEditCtrl;

// Turns the selection of a rich edit into one format, and that format back into content.
class CWJClipboardCode
{
public:
    virtual ~CWJClipboardCode() = default;

    // Adds the selection in this format, if the format can hold any of it.
    virtual void Encode(const CKZRichEditCtrl& edit, CKZOleDataSource& data) const = 0;
    virtual bool CanDecode(const CKZOleDataSource& data) const = 0;
    // The content replaces the selection. False leaves the data to the next codec.
    virtual bool Decode(CKZRichEditCtrl& edit, const CKZOleDataSource& data) const = 0;

protected:
    // The text for other programs: breaks are CR LF, a mention is "@" and the name, and other objects are
    // left out.
    static std::u16string TextOf(const IQVRichEdit::Piece& piece);
    template <class Text>
    static Text UpToZero(const Text& text)
    {
        return text.c_str();
    }
};

class CTextClipboardCode final : public CWJClipboardCode
{
public:
    void Encode(const CKZRichEditCtrl& edit, CKZOleDataSource& data) const override;
    bool CanDecode(const CKZOleDataSource& data) const override;
    bool Decode(CKZRichEditCtrl& edit, const CKZOleDataSource& data) const override;
};
