#include "desk/art/gather/Prototypes.h"
#include "base/Text.h"
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <pugixml.hpp>
#include <sstream>
#include <stdexcept>
#include <vector>

namespace fs = std::filesystem;

namespace {

using Node = pugi::xml_node;

std::string read(const fs::path& path) {
    std::ifstream file(path);
    std::ostringstream text;
    text << file.rdbuf();
    return text.str();
}

/// "camp_upper/camp_part.xml:12"
std::string placeOf(const std::string& file, const std::string& text, ptrdiff_t at) {
    return file + ":" + std::to_string(1 + std::count(text.begin(), text.begin() + at, '\n'));
}

void parse(pugi::xml_document& document, const std::string& file, const std::string& text) {
    if (pugi::xml_parse_result result = document.load_string(text.c_str(), pugi::parse_default | pugi::parse_pi);
        !result)
        throw std::runtime_error(placeOf(file, text, result.offset) + ": " + result.description());
}

void collect(Node node, std::vector<Node>& parts) {
    for (Node child : node.children()) {
        if (child.attribute("prototype") && child.name() == std::string("part")) parts.push_back(child);
        collect(child, parts);
    }
}

/// Before each element stands where it is written: messages and the script word `tree` name that line.
void tellSources(Node parent, const std::string& file, const std::string& text) {
    for (Node element : parent.children()) {
        if (element.type() != pugi::node_element) continue;
        std::string place = placeOf(file, text, element.offset_debug());
        Node source = element.previous_sibling();
        if (source.type() == pugi::node_pi) place += std::string(" > ") + source.value(); // of a part in this one
        else source = parent.insert_child_before(pugi::node_pi, element);
        source.set_name("from");
        source.set_value(place.c_str());
        tellSources(element, file, text);
    }
}

std::string fillIn(const std::string& folder, const std::string& file, std::string text);

/// "{n}" in it is the attribute `n`. All others stand instead of its own ones.
std::string write(const std::string& folder, Node use, const std::string& place) {
    std::string name = use.attribute("prototype").value(), file = name + "_part.xml";
    if (!fs::exists(folder + "/" + file)) throw std::runtime_error(place + ": there is no " + file);
    std::string text = read(folder + "/" + file);
    std::vector<pugi::xml_attribute> own;
    for (pugi::xml_attribute attribute : use.attributes()) {
        std::string blank = "{" + std::string(attribute.name()) + "}";
        if (contains(text, blank)) text = replaceAll(text, blank, attribute.value());
        else if (attribute.name() != std::string("prototype")) own.push_back(attribute);
    }
    if (size_t blank = text.find('{'); blank != std::string::npos)
        throw std::runtime_error(place + ": " + name + " isn't told " +
                                 text.substr(blank, text.find('}', blank) + 1 - blank));
    text = fillIn(folder, file, text);
    pugi::xml_document document;
    parse(document, file, text);
    Node root = document.document_element();
    bool isGroup = root.name() == std::string("parts");
    if (isGroup && !own.empty())
        throw std::runtime_error(place + ": " + name + " has no use for " + own.front().name());
    for (pugi::xml_attribute attribute : own) {
        root.remove_attribute(attribute.name());
        root.append_copy(attribute);
    }
    Node whole = isGroup ? root : document;
    tellSources(whole, file, text);
    std::ostringstream out;
    for (Node child : whole.children()) child.print(out, "", pugi::format_raw);
    return out.str();
}

/// What a part has in it stands on the line that names it, so that all others keep their lines.
std::string fillIn(const std::string& folder, const std::string& file, std::string text) {
    pugi::xml_document document;
    parse(document, file, text);
    std::vector<Node> parts;
    collect(document, parts);
    std::ranges::reverse(parts);
    for (Node part : parts) {
        size_t begin = size_t(part.offset_debug()) - 1, end = text.find('>', begin) + 1; // of its name
        std::string place = placeOf(file, text, part.offset_debug()), use = text.substr(begin, end - begin);
        if (!use.ends_with("/>")) throw std::runtime_error(place + ": a part has nothing in it, and ends with />");
        std::string lines(size_t(std::ranges::count(use, '\n')), '\n');
        text.replace(begin, use.size(), write(folder, part, place) + lines);
    }
    return text;
}

} // namespace

void Prototypes::fill(const std::string& folder) {
    std::vector<fs::path> parts;
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
        if (entry.path().string().ends_with("_part.xml")) parts.push_back(entry.path());
        if (!entry.path().string().ends_with("_prototype.xml")) continue;
        std::string text = read(entry.path());
        if (!contains(text, "<part ")) continue;
        text = fillIn(folder, entry.path().lexically_relative(folder).string(), text);
        std::ofstream(entry.path()) << text;
    }
    for (const fs::path& part : parts) fs::remove(part);
}
