/*
 * Reads a clip document from JSON into a ClipStructureData and remembers it by name. The parts are
 * read in a fixed order: slots give symbols their draw index, symbols give skins and timelines
 * their index, and skins supply the setup pictures. Lengths and positions are multiplied by scale,
 * while angles, scale factors and times are taken as they are. Missing required parts and
 * unresolved parents or skin entries throw, and a document is remembered only after all of it was
 * read.
 */
#include "engine/components/clip/ClipStructureParser.h"
#include "engine/components/clip/ClipReport.h"
#include "engine/components/clip/Exception.h"
#include "engine/components/clip/GClipConfig.h"
#include "engine/components/clip/JsonNode.h"
#include "engine/components/clip/animation/AttachmentTimeline.h"
#include "engine/components/clip/animation/FlipXTimeline.h"
#include "engine/components/clip/animation/GAlphaTimeline.h"
#include "engine/components/clip/animation/GHideTimeline.h"
#include "engine/components/clip/animation/RotateTimeline.h"
#include "engine/components/clip/animation/ScaleTimeline.h"
#include <algorithm>

ClipStructureParser::KnownStructures& ClipStructureParser::getKnownStructures() {
    // Created on the first call, so using it doesn't depend on the order in which static objects
    // are set up.
    static KnownStructures knownStructures;
    return knownStructures;
}

static Dynamic required(const Dynamic& node, const std::string& key) {
    Dynamic member = node[key];
    // An explicit null counts as missing, but an empty list or object passes.
    if (member.isNull()) throw Exception("The clip document has no \"" + key + "\".");
    return member;
}

Ref<ClipStructureData> ClipStructureParser::readStructureData(const std::optional<std::string_view>& text,
                                                              const std::string& name) {
    if (!text) throw Exception("object cannot be null.");
    // A known name wins over the text: the earlier data comes back and the new text isn't even
    // parsed.
    if (auto known = getKnownStructures().find(name); known != getKnownStructures().end()) return known->second;

    std::optional<Dynamic> parsed = JsonNode::parse(*text);
    if (!parsed)
        ClipReport::warning("ClipStructureParser.readStructureData",
                            "Failed parse on: " + std::string(*text) + " id: " + name);
    // After a failed parse the reading goes on with an empty root, so the warning is followed by
    // the exception for the missing "slots".
    Dynamic root = parsed.value_or(Dynamic());
    Ref<ClipStructureData> data = make<ClipStructureData>();
    data->name = name;
    data->attachmentLoader = attachmentLoader;
    readHead(root, *data);

    SlotMap slots;
    // A slot's position in the document becomes its draw index, so the third slot gets 2. If a
    // slot name occurs twice, the later entry replaces the earlier one.
    int index = 0;
    for (const Dynamic& slot : required(root, "slots").items())
        slots[slot["name"].toText()] = {slot["bone"].toText(), index++};
    readSymbols(root, slots, *data);
    readSkins(root, slots, *data);
    readSlotAttachments(root, *data);
    Dynamic animations = required(root, "animations");
    for (const std::string& key : animations.keys()) readAnimation(key, animations[key], *data);
    // Comes last so that an exception above leaves no half-read data under this name.
    getKnownStructures()[name] = data;
    return data;
}

void ClipStructureParser::readHead(const Dynamic& root, ClipStructureData& data) {
    const GRectangle& standard = GClipConfig::defaultBoundsRect;
    // The standard bounds go in first and stay if the document has none. A "bounds" object
    // replaces all four numbers, not just those it names.
    data.setBounds(standard.x, standard.y, standard.width, standard.height);
    if (Dynamic bounds = root["bounds"]; !bounds.isNull())
        data.setBounds(bounds["x"].toDouble(), bounds["y"].toDouble(), bounds["width"].toDouble(),
                       bounds["height"].toDouble());
    for (const Dynamic& pivot : root["pivots"].items())
        data.pivots.push_back({pivot["x"].toDouble(), pivot["y"].toDouble()});
    Dynamic skeleton = root["skeleton"];
    data.hash = JsonNode::getStr(skeleton, "hash");
    data.version = JsonNode::getStr(skeleton, "spine");
    data.width = skeleton["width"].toDouble();
    data.height = skeleton["height"].toDouble();
}

// Finds the slot that sits on a bone; the name stored in an entry is the bone's, the map's key is
// the slot's. With several slots on one bone the lowest index wins, so indexes 3 and 1 give 1 in
// whatever order the map is walked. The result points into the map and is valid only as long as
// the entry is.
const StructureSlotDrawIndex* ClipStructureParser::getObjectFromDictOfSlots(const std::string& boneName,
                                                                            const SlotMap& slots) {
    const StructureSlotDrawIndex* first = nullptr;
    for (auto& [slotName, slot] : slots)
        if (slot.name == boneName && (!first || slot.index < first->index)) first = &slot;
    return first;
}

