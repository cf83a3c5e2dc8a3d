#include "Platform/Gui/Private/WebEngine.h"

#include "Platform/Core/Log.h"
#include "Platform/Core/Text.h"
#include "Platform/Graphics/ScreenDpi.h"

#include <dlfcn.h>
#include <filesystem>

namespace
{
using Entry = decltype(&QVMakeWebPage);

// The library of the web engine lies beside this one, and stays loaded until the process ends.
Entry OpenLibrary()
{
    Dl_info layer{};
    dladdr(reinterpret_cast<void*>(&OpenLibrary), &layer);
    const auto file = std::filesystem::path(layer.dli_fname).replace_filename("platform_web.so");
    // The engine warns that it comes too late for a shared OpenGL context, which it will not need.
    const QtMessageHandler usual = qInstallMessageHandler([](auto, const auto&, const auto&) {});
    void* const library = dlopen(file.c_str(), RTLD_LAZY);
    qInstallMessageHandler(usual);
    void* const entry = library ? dlsym(library, "QVMakeWebPage") : nullptr;
    if (!entry)
        Util::Log::Write(Util::Log::Failure, u"WebView", u"create webkitctrl failed: %s",
                         Util::Convert::WSFromUtf8(dlerror()));
    return reinterpret_cast<Entry>(entry);
}
} // namespace

IQVWebPage* QVWebEngine::MakePage(const QString& folder, std::shared_ptr<const QVWebOwner> owner)
{
    static const Entry makePage = OpenLibrary();
    return makePage ? makePage(folder, ScreenDpi().cx / 96.0, std::move(owner)) : nullptr;
}
