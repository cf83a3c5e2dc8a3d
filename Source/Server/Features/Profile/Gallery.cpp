#include "Server/Features/Profile/Gallery.h"

#include <QBuffer>
#include <QCryptographicHash>
#include <QImageReader>

namespace
{
constexpr size_t mostUploads = 1000;
constexpr int largestSize = 640; // also the size that uploads are kept in
} // namespace

std::string Server::Gallery::Add(const std::string& file)
{
    // Uploads are read as PNG or JPEG only: the toolkit's reader for SVG would open other files that an
    // upload names.
    const bool isPng = file.starts_with("\x89PNG");
    QBuffer buffer;
    buffer.setData(QByteArray::fromStdString(file));
    QImageReader reader(&buffer, isPng ? "PNG" : "JPEG");
    reader.setAutoDetectImageFormat(false);
    const QImage picture = reader.read();
    if (picture.isNull() || m_uploads.size() >= mostUploads)
        return {};
    // Clients keep what they have downloaded, so a key may never stand for another picture, not even after a
    // restart. The count tells two uploads of one picture apart.
    const QByteArray hash = QCryptographicHash::hash(QByteArrayView(file), QCryptographicHash::Sha256);
    const std::string key =
        "upload" + std::to_string(m_uploads.size()) + "-" + hash.left(8).toHex().toStdString();
    m_uploads[key] =
        Web::Png(picture.scaled(largestSize, largestSize, Qt::KeepAspectRatio, Qt::SmoothTransformation))
            .body;
    return key;
}

Server::Web::Reply Server::Gallery::Show(std::string_view keyAndSize, Draw draw) const
{
    const size_t slash = keyAndSize.rfind('/');
    if (slash == std::string_view::npos)
        return Web::NotFound();
    const std::string_view key = keyAndSize.substr(0, slash);
    const int size = std::clamp(QByteArrayView(keyAndSize.substr(slash + 1)).toInt(), 1, largestSize);
    const auto upload = m_uploads.find(key);
    if (upload == m_uploads.end())
        return Web::Png(draw(key, size));
    return Web::Png(QImage::fromData(QByteArrayView(upload->second))
                        .scaled(size, size, Qt::KeepAspectRatioByExpanding, Qt::SmoothTransformation));
}
