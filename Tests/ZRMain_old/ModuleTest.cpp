#include "ZRMain_old/Module.h"

#include "Platform/Core/PlatformCore.h"
#include "VUdod/Base/Util/WeakComRef.h"
#include "ZRMain_old/ClassMap.h"

#include <gtest/gtest.h>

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

    void* nothing = &nothing;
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

TEST(Module, NamesItsClassesByTheRule)
{
    EXPECT_EQ(ProgId("ZRSession"), "ZRSession.ZRSession.1");
    EXPECT_EQ(ProgId("ZRCharmWealthRankingMgr_old"), "ZRCharmWealthRankingMgr_old.ZRCharmWe.1");
}
