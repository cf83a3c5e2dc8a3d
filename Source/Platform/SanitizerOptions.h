#pragma once

// Include this in the file with `main`, in a program that shows web pages. The sanitizers call these
// functions, which silence reports about code that is not ours: the web engine, its device watcher and the
// font library.
#ifdef __SANITIZE_ADDRESS__
extern "C" [[gnu::visibility("default")]] const char* __asan_default_options()
{
    // The leak check guesses where a loaded library keeps its threads' variables, and now and then crashes on
    // it.
    return "new_delete_type_mismatch=0:intercept_tls_get_addr=0";
}
extern "C" [[gnu::visibility("default")]] const char* __lsan_default_suppressions()
{
    return "leak:libQt6WebEngineCore\nleak:libudev\nleak:libfontconfig\n";
}
#endif
