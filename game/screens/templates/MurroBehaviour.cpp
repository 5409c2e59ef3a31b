#include "game/screens/templates/MurroBehaviour.h"
#include "base/Register.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/media/assets/BaseAssetsWrapper.h"
#include "game/media/assets/BitmapAsset.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/Text.h"
#include <algorithm>

static const Register<MurroBehaviour, UIBehaviour> behaviour("MurroBehaviour");
static const Register<TranslationBehaviour, UIBehaviour> translation("TranslationBehaviour", [](auto& c) {
    c.template members<&TranslationBehaviour::LocaCode, &TranslationBehaviour::Translate,
                       &TranslationBehaviour::ToUpperCase, &TranslationBehaviour::Color>();
});

static constexpr const char* WAITING = "loading_big";
static constexpr double TURN = 0.005; // radians a millisecond

BaseAssetsWrapper* MurroBehaviour::getAssetsWrapper() {
    if (_assetWrapperCache) return _assetWrapperCache;
    auto* owner = dynamic_cast<IAssetWrapperBehaviour*>(this);
    if (!owner && getUiObject()) owner = getUiObject()->GetComponentInParent<IAssetWrapperBehaviour>();
    if (owner) _assetWrapperCache = owner->GetAssetWrapper();
    return _assetWrapperCache;
}

void MurroBehaviour::LoadSpriteToImage(Image* image, const std::string& sprite, const std::string& subdir,
                                       const Callback<const std::string&>& callback, bool loadImmediatly) {
    BaseAssetsWrapper* wrapper = getAssetsWrapper();
    if (!wrapper || !image || sprite.empty()) return;
    ImageAsset* asset = wrapper->createAsset(sprite, false, subdir);
    if (!asset) return;
    StopLoadSpriteToImage(image);
    image->setEnabled(true);
    if (asset->isLoaded()) return show(image, asset->getId(), sprite, callback);
    _spriteRequests.push_back({image, asset->getId(), true});
    image->setSprite(WAITING);
    asset->onLoaded.addOnce(bind(this, [=, this, held = WeakRef<Image>(image)](Asset* loaded) {
        auto wish = std::find_if(_spriteRequests.begin(), _spriteRequests.end(), [&](const SpriteRequest& request) {
            return held && request.image == held && request.assetId == loaded->getId();
        });
        if (wish == _spriteRequests.end()) return; // another picture was asked for meanwhile
        _spriteRequests.erase(wish);
        show(held, loaded->getId(), sprite, callback);
    }));
    if (loadImmediatly) wrapper->loadAssets();
}

void MurroBehaviour::show(Image* image, const std::string& assetId, const std::string& sprite,
                          const Callback<const std::string&>& callback) {
    image->setSprite(assetId);
    image->setRotation(0);
    callback(sprite);
}

void MurroBehaviour::StopLoadSpriteToImage(Image* image) {
    std::erase_if(_spriteRequests,
                  [&](const SpriteRequest& request) { return !request.image || request.image == image; });
}

void MurroBehaviour::StopLoadSpriteToImages() { _spriteRequests.clear(); }

void MurroBehaviour::Update(double deltaMilliseconds) {
    for (const SpriteRequest& request : _spriteRequests)
        if (request.image) request.image->setRotation(request.image->getRotation() + TURN * deltaMilliseconds);
}

void MurroBehaviour::OnDestroy() {
    _spriteRequests.clear();
    UIBehaviour::OnDestroy();
}

void TranslationBehaviour::Start() {
    UIBehaviour::Start();
    Text* text = GetComponent<Text>();
    if (!text && getUiObject()->getParent()) text = getUiObject()->getParent()->GetComponent<Text>();
    if (!Translate || LocaCode.empty() || !text) return;
    text->Color = Color;
    text->setText(ToUpperCase ? LocalizationManager::transToUpperCase(LocaCode) : LocalizationManager::trans(LocaCode));
}

void setShown(Component* part, bool shown) {
    if (part) part->getUiObject()->SetActive(shown);
}

bool isShown(Component* part) { return part && part->getUiObject()->isActiveSelf(); }
