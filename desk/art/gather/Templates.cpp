#include "desk/art/gather/Templates.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "desk/art/FontPage.h"
#include "desk/art/Kit.h"
#include <cmath>
#include <filesystem>
#include <fstream>
#include <map>
#include <pugixml.hpp>
#include <sstream>
#include <stdexcept>
#include <vector>

namespace {

using Node = pugi::xml_node;

constexpr int FIXED_COLUMNS = 1, PREFERRED_SIZE = 2; // as `GridLayoutGroup` and `ContentSizeFitter` count them

struct Place {
    const char* name;
    double minX, minY, maxX, maxY, pivotX, pivotY; // y counts upwards here
};
constexpr Place PLACES[] = {
    {"center", .5, .5, .5, .5, .5, .5},   {"top", .5, 1, .5, 1, .5, 1},      {"bottom", .5, 0, .5, 0, .5, 0},
    {"left", 0, .5, 0, .5, 0, .5},        {"right", 1, .5, 1, .5, 1, .5},    {"top-left", 0, 1, 0, 1, 0, 1},
    {"top-right", 1, 1, 1, 1, 1, 1},      {"bottom-left", 0, 0, 0, 0, 0, 0}, {"bottom-right", 1, 0, 1, 0, 1, 0},
    {"fill", 0, 0, 1, 1, .5, .5},         {"across-top", 0, 1, 1, 1, .5, 1}, {"across", 0, .5, 1, .5, .5, .5},
    {"across-bottom", 0, 0, 1, 0, .5, 0}, {"down-left", 0, 0, 0, 1, 0, .5},  {"down", .5, 0, .5, 1, .5, .5},
    {"down-right", 1, 0, 1, 1, 1, .5}};

std::vector<double> numbers(const char* text, size_t count, const char* what) {
    std::istringstream words(text);
    std::vector<double> all;
    for (double number; words >> number;) all.push_back(number);
    if (all.size() == 1 && count > 1) all.resize(count, all[0]);
    if (all.size() != count)
        throw std::runtime_error(std::string(what) + "=\"" + text + "\" needs " + std::to_string(count) + " numbers");
    return all;
}

/// Writes one template. Each object has a number; its components' keys are their kind and that number.
class Writer {
public:
    explicit Writer(const std::string& folder) : _folder(folder) {}
    std::string write(Node root) {
        add(root, 0);
        // References may point to what follows, so all are told at the end.
        for (const Behaviour& behaviour : _behaviours) {
            if (behaviour.references.empty() && behaviour.lists.empty()) continue;
            _out << "o:cls_" << behaviour.id << "\n";
            for (const auto& [field, key] : behaviour.references) _out << "r|" << field << "|" << key << "\n";
            for (const auto& [field, keys] : behaviour.lists) {
                _out << (keys.front().starts_with("rt_") ? "ar|" : "a|") << field << "|";
                for (const std::string& key : keys) _out << key << "#";
                _out << "\n";
            }
        }
        return _out.str();
    }

private:
    struct Behaviour {
        int id;
        std::string name;
        std::map<std::string, std::string> references;
        std::map<std::string, std::vector<std::string>> lists;
    };

    /// Another template, in this place.
    void part(Node node, int parent) {
        pugi::xml_document document;
        std::string name = node.attribute("template").value();
        if (!document.load_file((_folder + "/" + name + ".xml").c_str()))
            throw std::runtime_error("template=\"" + name + "\" is no template");
        Node root = document.document_element();
        for (pugi::xml_attribute attribute : node.attributes()) {
            if (attribute.name() == std::string("template")) continue;
            root.remove_attribute(attribute.name());
            root.append_copy(attribute);
        }
        add(root, parent);
    }

