#include "ZRMain_old/App/Plugin/PaySwitch/ZRPaySwitchPlugin.h"
#include "ZRMain_old/ClassMap.h"

const ClassRows classes{Row<ZRPaySwitchPlugin>("ZRPaySwitchPlugin")};