/// A factor that is 1 only when the document doesn't name it.
static double readScale(const Dynamic& node, std::string_view key) { return node.has(key) ? node[key].toDouble() : 1; }

void ClipStructureParser::readSymbols(const Dynamic& root, const SlotMap& slots, ClipStructureData& data) {
    for (const Dynamic& bone : required(root, "bones").items()) {
        std::string parentName = bone["parent"].toText();
        SymbolData* parent = nullptr;
        // Only bones already read can be found, so a parent has to stand before its children in
        // the document. This is also what gives the data its parents-first order. An empty or
        // absent parent name makes a bone without a parent.
        if (!parentName.empty() && !(parent = data.getSymbol(parentName)))
            throw Exception("Parent bone not found: " + parentName);
        Ref<SymbolData> symbol = make<SymbolData>(JsonNode::getStr(bone, "name"), parent);
        symbol->length = bone["length"].toDouble() * scale;
        symbol->x = bone["x"].toDouble() * scale;
        symbol->y = bone["y"].toDouble() * scale;
        symbol->rotation = bone["rotation"].toDouble();
        symbol->scaleX = readScale(bone, "scaleX");
        symbol->scaleY = readScale(bone, "scaleY");
        symbol->flipX = bone["flipX"].toBool();
        symbol->flipY = bone["flipY"].toBool();
        // Both inherit flags are true unless the document names them, unlike the flips above.
        symbol->inheritScale = !bone.has("inheritScale") || bone["inheritScale"].toBool();
        symbol->inheritRotation = !bone.has("inheritRotation") || bone["inheritRotation"].toBool();
        // A bone without a slot keeps the draw index that SymbolData starts with.
        if (auto* slot = getObjectFromDictOfSlots(symbol->getName(), slots)) symbol->drawIndex = slot->index;
        data.symbols.push_back(symbol);
    }
}

void ClipStructureParser::readSkins(const Dynamic& root, const SlotMap& slots, ClipStructureData& data) {
    Dynamic skins = required(root, "skins");
    for (const std::string& skinName : skins.keys()) {
        Ref<AttachmentBase> skin = make<AttachmentBase>(skinName);
        Dynamic entries = skins[skinName];
        for (const std::string& slotName : entries.keys()) {
            auto slot = slots.find(slotName);
            // Skins are keyed by slot, but attachments are stored by symbol, so the slot is traced
            // to its bone first. With slot "s" on bone "root", the entry "s" ends at the index of
            // "root". A key that is no slot is tried as a bone name.
            const std::string& boneName = slot == slots.end() ? slotName : slot->second.name;
            int symbolIndex = data.getSymbolIndex(boneName);
            if (symbolIndex < 0) throw Exception("Skin entry belongs to no symbol: " + slotName);
            Dynamic attachments = entries[slotName];
            // readAttachment returns null for kinds it doesn't read, and those entries are passed
            // over.
            for (const std::string& key : attachments.keys())
                if (Ref<RegionAttachment> attachment = readAttachment(*skin, key, attachments[key]))
                    skin->addAttachment(symbolIndex, key, attachment.get());
        }
        data.skins.push_back(skin);
        // readSlotAttachments takes its pictures from this skin; a document without a "default"
        // leaves it null.
        if (skinName == "default") data.defaultAttachmentBase = skin;
    }
}

Ref<RegionAttachment> ClipStructureParser::readAttachment(AttachmentBase& skin, const std::string& key,
                                                          const Dynamic& object) {
    // The name falls back to the key and the path to the name: the key "sign" alone gives "sign"
    // for both, and with the name "a" the path is "a" as well.
    std::string name = JsonNode::getStr(object, "name").value_or(key);
    std::string path = JsonNode::getStr(object, "path").value_or(name);
    // Checked before the loader, so a document whose attachments are all of other types can be
    // read without one.
    if (JsonNode::getStr(object, "type").value_or("region") != "region") return nullptr;
    if (!attachmentLoader) throw Exception("attachmentLoader cannot be null.");
    Ref<RegionAttachment> attachment = attachmentLoader->newRegionAttachment(&skin, name, path);
    if (!attachment) return nullptr;
    attachment->path = path;
    attachment->x = object["x"].toDouble() * scale;
    attachment->y = object["y"].toDouble() * scale;
    attachment->scaleX = readScale(object, "scaleX");
    attachment->scaleY = readScale(object, "scaleY");
    attachment->rotation = object["rotation"].toDouble();
    attachment->width = object["width"].toDouble() * scale;
    attachment->height = object["height"].toDouble() * scale;
    // Without a colour the attachment keeps the values it was made with.
    if (std::optional<std::string> color = JsonNode::getStr(object, "color")) {
        attachment->r = toColor(*color, 0);
        attachment->g = toColor(*color, 1);
        attachment->b = toColor(*color, 2);
        attachment->a = toColor(*color, 3);
    }
    return attachment;
}

