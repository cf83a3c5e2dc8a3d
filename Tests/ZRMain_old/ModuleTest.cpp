#include "ZRMain_old/Module.h"

#include "Tests/Fixtures/HostTest.h"
#include "VUdod/Base/Util/WeakComRef.h"
#include "ZRMain_old/App/Include/IZRBaseCtrl.h"
#include "ZRMain_old/ClassMap.h"

#include <gmock/gmock.h>
#include <unordered_set>

namespace
{
ComPtr<IClassFactory> Factory(const GUID& classId)
{
    void* factory = nullptr;
    DllGetClassObject(classId, IClassFactory::iid, &factory);
    return ComPtr<IClassFactory>::Adopt(static_cast<IClassFactory*>(factory));
}
} // namespace

TEST(Module, GivesOneFactoryForEachClass)
{
    const auto factory = Factory(WeakComRef::clsid);
    ASSERT_TRUE(factory);
    EXPECT_EQ(factory.Get(), Factory(WeakComRef::clsid).Get());

    void* nothing = static_cast<void*>(&nothing);
    EXPECT_EQ(DllGetClassObject(IUnknown::iid, IClassFactory::iid, &nothing), CLASS_E_CLASSNOTAVAILABLE);
    EXPECT_EQ(nothing, nullptr);
    EXPECT_EQ(DllGetClassObject(WeakComRef::clsid, IClassFactory::iid, nullptr), E_POINTER);
}

TEST(Module, IsInUseWhileAnObjectLivesOrAFactoryIsLocked)
{
    const auto factory = Factory(WeakComRef::clsid);
    EXPECT_EQ(DllCanUnloadNow(), S_OK);
    void* object = nullptr;
    EXPECT_EQ(factory->CreateInstance(nullptr, IWeakComRef::iid, &object), S_OK);
    EXPECT_EQ(DllCanUnloadNow(), S_FALSE);
    static_cast<IWeakComRef*>(object)->Release();
    EXPECT_EQ(DllCanUnloadNow(), S_OK);
    factory->LockServer(true);
    EXPECT_EQ(DllCanUnloadNow(), S_FALSE);
    factory->LockServer(false);
    EXPECT_EQ(DllCanUnloadNow(), S_OK);
}

TEST(Module, MakesThePlainLogicForAPanelThatNeedsNoOther)
{
    const auto factory = Factory("{5BF04CD4-46EA-4B98-98A5-02A8BAF34AF1}"_guid);
    ASSERT_TRUE(factory);
    void* logic = nullptr;
    ASSERT_EQ(factory->CreateInstance(nullptr, IZRBaseCtrlLogic::iid, &logic), S_OK);
    static_cast<IZRBaseCtrlLogic*>(logic)->Release();
}

TEST(Module, NamesItsClassesByTheRule)
{
    EXPECT_EQ(ProgId("ZRSession"), "ZRSession.ZRSession.1");
    EXPECT_EQ(ProgId("ZRCharmWealthRankingMgr_old"), "ZRCharmWealthRankingMgr_old.ZRCharmWe.1");
}

TEST(Module, KeepsItsClassesInOrder)
{
    size_t at = 0;
    std::unordered_set<GUID> ids;
    for (const ClassRow& row : ClassMap())
    {
        const size_t found = PlaceInClassMap(row.name);
        ASSERT_NE(found, std::string_view::npos) << row.name << " is unknown";
        ASSERT_GE(found, at) << row.name << " stands twice, or too late";
        EXPECT_TRUE(ids.insert(row.classId).second) << row.name << " has the id of another class";
        at = found + 1;
    }
    // Of the 190 places, ZRAdoreInfo and CZRWealthListRequester are plain values that nobody creates by id.
    EXPECT_EQ(ClassMap().size(), 188u);
    EXPECT_EQ(ClassMap().front().name, "ZRUserMgr_old");
    EXPECT_EQ(ClassMap().back().name, "ZRBadgeSimpleInfo");
}

TEST(Module, MayEndWhereThereIsNoShell)
{
    EXPECT_EQ(zrCanExit(), 1);
    zrExit();
    zrOnRecvMessage(u"text");
}

using ModuleInAHost = HostTest;

TEST_F(ModuleInAHost, TalksToItsShell)
{
    EXPECT_EQ(zrCanExit(), 1);
    host.core->GetXShell()->LockExit();
    EXPECT_EQ(zrCanExit(), 0);
    host.core->GetXShell()->UnlockExit();
    zrExit();
    zrOnRecvMessage(u"你好");
    zrOnRecvMessage(nullptr);
    EXPECT_THAT(log.Take("HostShell"), testing::ElementsAre("PostQuitEvent false", "RecvMessage 你好"));
}
