#pragma once
#include <cstdint>

/// The graphics memory behind all texture pages.
struct PageMemory {
    /// Counts the pages that came, went or got another picture. While it stays, equal drawing calls give equal pictures.
    static inline uint32_t changes = 0;
    /// Pages of a million pixels and more take a quarter of their memory from now on: for small screens and old devices.
    static inline bool isScarce = false;
    /// The system has taken it: no page has a picture there any more.
    static void lost();
};