// Gives symbols the pictures of their setup pose. It needs the symbols and the default skin, so it
// runs after both were read.
void ClipStructureParser::readSlotAttachments(const Dynamic& root, ClipStructureData& data) {
    for (const Dynamic& slot : root["slots"].items()) {
        std::optional<std::string> bone = JsonNode::getStr(slot, "bone");
        int symbolIndex = data.getSymbolIndex(bone);
        // The bone can be dereferenced here, because getSymbolIndex has already thrown if it was
        // absent.
        if (symbolIndex < 0) throw Exception("Slot bone not found: " + *bone);
        std::optional<std::string> name = JsonNode::getStr(slot, "attachment");
        Attachment* attachment = nullptr;
        if (name && data.defaultAttachmentBase)
            attachment = data.defaultAttachmentBase->getAttachment(symbolIndex, *name);
        // The name is passed on even when no picture was found for it; the cast turns a null
        // attachment or one of another kind into null.
        data.symbols[size_t(symbolIndex)]->setAttachment(dynamic_cast<RegionAttachment*>(attachment), name,
                                                         slot["additive"].toBool(), JsonNode::getStr(slot, "color"));
    }
}

// Reads one of four two-digit components, numbered 0 to 3, and maps it to the range 0 to 1. For
// "FF8000FF" component 1 is "80", so 8 * 16 + 0 = 128, and 128 / 255 is about 0.502.
double ClipStructureParser::toColor(const std::string& hex, int component) {
    // Exactly eight digits keep the substr below in range for all four components; a leading "#"
    // isn't accepted.
    if (hex.size() != 8) throw Exception("Color hexidecimal length must be 8, recieved: " + hex);
    int value = 0;
    for (char c : hex.substr(size_t(component) * 2, 2)) {
        int digit = c >= '0' && c <= '9'   ? c - '0'
                    : c >= 'a' && c <= 'f' ? c - 'a' + 10
                    : c >= 'A' && c <= 'F' ? c - 'A' + 10
                                           : -1;
        if (digit < 0) throw Exception("Color has a digit that is not hexadecimal: " + hex);
        value = value * 16 + digit;
    }
    return value / 255.0;
}

void ClipStructureParser::readCurve(CurveTimeline& timeline, int frameIndex, const Dynamic& key) {
    Dynamic curve = key["curve"];
    // Four numbers set a curve and the word "stepped" sets a step. Anything else, a shorter list
    // included, leaves the frame as the timeline made it.
    if (curve.isArray() && curve.size() >= 4)
        timeline.setCurve(frameIndex, curve[0].toDouble(), curve[1].toDouble(), curve[2].toDouble(),
                          curve[3].toDouble());
    else if (curve.isText() && curve.toText() == "stepped") timeline.setStepped(frameIndex);
}

/// Makes a timeline of a kind and gives it one frame for each key of the document.
template<class T, class SetFrame> static Ref<Timeline> fill(int symbolIndex, const Dynamic& keys, SetFrame setFrame) {
    // The number of frames is fixed here, and the loop fills frames 0 to size - 1 in the order of
    // the document.
    Ref<T> timeline = make<T>(int(keys.size()));
    timeline->symbolIndex = symbolIndex;
    int index = 0;
    for (const Dynamic& key : keys.items()) setFrame(*timeline, index++, key);
    return timeline;
}

