#include "ZRMain_old/App/Plugin/RoomFavorite/ZRRoomFavoritePlugin.h"
#include "ZRMain_old/ClassMap.h"

const ClassRows classes{Row<ZRRoomFavoritePlugin>("ZRRoomFavoritePlugin")};
