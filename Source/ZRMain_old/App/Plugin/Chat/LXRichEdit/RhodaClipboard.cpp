#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/RhodaClipboard.h"

#include "Platform/Core/Encode.h"
#include "Platform/Core/Files.h"
#include "Platform/Core/Log.h"
#include "Platform/Core/Paths.h"
#include "Platform/Core/Text.h"
#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/OleDataSource.h"
#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/RichEditCtrl.h"

#include <random>

namespace
{
// Empty if none of the files exists.
std::u16string FirstFile(const ClipboardData::Files& files)
{
    for (const std::u16string& file : files)
        if (const std::u16string path = FSAlias::OSRoot + file; FS::IsFileExist(path))
            return path;
    return {};
}

// Files of these types may have layers. The bitmap beside them in the clipboard shows what the user saw.
bool YieldsToBitmap(std::u16string_view path)
{
    const std::u16string name = Util::Text::ToLower(path);
    return name.ends_with(u".png") || name.ends_with(u".tif") || name.ends_with(u".psd");
}

// Returns the file's path; empty if the file cannot be written.
std::u16string Store(const CxImage& bitmap)
{
    std::random_device random;
    const std::u16string name =
        Util::Encode::MD5(Format(u"%x-%x-%x-%x", random(), random(), random(), random()));
    const std::u16string path = Format(u"%sRichOle\\%s.jpg", FSAlias::GlobalSysTemp, name);
    if (bitmap.Save(path, CxImage::Format::Jpeg))
        return path;
    KZAssert(u"!\"不能保存成BMP，难道你磁盘满了\"");
    return {};
}
} // namespace

void CRhodaClipboard::Encode(const CKZRichEditCtrl& edit, CKZOleDataSource& data) const
{
    const auto selected = edit.GetContent(edit.GetSel());
    const auto picture = selected.size() == 1 ? Query<IWJRichPicObj>(selected.front().object) : nullptr;
    if (CxImage bitmap = picture ? picture->GetBitmap() : CxImage(); !bitmap.IsEmpty())
        data.SetData(CF_DIB, std::move(bitmap));
}

bool CRhodaClipboard::CanDecode(const CKZOleDataSource& data) const
{
    return data.Has(CF_DIB) || data.Has(CF_HDROP);
}

bool CRhodaClipboard::Decode(CKZRichEditCtrl& edit, const CKZOleDataSource& data) const
{
    std::u16string path = FirstFile(data.GetData<ClipboardData::Files>(CF_HDROP));
    if (path.empty() || YieldsToBitmap(path))
        if (const auto bitmap = data.GetData<CxImage>(CF_DIB); !bitmap.IsEmpty())
            path = Store(bitmap);
    return !path.empty() && SUCCEEDED(edit.InsertPicture({.path = path, .kind = TRICHPICINFO::Local}));
}
