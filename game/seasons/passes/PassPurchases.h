#pragma once

class Core;

/// The road from the premium track of a pass to the store and back.
struct PassPurchases {
    static void install(Core& core); // once the payment manager is there
};
