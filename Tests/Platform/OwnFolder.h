#pragma once

#include "Platform/Core/Files.h"
#include "Platform/Core/Paths.h"
#include "Platform/Core/Text.h"

#include <cstdlib>
#include <filesystem>

// A folder of its own for one test; everything that the program writes lies below it, and goes with it.
struct OwnFolder
{
    OwnFolder()
    {
        static const Parent parent;
        path = Util::Convert::WSFromUtf8(MakeUnique(parent.path / "XXXXXX"));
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

private:
    // Of all folders of the process. The web engine writes until the process ends, and makes anew the folder
    // of a test that is long over.
    struct Parent
    {
        ~Parent()
        {
            std::error_code ignored;
            std::filesystem::remove_all(path, ignored);
        }
        const std::filesystem::path path =
            MakeUnique(std::filesystem::temp_directory_path() / "zr-test-XXXXXX");
    };

    static std::string MakeUnique(std::string pattern) { return mkdtemp(pattern.data()); }
};
