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
    if (!file) throw std::runtime_error("there is no " + path.string());
    std::ostringstream text;
    text << file.rdbuf();
    return text.str();
}

void parse(pugi::xml_document& document, const std::string& text) {
    if (pugi::xml_parse_result result = document.load_string(text.c_str()); !result)
        throw std::runtime_error(std::string(result.description()) + " at letter " + std::to_string(result.offset));
}

void collect(Node node, std::vector<Node>& parts) {
    for (Node child : node.children()) {
        if (child.attribute("prototype") && child.name() == std::string("part")) parts.push_back(child);
        collect(child, parts);
    }
}

std::string fillIn(const std::string& folder, std::string text);

/// "{n}" in it is the attribute `n`. All others stand instead of its own ones.
std::string write(const std::string& folder, Node use) {
    std::string name = use.attribute("prototype").value(), text = read(folder + "/" + name + "_part.xml");
    std::vector<pugi::xml_attribute> own;
    for (pugi::xml_attribute attribute : use.attributes()) {
        std::string blank = "{" + std::string(attribute.name()) + "}";
        if (contains(text, blank)) text = replaceAll(text, blank, attribute.value());
        else if (attribute.name() != std::string("prototype")) own.push_back(attribute);
    }
    if (size_t blank = text.find('{'); blank != std::string::npos)
        throw std::runtime_error(name + " isn't told " + text.substr(blank, text.find('}', blank) + 1 - blank));
    pugi::xml_document document;
    parse(document, fillIn(folder, text));
    Node root = document.document_element();
    bool isGroup = root.name() == std::string("parts");
    if (isGroup && !own.empty()) throw std::runtime_error(name + " has no use for " + own.front().name());
    for (pugi::xml_attribute attribute : own) {
        root.remove_attribute(attribute.name());
        root.append_copy(attribute);
    }
    std::ostringstream out;
    if (!isGroup) root.print(out, "", pugi::format_raw);
    else
        for (Node child : root.children()) child.print(out, "", pugi::format_raw);
    return out.str();
}

/// What a part has in it stands on the line that names it: messages tell the lines of the written file.
std::string fillIn(const std::string& folder, std::string text) {
    pugi::xml_document document;
    parse(document, text);
    std::vector<Node> parts;
    collect(document, parts);
    std::ranges::reverse(parts);
    for (Node part : parts) {
        size_t begin = size_t(part.offset_debug()) - 1; // of its name
        text.replace(begin, text.find("/>", begin) + 2 - begin, write(folder, part));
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
        try {
            text = fillIn(folder, text);
        } catch (const std::exception& error) {
            throw std::runtime_error(entry.path().string() + ": " + error.what());
        }
        std::ofstream(entry.path()) << text;
    }
    for (const fs::path& part : parts) fs::remove(part);
}
