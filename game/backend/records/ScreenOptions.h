#pragma once

/// How a screen comes: `showScreen(ScreenType::SHOP, {}, {.loading = false})`.
struct ScreenOptions {
    bool loading = true; // something covers the change while it takes time
    bool force = false; // also when it is there already
    bool initialLoading = false; // the start's loading screen covers it
    bool addCurrentScreenToScreenStack = true; // off: the way back leaves out the place that he comes from
};
