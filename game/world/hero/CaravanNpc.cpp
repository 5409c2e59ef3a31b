#include "game/world/hero/CaravanNpc.h"
#include "base/Register.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/storage/EmbeddedData.h"
#include "game/media/assets/QVTextureHelper.h"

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
    showClip(_asset, EmbeddedData::instance()->getAsString(atlasPath), QVTextureHelper::getTexture(pngPath),
             EmbeddedData::instance()->getAsString(jsonPath));
}
