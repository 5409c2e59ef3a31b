#pragma once
#include "game/inventory/StorageScreen.h"

/// A tab of the storage: how its cards are built, and what fills them.
struct StorageScreen::Tab {
    const char *key, *card;                                // "assets/storage/storage_CARD_card_prototype.xml"
    int rows;                                              // cards below each other
    void (StorageScreen::*fill)(Card& card, bool loadAsset);
};
