#pragma once

#include "Platform/Gui/IQVElement.h"

struct QVTextState;

// What all controls with a text of their own can do.
struct IQVText : ComExtension<IQVText, IQVControl>
{
    static constexpr GUID iid = "{6D8A7D0F-DB2D-431E-B439-0802ECF1AABC}"_guid;

    IQVText();
    ~IQVText() override;

    // A text that does not fit ends in "…".
    void SetText(std::u16string_view text);
    std::u16string GetText() const;
    void SetTextColor(uint32_t argb);
    // A font of the style file, "Font_14px", or a face and a size, "Microsoft YaHei,13".
    void SetFont(std::u16string_view font);
    // Written like an anchor: "LEFT", "CENTER", "BOTTOMCENTER".
    void SetTextAlign(std::u16string_view align);
    // The text is never wider than this; 0: no limit.
    void SetTextWidth(int32_t width);

    bool SetAttribute(std::string_view name, std::u16string_view value) override;

protected:
    SIZE CalcSize(int32_t width, int32_t height) override;
    void Draw(QVPainter& painter) override;

    QVTextState& GetTextState() { return *m_text; }

private:
    const std::unique_ptr<QVTextState> m_text;
};
