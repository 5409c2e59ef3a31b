#include "game/world/museum/RizavidSpine.h"
#include "base/Register.h"
#include "engine/components/clip/Symbol.h"
#include "engine/tween/GTween.h"
#include "game/backend/loaders/csv_loaders/RizavidLoaderCSV.h"
#include "game/backend/records/ItemType.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/utils/GameHelper.h"
#include <algorithm>

static const Register<RizavidSpine, BaseSpine> registered("RizavidSpine", [](auto& c) {
    c.template constructor<SPINELoader*>();
    c.property("tablet_def_id", &RizavidSpine::tablet_def_id);
    c.property("rizavid_def_id", &RizavidSpine::rizavid_def_id);
});

static std::string getPart(size_t index) { return "part_" + std::to_string(index + 1); }

GClip* RizavidSpine::getClip(bool) {
    if (_clip || !isLoaded()) return _clip;
    makeClip(_loader->getId(), _loader->getAtlasData(), _loader->getTexture(), _loader->getJsonData(), false);
    refreshRizavidGraphicsFromStates();
    return _clip;
}

void RizavidSpine::setCurrentState(RizavidLoaderCSV& table, const InventoryManager& inventory) {
    _rizavidStates.clear();
    for (int piece : table.getPieces(rizavid_def_id))
        _rizavidStates.push_back(inventory.getItemAmount(ItemType::TABLET, piece) > 0);
    refreshRizavidGraphicsFromStates();
}

void RizavidSpine::refreshRizavidGraphicsFromStates() {
    if (!_clip) return;
    for (size_t i = 0; i < _rizavidStates.size(); ++i)
        if (Symbol* part = _clip->getSymbolByName(getPart(i))) part->setAlpha(_rizavidStates[i]);
    if (Symbol* effect = _clip->getSymbolByName("effect")) effect->setAlpha(0);
}

void RizavidSpine::playAnimation(RizavidLoaderCSV& table, const InventoryManager& inventory,
                                 const Callback<>& callback) {
    setCurrentState(table, inventory);
    const std::vector<int>& pieces = table.getPieces(rizavid_def_id);
    size_t index = size_t(std::find(pieces.begin(), pieces.end(), tablet_def_id) - pieces.begin());
    GClip* clip = getClip();
    Symbol *piece = clip ? clip->getSymbolByName(getPart(index)) : nullptr,
           *effect = clip ? clip->getSymbolByName("effect") : nullptr;
    if (!piece) return callback();
    piece->setAlpha(0);
    if (effect) {
        effect->setX(piece->getX());
        effect->setY(piece->getY());
        GTween::create(effect, 0.6)->to("alpha", 1)->next(0.6)->to("alpha", 0);
    }
    _reveal = GTween::create(piece, 0.8)->next(0.2)->to("alpha", 1.5)->next(0.2)->to("alpha", 1)->onComplete(callback);
}

void RizavidSpine::dispose_protected() {
    _reveal.stop();
    BaseSpine::dispose_protected();
}
