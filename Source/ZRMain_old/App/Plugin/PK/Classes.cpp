#include "ZRMain_old/App/Plugin/PK/ZRPKPlugin.h"
#include "ZRMain_old/ClassMap.h"

const ClassRows classes{
    Row<ZRPKPlugin>("ZRPKPlugin"),
};
