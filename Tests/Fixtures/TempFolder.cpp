#include "Tests/Fixtures/TempFolder.h"

#include <cstdlib>
#include <stdexcept>

TempFolder::TempFolder()
{
    std::string name = std::filesystem::temp_directory_path() / "room-test-XXXXXX";
    if (!mkdtemp(name.data()))
        throw std::runtime_error("cannot make a temporary folder");
    path = name;
}

TempFolder::~TempFolder()
{
    std::error_code ignored;
    std::filesystem::remove_all(path, ignored);
}
