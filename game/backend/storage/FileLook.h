#pragma once
#include <string>
#include <string_view>

/// One look at each file that arrives or is read from the cache: is it what its name says? A hotel's Wi-Fi answers with
/// its own page, a line breaks, a phone loses a block. The look is quick, since every read takes it; what only shows when
/// a file is taken apart goes back through `LocalStorageService::refetch`.
class FileLook {
public:
    /// Why these bytes aren't what the id promises; "" when they are, or when nothing is known about such files.
    static std::string fault(const std::string& id, std::string_view bytes);
};
