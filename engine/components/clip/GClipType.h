#pragma once

/// How a clip's pictures are placed: by position, scales and rotation, or by a full matrix each.
struct GClipType {
    static constexpr int FLASH = 0;
    static constexpr int SPINE = 1;
};
