#include "engine/Engine.h"
#include "engine/files/GFileInput.h"
#include "engine/node/GNode.h"
#include "engine/text/GFontManager.h"
#include "engine/textures/GTextureManager.h"
#include "game/Core.h"
#include "game/backend/storage/EmbeddedData.h"
#include "game/screens/PopupManager.h"
#include "game/screens/popups/InfoPopup.h"
#include <benchmark/benchmark.h>

// Opening a popup has to fit into one frame of 16 ms, its text's fitting included. Run it from the project's folder.

namespace {

std::string read(const std::string& path) {
    Ref<GFileInput> file = make<GFileInput>(path);
    return file->open() ? file->getBytes() : "";
}

void provide(const std::string& id, const std::string& text) {
    Resource resource;
    resource.bytes = text;
    EmbeddedData::instance()->addData(id, resource);
}

void openPopup(benchmark::State& state) {
    const std::string skins = "<skins><fontSkin id=\"oswald_48_brown_center_middle\" font=\"letters\" "
                              "autoSize=\"false\" wordWrap=\"true\"/></skins>";
    const std::string prototype = read("desk/shipped/assets/popups/info_popup_prototype.xml");
    if (prototype.empty()) return state.SkipWithError("the popup's prototype isn't here");
    provide("assets/popups/popup_skins.xml", skins);
    provide("assets/popups/info_popup_prototype.xml", prototype);
    std::string fnt = "<font><info size=\"32\"/><common lineHeight=\"40\" base=\"30\"/><chars>";
    for (int code = 32; code < 127; ++code)
        fnt += "<char id=\"" + std::to_string(code) +
               "\" x=\"0\" y=\"0\" width=\"8\" height=\"8\" xoffset=\"0\" yoffset=\"0\" xadvance=\"" +
               std::to_string(9 + code % 9) + "\"/>";
    GFontManager::createTextureFont("letters", GTextureManager::getTexture("g2d_white"), fnt + "</chars></font>");

    Ref<Core> core = make<Core>();
    auto* popups = GNode::createWithComponent<PopupManager>();
    Engine::instance().root()->addChild(popups->getNode());
    popups->setup(core);
    std::string text;
    for (int i = 0; i < 60; ++i) text += "Beacons open ways that <color 0xFF3333>no pickaxe</color> can. ";
    for (auto _ : state) {
        auto* popup = popups->showDialog<InfoPopup>(Dynamic::ofRecord(InfoPopupData{"Beacons", text}));
        popups->update(16);
        Engine::instance().frame(16);
        popups->hideDialog(popup);
        Engine::instance().frame(16);
    }
    core->dispose();
    Engine::instance().disposeAll();
}
BENCHMARK(openPopup)->Unit(benchmark::kMillisecond);

} // namespace
