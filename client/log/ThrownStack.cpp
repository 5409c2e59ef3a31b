#include "client/log/ThrownStack.h"
#include "base/Text.h"
#include "client/log/MurroError.h"
#include <algorithm>
#include <cstdlib>
#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>
#include <iterator>
#include <typeinfo>

namespace {

struct Thrown {
    const void* exception = nullptr;
    void* frames[32] = {};
    int count = 0;
};
thread_local Thrown last;

#ifdef __clang__ // takes the declaration in <cxxabi.h>, GCC one of its own
using ThrownType = std::type_info;
#else
using ThrownType = void;
#endif

} // namespace

/// The compiler calls this for each `throw`; the language's own library does the rest.
extern "C" void __cxa_throw(void* exception, ThrownType* type, void (*destroy)(void*)) {
    using Throw = void (*)(void*, ThrownType*, void (*)(void*));
    static auto* next = reinterpret_cast<Throw>(dlsym(RTLD_NEXT, "__cxa_throw"));
    last.exception = exception;
    last.count = backtrace(last.frames, int(std::size(last.frames)));
    // How many frames of its own `backtrace` adds differs with the build: what threw comes first.
    void** end = last.frames + last.count;
    void** thrower = std::find(last.frames, end, __builtin_return_address(0));
    if (thrower != end) last.count = int(std::move(thrower, end, last.frames) - last.frames);
    next(exception, type, destroy);
    std::abort();
}

std::string getThrownStack(const std::exception& error) {
    if (dynamic_cast<const void*>(&error) != last.exception) return AbstractError::currentStack();
    return describeStack(last.frames, last.count);
}

std::string describeStack(void** frames, int count) {
    // Each is where the call returns to: after a call that never does, that is another function.
    for (int i = 0; i < count; ++i) frames[i] = static_cast<char*>(frames[i]) - 1;
    char** names = backtrace_symbols(frames, count);
    std::string text;
    for (int i = 0; names && i < count; ++i) {
        std::string line = names[i];
        size_t start = line.find('('), end = line.find('+', start);
        std::string symbol =
            start != std::string::npos && end != std::string::npos ? line.substr(start + 1, end - start - 1) : "";
        int status = 1;
        char* plain = symbol.empty() ? nullptr : abi::__cxa_demangle(symbol.c_str(), nullptr, nullptr, &status);
        if (!text.empty()) text += "\n";
        // Without a name it is "murro+0x1234", which `addr2line` understands.
        std::string place = line.substr(0, line.find(')'));
        text += status == 0 ? plain : replaceAll(place.substr(place.rfind('/', start) + 1), "(", "");
        std::free(plain);
    }
    std::free(names);
    return text;
}
