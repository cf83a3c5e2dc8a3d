#pragma once

#include <string_view>
#include <vector>

// A cluster is what a reader takes for one character: a letter with its accents, an emoji however many it is
// joined of, CR LF.
namespace Util::Text
{
// Views into the text.
std::vector<std::u16string_view> SplitClusters(std::u16string_view text);
// The whole clusters at the start of the text that fit into so many UTF-16 units.
std::u16string_view CutAtCluster(std::u16string_view text, size_t units);
} // namespace Util::Text
