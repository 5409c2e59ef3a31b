/*
 * Builds the live symbols of one clip from its shared data and keeps them posed, searchable and in
 * drawing order. The symbols list has the same positions as the data, and removal leaves null
 * entries, so loops over it have to skip these. Lookups on a disposed structure return an empty
 * result before they look at their arguments.
 */
#include "engine/components/clip/ClipStructure.h"
#include "engine/components/clip/Exception.h"
#include <algorithm>

ClipStructure::ClipStructure(ClipStructureData* data) : _data(data) {
    if (!data) throw Exception("data cannot be null.");
    symbols.reserve(data->symbols.size());
    for (auto& symbolData : data->symbols) {
        Symbol* parent = nullptr;
        // Finds the live counterpart of the data's parent among the symbols made so far. This
        // works because the data lists parents before children; a symbol without a parent skips
        // the search.
        for (size_t i = 0; i < symbols.size() && !parent && symbolData->getParent(); ++i)
            if (symbols[i]->getData() == symbolData->getParent()) parent = symbols[i].get();
        symbols.push_back(make<Symbol>(symbolData.get(), this, parent));
        if (symbols.back()->attachment) drawOrder2.push_back(symbols.back());
    }
    // Stable, so symbols with equal draw indexes stay in the order of the data.
    std::ranges::stable_sort(drawOrder2, [](auto& a, auto& b) { return compareDrawIndex(*a, *b) < 0; });
}

int ClipStructure::compareDrawIndex(const Symbol& a, const Symbol& b) {
    int first = a.getData()->drawIndex, second = b.getData()->drawIndex;
    return first > second ? 1 : first < second ? -1 : 0;
}

void ClipStructure::updateWorldTransform() {
    // Runs from front to back, so a parent is updated before its children.
    for (auto& symbol : symbols) {
        if (!symbol) continue;
        // Starts again from the plain rotation, so that nothing left in rotationIK from the last
        // update is carried on.
        symbol->rotationIK = symbol->rotation;
        symbol->updateWorldTransform();
    }
}

void ClipStructure::setToSetupPose() {
    setBonesToSetupPose();
    setSlotsToSetupPose();
}

void ClipStructure::setBonesToSetupPose() {
    for (auto& symbol : symbols)
        if (symbol) symbol->setup();
}

Symbol* ClipStructure::getRoot() const { return symbols.empty() ? nullptr : symbols[0].get(); }

Symbol* ClipStructure::getSymbol(std::optional<std::string_view> name) const {
    if (isDisposed()) return nullptr;
    if (!name) throw Exception("boneName cannot be null.");
    for (auto& symbol : symbols)
        if (symbol && symbol->getData()->getName() == *name) return symbol.get();
    return nullptr;
}

int ClipStructure::getSymbolIndex(std::optional<std::string_view> name) const {
    if (isDisposed()) return -1;
    if (!name) throw Exception("boneName cannot be null.");
    // Gaps aren't counted, so after a removal the result is no position in symbols: with b taken
    // out of a, b, c, the symbol c gives 1 but still sits at 2.
    int index = 0;
    for (auto& symbol : symbols) {
        if (!symbol) continue;
        if (symbol->getData()->getName() == *name) return index;
        ++index;
    }
    return -1;
}

void ClipStructure::removeSymbolByName(const std::string& name, bool) {
    if (isDisposed()) return;
    // Walks up the parents to see whether the symbol is the named one or lies below it. The name
    // is compared before the stop at "root", so removing "root" itself still matches everything
    // under it.
    auto descends = [&](const SymbolData* data) {
        for (; data; data = data->getParent()) {
            if (data->getName() == name) return true;
            if (data->getName() == "root") return false;
        }
        return false;
    };
    for (size_t i = 0; i < symbols.size(); ++i) {
        if (!symbols[i] || !descends(symbols[i]->getData())) continue;
        for (auto& animation : _data->animations) animation->removeTimelinesBySymbolIndex(int(i));
        // Has to come before the entry is cleared, since the erase compares with it.
        std::erase(drawOrder2, symbols[i]);
        // A gap instead of an erase keeps the later symbols at the indexes that timelines and
        // skins use.
        symbols[i] = nullptr;
    }
}

void ClipStructure::resetChildrenTimelineTime(const Symbol* parent) {
    // Reaches direct children only, not their descendants; a null parent selects the symbols that
    // have none.
    for (auto& symbol : symbols)
        if (symbol && symbol->getParent() == parent) symbol->resetTime();
}

void ClipStructure::setSkinName(const std::string& name) {
    if (_attachmentBase) _attachmentBase->setName(name);
}

std::optional<std::string> ClipStructure::getSkinName() const {
    if (!_attachmentBase) return std::nullopt;
    return _attachmentBase->getName();
}

Attachment* ClipStructure::getAttachmentForSymbolIndex(int index, std::optional<std::string_view> name) const {
    if (isDisposed()) return nullptr;
    if (!name) throw Exception("attachmentName cannot be null.");
    if (_attachmentBase)
        if (Attachment* found = _attachmentBase->getAttachment(index, *name)) return found;
    // The default skin answers for whatever the clip's own skin lacks.
    return _data->defaultAttachmentBase ? _data->defaultAttachmentBase->getAttachment(index, *name) : nullptr;
}

std::string ClipStructure::toString() const {
    if (isDisposed()) return "disposed";
    return _data->toString().empty() ? "NONE" : _data->toString();
}

void ClipStructure::onDispose() {
    // The data goes with its last user; only what is this clip's own ends here.
    for (auto& symbol : symbols)
        if (symbol) symbol->dispose();
    symbols.clear();
    drawOrder2.clear();
    _attachmentBase = nullptr;
    _data = nullptr;
    Object::onDispose();
}
