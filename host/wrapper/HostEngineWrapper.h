#pragma once
#include "host/wrapper/UiObject.h"
#include <functional>
#include <string>
#include <vector>

/// A font of the retained screens: the size in points that it has at scale 1.
struct FontMetadata {
    int ScaleOneSize = 32;
    std::string TextureFont;
};

/// Runs the retained screens: once a frame it renews what changed, updates the trees that are shown and ends those that
/// are due. Screens build their trees from templates here, and end them here.
class HostEngineWrapper {
public:
    static void Initialize(); // with the game, after its own update is registered
    static void Dispose(); // ends all trees too

    /// A new tree from the template `assets/prefabs/NAME.txt`, under a transform if one is given. Throws when the
    /// template is missing or broken.
    static Ref<UiObject> InstanteniatePrefab(const std::string& name, Transform* parentTransform = nullptr);
    // a copy
    static Ref<UiObject> InstanteniateUiObject(const UiObject& source, Transform* parentTransform = nullptr);
    /// Hides the tree at once; it ends with the frame.
    static void Destroy(UiObject* uiObject);
    static void DestroyComponent(Component* component);

    static void SetFontsMetadata(const std::vector<FontMetadata>& fonts);
    static const std::vector<FontMetadata>& GetFontsMetadata();
    /// Gives a template's text by its name; without one the shipped files are read.
    static void SetPrefabSource(std::function<std::string(const std::string& name)> source);
    static void SetErrorLog(std::function<void(const std::string& message)> log);
    static void LogException(const std::string& message);

    // For the objects themselves
    static void AddToUpdateList(UiObject* uiObject);
    static void RemoveFromUpdateList(UiObject* uiObject);
    static void AddToInvalidateList(Component* component);
    static void OnGenomeUpdate(double deltaMilliseconds);

private:
    static void CopyPrototypeValues(Object& from, Object& to, const std::vector<const char*>& names);
    static void TryToInvalidate();
    static void TryToDestroyUiObjects();
};

class Time {
public:
    static double deltaTime(); // of the frame, in seconds
};
