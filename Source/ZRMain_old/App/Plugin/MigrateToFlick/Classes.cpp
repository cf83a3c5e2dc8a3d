#include "ZRMain_old/App/Plugin/MigrateToFlick/ZRMigrateToFlickPlugin.h"
#include "ZRMain_old/ClassMap.h"

const ClassRows classes{Row<ZRMigrateToFlickPlugin>("ZRMigrateToFlickPlugin")};