    void add(Node node, int parent) {
        std::string tag = node.name();
        if (tag == "part") return part(node, parent);
        int id = ++_last;
        std::string key = std::to_string(id);
        _out << "o:go_" << key << "\n";
        if (parent) _out << "p:go_" << parent << "\n";
        if (node.attribute("hidden").as_bool()) flag("active", false);
        text("name", node.attribute("name").as_string(node.attribute("bind").as_string(tag.c_str())));
        place(node, key);
        std::string main = "rt_" + key;
        if (node.attribute("sprite")) {
            picture(node, key);
            main = "img_" + key;
        }
        if (tag == "text") {
            letters(node, key);
            main = "txt_" + key;
        }
        if (tag == "row") linear(node, "hlg_" + key);
        if (tag == "column") linear(node, "vlg_" + key);
        if (tag == "grid") grid(node, key);
        layoutElement(node, key);
        // A behaviour's own fields are bound by what is below it, its own element by the one above.
        size_t inner = _owners.empty() ? size_t(-1) : _owners.back();
        if (node.attribute("behaviour")) {
            behaviour(node, key);
            main = "cls_" + key;
            _behaviours.push_back({id, node.attribute("behaviour").value(), {}, {}});
        }
        if (tag == "button") main = "btn_" + key;
        if (tag == "list") main = "sw_" + key;
        if (tag == "slider") main = "sld_" + key;
        for (const auto& [attribute, target] : {std::pair("bind", main),
                                                {"bind.rect", "rt_" + key},
                                                {"bind.image", "img_" + key},
                                                {"bind.layout", (tag == "column" ? "vlg_"
                                                                 : tag == "grid" ? "glg_"
                                                                                 : "hlg_") +
                                                                    key}})
            if (node.attribute(attribute)) bind(node.attribute(attribute).value(), target, inner);
        if (node.attribute("behaviour")) _owners.push_back(_behaviours.size() - 1);
        if (tag == "button") button(node, id);
        else if (tag == "list") list(node, id);
        else if (tag == "slider") slider(node, id);
        if (tag != "list") addChildren(node, id);
        if (node.attribute("behaviour")) _owners.pop_back();
    }

    void addChildren(Node node, int parent) {
        for (Node child : node.children())
            for (int i = child.attribute("repeat").as_int(1); i > 0 && child.type() == pugi::node_element; --i)
                add(child, parent);
    }

    void text(const char* name, const std::string& value) { _out << "s|" << name << "|" << value << "\n"; }
    void number(const std::string& name, double value) { _out << "f|" << name << "|" << formatNumber(value) << "\n"; }
    void whole(const char* name, double value) {
        _out << "i|" << name << "|" << formatNumber(std::round(value)) << "\n";
    }
    void flag(const char* name, bool value) { _out << "b|" << name << "|" << (value ? "true" : "false") << "\n"; }
    void color(const std::string& hex) {
        if (hex.size() != 6) throw std::runtime_error("color=\"" + hex + "\" needs six digits");
        for (int i = 0; i < 3; ++i)
            number(std::string(1, "rgb"[i]),
                   std::round(std::stoi(hex.substr(size_t(i) * 2, 2), nullptr, 16) / 2.55) / 100);
    }

    void place(Node node, const std::string& key) {
        std::string at = node.attribute("at").as_string("center");
        const Place* found = nullptr;
        for (const Place& place : PLACES)
            if (at == place.name) found = &place;
        if (!found) throw std::runtime_error("at=\"" + at + "\" is no place");
        _out << "o:rt_" << key << "\n";
        for (const auto& [name, value] : {std::pair("anchorMinX", found->minX),
                                          {"anchorMinY", found->minY},
                                          {"anchorMaxX", found->maxX},
                                          {"anchorMaxY", found->maxY}})
            number(name, value);
        std::vector<double> pivot{found->pivotX, found->pivotY};
        if (node.attribute("pivot")) {
            pivot = numbers(node.attribute("pivot").value(), 2, "pivot");
            pivot[1] = 1 - pivot[1];
        }
        number("pivotX", pivot[0]);
        number("pivotY", pivot[1]);
        std::vector<double> size = numbers(node.attribute("size").as_string("0 0"), 2, "size"),
                            pos = numbers(node.attribute("pos").as_string("0 0"), 2, "pos");
        // left, top, right, bottom
        std::vector<double> insets = numbers(node.attribute("insets").as_string("0 0 0 0"), 4, "insets");
        bool wide = found->minX != found->maxX, high = found->minY != found->maxY;
        if (wide) number("offsetMinX", insets[0]), number("offsetMaxX", -insets[2]);
        else number("sizeDeltaX", size[0]), number("anchoredPositionX", pos[0]);
        if (high) number("offsetMinY", insets[3]), number("offsetMaxY", -insets[1]);
        else number("sizeDeltaY", size[1]), number("anchoredPositionY", -pos[1]);
        if (node.attribute("mask").as_bool()) flag("mask", true);
    }