// Makes the timeline for one kind of bone change. Null means that nothing is to be added: the kind
// is unknown, or there are too few keys. The caller has to skip empty lists, since a "hide" list
// gets past the size check and its last key is read below.
Ref<Timeline> ClipStructureParser::readBoneTimeline(const std::string& kind, int symbolIndex, const Dynamic& keys,
                                                    double& end) {
    Ref<Timeline> timeline;
    if (kind == "hide")
        timeline = fill<GHideTimeline>(symbolIndex, keys, [](auto& t, int i, const Dynamic& key) {
            t.setFrame(i, key["time"].toDouble(), key["hidden"].toBool());
        });
    else if (keys.size() < 2) return nullptr;
    else if (kind == "rotate")
        timeline = fill<GRotateTimeline>(symbolIndex, keys, [](auto& t, int i, const Dynamic& key) {
            t.setFrame(i, key["time"].toDouble(), key["angle"].toDouble());
            readCurve(t, i, key);
        });
    else if (kind == "translate")
        timeline = fill<GTranslateTimeline>(symbolIndex, keys, [this](auto& t, int i, const Dynamic& key) {
            // Offsets are lengths and take the document scale, which is why this lambda captures
            // this; the factors of "scale" below don't.
            t.setFrame(i, key["time"].toDouble(), key["x"].toDouble() * scale, key["y"].toDouble() * scale);
            readCurve(t, i, key);
        });
    else if (kind == "scale")
        timeline = fill<GScaleTimeline>(symbolIndex, keys, [](auto& t, int i, const Dynamic& key) {
            t.setFrame(i, key["time"].toDouble(), key["x"].toDouble(), key["y"].toDouble());
            readCurve(t, i, key);
        });
    else if (kind == "alpha")
        timeline = fill<GAlphaTimeline>(symbolIndex, keys, [](auto& t, int i, const Dynamic& key) {
            t.setFrame(i, key["time"].toDouble(), key["value"].toDouble());
            readCurve(t, i, key);
        });
    else if (kind == "flipX")
        timeline = fill<FlipXTimeline>(symbolIndex, keys, [](auto& t, int i, const Dynamic& key) {
            t.setFrame(i, key["time"].toDouble(), key["x"].toBool());
        });
    else if (kind == "flipY")
        timeline = fill<FlipYTimeline>(symbolIndex, keys, [](auto& t, int i, const Dynamic& key) {
            t.setFrame(i, key["time"].toDouble(), key["y"].toBool());
        });
    // The last key is taken as the latest, so keys have to be in order of time. The end only ever
    // grows, as it is shared by all timelines of the animation.
    if (timeline) end = std::max(end, keys[keys.size() - 1]["time"].toDouble());
    return timeline;
}

void ClipStructureParser::readAnimation(const std::string& name, const Dynamic& object, ClipStructureData& data) {
    // An animation without a "map" loops. With one, the type is what the document says, and it
    // stays empty if nothing is said.
    std::optional<std::string> type = "loop";
    if (object.has("map")) type = JsonNode::getStr(object, "type");
    std::vector<Ref<Timeline>> timelines;
    double duration = 0;

    Dynamic slots = object["slots"];
    for (const std::string& slotName : slots.keys()) {
        int symbolIndex = data.getSymbolIndex(slotName);
        Dynamic kinds = slots[slotName];
        for (const std::string& kind : kinds.keys()) {
            Dynamic keys = kinds[kind];
            // An empty list has no last key to take the duration from.
            if (keys.size() == 0) continue;
            if (kind != "attachment")
                throw Exception("Invalid timeline type for a slot: " + kind + " (" + slotName + ")");
            timelines.push_back(fill<GAttachmentTimeline>(symbolIndex, keys, [](auto& t, int i, const Dynamic& key) {
                t.setFrame(i, key["time"].toDouble(), JsonNode::getStr(key, "name"));
            }));
            duration = std::max(duration, keys[keys.size() - 1]["time"].toDouble());
        }
    }

    // Required even if the animation moves no bone; an empty object will do.
    Dynamic bones = required(object, "bones");
    for (const std::string& boneName : bones.keys()) {
        int symbolIndex = data.getSymbolIndex(boneName);
        if (symbolIndex < 0) throw Exception("Symbol not found: " + boneName);
        Dynamic kinds = bones[boneName];
        for (const std::string& kind : kinds.keys()) {
            Dynamic keys = kinds[kind];
            if (keys.size() == 0) continue;
            if (Ref<Timeline> timeline = readBoneTimeline(kind, symbolIndex, keys, duration))
                timelines.push_back(timeline);
        }
    }

    // A duration in the document replaces the computed one, even when it is shorter than the last
    // key's time.
    if (object.has("duration")) duration = object["duration"].toDouble();
    // Stable, so behind the hide timelines the others stay in the order in which they were read.
    std::ranges::stable_sort(timelines, [](auto& a, auto& b) { return setHiddenTimelinesAsFirst(*a, *b) < 0; });
    data.animations.push_back(make<Animation>(name, std::move(timelines), duration, type));
}

// Orders like a three-way compare: -1 if only a is a hide timeline, 1 if only b is, and 0 if both
// or neither are, which leaves their order to the stable sort.
int ClipStructureParser::setHiddenTimelinesAsFirst(const Timeline& a, const Timeline& b) {
    bool first = dynamic_cast<const GHideTimeline*>(&a), second = dynamic_cast<const GHideTimeline*>(&b);
    return first == second ? 0 : first ? -1 : 1;
}
