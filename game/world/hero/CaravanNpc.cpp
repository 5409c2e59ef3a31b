#include "game/world/hero/CaravanNpc.h"
#include "base/Register.h"
#include "engine/textures/GTextureManager.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/storage/EmbeddedData.h"

static const Register<CaravanNpc, Npc> registered("CaravanNpc");

void CaravanNpc::setup(int, Core* core, int slot, int location, int, int, int) {
    constexpr std::pair<const char*, const char*> FILES[] = {
        {"egypt", "egypt"},   {"valhalla", "valhalla"}, {"china", "china"}, {"atlantis", "atlantida"},
        {"greece", "greece"}, {"america", "america"},   {"terra", "terra"}, {"mars", "mars"}};
    _core = core;
    _slot = slot;
    _location = location;
    int region = core->getDataManager()->getLastRegion();
    const auto& [folder, name] = FILES[region >= 1 && region <= int(std::size(FILES)) ? region - 1 : 0];
    _asset = std::string(name) + "_caravan";
    std::string path = std::string("assets/camp_upper/") + folder + "/" + _asset;
    createCaravan(path + ".atlas", path + ".png", path + ".json");
}

void CaravanNpc::createCaravan(const std::string& atlasPath, const std::string& pngPath, const std::string& jsonPath) {
    EmbeddedData* shipped = EmbeddedData::instance();
    auto show = bind(this, [this, shipped, atlasPath, jsonPath](GTexture* texture) {
        showClip(_asset, shipped->getAsString(atlasPath), texture, shipped->getAsString(jsonPath));
    });
    if (GTexture* known = GTextureManager::getTexture(pngPath)) show(known);
    else GTextureManager::createTextureLater(pngPath, shipped->getResource(pngPath).bytes, 1, show); // it is large
}
