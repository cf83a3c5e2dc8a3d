#include "Platform/Core/Clusters.h"

#include "Platform/Core/Private/QtText.h"

#include <QTextBoundaryFinder>

std::vector<std::u16string_view> Util::Text::SplitClusters(std::u16string_view text)
{
    std::vector<std::u16string_view> clusters;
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
