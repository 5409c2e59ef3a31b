#include "base/Register.h"
#include "engine/Engine.h"
#include "engine/node/GNode.h"
#include "game/Core.h"
#include "game/backend/storage/EmbeddedData.h"
#include "game/screens/PopupManager.h"
#include "game/screens/popups/LoadingPopup.h"
#include "game/screens/popups/WarningPopup.h"
#include "game/screens/templates/HostPopup.h"
#include "host/wrapper/HostEngineWrapper.h"
#include <gtest/gtest.h>

namespace {

std::string events;

class TestPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override {
        AbstractPopup::setup(core, dialogData);
        _name = dialogData["name"].toText();
    }
    void show_protected() override {
        events += "+" + _name;
        AbstractPopup::show_protected();
    }
    void hide() override {
        AbstractPopup::hide();
        events += "-" + _name;
    }
    bool goBack() override {
        if (!page) return false;
        events += "<" + std::to_string(--page);
        return true;
    }
    int page = 0;
};
const Register<TestPopup, AbstractPopup> registered("TestPopup");

class TestPopupBehaviour : public HostPopupBehaviour {
public:
    void Show() override {
        HostPopupBehaviour::Show();
        events += "+" + _openProperties["name"].toText();
    }
    void Hide() override {
        HostPopupBehaviour::Hide();
        events += "-" + _openProperties["name"].toText();
    }
    void Update2PerSecond() override { events += "."; }
    bool CanClose() const override { return mayClose; }
    bool mayClose = false;
};
const Register<TestPopupBehaviour, HostPopupBehaviour> behaviour("TestPopupBehaviour");

struct PopupQueue : testing::Test {
    Ref<Core> core = make<Core>();
    PopupManager* popups = GNode::createWithComponent<PopupManager>();
    PopupQueue() {
        events.clear();
        for (const char* file : {"assets/popups/popup_skins.xml", "assets/popups/warning_popup_prototype.xml",
                                 "assets/popups/loading_popup_prototype.xml"}) {
            Resource resource;
            resource.bytes = "<element><element name=\"text\"/><element name=\"load_info_txt\"/></element>";
            if (std::string(file).ends_with("skins.xml")) resource.bytes = "<skins/>";
            EmbeddedData::instance()->addData(file, resource);
        }
        Engine::instance().root()->addChild(popups->getNode());
        popups->setup(core);
    }
    ~PopupQueue() override {
        core->dispose();
        Engine::instance().disposeAll();
    }
    AbstractPopup* open(const char* name, const PopupOptions& options = {}) {
        return popups->showDialog<TestPopup>(Dynamic::object({{"name", name}}), options);
    }
    void pass(double seconds) {
        for (int i = 0; i < seconds * 50; ++i) {
            Engine::instance().frame(20);
            popups->update(20);
        }
    }
    void back() {
        popups->onSystemBackButton();
        pass(0.1);
    }
};

TEST_F(PopupQueue, TakeTurnsByTheirNames) {
    open("Unlisted");
    open("LevelupPopup");
    open("QuestPopup");
    open("Other");
    EXPECT_EQ(events, "");
    pass(0.1);
    for (int i = 0; i < 5; ++i) back();
    EXPECT_EQ(events, "+QuestPopup-QuestPopup+LevelupPopup-LevelupPopup+Unlisted-Unlisted+Other-Other");
    EXPECT_FALSE(popups->isVisiblePopup());
}

TEST_F(PopupQueue, ThoseOnTopComeAtOnceAndThoseKeptThereStayInFront) {
    open("Below");
    pass(0.1);
    AbstractPopup* kept = open("Kept", {.alwaysOnTop = true});
    kept->keepOnTop = true;
    open("Later", {.alwaysOnTop = true});
    pass(0.1);
    EXPECT_EQ(events, "+Below+Kept+Later");
    GNode* node = popups->getNode();
    EXPECT_EQ(node->getChildAt(node->getChildCount() - 1), kept->getNode());
    back();
    EXPECT_EQ(events, "+Below+Kept+Later-Kept");
}

TEST_F(PopupQueue, TheBackKeyClosesTheOneInFront) {
    open("Below");
    pass(0.1);
    open("Above", {.alwaysOnTop = true});
    pass(0.1);
    back();
    EXPECT_EQ(events, "+Below+Above-Above");
}

