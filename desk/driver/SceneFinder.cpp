#include "desk/driver/SceneFinder.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "engine/Engine.h"
#include "engine/components/GCameraController.h"
#include "engine/components/GRenderable.h"
#include "engine/components/GText.h"
#include "engine/gui/GPrototype.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUIFontSkin.h"
#include "engine/gui/GUITextureSkin.h"
#include "engine/node/GNode.h"
#include <algorithm>
#include <functional>
#include <iterator>

namespace {

using Found = SceneFinder::Found;

void place(Found& found, const GCameraController& camera, double left, double top, double right, double bottom) {
    GPoint from = camera.worldToScreen(left, top), to = camera.worldToScreen(right, bottom);
    found.middle = {(from.x + to.x) / 2, (from.y + to.y) / 2};
    found.width = to.x - from.x;
    found.height = to.y - from.y;
    found.onScreen = Engine::instance().getStageViewRect().contains(found.middle.x, found.middle.y);
}

/// The first node that draws something large enough to be touched: itself or one of its children.
GNode* findDrawn(GNode& node, GRectangle& bounds) {
    GRenderable* drawn = node.getComponent<GRenderable>();
    if (drawn && drawn->getBounds(bounds) && bounds.width > 1) return &node;
    for (int i = 0; i < node.getChildCount(); ++i)
        if (GNode* found = findDrawn(*node.getChildAt(i), bounds)) return found;
    return nullptr;
}

/// As it reads: few who write a script know which blanks hold words together.
std::string withPlainBlanks(const std::string& text) { return replaceAll(text, "\u00A0", " "); }

std::string shownText(const GUIElement& element) {
    auto* skin = dynamic_cast<GUIFontSkin*>(element.getSkin());
    return skin ? withPlainBlanks(skin->getTextRenderer().getText()) : "";
}

std::string shownText(const GText* label) { return label ? withPlainBlanks(label->getText()) : ""; }

/// The line that describes it; of what can be tapped also its state, and whether it is grey or deaf.
std::string whyItLooksSo(GUIElement& element) {
    Ref<GPrototype> prototype = element.getPrototype();
    std::string place = prototype ? ", " + prototype->place() : "";
    if (!element.hasMouseListeners()) return place;
    auto* skin = dynamic_cast<GUITextureSkin*>(element.getSkin());
    return (element.getState().empty() ? "" : ", state " + element.getState()) +
           (skin && skin->getFilter() ? ", grey" : "") + (element.isMouseEnabled() ? "" : ", deaf") + place;
}

/// All visible elements, in the order of their drawing.
void walk(GUIElement& element, const std::function<void(GUIElement&, int)>& visit, int depth = 0) {
    if (!element.isVisible() || element.getAlpha() <= 0) return;
    visit(element, depth);
    for (int i = 0; i < element.getChildCount(); ++i) walk(*element.getChildAt(i), visit, depth + 1);
}

/// All visible nodes that a camera draws.
void walk(GNode& node, const GCameraController& camera, int group, const std::function<void(GNode&)>& visit) {
    if (!node.isVisible() || !node.isActive()) return;
    if (node.getCameraGroup()) group = node.getCameraGroup();
    if (!group || group & camera.getContextCamera().mask) visit(node);
    for (int i = 0; i < node.getChildCount(); ++i) walk(*node.getChildAt(i), camera, group, visit);
}

void eachNode(const std::function<void(GNode&, GCameraController&)>& visit) {
    for (GCameraController* camera : Engine::instance().getCameras()) {
        GNode* place = camera->getNode();
        if (place && place->isVisible() && place->isActive())
            walk(*Engine::instance().root(), *camera, 0, [&](GNode& node) { visit(node, *camera); });
    }
}

/// Whether an element answers to a name, or to a path whose earlier names stand above it.
bool isNamed(const GUIElement& element, const std::vector<std::string>& path) {
    if (element.getName() != path.back()) return false;
    const GUIElement* above = element.getParent();
    for (size_t i = path.size() - 1; i-- > 0; above = above->getParent()) {
        while (above && above->getName() != path[i]) above = above->getParent();
        if (!above) return false;
    }
    return true;
}

/// What a script means by a name, a path of names or a text in quotes.
struct Meaning {
    explicit Meaning(const std::string& what) : isText(what.size() > 1 && what.front() == '"') {
        if (isText) text = withPlainBlanks(what.substr(1, what.size() - 2));
        else path = split(what, "->");
    }
    bool fits(const GUIElement& element) const {
        return isText ? contains(shownText(element), text) : isNamed(element, path);
    }
    /// Hidden ones, too.
    bool isIn(const GUIElement& around) const {
        if (fits(around)) return true;
        for (int i = 0; i < around.getChildCount(); ++i)
            if (isIn(*around.getChildAt(i))) return true;
        return false;
    }
    bool isText;
    std::string text;
    std::vector<std::string> path;
};

/// Those that stand with one of the texts: no other does in the smallest element around both. A title stands with none
/// of its cards, and a card that hides its button doesn't mean the next one's.
std::vector<Found> besides(const std::vector<Found>& texts, const std::vector<Found>& all, const Meaning& meaning) {
    std::vector<Found> found;
    for (const Found& text : texts) {
        GUIElement* around = text.element;
        while (around && !meaning.isIn(*around)) around = around->getParent();
        if (!around) continue;
        std::vector<Found> with;
        std::ranges::copy_if(all, std::back_inserter(with), [around](const Found& one) {
            GUIElement* above = one.element;
            while (above && above != around) above = above->getParent();
            return above;
        });
        if (std::ranges::all_of(with, [&with](const Found& one) { return one.element == with[0].element; }))
            std::ranges::copy(with, std::back_inserter(found)); // more than once where several cameras draw it
    }
    return found;
}

/// All that is meant, in the order of its drawing.
std::vector<Found> findAll(const std::string& what) {
    if (size_t end = what.starts_with('"') ? what.find("\"->", 1) : std::string::npos; end != std::string::npos) {
        std::string beside = what.substr(end + 3);
        return besides(findAll(what.substr(0, end + 1)), findAll(beside), Meaning(beside));
    }
    Meaning meaning(what);
    std::vector<Found> all;
    eachNode([&](GNode& node, GCameraController& camera) {
        if (GUI* gui = node.getComponent<GUI>()) {
            walk(*gui->getRoot(), [&](GUIElement& element, int) {
                if (!meaning.fits(element)) return;
                Found found;
                found.element = &element;
                place(found, camera, element.getWorldLeft(), element.getWorldTop(), element.getWorldRight(),
                      element.getWorldBottom());
                all.push_back(found);
            });
        }
        GText* label = meaning.isText ? node.getComponent<GText>() : nullptr;
        if (meaning.isText ? !label || !contains(shownText(label), meaning.text) : node.getName() != what) return;
        Found found;
        found.node = &node;
        GRectangle bounds;
        GNode* drawn = findDrawn(node, bounds);
        if (!drawn) drawn = &node, bounds = {};
        double x = drawn->getWorldX(), y = drawn->getWorldY();
        place(found, camera, x + bounds.left() * drawn->getWorldScaleX(), y + bounds.top() * drawn->getWorldScaleY(),
              x + bounds.right() * drawn->getWorldScaleX(), y + bounds.bottom() * drawn->getWorldScaleY());
        all.push_back(found);
    });
    return all;
}

} // namespace

