#include "ZRMain_old/App/Plugin/Gift/ZRGift.h"
#include "ZRMain_old/ClassMap.h"

const ClassRows classes{
    Row<ZRGift_old>("ZRGift_old"),
};
