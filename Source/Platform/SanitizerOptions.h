#pragma once

// For the file with `main`, in a program that shows pages. The sanitizers ask for these: the web engine, its
// device watcher and the font library are not ours to mend.
#ifdef __SANITIZE_ADDRESS__
extern "C" [[gnu::visibility("default")]] const char* __asan_default_options()
{
    return "new_delete_type_mismatch=0";
}
extern "C" [[gnu::visibility("default")]] const char* __lsan_default_suppressions()
{
    return "leak:libQt6WebEngineCore\nleak:libudev\nleak:libfontconfig\n";
}
#endif
