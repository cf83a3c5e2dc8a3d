#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/XmlClipboardCode.h"

#include "Platform/Core/Files.h"
#include "Platform/Core/Paths.h"
#include "Platform/Core/Text.h"
#include "Platform/Core/Xml.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/Utils/RichFormat.h"
#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/OleDataSource.h"
#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/RichAtPeerObj.h"
#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/RichEditCtrl.h"
#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/RichSysFace.h"
#include "ZRMain_old/App/ZRGlobals.h"

using namespace Util::Convert;

namespace
{
// The number with which the attribute's text starts; no value if the attribute is missing.
std::optional<int32_t> NumberIn(const XmlElement& element, std::string_view attribute)
{
    const auto text = element.Attribute(attribute);
    if (!text)
        return std::nullopt;
    const std::u16string_view digits = Util::Text::Trim(*text);
    return digits.starts_with(u'-')
               ? -1
               : int32_t(std::min<uint64_t>(Util::Text::LeadingNumber(digits), INT32_MAX));
}
} // namespace

void CXmlClipboardCode::Encode(const CKZRichEditCtrl& edit, CKZOleDataSource& data) const
{
    std::u16string elements;
    bool saysMoreThanText = false;
    for (const IQVRichEdit::Piece& piece : edit.GetContent(edit.GetSel()))
    {
        const auto face = Query<IWJRichSysFace>(piece.object);
        elements +=
            face ? RichFormat::FaceElement(face->GetFaceIndex()) : RichFormat::TextElement(TextOf(piece));
        saysMoreThanText |= face || Query<IWJRichAtPeerObj>(piece.object);
    }
    if (const auto bytes = saysMoreThanText ? ToBytes(RichFormat::Document(m_root, elements)) : std::nullopt)
        data.SetData(m_format, *bytes + '\0');
}

bool CXmlClipboardCode::CanDecode(const CKZOleDataSource& data) const { return data.Has(m_format); }

bool CXmlClipboardCode::Decode(CKZRichEditCtrl& edit, const CKZOleDataSource& data) const
{
    const auto root = ParseXml(FromBytes(UpToZero(data.GetData<std::string>(m_format))));
    if (!root || root->name != m_root)
        return false;
    if (edit.GetRoom() > 0)
        SetContect(edit, *root);
    else
        Util::Log::Write(Util::Log::Information, u"CWombatClipboardCode",
                         u"输入框的长度已经超过了最大可粘贴的长度.");
    return true;
}

void CXmlClipboardCode::SetContect(CKZRichEditCtrl& edit, const XmlElement& root) const
{
    constexpr size_t mostElements = 50'000;
    size_t count = 0;
    for (const XmlElement& element : root.children)
    {
        if (element.name != "EditElement")
            continue;
        if (++count > mostElements)
            return KZAssert(u"!\"Oh God,信息太多了，处理不过来了，我不是WORD!\"");
        if (!Insert(edit, element))
            return;
    }
}

bool CXmlClipboardCode::Insert(CKZRichEditCtrl& edit, const XmlElement& element) const
{
    const std::optional<int32_t> type = TypeOf(element);
    if (type == RichFormat::Text)
        return edit.ReplaceSel(element.text);
    if (type == RichFormat::Face)
    {
        if (const auto number = FaceOf(element))
            edit.InsertSysFace(*number);
    }
    else if (const std::u16string path = FS::CombineQNC(FSAlias::OSRoot, element.Get("filepath"));
             !FS::IsFileExist(path))
        KZAssert(u"!\"不要开玩笑，传一个不存在的文件过来干咩\"");
    else if (type == RichFormat::Picture || type == RichFormat::OwnPicture)
        edit.InsertPicture({.path = path, .kind = TRICHPICINFO::Local});
    return edit.GetRoom() > 0;
}

// --- The room's dialect

ZRClipboardCode::ZRClipboardCode() : CXmlClipboardCode(ZRClipboardFormat::ZRRichEdit, RichFormat::zrRoot) {}

std::optional<std::string> ZRClipboardCode::ToBytes(std::u16string_view xml) const
{
    std::string bytes = GbkFromWS(xml);
    return WSFromGbk(bytes) == xml ? std::optional(std::move(bytes)) : std::nullopt;
}
std::u16string ZRClipboardCode::FromBytes(std::string_view bytes) const { return WSFromGbk(bytes); }
std::optional<int32_t> ZRClipboardCode::TypeOf(const XmlElement& element) const
{
    return NumberIn(element, "type");
}
std::optional<int32_t> ZRClipboardCode::FaceOf(const XmlElement& element) const
{
    return NumberIn(element, "sysfaceindex");
}

// --- The messenger's dialect

CWombatClipboardCode::CWombatClipboardCode()
    : CXmlClipboardCode(ZRClipboardFormat::UnicodeRichEdit, RichFormat::polluxRoot)
{
}

std::optional<std::string> CWombatClipboardCode::ToBytes(std::u16string_view xml) const
{
    return Utf8FromWS(xml);
}
std::u16string CWombatClipboardCode::FromBytes(std::string_view bytes) const { return WSFromUtf8(bytes); }
std::optional<int32_t> CWombatClipboardCode::TypeOf(const XmlElement& element) const
{
    return NumberIn(element, "type").value_or(RichFormat::Text);
}

std::optional<int32_t> CWombatClipboardCode::FaceOf(const XmlElement& element) const
{
    // Only the messenger has the faces with these numbers.
    constexpr int32_t firstForeign = 135, lastForeign = 148;
    const int32_t number = NumberIn(element, "sysfaceindex").value_or(0);
    return number >= firstForeign && number <= lastForeign ? std::nullopt : std::optional(number);
}
