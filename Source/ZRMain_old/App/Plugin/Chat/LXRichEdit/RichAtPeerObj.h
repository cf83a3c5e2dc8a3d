#pragma once

#include "ZRMain_old/App/Plugin/Chat/LXChatView/UIBase/Colour.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/UIBase/Font.h"
#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/RichOleObject.h"

// A mention in a rich edit: "@" and a name, as one character.
class CRichAtPeerObj : public ComExtension<CRichAtPeerObj, CKZRichOleObject>
{
public:
    static constexpr GUID iid = "{BCF2A96C-93B8-4193-B1CF-A8C9853241CD}"_guid;
    static constexpr GUID clsid = "{81AF2708-CFA3-45F6-ADE3-B6AF8C8D4CA6}"_guid;

    CRichAtPeerObj();

    // The height is given in units, and kept in pixels.
    void SetFont(std::u16string_view face, int32_t height);
    const FontSpec& GetFont() const { return m_font; }
    void SetTextColor(COLORREF colour);
    COLORREF GetTextColor() const { return m_colour; }
    // Without a user or a name it shows nothing.
    void SetUid(uint64_t uid);
    uint64_t GetUid() const { return m_uid; }
    void SetName(std::u16string_view name);
    const std::u16string& GetName() const { return m_name; }
    std::u16string GetText() const { return u'@' + m_name; }

private:
    void DrawObject(const CanvasPtr& canvas, const RECT& rect) override;
    void Measure();

    FontSpec m_font;
    COLORREF m_colour = 0;
    uint64_t m_uid = 0;
    std::u16string m_name;
};
using IWJRichAtPeerObj = CRichAtPeerObj;
