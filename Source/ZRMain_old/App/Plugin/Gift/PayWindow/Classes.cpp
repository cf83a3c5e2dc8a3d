#include "ZRMain_old/App/Plugin/Gift/PayWindow/ZRPayWindowMgr.h"
#include "ZRMain_old/ClassMap.h"

const ClassRows classes{
    Row<ZRPayWindow>("ZRPayWindow"),
    Row<ZRPayWindowMgr>("ZRPayWindowMgr"),
};
