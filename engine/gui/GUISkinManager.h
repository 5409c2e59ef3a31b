#pragma once
#include "engine/GCallback.h"
#include <string>
#include <vector>

class GUISkin;

/// The registered skins by their id.
class GUISkinManager {
public:
    static GUISkin* getSkin(const std::string& id); // null: none
    static std::vector<GUISkin*> getAllSkins();
    static void disposeAll();
    static GCallback1<GUISkin*>& onSkinChanged();

private:
    friend class GUISkin;
    static void addSkin(const std::string& id, GUISkin* skin); // a later one replaces it
    static void removeSkin(const std::string& id, GUISkin* skin);
};
