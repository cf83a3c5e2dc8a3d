#include "ZRMain_old/App/Plugin/SignInActivity/ZRSignInActivityPlugin.h"
#include "ZRMain_old/ClassMap.h"

const ClassRows classes{
    Row<ZRSignInActivityPlugin>("ZRSignInActivityPlugin"),
    Row<SignInActivityCtrl>("SignInActivityCtrl"),
    Row<SignInTipsCtrl>("SignInTipsCtrl"),
};
