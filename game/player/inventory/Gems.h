#pragma once
#include "base/Callback.h"
#include <functional>

class Core;

/// Spending gems is one call:
///
///     payGems(*_core, [this] { return isRefreshing() ? getPrice() : NOT_FOR_SALE; }, bind(this, &Mine::refreshed));
///
/// It asks the player first, if he wants that, looks at the price again, sends him to where gems are sold if he has too
/// few, and takes them. `paid` is called only then. The second tap of a hurried thumb buys nothing (`GPointer::isHurried`).
using GemPrice = std::function<int()>; // what it costs now, as long as the callback's owner lives: a question may wait
constexpr int NOT_FOR_SALE = -1; // or not any more

struct GemOptions {
    Callback<> cancelled; // he keeps them
    Callback<> leaving; // he has too few, and is about to see where there are more
};
void payGems(Core& core, const GemPrice& price, const Callback<>& paid, const GemOptions& options = {});

/// The same, but whoever is called takes them: when the server has answered, or with more than gems.
void askForGems(Core& core, const GemPrice& price, const Callback<>& agreed, const GemOptions& options = {});

/// Has he so many? Otherwise he sees where there are more.
bool checkGems(Core& core, int gems);
