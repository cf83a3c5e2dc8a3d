#pragma once

#include "Platform/Core/Files.h"
#include "Platform/Core/Paths.h"
#include "Platform/Core/Text.h"

#include <cstdlib>

// A folder of its own for one test; everything that the program writes lies below it, and goes with it.
struct OwnFolder
{
    OwnFolder()
    {
        char name[] = "/tmp/zr-test-XXXXXX";
        path = Util::Convert::WSFromUtf8(mkdtemp(name));
        FS::SetAppDataFolder(path);
    }
    ~OwnFolder()
    {
        FS::SetAppDataFolder(u"");
        FS::DeleteDirectory(path);
    }
    OwnFolder(const OwnFolder&) = delete;
    OwnFolder& operator=(const OwnFolder&) = delete;

    std::u16string path;
};