    void picture(Node node, const std::string& key, const char* sprite = nullptr) {
        std::string name = sprite ? sprite : node.attribute("sprite").value();
        _out << "o:img_" << key << "\n";
        if (!name.empty()) text("sprite", name);
        if (Kit::Rims rims; Kit::getRims(name, rims)) {
            whole("rectW", rims.width);
            whole("rectH", rims.height);
            whole("borderX", rims.left);
            whole("borderW", rims.top);
            whole("borderZ", rims.right);
            whole("borderY", rims.bottom);
        } else if (node.attribute("tiled").as_bool()) flag("tiled", true);
        else if (!node.attribute("stretch").as_bool()) flag("preserveAspect", true);
        if (node.attribute("tint")) color(node.attribute("tint").value());
        if (node.attribute("alpha")) number("a", node.attribute("alpha").as_double());
        if (node.attribute("touch").as_bool(std::string(node.name()) == "button")) flag("raycastTarget", true);
    }

    void letters(Node node, const std::string& key) {
        bool outlined = node.attribute("outline").as_bool();
        _out << "o:txt_" << key << "\n";
        text("fontTexture", outlined ? "murro_typeface" : "oswald_bold");
        color(node.attribute("color").as_string(outlined ? "ffffff" : "6b4326"));
        _out << "d|alignment|" << node.attribute("align").as_string("Center") << "\n";
        // A size of 32 there draws at scale 1.
        auto sizeOf = [](double units) { return 32 * FontPage::scaleOf(units); };
        double size = numbers(node.attribute("font").as_string("40"), 1, "font")[0];
        whole("fontSize", sizeOf(size));
        // Texts come in several languages: each shrinks before it leaves its box.
        flag("enableAutoSizing", node.attribute("shrink").as_bool(true));
        whole("fontSizeMax", sizeOf(size));
        whole("fontSizeMin", sizeOf(std::min(size, 18.0)));
        flag("enableWordWrapping", node.attribute("wrap").as_bool());
        if (node.attribute("colors").as_bool()) flag("Color", true);
        text("text", replaceAll(trim(node.child_value()), "\n", " "));
        if (!node.attribute("key")) return;
        _out << "o:cls_" << key << "|TranslationBehaviour\n";
        text("LocaCode", node.attribute("key").value());
        flag("Translate", true);
        if (node.attribute("upper").as_bool()) flag("ToUpperCase", true);
    }

    void linear(Node node, const std::string& key) {
        _out << "o:" << key << "\n";
        number("spacing", node.attribute("spacing").as_double());
        if (node.attribute("scaled").as_bool()) flag("scaled", true);
        padding(node);
    }

    void padding(Node node) {
        std::vector<double> rims = numbers(node.attribute("padding").as_string("0 0 0 0"), 4, "padding");
        constexpr const char* SIDES[] = {"paddingLeft", "paddingTop", "paddingRight", "paddingBottom"};
        for (size_t i = 0; i < 4; ++i) number(SIDES[i], rims[i]);
        _out << "d|childAlignment|"
             << node.attribute("align").as_string(std::string(node.name()) == "row" ? "MiddleCenter" : "UpperCenter")
             << "\n";
    }

    void grid(Node node, const std::string& key) {
        _out << "o:glg_" << key << "\n";
        std::vector<double> cell = numbers(node.attribute("cell").as_string("100 100"), 2, "cell"),
                            spacing = numbers(node.attribute("spacing").as_string("0 0"), 2, "spacing");
        number("cellSizeX", cell[0]);
        number("cellSizeY", cell[1]);
        number("spacingX", spacing[0]);
        number("spacingY", spacing[1]);
        if (node.attribute("columns"))
            whole("constraint", FIXED_COLUMNS), whole("constraintCount", node.attribute("columns").as_int());
        padding(node);
    }