std::optional<Found> SceneFinder::find(const std::string& what) {
    std::optional<Found> best;
    for (const Found& found : findAll(what))
        if (!best || found.onScreen || !best->onScreen) best = found; // later ones lie on top
    return best;
}

std::vector<std::pair<std::string, GPoint>> SceneFinder::touchables() {
    std::vector<std::pair<std::string, GPoint>> all;
    eachNode([&all](GNode& node, GCameraController& camera) {
        if (GUI* gui = node.getComponent<GUI>())
            walk(*gui->getRoot(), [&](GUIElement& element, int) {
                Found found;
                place(found, camera, element.getWorldLeft(), element.getWorldTop(), element.getWorldRight(),
                      element.getWorldBottom());
                if (!element.isMouseEnabled() || !element.hasMouseListeners() || !found.onScreen) return;
                GUIElement* above = element.getParent();
                while (above && above->getName().empty()) above = above->getParent();
                all.emplace_back((above ? above->getName() + "->" : "") + element.getName(), found.middle);
            });
    });
    return all;
}

std::string SceneFinder::textOf(const Found& found) {
    if (found.node) return shownText(found.node->getComponent<GText>());
    std::string text;
    walk(*found.element, [&text](GUIElement& element, int) {
        if (text.empty()) text = shownText(element);
    });
    return text;
}

std::string SceneFinder::describe() {
    std::string text;
    eachNode([&text](GNode& node, GCameraController& camera) {
        GUI* gui = node.getComponent<GUI>();
        if (!gui) {
            GText* label = node.getComponent<GText>();
            std::string said = shownText(label).empty() ? "" : " \"" + shownText(label) + "\"";
            if (node.getComponent<GRenderable>() && (!node.getName().empty() || !said.empty()))
                text += "node " + node.getName() + said + " at " + formatNumber(roundHalfUp(node.getWorldX())) + "," +
                        formatNumber(roundHalfUp(node.getWorldY())) + "\n";
            return;
        }
        text +=
            "gui of node \"" + node.getName() + "\", cameras " + formatNumber(camera.getContextCamera().mask) + "\n";
        walk(*gui->getRoot(), [&](GUIElement& element, int depth) {
            std::string shown = shownText(element);
            if (element.getName().empty() && shown.empty()) return;
            Found found;
            place(found, camera, element.getWorldLeft(), element.getWorldTop(), element.getWorldRight(),
                  element.getWorldBottom());
            text += std::string(size_t(depth) * 2 + 2, ' ') + element.getName() +
                    (shown.empty() ? "" : " \"" + shown + "\"") + " at " + formatNumber(roundHalfUp(found.middle.x)) +
                    "," + formatNumber(roundHalfUp(found.middle.y)) + " size " +
                    formatNumber(roundHalfUp(found.width)) + "x" + formatNumber(roundHalfUp(found.height)) +
                    whyItLooksSo(element) + "\n";
        });
    });
    return text;
}
