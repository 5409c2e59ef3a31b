#pragma once

/// Devices short of memory keep large pictures at a part of their size: one of so many pixels in each direction. It is set
/// before the first texture is made, and nobody who draws them notices.
struct TextureDetail {
    static inline int divisor = 1;
};
