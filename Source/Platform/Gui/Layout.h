#pragma once

#include "Platform/Gui/IQVElement.h"

// Builds elements from layout files; docs/layouts.md tells how to write them. A reference names file and
// node: "platformxtml:Misc.xml|FloatingTipCtrl". When it returns, all sizes are known. A layout that cannot
// be built says file, line and reason in the log.
namespace Util::QV
{
// A new element under the parent, or free; null when the layout is missing or broken.
ComPtr<IQVElement> RawCreateQVElementByXtml(std::u16string_view reference, IQVElement* parent);

template <class I = IQVElement>
ComPtr<I> CreateElementByXtml(std::u16string_view reference, IQVElement* parent = nullptr)
{
    return Query<I>(RawCreateQVElementByXtml(reference, parent));
}

// Builds the layout into an element that exists, which takes name, size and looks of the node; its kind does
// not matter.
HRESULT FillElementByXtml(std::u16string_view reference, IQVElement* element);
} // namespace Util::QV
