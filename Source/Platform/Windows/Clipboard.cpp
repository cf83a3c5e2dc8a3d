#include "Platform/Windows/Clipboard.h"

#include "Platform/Core/Text.h"
#include "Platform/Windows/Private/Mime.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QPointer>
#include <QUrl>

namespace
{
constexpr uint32_t firstNamedFormat = 0xC000;
// Pictures are written as the first type, and read as any of these. The toolkit's own function for pictures
// would hand bytes of other programs to any of its readers.
constexpr const char* pictureTypes[] = {"image/png", "image/bmp", "image/jpeg", "image/gif", "image/webp"};

// Made on first use, since modules register their formats while they load.
QStringList& FormatNames()
{
    static QStringList names;
    return names;
}

QClipboard* Clipboard()
{
    return qobject_cast<QGuiApplication*>(QCoreApplication::instance()) ? QGuiApplication::clipboard()
                                                                        : nullptr;
}

// The toolkit's own conversion swaps the bytes of a text that begins with U+FFFE.
QString Exactly(const std::u16string& text) { return QStringView(text).toString(); }

// Other programs expect LF at the ends of lines. We read our own text as it was set.
constexpr const char* textAsSet = "textAsSet";

void SetText(QMimeData& mime, const std::u16string& text)
{
    mime.setText(Exactly(Util::Text::ReplaceAll(text, u"\r\n", u"\n")));
    mime.setProperty(textAsSet, Exactly(text));
}

std::u16string TextOf(const QMimeData& mime)
{
    // A page may have copied hundreds of megabytes, and the window would stand still while they are read. No
    // field takes so much.
    constexpr qsizetype longest = 1'000'000;
    const QVariant own = mime.property(textAsSet);
    return (own.isValid() ? own.toString() : mime.text()).left(longest).toStdU16String();
}

ClipboardData::Files FilesOf(const QMimeData& mime)
{
    ClipboardData::Files files;
    for (const QUrl& url : mime.urls())
        if (url.isLocalFile())
            files.push_back(url.toLocalFile().toStdU16String());
    return files;
}

QList<QUrl> ToUrls(const ClipboardData::Files& files)
{
    QList<QUrl> urls;
    for (const std::u16string& file : files)
        urls.append(QUrl::fromLocalFile(Exactly(file)));
    return urls;
}
} // namespace

uint32_t RegisterClipboardFormatW(std::u16string_view name)
{
    if (!FormatNames().contains(QStringView(name)))
        FormatNames().append(QStringView(name).toString());
    return firstNamedFormat + uint32_t(FormatNames().indexOf(QStringView(name)));
}

// --- The set of formats

void ClipboardData::SetData(uint32_t format, Value value)
{
    Promise(format, [value = std::move(value)] { return value; });
}

void ClipboardData::Promise(uint32_t format, std::function<Value()> fetch)
{
    const auto known = std::ranges::find(m_entries, format, &Entry::format);
    (known != m_entries.end() ? *known : m_entries.emplace_back()) = {format, std::move(fetch)};
}

std::vector<uint32_t> ClipboardData::GetFormats() const
{
    std::vector<uint32_t> formats;
    for (const Entry& entry : m_entries)
        formats.push_back(entry.format);
    return formats;
}

const ClipboardData::Entry* ClipboardData::Find(uint32_t format) const
{
    const auto found = std::ranges::find(m_entries, format, &Entry::format);
    return found == m_entries.end() ? nullptr : &*found;
}

// --- The toolkit's side

std::unique_ptr<QMimeData> ToMime(const ClipboardData& data)
{
    auto mime = std::make_unique<QMimeData>();
    for (const uint32_t format : data.GetFormats())
        if (format == CF_UNICODETEXT)
            SetText(*mime, data.GetData<std::u16string>(format));
        else if (format == CF_HDROP)
            mime->setUrls(ToUrls(data.GetData<ClipboardData::Files>(format)));
        else if (format == CF_DIB)
            mime->setData(pictureTypes[0], QByteArray::fromStdString(
                                               data.GetData<CxImage>(format).Encode(CxImage::Format::Png)));
        else if (format - firstNamedFormat < size_t(FormatNames().size()))
            mime->setData(FormatNames().at(format - firstNamedFormat),
                          QByteArray::fromStdString(data.GetData<std::string>(format)));
    return mime;
}

ClipboardData FromMime(const QMimeData* mime)
{
    ClipboardData data;
    const auto promise = [&](uint32_t format, auto read)
    {
        if (!data.Has(format))
            data.Promise(format, [read, source = QPointer(mime)]
                         { return source ? ClipboardData::Value(read(*source)) : ClipboardData::Value(); });
    };
    for (const QString& type : mime ? mime->formats() : QStringList())
    {
        const auto bytes = [type](const QMimeData& from) { return from.data(type).toStdString(); };
        if (type.startsWith("text/plain"))
            promise(CF_UNICODETEXT, TextOf);
        else if (type == "text/uri-list")
            promise(CF_HDROP, FilesOf);
        else if (std::ranges::any_of(pictureTypes, [&](const char* known) { return type == known; }))
            promise(CF_DIB, [bytes](const QMimeData& from) { return CxImage::Decode(bytes(from)); });
        else if (FormatNames().contains(type))
            promise(RegisterClipboardFormatW(type.toStdU16String()), bytes);
    }
    return data;
}

// --- The clipboard

bool SetClipboardData(const ClipboardData& data)
{
    QClipboard* const clipboard = Clipboard();
    if (!clipboard)
        return false;
    const QPointer<QMimeData> mime = ToMime(data).release();
    clipboard->setMimeData(mime);
    return mime && clipboard->mimeData() == mime;
}

bool SetClipboardText(std::u16string_view text)
{
    ClipboardData data;
    data.SetData(CF_UNICODETEXT, std::u16string(text));
    return SetClipboardData(data);
}

ClipboardData GetClipboardData()
{
    const QClipboard* const clipboard = Clipboard();
    return FromMime(clipboard ? clipboard->mimeData() : nullptr);
}

std::u16string GetClipboardText() { return GetClipboardData().GetData<std::u16string>(CF_UNICODETEXT); }
