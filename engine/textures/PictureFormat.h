#pragma once
#include <string>
#include <string_view>

/// What a picture's bytes tell before anybody decodes them. Decoders trust what they read: a file that was cut off keeps
/// them reading for ever, and one that claims to be huge takes all memory.
class PictureFormat {
public:
    static constexpr int LARGEST_SIDE = 4096;
    /// Why these bytes aren't a whole PNG or JPEG that a phone can hold; "" when they are.
    static std::string fault(std::string_view bytes);
};
