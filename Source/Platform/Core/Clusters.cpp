#include "Platform/Core/Clusters.h"

#include "Platform/Core/Private/QtText.h"

#include <QTextBoundaryFinder>

#include <algorithm>

namespace
{
// Latin letters, Chinese characters and their punctuation never join each other; most texts hold nothing
// else.
bool StandsAlone(char16_t c)
{
    return (c >= u' ' && c < 0x300) || (c >= 0x3000 && c < 0x302A) || (c >= 0x4E00 && c < 0xA000) ||
           (c >= 0xFF00 && c < 0xFF60);
}
} // namespace

std::vector<std::u16string_view> Util::Text::SplitClusters(std::u16string_view text)
{
    std::vector<std::u16string_view> clusters;
    clusters.reserve(text.size());
    if (std::ranges::all_of(text, StandsAlone))
    {
        for (size_t i = 0; i < text.size(); ++i)
            clusters.push_back(text.substr(i, 1));
        return clusters;
    }
    QTextBoundaryFinder finder(QTextBoundaryFinder::Grapheme, View(text));
    for (qsizetype start = 0, end; (end = finder.toNextBoundary()) > 0; start = end)
        clusters.push_back(text.substr(size_t(start), size_t(end - start)));
    return clusters;
}

std::u16string_view Util::Text::CutAtCluster(std::u16string_view text, size_t units)
{
    if (text.size() <= units)
        return text;
    // The character after the cut, which may be a pair of units, tells whether a cluster ends there.
    size_t kept = 0;
    for (const std::u16string_view cluster : SplitClusters(text.substr(0, units + 2)))
    {
        if (kept + cluster.size() > units)
            break;
        kept += cluster.size();
    }
    return text.substr(0, kept);
}
