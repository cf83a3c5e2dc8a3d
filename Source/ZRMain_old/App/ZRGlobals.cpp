#include "ZRMain_old/App/ZRGlobals.h"

#include "Platform/Gui/Dpi.h"
#include "Platform/Windows/System.h"

namespace ZRClipboardFormat
{
const uint32_t RichEditSource = RegisterClipboardFormatW(u"Pollux_Unicode_RichEdit_Source_Format");
const uint32_t UnicodeRichEdit = RegisterClipboardFormatW(u"Pollux_Unicode_RichEdit_Format");
const uint32_t ZRRichEdit = RegisterClipboardFormatW(u"ZR_RichEdit_Format");
const uint32_t Html = RegisterClipboardFormatW(u"HTML Format");
const uint32_t RichEdit = RegisterClipboardFormatW(u"Pollux_RichEdit_Format");
} // namespace ZRClipboardFormat

int32_t ZRGlobals::FacePickerDistance()
{
    static const int32_t pixels = Util::QV::DPI::ScaleX(3);
    return pixels;
}

int32_t ZRGlobals::RichEditDistance()
{
    static const int32_t pixels = Util::QV::DPI::ScaleX(4);
    return pixels;
}

std::u16string ZRGlobals::GetBuiltInGiftPicture(uint64_t giftId)
{
    static constexpr std::pair<uint64_t, std::u16string_view> pictures[] = {
        {1, u"tang.png"},       {2, u"feiwen.png"},
        {3, u"huatong.png"},    {4, u"kouhong.png"},
        {5, u"gongzai.png"},    {6, u"jiu.png"},
        {7, u"goushouzhi.png"}, {8, u"zhifu.png"},
        {9, u"chuang.png"},     {10, u"qiche.png"},
        {11, u"feiji.png"},     {12, u"christmas_stockings.png"},
        {13, u"bow.png"},       {14, u"taohua.png"},
        {986, u"986.png"},      {987, u"987.png"},
        {988, u"988.png"},      {989, u"989.png"},
        {990, u"postcard.png"}, {991, u"balloon.png"},
        {992, u"add_oil.png"},  {993, u"must_win.png"},
        {996, u"cupido.png"},   {997, u"meiguijin.png"},
        {998, u"zimeigui.png"}, {999, u"free\\flower_100.png"}};
    for (const auto& [id, file] : pictures)
        if (id == giftId)
            return std::u16string(u"platformres:\\Gift\\").append(file);
    return {};
}
