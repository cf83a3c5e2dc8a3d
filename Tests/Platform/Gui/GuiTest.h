#pragma once

#include "Platform/Core/Clock.h"
#include "Platform/Core/MessageLoop.h"
#include "Platform/Gui/IQVWin.h"
#include "Platform/Gui/Layout.h"
#include "Platform/Gui/Listener.h"
#include "Tests/Fixtures/GuiDriver.h"
#include "Tests/Platform/OwnFolder.h"

#include <gtest/gtest.h>

// A shown window with the given content, and a person before it.
class GuiTest : public testing::Test
{
protected:
    ~GuiTest() override
    {
        Close();
        EXPECT_TRUE(loop.IsIdle()) << "nothing of a closed window goes on";
    }

    // The reference of a layout file that holds these nodes.
    std::u16string WriteLayout(const std::string& nodes, std::u16string_view node)
    {
        const std::u16string file = folder.path + u"/" + Util::Text::FromNumber(++m_files) + u".xml";
        FS::WriteFile(file, "<layouts>" + nodes + "</layouts>");
        return file + u"|" + std::u16string(node);
    }

    void Show(const std::string& content, const std::string& attributes = "size=\"400,300\"")
    {
        Close();
        window = Util::QV::CreateElementByXtml<IQVWin>(
            WriteLayout("<StandardWin name=\"Window\" background=\"#000000\" " + attributes + ">" + content +
                            "</StandardWin>",
                        u"Window"));
        ASSERT_TRUE(window);
        window->Show();
        person = std::make_unique<GuiDriver>(window);
    }

    void Close()
    {
        person = nullptr;
        if (window)
            window->Destroy();
        window = nullptr;
        loop.RunPending();
    }

    template <class I = IQVElement>
    ComPtr<I> Find(std::u16string_view name)
    {
        return window->FindByName<I>(name);
    }

    AsyncTask::MessageLoop loop;
    OwnFolder folder;
    ComPtr<IQVWin> window;
    std::unique_ptr<GuiDriver> person;
    QVListener listener;

private:
    int m_files = 0;
};
