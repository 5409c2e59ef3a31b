/*
 * Chooses the upper camp's look by region or tutorial, loads its atlas and textures, and creates
 * its skins and people. getLook() makes the choice for everything else: package descriptors,
 * prototype file and skin file all come from the entry it returns. initialize() renews the
 * descriptors before the base class loads them; once that is done, initialize_internal() sets the
 * texture scales and then builds the skins. The people made by createNpc() are kept as weak
 * references and disposed with the wrapper.
 */
#include "game/world/camp/CampUpperAssetWrapper.h"
#include "client/log/MurroError.h"
#include "engine/node/GNode.h"
#include "engine/textures/GTexture.h"
#include "engine/textures/GTextureManager.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/storage/ResourceId.h"
#include "game/player/unlocks/CampGuest.h"
#include "game/screens/ScreenShape.h"
#include "game/world/hero/Npc.h"
#include <utility>

struct CampUpperAssetWrapper::Look {
    const char* folder;
    const PackageDescriptor *atlas, *textures;
    // For the folder "egypt" and the kind "skins" this gives
    // "assets/camp_upper/egypt/camp_egypt_skins.xml", so a new look's files must follow the same
    // pattern.
    std::string file(const char* kind) const {
        return std::string("assets/camp_upper/") + folder + "/camp_" + folder + "_" + kind + ".xml";
    }
};

CampUpperAssetWrapper::CampUpperAssetWrapper(Core* core) : ScreenAssetWrapper(core, "CampUpperAssetWrapper") {
    _screenAtlasDescriptor = getAtlasByRegion();
    _texturesDescriptor = getTexturesByRegion();
}

void CampUpperAssetWrapper::initialize(const Callback<>& callback) {
    // The look is chosen anew only between two initializations. While one is running or done, the
    // descriptors must go on matching what was loaded, even if the player has changed region.
    if (!isInitialized() && !isInitializationInProgress()) {
        if (needChangeAtlas()) {
            // This comes before the descriptors are replaced below, while they still belong to the
            // textures that are to go.
            disposeScreenAtlasTexture();
            disposeTextures();
        }
        _screenAtlasDescriptor = getAtlasByRegion();
        _texturesDescriptor = getTexturesByRegion();
    }
    ScreenAssetWrapper::initialize(callback);
}

const CampUpperAssetWrapper::Look* CampUpperAssetWrapper::getLook() const {
    static const Look LOOKS[] = {{"tutorial2", ResourceId::CAMP_TUTORIAL, nullptr},
                                 {"egypt", ResourceId::CAMP_EGYPT, ResourceId::CAMP_EGYPT_BG},
                                 {"valhalla", ResourceId::CAMP_VALHALLA, ResourceId::CAMP_VALHALLA_BG},
                                 {"china", ResourceId::CAMP_CHINA, ResourceId::CAMP_CHINA_BG},
                                 {"atlantis", ResourceId::CAMP_ATLANTIS, ResourceId::CAMP_ATLANTIS_BG},
                                 {"greece", ResourceId::CAMP_GREECE, ResourceId::CAMP_GREECE_BG},
                                 {"america", ResourceId::CAMP_AMERICA, ResourceId::CAMP_AMERICA_BG},
                                 {"terra", ResourceId::CAMP_TERRA, ResourceId::CAMP_TERRA_BG},
                                 {"mars", ResourceId::CAMP_MARS, ResourceId::CAMP_MARS_BG}};
    if (CampGuest::ask(&CampGuest::isTutorialCamp)) return &LOOKS[0];
    int region = _core ? _core->getDataManager()->getLastRegion() : 0;
    // The region id is the index, so the order of LOOKS matters and a new region goes at the end:
    // 3 is "china", and 0 is kept for the tutorial. Regions 1 to 8 are known; others, and 0 when
    // there is no core, get a warning and the look of region 1.
    if (region >= 1 && region < int(std::size(LOOKS))) return &LOOKS[region];
    // A camp of another region can be played in; an error would be there again after each start.
    MurroError::warningUnique("camp region", "CampUpperAssetWrapper.getLook",
                              "Invalid region id " + std::to_string(region));
    return &LOOKS[1];
}

const PackageDescriptor* CampUpperAssetWrapper::getAtlasByRegion() const {
    const Look* look = getLook();
    return look ? look->atlas : nullptr;
}

const PackageDescriptor* CampUpperAssetWrapper::getTexturesByRegion() const {
    const Look* look = getLook();
    return look ? look->textures : nullptr;
}

bool CampUpperAssetWrapper::needChangeAtlas() const {
    const PackageDescriptor* atlas = getAtlasByRegion();
    // Compares the atlas held now with the one that the current region asks for. Without a held
    // atlas there is nothing to change.
    return _screenAtlasDescriptor && (!atlas || atlas->atlasId != _screenAtlasDescriptor->atlasId);
}

