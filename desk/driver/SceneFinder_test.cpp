#include "desk/driver/SceneFinder.h"
#include "engine/Engine.h"
#include "engine/components/GCameraController.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUIFontSkin.h"
#include "engine/node/GNode.h"
#include <gtest/gtest.h>

namespace {

GUIElement* add(GUIElement* parent, const std::string& name, const std::string& text = "") {
    Ref<GUIElement> element = make<GUIElement>(text.empty() ? nullptr : make<GUIFontSkin>());
    element->setName(name);
    if (!text.empty()) element->setModel(text);
    parent->addChild(element);
    return element;
}

GUIElement* addCard(GUIElement* list, const std::string& text) {
    GUIElement* card = add(list, "card");
    add(add(card, "top"), "title", text);
    add(add(card, "price"), "button", "Buy");
    return card;
}

} // namespace

TEST(SceneFinder, FindsWhatStandsWithAText) {
    Engine::instance().resize(0, 0, 1000, 500);
    for (int i = 0; i < 2; ++i) { // what has no group is drawn by both
        GCameraController* camera = GNode::createWithComponent<GCameraController>();
        camera->setViewport(1000, 500);
        Engine::instance().root()->addChild(camera->getNode());
    }
    GUI* gui = GNode::createWithComponent<GUI>();
    Engine::instance().root()->addChild(gui->getNode());
    GUIElement* list = add(gui->getRoot(), "list");
    GUIElement* swing = addCard(list, "Swing");
    GUIElement* hammock = addCard(list, "Hammock");
    GUIElement* way = addCard(list, "-> a->b");
    addCard(list, "Hammock")->setVisible(false);
    GUIElement* offers = add(gui->getRoot(), "offers");
    addCard(offers, "Tent")->getChildAt(1)->setVisible(false); // sold out
    GUIElement* barrel = addCard(offers, "Barrel");
    add(gui->getRoot(), "title", "Hammock"); // lies on top, with no card of its own
    add(gui->getRoot(), "title", "Shop");

    struct Case {
        std::string what;
        GUIElement* card; // that it lies in
    };
    for (const Case& c : {Case{"\"Hammock\"->button", hammock},
                          {"\"Swing\"->button", swing},
                          {"\"Swing\"->price->button", swing},
                          {"\"Swing\"->\"Buy\"", swing},
                          {"\"-> a->b\"", way},
                          {"\"-> a->b\"->button", way},
                          {"\"Swing\"->list->button", swing},
                          {"\"Barrel\"->button", barrel},
                          {"\"Tent\"->button", nullptr},
                          {"\"Tent\"->\"Buy\"", nullptr},
                          {"\"Shop\"->button", nullptr},
                          {"\"Swing\"->nothing", nullptr},
                          {"\"Nothing\"->button", nullptr}}) {
        auto found = SceneFinder::find(c.what);
        GUIElement* card = found ? found->element : nullptr;
        while (card && card->getName() != "card") card = card->getParent();
        EXPECT_EQ(card, c.card) << c.what;
    }
    Engine::instance().disposeAll();
}
