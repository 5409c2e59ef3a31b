#pragma once

class Core;
class GUIElement;
class ScreenAssetWrapper;

/// What there is to a story, on one card: its picture, its mines, how long it lasts, and how much of it is done. The card
/// that the story begins with shows it, and the one on which it is sold.
struct StoryOverview {
    static void fill(Core& core, ScreenAssetWrapper& assets, const GUIElement& card, int storyId);
};