    void layoutElement(Node node, const std::string& key) {
        bool sized = node.attribute("preferred") || node.attribute("min") || node.attribute("flexible") ||
                     node.attribute("ignore-layout");
        if (sized) _out << "o:le_" << key << "\n";
        for (const char* kind : {"preferred", "min", "flexible"}) {
            if (!node.attribute(kind)) continue;
            std::vector<double> size = numbers(node.attribute(kind).value(), 2, kind);
            number(std::string(kind) + "Width", size[0]), number(std::string(kind) + "Height", size[1]);
            // Rows and columns go by the least size.
            if (kind == std::string("preferred") && !node.attribute("min"))
                number("minWidth", size[0]), number("minHeight", size[1]);
        }
        if (node.attribute("ignore-layout").as_bool()) flag("ignoreLayout", true);
        if (!node.attribute("fit")) return;
        std::string fit = node.attribute("fit").value();
        _out << "o:csf_" << key << "\n";
        if (fit != "height") whole("horizontalFit", PREFERRED_SIZE);
        if (fit != "width") whole("verticalFit", PREFERRED_SIZE);
    }

    /// Attributes in capitals are the behaviour's fields.
    void behaviour(Node node, const std::string& key) {
        _out << "o:cls_" << key << "|" << node.attribute("behaviour").value() << "\n";
        for (pugi::xml_attribute field : node.attributes()) {
            std::string name = field.name(), value = field.value();
            if (!isupper(name[0])) continue;
            if (value.starts_with("prefab:")) _out << "p|" << name << "|" << value.substr(7) << "\n";
            else if (value == "true" || value == "false") flag(name.c_str(), value == "true");
            else if (value.find_first_not_of("-0123456789") == std::string::npos)
                _out << "i|" << name << "|" << value << "\n";
            else if (value.find_first_not_of("-.0123456789") == std::string::npos)
                _out << "f|" << name << "|" << value << "\n";
            else text(name.c_str(), value);
        }
    }

    /// "Title", "Icons[]" for a list, "CardBehaviour.Title" for one further up.
    void bind(const std::string& fields, const std::string& target, size_t owner) {
        for (std::string field : split(fields, " ")) {
            size_t point = field.find('.');
            if (point != std::string::npos) {
                for (size_t above : _owners)
                    if (_behaviours[above].name == field.substr(0, point)) owner = above;
                field = field.substr(point + 1);
            }
            if (owner == size_t(-1)) throw std::runtime_error("bind=\"" + field + "\" has no behaviour above it");
            if (field.ends_with("[]")) _behaviours[owner].lists[field.substr(0, field.size() - 2)].push_back(target);
            else _behaviours[owner].references[field] = target;
        }
    }

    /// Its text is a part of its own, lifted a little: buttons stand on a lip.
    void button(Node node, int id) {
        std::string key = std::to_string(id);
        _out << "o:btn_" << key << "\nr|image|img_" << key << "\n";
        if (node.attribute("method")) {
            size_t owner = _owners.empty() ? size_t(-1) : _owners.back();
            std::string method = node.attribute("method").value();
            if (size_t point = method.find('.'); point != std::string::npos) {
                for (size_t above : _owners)
                    if (_behaviours[above].name == method.substr(0, point)) owner = above;
                method = method.substr(point + 1);
            }
            if (owner == size_t(-1)) throw std::runtime_error("method=\"" + method + "\" has no behaviour above it");
            _out << "r|controller|cls_" << _behaviours[owner].id << "\n";
            text("method", method);
        }
        std::string said = trim(node.child_value());
        if (said.empty() && !node.attribute("key") && !node.attribute("label")) return;
        std::string label = std::to_string(++_last);
        _out << "r|Text|txt_" << label << "\no:go_" << label << "\np:go_" << key << "\ns|name|label\n";
        pugi::xml_document box;
        Node text = box.append_child("text");
        text.append_attribute("at") = "fill";
        text.append_attribute("insets") = node.attribute("label").as_string("24 6 24 18");
        for (const char* name : {"font", "color", "align", "key", "upper"})
            if (node.attribute(name)) text.append_attribute(name) = node.attribute(name).value();
        if (!node.attribute("color")) text.append_attribute("outline") = "true";
        text.append_child(pugi::node_pcdata).set_value(said.c_str());
        place(text, label);
        letters(text, label);
    }

