#include "Platform/Core/Files.h"
#include "Platform/Core/PlatformCore.h"
#include "Platform/Graphics/PictureFile.h"
#include "VUdod/Base/Util/CachedHttpDownload.h"
#include "ZRMain_old/App/Include/IZRGift.h"

namespace
{
constexpr std::u16string_view folder = u"platformres:\\Gift\\";
constexpr std::pair<uint32_t, std::u16string_view> pictures[] = {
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
} // namespace

std::u16string ZRGift::GetGiftPicPath(uint32_t giftId)
{
    for (const auto& [id, file] : pictures)
        if (id == giftId)
            if (const std::u16string path = std::u16string(folder).append(file); PictureFile::Exists(path))
                return path;
    return {};
}

std::u16string ZRGift::GetGiftSmallIconPath(uint32_t giftId)
{
    if (const std::u16string icon = Format(u"%s34x41\\%u.PNG", folder, giftId); FS::IsFileExist(icon))
        return icon;
    const auto gifts = Util::Core::GetService<IZRGift>();
    if (const std::u16string url = gifts ? gifts->GetGiftPicUrl(giftId) : u""; !url.empty())
        if (const std::u16string file = CachedHttpDownload::GetCachePath(url); FS::IsFileExist(file))
            return file;
    return GetGiftPicPath(giftId);
}
