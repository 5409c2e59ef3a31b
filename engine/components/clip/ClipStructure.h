#pragma once
#include "base/Object.h"
#include "engine/components/clip/ClipStructureData.h"
#include "engine/components/clip/Symbol.h"
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// The pose of one clip: its live symbols over the shared data, and the order in which they are drawn.
class ClipStructure : public Object {
public:
    explicit ClipStructure(ClipStructureData* data);

    void updateWorldTransform();
    void setToSetupPose();
    void setBonesToSetupPose();
    void setSlotsToSetupPose() {}

    ClipStructureData* getData() const { return _data.get(); }
    Symbol* getRoot() const;
    Symbol* getSymbol(std::optional<std::string_view> name) const; // null: none
    int getSymbolIndex(std::optional<std::string_view> name) const; // counts only symbols that are left
    const std::vector<Ref<Symbol>>& getSymbols() const { return symbols; }
    void removeSymbolByName(const std::string& name, bool removeChildren = true); // always with its children
    void resetChildrenTimelineTime(const Symbol* parent);

    // Skins
    AttachmentBase* getAttachmentBase() const { return _attachmentBase.get(); }
    void setAttachmentBase(AttachmentBase*) {}
    void setSkinName(const std::string& name);
    std::optional<std::string> getSkinName() const;
    Attachment* getAttachmentForSymbolIndex(int index, std::optional<std::string_view> attachmentName) const;
    void setAttachment(const std::string& slotName, const std::string& attachmentName) {}

    std::string toString() const;
    static int compareDrawIndex(const Symbol& a, const Symbol& b);

    std::vector<Ref<Symbol>> symbols; // as in the data; a removed one leaves a gap
    std::vector<Ref<Symbol>> drawOrder2; // those with a setup picture, back to front
    bool flipX = false, flipY = false; // the whole clip

protected:
    void onDispose() override;

private:
    Ref<ClipStructureData> _data;
    Ref<AttachmentBase> _attachmentBase;
};