std::string CampUpperAssetWrapper::getCurrentCampResourceId() const {
    if (const Look* look = getLook()) return look->file("prototype");
    MurroError::error("CampUpperAssetWrapper.getCurrentCampClass",
                      "Invalid region id " + std::to_string(_core ? _core->getDataManager()->getLastRegion() : 0));
    return "";
}

void CampUpperAssetWrapper::initialize_internal() {
    // The base class goes first, because the steps after it look up textures by id.
    ScreenAssetWrapper::initialize_internal();
    initializeTextures();
    initializeSkins();
}

/// These are drawn at half their size. The lower camp's are scaled here too, since it shares this wrapper.
void CampUpperAssetWrapper::initializeTextures() {
    constexpr double FACTOR = 2;
    if (_core) _core->setLoadingInfo("Initializing camp textures...");
    // The background is the first texture of the look's package. A look without such a package,
    // like the tutorial's, uses "camp_bg".
    rescaleTexture(_texturesDescriptor && !_texturesDescriptor->textures.empty() ? _texturesDescriptor->textures[0].id
                                                                                 : "camp_bg",
                   FACTOR);
    if (!GTextureManager::getTexture("camp_lower_buildline_top")) return; // their sheet comes with the lower camp
    constexpr const char* OF_ALL_SIZES[] = {
        "buildline_SIZE_end1",      "buildline_SIZE_end2", "buildline_SIZE",
        "buildline_SIZE_highlight", "SIZE_highlight",      "debris_SIZE",
        "debris_SIZE_highlight",    "debris_tresure_SIZE", "debris_tresure_SIZE_highlight"};
    for (const char* size : {"size2", "size3", "size4"})
        for (std::string name : OF_ALL_SIZES) {
            if (name == "SIZE_highlight" && std::string(size) == "size4") continue; // nothing that high stands free
            // The placeholder is replaced in a copy of the name: "buildline_SIZE_end1" becomes
            // "camp_lower_buildline_size2_end1". Nine names in three sizes, less the one skipped
            // above, make 26 textures.
            rescaleTexture("camp_lower_" + name.replace(name.find("SIZE"), 4, size), FACTOR);
        }
    rescaleTexture("camp_lower_buildline_top", FACTOR);
    rescaleTexture("camp_lower_parameter_bg", FACTOR);
}

void CampUpperAssetWrapper::rescaleTexture(const std::string& textureId, double factor) {
    if (GTexture* texture = GTextureManager::getTexture(textureId)) texture->setScaleFactor(factor);
    else MurroError::warning("CampUpperAssetWrapper.rescaleTexture", "texure " + textureId + " is null!", false);
}

void CampUpperAssetWrapper::initializeSkins() {
    if (!_core || _core->isDisposed()) return;
    _core->setLoadingInfo("Initializing camp skins...");
    if (const Look* look = getLook()) createSkins(look->file("skins"));
    else
        MurroError::error("CampUpperAssetWrapper.initializeSkins",
                          "Invalid region id " + std::to_string(_core->getDataManager()->getLastRegion()));
}

// People

Npc* CampUpperAssetWrapper::createNpc(int npcId, int place, bool load, const Class& npcClass) {
    constexpr double SCALE = 2, SCALE_ON_SMALL_SCREENS = 1.65;
    // The cast is unchecked, so npcClass has to be Npc or a class derived from it.
    Npc* npc = static_cast<Npc*>(GNode::createWithComponent(npcClass));
    // The two factors multiply: 2 * 1.65 = 3.3 on mobile screens, 2 elsewhere.
    double scale = ScreenShape::MOBILE_SCREEN ? SCALE * SCALE_ON_SMALL_SCREENS : SCALE;
    npc->getNode()->setScale(scale, scale);
    npc->getNode()->setName("npc_" + std::to_string(npcId));
    npc->setup(npcId, _core, place, Npc::CAMP);
    // With `load` false the person waits in _npcs until loadNpcs() is called.
    if (load) npc->load();
    _npcs.push_back(npc);
    return npc;
}

void CampUpperAssetWrapper::loadNpcs() {
    // The size is read again at each step, so the loop stays valid even if a load() adds people.
    // Those who are gone, loaded or still loading are passed over.
    for (size_t i = 0; i < _npcs.size(); ++i)
        if (Npc* npc = _npcs[i]; npc && !npc->isLoaded() && !npc->isLoading()) npc->load();
}

void CampUpperAssetWrapper::disposeNpcs() {
    // The list is emptied before anybody is disposed, so a second call finds nothing to do.
    for (const WeakRef<Npc>& npc : std::exchange(_npcs, {}))
        if (npc && npc->getNode()) npc->getNode()->dispose();
}

void CampUpperAssetWrapper::dispose_protected() {
    ScreenAssetWrapper::dispose_protected();
    disposeNpcs();
}