    /// A window, what moves behind it, and perhaps a bar beside it.
    void list(Node node, int id) {
        std::string key = std::to_string(id), window = std::to_string(++_last), content = std::to_string(++_last);
        bool horizontal = node.attribute("horizontal").as_bool();
        _out << "o:sw_" << key << "\nr|viewport|rt_" << window << "\nr|content|rt_" << content << "\n";
        flag("vertical", !horizontal), flag("horizontal", horizontal), flag("inertia", true);
        if (node.attribute("clamped").as_bool()) flag("clampedMovement", true);
        std::string bar;
        if (node.attribute("bar").as_bool()) {
            bar = std::to_string(++_last);
            _out << "r|VerticalScrollbar|cls_" << bar << "\n";
        }
        pugi::xml_document box;
        Node fill = box.append_child("object");
        fill.append_attribute("at") = "fill";
        _out << "o:go_" << window << "\np:go_" << key << "\ns|name|window\n";
        place(fill, window);
        _out << "o:go_" << content << "\np:go_" << window << "\ns|name|content\no:rt_" << content << "\n";
        // as high as its window, for long lists place their items in it
        if (horizontal) {
            Node strip = box.append_child("object");
            strip.append_attribute("at") = "down-left";
            place(strip, content);
        }
        linear(node, (horizontal ? "hlg_" : "vlg_") + content);
        addChildren(node, std::stoi(content));
        if (bar.empty()) return;
        Node rail = box.append_child("object");
        for (const auto& [name, value] : {std::pair("at", "down-right"), {"size", "24 0"}, {"pos", "34 0"}})
            rail.append_attribute(name) = value;
        _out << "o:go_" << bar << "\np:go_" << key << "\ns|name|bar\n";
        place(rail, bar);
        picture(rail, bar, "bar_bg");
        std::string handle = std::to_string(++_last);
        _out << "o:cls_" << bar << "|ScrollBar\nr|Handle|rt_" << handle << "\no:go_" << handle << "\np:go_" << bar
             << "\ns|name|handle\n";
        place(fill, handle);
        picture(fill, handle, "bar_gold");
    }

    void slider(Node node, int id) {
        std::string key = std::to_string(id), fill = std::to_string(++_last), knob = std::to_string(++_last),
                    control = key;
        pugi::xml_document box;
        Node part = box.append_child("object");
        _out << "o:go_" << fill << "\np:go_" << key << "\ns|name|fill\n";
        part.append_attribute("at") = "bottom-left";
        place(part, fill);
        picture(part, fill, node.attribute("fill").as_string("bar_green"));
        _out << "o:go_" << knob << "\np:go_" << key << "\ns|name|knob\n";
        part.append_attribute("size") = "60 0";
        place(part, knob);
        if (node.attribute("knob").as_bool(true)) picture(part, knob, "slider_knob");
        _out << "o:go_" << key << "\no:sld_" << control << "\nr|fillRect|rt_" << fill << "\nr|handleRect|rt_" << knob
             << "\n";
        number("maxValue", node.attribute("max").as_double(1));
        if (node.attribute("whole").as_bool()) flag("wholeNumbers", true);
    }

    std::string _folder; // of the templates
    std::ostringstream _out;
    std::vector<Behaviour> _behaviours;
    std::vector<size_t> _owners; // behaviours above, the nearest last
    int _last = 0;
};

} // namespace

void Templates::convert(const std::string& from, const std::string& to) {
    if (!std::filesystem::exists(from)) return;
    std::filesystem::create_directories(to);
    for (const auto& entry : std::filesystem::directory_iterator(from)) {
        if (entry.path().extension() != ".xml") continue;
        try {
            pugi::xml_document document;
            pugi::xml_parse_result result = document.load_file(entry.path().c_str());
            if (!result)
                throw std::runtime_error(std::string(result.description()) + " at letter " +
                                         std::to_string(result.offset));
            std::ofstream(to + "/" + entry.path().stem().string() + ".txt")
                << Writer(from).write(document.document_element());
        } catch (const std::exception& error) {
            throw std::runtime_error(entry.path().string() + ": " + error.what());
        }
    }
}
