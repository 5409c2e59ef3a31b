#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/media/assets/AssetManager.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/screens/AbstractPopup.h"
#include "game/screens/utils/ButtonBase.h"

/// All tasks of a campaign are done. Only its button closes it.
class DailyTaskFinishedPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override {
        AbstractPopup::setup(core, dialogData);
        setAutoZoom();
        _name = "DailyTaskFinishedPopup";
    }

protected:
    std::string getViewResourceId() const override { return "assets/daily_tasks/daily_task_finished_prototype.xml"; }
    bool canClose() const override { return false; } // it wants to be read
    void show_protected() override {
        addButton(Button::create(getElement("confirm_daily_tasks_finished_button"),
                                 bind(this, [this] { hideDialog(); }), _core));
        if (auto* skin = dynamic_cast<AssetSkin*>(getElement("character_asset")->getSkin())) {
            BitmapAsset* character =
                _assetWrapper->createAsset("daily_task_character", false, AssetManager::PATH_GRAPHICS_DAILY_TASKS);
            skin->attachAsset(character, 445);
            if (character->isLoaded()) lookAtText(nullptr);
            else character->onLoaded.addOnce(bind(this, &DailyTaskFinishedPopup::lookAtText));
        }
        _assetWrapper->loadAssets();
        AbstractPopup::show_protected();
    }

private:
    /// Only here: the screen below shows the same picture.
    void lookAtText(Asset*) {
        auto* skin = dynamic_cast<AssetSkin*>(getElement("character_asset")->getSkin());
        skin->setScaleX(-skin->getScaleX());
    }
};

static const Register<DailyTaskFinishedPopup, AbstractPopup> registered("DailyTaskFinishedPopup");
