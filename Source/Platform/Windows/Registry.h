#pragma once

#include <string>

// There is no registry here. A text file stands in for it, which the program only reads; without the file,
// the registry is empty. "@" is the default value of a key:
//
//     [HKEY_CURRENT_USER\Software\Tamsel]
//     AppPath = %ProgramFiles%\Tamsel
//     @ = anything
enum class RegistryRoot
{
    LocalMachine,
    CurrentUser
};

// "Registry.ini" in the program's data folder.
std::u16string GetRegistryFile();
// Empty when key or value are missing; an empty name means the default value. Case does not matter.
std::u16string ReadRegistryText(RegistryRoot root, std::u16string_view key, std::u16string_view name);

// Where other programs are installed: "ProgramFiles" in the environment, else /opt.
std::u16string GetProgramFilesFolder();
