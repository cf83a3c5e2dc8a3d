#include "ZRMain_old/App/ZRGlobals.h"

#include "Platform/Gui/Dpi.h"
#include "Platform/Windows/Clipboard.h"

namespace ZRClipboardFormat
{
const uint32_t RichEditSource = RegisterClipboardFormatW(u"Pollux_Unicode_RichEdit_Source_Format");
const uint32_t UnicodeRichEdit = RegisterClipboardFormatW(u"Pollux_Unicode_RichEdit_Format");
const uint32_t ZRRichEdit = RegisterClipboardFormatW(u"ZR_RichEdit_Format");
const uint32_t Html = RegisterClipboardFormatW(u"HTML Format");
const uint32_t RichEdit = RegisterClipboardFormatW(u"Pollux_RichEdit_Format");
} // namespace ZRClipboardFormat

int32_t ZRGlobals::RichEditDistance()
{
    static const int32_t pixels = Util::QV::DPI::ScaleX(4);
    return pixels;
}
