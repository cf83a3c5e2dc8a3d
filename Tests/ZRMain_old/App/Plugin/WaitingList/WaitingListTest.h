#pragma once

#include "Tests/ZRMain_old/App/Plugin/VipSeats/SeatsTest.h"
#include "ZRMain_old/App/Plugin/WaitingList/ZRWaitingListPlugin.h"

// The waiting lists beside the seats.
class WaitingListTest : public SeatsTest
{
protected:
    explicit WaitingListTest(
        const Plugins& plugins = {PluginRow<ZRVipSeatsPlugin>(ZRPluginKey::VipSeats),
                                  PluginRow<ZRProfilePlugin>(ZRPluginKey::Profile),
                                  PluginRow<ZRWaitingListPlugin>(ZRPluginKey::WaitingList)})
        : SeatsTest(4, plugins)
    {
    }

    // The rows of the tab that is shown, by the names on them.
    std::map<std::string, ComPtr<IQVElement>> Rows()
    {
        std::map<std::string, ComPtr<IQVElement>> rows;
        for (const auto& page : Find(u"WaitingListFrm")->FindByName(u"PageContainer")->GetChildren())
            for (const auto& frame : page->FindByName(u"WaitingUsers")->GetChildren())
                if (const auto name = frame->FindByName<IQVLabel>(u"name"); name && IsSeen(frame))
                    rows[Util::Convert::Utf8FromWS(name->GetText())] = frame;
        return rows;
    }
    std::vector<std::string> Names()
    {
        std::vector<std::pair<int32_t, std::string>> rows;
        for (const auto& [name, row] : Rows())
            rows.emplace_back(row->GetPos().y, name);
        std::ranges::sort(rows);
        std::vector<std::string> names;
        for (const auto& row : rows)
            names.push_back(row.second);
        return names;
    }
    bool Shows(const std::string& name, std::u16string_view element)
    {
        return IsSeen(Rows().at(name)->FindByName(element));
    }
};
