#pragma once
#include <cstdint>

/// The graphics memory behind all texture pages.
struct PageMemory {
    /// Counts the pages that came, went or got another picture. While it stays, equal drawing calls give equal pictures.
    static inline uint32_t changes = 0;
    /// Pictures that are loaded from now on keep one of so many pixels in each direction; nobody who draws them notices.
    /// 2, for small screens: those of a million pixels and more. 4, for devices short of memory: all but the small ones.
    static inline int divisor = 1;
    /// The system needs memory at once: large pictures that are there go down to half their size.
    static void shrink();
    /// The system has taken it: no page has a picture there any more.
    static void lost();
};
