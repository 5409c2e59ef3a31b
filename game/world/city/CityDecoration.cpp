#include "game/world/city/CityDecoration.h"
#include "base/Register.h"
#include "engine/components/GSprite.h"
#include "engine/node/GNode.h"
#include "engine/textures/GTexture.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/CityDecorationLoaderCSV.h"
#include "game/media/assets/AssetManager.h"
#include "game/media/assets/BitmapAsset.h"

static const Register<CityDecoration, GComponent> registered("CityDecoration");

void CityDecoration::setup(Core* core, int id, int slot) {
    _core = core;
    _id = id;
    _slot = slot;
    std::string name = core->getLoadersManager()->getCityDecorationLoader()->getMobileAsset(id);
    _asset = core->getAssetManager()->createImageAsset(name, name, 0, 0, "graphics/cities/decorations/");
    if (_asset->isLoaded()) return loaded(_asset);
    _asset->onLoaded.addOnce(bind(this, &CityDecoration::loaded));
    _asset->load();
}

void CityDecoration::loaded(Asset* asset) {
    auto* picture = dynamic_cast<BitmapAsset*>(asset);
    GTexture* texture = picture ? picture->getTexture() : nullptr;
    if (!texture || !getNode()) return;
    auto* sprite = GNode::createWithComponent<GSprite>("picture");
    sprite->setTexture(texture);
    sprite->getNode()->setPosition(texture->getWidth() / 2, -texture->getHeight() / 2);
    getNode()->addChild(sprite->getNode());
}

void CityDecoration::onDispose() {
    if (_core && _asset && _core->getAssetManager()) _core->getAssetManager()->disposeAsset(_asset);
    _asset = nullptr;
    GComponent::onDispose();
}
