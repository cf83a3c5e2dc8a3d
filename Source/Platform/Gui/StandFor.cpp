#include "Platform/Gui/StandFor.h"

#include "Platform/Gui/Private/Node.h"

void StandFor(IQVElement* element, uint64_t what)
{
    QVNode& node = QVNode::Of(*element);
    if (std::exchange(node.standsFor, what) != what)
        node.changes.Note();
}
