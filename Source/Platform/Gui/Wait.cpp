#include "Platform/Gui/Wait.h"

#include "Platform/Core/Timer.h"
#include "Platform/Gui/Private/Node.h"

namespace
{
struct Waiting
{
    explicit Waiting(std::initializer_list<IQVElement*> all) : elements(all.begin(), all.end())
    {
        std::erase(elements, nullptr);
        Count(1);
        timer.SetTimeout(longestWait);
    }
    ~Waiting() { Count(-1); }

    void Count(int change)
    {
        for (const auto& element : elements)
        {
            QVNode& node = QVNode::Of(*element);
            node.waits = uint8_t(node.waits + change);
            node.changes.Note();
            node.GiveUpFocus();
            node.RedrawAll();
        }
    }
    void GiveUp()
    {
        Count(-1);
        elements.clear();
    }

    std::vector<ComPtr<IQVElement>> elements;
    CKZTimerCallbackPtr timer{[this](uint32_t) { GiveUp(); }};
};
} // namespace

std::shared_ptr<void> WaitWith(std::initializer_list<IQVElement*> elements)
{
    return std::make_shared<Waiting>(elements);
}
