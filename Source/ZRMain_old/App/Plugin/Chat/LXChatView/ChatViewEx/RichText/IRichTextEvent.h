#pragma once

#include "Platform/Gui/Events.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/RichText/LinkMgrEx.h"

class CRichText;
struct IQVFrame;

// What stands at one position of a text.
enum class RunKind
{
    Character = 0,
    Photo = 1, // has a tip, and can be copied and saved
    Face = 2,
    Icon = 3
};

// What a plain click on an item tells; nothing while the first value is 0.
struct TCLICKDATA
{
    uint32_t value1 = 0;
    uint32_t value2 = 0;
    uint32_t value3 = 0;
    std::u16string text;
};

// What an item asks of its view. A click is the last thing that it does, so the view may remove it meanwhile.
class IRichTextEvent
{
public:
    virtual void OnLinkClick(const TRICHLINK& link) = 0;
    virtual void OnLinkRClick(const TRICHLINK& link) = 0;
    virtual void OnItemClick(const TCLICKDATA& data) = 0;
    virtual void OnPictureDblClick(RunKind kind, uint32_t placementId, uint32_t linkId,
                                   const std::u16string& path) = 0;
    // The rectangle is in the view's pixels. An empty text hides the tip.
    virtual void ShowTip(std::u16string_view text, const RECT& rect, uint32_t placementId) = 0;
    virtual void SetCursorType(QVCursor cursor) = 0;
    virtual bool IsLButtonDown() const = 0;
    // Chooses the colour of the selection.
    virtual bool IsActive() const = 0;
    // The text has to be broken into lines again. Called only once until that has happened.
    virtual void OnTextChanged(const CRichText& text) = 0;
    virtual void OnFrameRemove(IQVFrame* element, uint32_t recordId, uint32_t value2) = 0;

protected:
    ~IRichTextEvent() = default;
};
