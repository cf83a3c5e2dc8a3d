#include "ZRMain_old/App/Plugin/Chat/ZRCommonMessageCtrl.h"

#include "Platform/Core/Clusters.h"
#include "Platform/Core/Format.h"
#include "Platform/Core/Paths.h"
#include "Platform/Core/Text.h"
#include "Platform/Graphics/TextLine.h"
#include "Platform/Gui/IQVLabel.h"
#include "Platform/Gui/IQVPanel.h"
#include "Platform/Gui/IQVRichText.h"
#include "VUdod/Base/Util/Json.h"

#include <json/json.h>

#include <algorithm>

using Json::Value;
using ZRUtil::Json::GetMember;

namespace
{
constexpr int32_t largestSize = 2000;
// A text can be named any number of times, so a small description could stand for very much.
constexpr size_t longestText = 1000;
constexpr size_t mostParts = 200; // items and runs

// --- Reading: what is missing or of another type is 0 or empty

int64_t ReadNumber(const Value& object, const char* name)
{
    const Value& member = GetMember(object, name);
    if (!member.isNumeric() && !member.isBool())
        return 0;
    return int64_t(std::clamp<double>(member.asDouble(), INT32_MIN, UINT32_MAX));
}

std::u16string ToText(const Value& text)
{
    const std::u16string whole = Util::Convert::WSFromUtf8(text.isString() ? text.asString() : "");
    return std::u16string(Util::Text::CutAtCluster(whole, longestText));
}

const Value& ReadArray(const Value& object, const char* name)
{
    const Value& member = GetMember(object, name);
    return member.isArray() ? member : Value::nullSingleton();
}

int32_t ReadDistance(const Value& item, const char* name, int32_t least)
{
    return int32_t(std::clamp<int64_t>(ReadNumber(GetMember(item, "layout"), name), least, largestSize));
}

SIZE ReadSize(const Value& item) { return {ReadDistance(item, "width", 0), ReadDistance(item, "height", 0)}; }

// The top byte of a colour says here how transparent it is.
uint32_t ReadColour(const Value& data) { return uint32_t(ReadNumber(data, "color")) ^ 0xFF000000; }

int64_t ReadFontSize(const Value& data)
{
    const int64_t size = ReadNumber(data, "font");
    return size == 11 || size == 13 || size == 14 || size == 16 ? size : 12;
}

// --- Texts

bool StartsWith(std::u16string_view text, std::u16string_view start)
{
    return Util::Text::EqualsNoCase(text.substr(0, start.size()), start);
}

// Empty for any other file.
std::u16string OwnPicture(std::u16string path)
{
    return StartsWith(path, FSAlias::PlatformRes) && path.find(u"..") == path.npos ? path : u"";
}

// The bytes are counted in GBK, which need not have the text's characters.
std::u16string Shorten(std::u16string text, int64_t maxBytes)
{
    if (maxBytes <= 2)
        return text;
    int64_t bytes = 0;
    size_t kept = 0;
    for (const std::u16string_view cluster : Util::Text::SplitClusters(text))
    {
        bytes += std::ssize(Util::Convert::GbkFromWS(cluster));
        if (bytes > maxBytes)
            return text.substr(0, kept) + u"...";
        if (bytes <= maxBytes - 2)
            kept += cluster.size();
    }
    return text;
}
} // namespace

class ZRCommonMessageCtrl::Builder
{
public:
    Builder(std::vector<std::u16string> content, std::list<NetImageCtrlHelper>& downloads)
        : m_content(std::move(content)),
          m_downloads(downloads)
    {
    }

    void Fill(IQVElement& frame, const Value& description)
    {
        if (const SIZE size = ReadSize(description); size.cx && size.cy)
            frame.SetSize(size.cx, size.cy);
        frame.BeginUpdate();
        for (const Value& item : ReadArray(description, "data"))
            if (const auto child = CountPart() ? MakeChild(item) : nullptr)
                Place(*child, frame, item);
        frame.EndUpdate();
    }

private:
    bool CountPart() { return ++m_parts <= mostParts; }

    // In a panel, a child has no position of its own.
    static void Place(IQVElement& child, IQVElement& frame, const Value& item)
    {
        const auto read = [&](const char* name) { return ReadDistance(item, name, -largestSize); };
        const POINT position = Query<IQVPanel>(&frame) ? POINT() : POINT{read("locx"), read("locy")};
        child.SetMargins(position.x + read("marginLeft"), position.y + read("marginTop"), 0, 0);
        child.Create(&frame);
    }

