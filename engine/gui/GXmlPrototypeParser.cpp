#include "engine/gui/GXmlPrototypeParser.h"
#include "engine/gui/GPrototype.h"
#include <algorithm>
#include <cstdlib>
#include <pugixml.hpp>
#include <stdexcept>

namespace {

constexpr int MAX_DEPTH = 200; // the reader and the prototypes' ends recurse

[[noreturn]] void fail(const std::string& file, int line, const char* reason) {
    throw std::runtime_error((file.empty() ? "prototype" : file) + ":" + std::to_string(line) + ": " + reason);
}

int lineOf(std::string_view xml, ptrdiff_t offset) {
    size_t end = std::min(xml.size(), size_t(std::max<ptrdiff_t>(offset, 0)));
    return 1 + int(std::count(xml.begin(), xml.begin() + ptrdiff_t(end), '\n'));
}

/// Into what is put together from several files an element brings its own place: <?from camp_part.xml:12?><element ..
void findSource(GPrototype& prototype, const pugi::xml_node& before) {
    if (before.type() != pugi::node_pi || before.name() != std::string_view("from")) return;
    std::string place = before.value();
    size_t colon = place.rfind(':');
    if (colon == std::string::npos) return;
    prototype.file = prototype.place() + " > " + place.substr(0, colon);
    prototype.line = std::atoi(place.c_str() + colon + 1);
}

Ref<GPrototype> read(const pugi::xml_node& node, std::string_view xml, const std::string& file, int depth = 1) {
    Ref<GPrototype> prototype = make<GPrototype>();
    prototype->name = node.name();
    prototype->text = node.text().get();
    prototype->file = file;
    prototype->line = lineOf(xml, node.offset_debug());
    findSource(*prototype, node.previous_sibling());
    if (depth > MAX_DEPTH) fail(prototype->file, prototype->line, "Too many elements within each other");
    for (const pugi::xml_attribute& attribute : node.attributes()) {
        std::string name = attribute.name(), state;
        size_t dot = name.find('.'); // visible.done="true": the value in the state "done"
        if (dot != std::string::npos) {
            state = name.substr(dot + 1);
            name.resize(dot);
        }
        prototype->properties.push_back({name, attribute.value(), state, prototype->line});
    }
    for (const pugi::xml_node& child : node.children())
        if (child.type() == pugi::node_element) prototype->children.push_back(read(child, xml, file, depth + 1));
    return prototype;
}

} // namespace

Ref<GPrototype> GXmlPrototypeParser::fromXml(std::string_view xml, const std::string& file) {
    pugi::xml_document document;
    pugi::xml_parse_result result =
        document.load_buffer(xml.data(), xml.size(), pugi::parse_default | pugi::parse_pi, pugi::encoding_utf8);
    pugi::xml_node first = document.document_element();
    if (!result || !first) fail(file, lineOf(xml, result.offset), result ? "No element found" : result.description());
    return read(first, xml, file);
}
