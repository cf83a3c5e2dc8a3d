#include "VUdod/Base/Util/Wnd.h"

#include "Platform/Gui/IQVWin.h"
#include "Platform/Windows/System.h"
#include "Tests/Fixtures/HostTest.h"

using WndTest = HostTest;

TEST_F(WndTest, AWindowIsCentredOverAnotherOnlyWithinTheScreen)
{
    const auto create = [](int32_t size)
    {
        const auto window = Make<IQVWin>();
        window->Create(nullptr);
        window->SetSize(size, size);
        return window;
    };
    const auto window = create(200);
    const auto reference = create(100);
    const SIZE screen = GetScreenSize();
    const POINT farthest{screen.cx - 200, screen.cy - 200};
    const std::pair<POINT, bool> places[] = {{{1, 1}, true},
                                             {{0, 1}, false},
                                             {{1, 0}, false},
                                             {farthest, true},
                                             {{farthest.x + 1, 1}, false},
                                             {{1, farthest.y + 1}, false}};
    for (const auto& [place, isAllowed] : places)
    {
        SCOPED_TRACE(testing::Message() << place.x << ", " << place.y);
        window->MoveToScreen(30, 40);
        reference->MoveToScreen(place.x + 50, place.y + 50);
        EXPECT_EQ(ZRUtil::Wnd::CenterOnWindow(window, reference), isAllowed);
        EXPECT_EQ(window->GetScreenRect().left, isAllowed ? place.x : 30);
        EXPECT_EQ(window->GetScreenRect().top, isAllowed ? place.y : 40);
    }
    EXPECT_FALSE(ZRUtil::Wnd::CenterOnWindow(window, nullptr));
    window->Destroy();
    reference->Destroy();
}