    ComPtr<IQVElement> MakeChild(const Value& item)
    {
        const auto type = ZRUtil::Json::GetString(item, "type");
        if (type == "image")
            return MakeImage(ReadSize(item), GetMember(item, "data"));
        if (type == "text")
            return MakeLabel(ReadSize(item), GetMember(item, "data"));
        if (type == "multext")
            return MakeRichText(ReadSize(item), ReadArray(item, "data"));
        if (type == "stackpannel")
            return MakePanel(item);
        return nullptr;
    }

    ComPtr<IQVElement> MakeImage(SIZE size, const Value& data)
    {
        const auto image = Make<IQVImage>();
        image->SetSize(size.cx, size.cy);
        image->SetGrey(ReadNumber(data, "gray") == 1);
        const std::u16string url = Substitute(data, "url");
        if (!StartsWith(url, u"http://") && !StartsWith(url, u"https://"))
            return image->SetPicture(OwnPicture(url)), image;
        NetImageCtrlHelper& download = m_downloads.emplace_back();
        download.SetElement(image);
        download.SetImageUrl(url, OwnPicture(ToText(GetMember(data, "default_url"))));
        return image;
    }

    // A label without a size takes that of its text.
    ComPtr<IQVElement> MakeLabel(SIZE size, const Value& data)
    {
        const auto label = Make<IQVLabel>();
        label->SetStyle(Format(u"ZR_Static_%dpx", ReadFontSize(data)));
        label->SetSize(size.cx ? size.cx : Auto, size.cy ? size.cy : Auto);
        label->SetTextWidth(size.cx);
        label->SetTextColor(ReadColour(data));
        label->SetText(Substitute(data, "txt"));
        return label;
    }

    ComPtr<IQVElement> MakeRichText(SIZE size, const Value& runs)
    {
        const auto text = Make<IQVRichText>();
        text->SetSize(size.cx, size.cy);
        size_t room = longestText;
        std::u16string words; // without the names that are put in
        for (const Value& run : runs)
        {
            if (!CountPart())
                break;
            words += ToText(GetMember(run, "txt"));
            const std::u16string whole = Shorten(Substitute(run, "txt"), ReadNumber(run, "maxbytes"));
            const std::u16string_view content = Util::Text::CutAtCluster(whole, room);
            room -= content.size();
            const auto item = Make<IKZData>();
            item->Set("content", content);
            item->Set("normalColor", ReadColour(run));
            item->Set("font", Format(u"Font_%dpx", ReadFontSize(run)));
            text->AppendItem(u"text", item);
        }
        text->SetRunsLeft(TextLine::RunsLeft(words));
        return text;
    }

    ComPtr<IQVElement> MakePanel(const Value& item)
    {
        const auto panel = Make<IQVPanel>();
        if (ZRUtil::Json::GetString(GetMember(item, "layout"), "orient") == "H")
            panel->SetOrient(u"H");
        Fill(*panel, item);
        return panel;
    }

    // The member's text, followed by the text of the content with the number "va_id", which counts from 1.
    std::u16string Substitute(const Value& data, const char* name) const
    {
        const std::u16string text = ToText(GetMember(data, name));
        const uint32_t id =
            GetMember(data, "va_id").isBool() ? 0 : ZRUtil::Json::GetUInt(data, "va_id").value_or(0);
        return id >= 1 && id <= m_content.size() ? text + m_content[id - 1] : text;
    }

    const std::vector<std::u16string> m_content;
    std::list<NetImageCtrlHelper>& m_downloads;
    size_t m_parts = 0;
};

HRESULT ZRCommonMessageCtrl::Create(IQVElement* parent, IKZData*)
{
    return LoadLayout(u"platformxtml:Chat.xml|CommonMessageCtrl", parent);
}

HRESULT ZRCommonMessageCtrl::SetMessage(std::string_view description)
{
    const auto root = ZRUtil::Json::Parse(description);
    if (!root || ReadNumber(*root, "ver") != 1)
        return E_FAIL;
    std::vector<std::u16string> content;
    for (const Value& text : ReadArray(*root, "content"))
        if (text.isString())
            content.push_back(ToText(text));
    if (content.empty())
        return E_FAIL;
    Builder(std::move(content), m_downloads).Fill(*this, GetMember(*root, "style"));
    // A message without a size has taken that of its children, so the limit comes afterwards.
    SetSize(std::min(GetSize().cx, largestSize), std::min(GetSize().cy, largestSize));
    return S_OK;
}
