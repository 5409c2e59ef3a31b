#pragma once

/// Which buildings a list shows, as bits. Of storage and regeneration, and of the sizes, none chosen means all.
struct BuildingFilter {
    static constexpr int STORAGE = 1, REGEN = 2, SIZE2 = 4, SIZE3 = 8, SIZE4 = 16;
    static constexpr int REGION_1 = 32, REGION_2 = 64, REGION_3 = 128, REGION_4 = 256, REGION_5 = 512, REGION_6 = 1024,
                         REGION_7 = 2048, REGION_8 = 4096, REGION_EVENT = 8192;
    static constexpr int REGIONS[] = {REGION_1, REGION_2, REGION_3, REGION_4, REGION_5, REGION_6, REGION_7, REGION_8};
    static constexpr int ALL_REGIONS = 16352; // and the events
    static constexpr int NOT_CHOSEN = -1; // where lists begin
};
