#include "ZRMain_old/App/Ctrl/ZRDatingHat.h"

#include "Platform/Core/Format.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"

namespace
{
bool HasOneHat(uint32_t big) { return big > ZRDatingHat::firstMoving && big <= ZRDatingHat::highest; }
} // namespace

std::u16string ZRDatingHat::GetName(uint32_t level)
{
    const uint32_t big = level / 100;
    const uint32_t small = level % 100;
    return HasOneHat(big) ? Format(u"%u", big) : Format(u"%u_%u", big, small ? (small - 1) / 3 + 1 : 1);
}

std::u16string ZRDatingHat::GetPicture(uint32_t level, uint32_t gender)
{
    if (!HasOneHat(level / 100) && !ZRUtil::Kernel::IsValidGender(gender))
        return {};
    return Format(u"platformres:App\\DatingRank\\pc_%s_cap%s.png",
                  gender == ZRGender::Male ? u"boy" : u"girl", GetName(level));
}