TEST_F(PopupQueue, TheBackKeyLeadsToThePageBeforeAndTheCrossAway) {
    for (bool isCross : {false, true}) {
        auto* pages = static_cast<TestPopup*>(open("Pages"));
        pages->page = 1;
        pass(0.1);
        if (isCross) pages->close();
        else back();
        events += isCross ? "" : " ";
        back();
    }
    EXPECT_EQ(events, "+Pages<0 -Pages+Pages-Pages");
}

TEST_F(PopupQueue, WhoShallLookFirstSeesTheNextOneLater) {
    popups->letSee(1); // nobody waits
    pass(0.1);
    open("His own");
    pass(0.1);
    EXPECT_EQ(events, "+His own");
    open("Quest");
    popups->letSee(1);
    back();
    AbstractPopup* question = open("Question", {.alwaysOnTop = true});
    pass(0.5);
    EXPECT_EQ(events, "+His own-His own+Question");
    pass(0.5);
    EXPECT_EQ(events, "+His own-His own+Question+Quest");
    EXPECT_EQ(popups->getFrontPopup(), question);
    EXPECT_FALSE(open("Next", {.multiInstance = false}));
}

TEST_F(PopupQueue, AWarningCallsBackOnceHoweverItCloses) {
    int called = 0;
    auto* warning = popups->showDialog<WarningPopup>(
        Dynamic::object({{"text", "Oh!"}, {"callback", bind([&] {
                                               ++called;
                                               popups->hideAllDialogs(); // as a restart does
                                               open("After");
                                           })}}));
    pass(0.1);
    Ref<AbstractPopup> held = warning;
    back();
    popups->hideDialog(held); // tapped twice
    EXPECT_EQ(called, 1);
    pass(0.1);
    EXPECT_EQ(events, "+After");
    popups->getNode()->dispose();
    EXPECT_EQ(events, "+After-After");
}

TEST_F(PopupQueue, TheLoadingPopupStaysAndLetsItsOpenerGoOn) {
    std::string told;
    LoadingPopup::onShownChanged().add(bind([&](bool shown) { told += shown ? "shown " : "gone "; }));
    auto* loading = popups->showDialog<LoadingPopup>(
        Dynamic::object(
            {{"callback", bind([&](const Dynamic& params) { told += params.toText(); })}, {"callbackParams", "go "}}),
        {.alwaysOnTop = true});
    pass(0.1);
    back();
    popups->hideAllDialogs(); // it isn't theirs to close: a screen is coming behind it
    EXPECT_EQ(told, "shown go ");
    LoadingPopup::setLoadingText("7 %");
    popups->hideDialog(loading);
    pass(0.1);
    EXPECT_EQ(told, "shown go gone ");
    LoadingPopup::setLoadingText("8 %");
    LoadingPopup::onShownChanged().removeAll();
}

TEST_F(PopupQueue, TemplatesTakeTheirTurnToo) {
    HostEngineWrapper::Initialize();
    HostEngineWrapper::SetPrefabSource(
        [](const std::string& name) { return name == "Broken" ? "" : "o:go_1\no:rt_1\no:cls_1|TestPopupBehaviour\n"; });
    Popups::customWrapperFactories().erase("GemsPopupPrefab"); // no pictures of its own here
    popups->showDialogByPopupId("Broken");
    popups->showDialogByPopupId("GemsPopupPrefab", Dynamic::object({{"name", "gems"}}));
    popups->showDialogByPopupId("GemsPopupPrefab", Dynamic::object({{"name", "again"}})); // tapped twice
    open("LevelupPopup");
    pass(0.6);
    EXPECT_EQ(events, ".+gems.");
    back();
    EXPECT_EQ(events, ".+gems."); // it wants to stay
    static_cast<TestPopupBehaviour*>(popups->getDialogByPopupId("GemsPopupPrefab"))->mayClose = true;
    back();
    EXPECT_EQ(events, ".+gems.-gems+LevelupPopup");
    HostEngineWrapper::SetPrefabSource({});
    HostEngineWrapper::Dispose();
}

} // namespace
