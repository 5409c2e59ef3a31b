#pragma once
#include "base/Class.h"
#include "client/AbstractGameObject.h"
#include "game/media/spines/BaseSpine.h"
#include <deque>
#include <map>
#include <string>

class MissingAssets;

/// Knows the skeletons of a session by their ids and loads them in batches.
///
///     spines->batchAddSpine("so_button", "gui/special_offer/so_button")->whenLoaded(bind(this, &TopMenu::show));
///     spines->batchLoad();
///
/// One that failed is loaded again with the next batch that asks for it, and from time to time while somebody waits for it.
class SpineManager : public AbstractGameObject {
public:
    SpineManager(); // reads the shared ones from the shipped files

    void loadEmbeddedNpcs(); // those that the app ships
    SPINELoader* batchAddSpine(const std::string& id, const std::string& mobileAsset);
    void batchLoad();
    bool isSpineLoaded(const std::string& id) const;
    bool isSpineFailed(const std::string& id) const;
    void disposeSpine(const std::string& id);
    SPINELoader* getSpineLoader(const std::string& id) const; // unknown: null and a warning

    /// A new spine object of a class over the loader of that id; its properties are set by name. Null for an unknown
    /// id.
    Ref<BaseSpine> getSpineInstance(const std::string& id, const Class& type, const Dynamic& properties = {});
    template<class T> Ref<T> getSpineInstance(const std::string& id, const Dynamic& properties = {}) {
        return Ref<T>(static_cast<T*>(getSpineInstance(id, Class::of<T>(), properties).get()));
    }

    // Shown while a skeleton loads, and in place of one that failed. All sessions and skins share them.
    static BaseSpine* getLoadingSpine() { return shared(0); }
    static BaseSpine* getUndefinedSpine() { return shared(1); }

protected:
    void dispose_protected() override;

private:
    static Ref<BaseSpine>& shared(int which);
    static void makeShared(Ref<BaseSpine>& spine, const std::string& id, const std::string& file);
    void spineLoaded_handler(SPINELoader* loader);
    void spineFailed_handler(SPINELoader* loader);
    void askAgain(SPINELoader* loader);

    std::map<std::string, Ref<SPINELoader>> _spines;
    std::deque<Ref<SPINELoader>> _spineQueue; // of the current batch, until they have finished
    Ref<MissingAssets> _missing;
};
