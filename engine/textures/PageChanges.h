#pragma once
#include <cstdint>

/// Counts the pages that came, went or got another picture. While it stays, equal drawing calls give equal pictures.
struct PageChanges {
    static inline uint32_t count = 0;
};
