#pragma once
#include "base/Object.h"
#include "engine/components/clip/attachment/Attachment.h"
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

/// A skin: what each symbol can show, by the symbol's index and the attachment's name.
class AttachmentBase : public Object {
public:
    using Names = std::vector<std::pair<std::string, Ref<Attachment>>>; // few: searching in a row is quickest

    explicit AttachmentBase(const std::optional<std::string>& name);
    void addAttachment(int symbolIndex, const std::string& name, Attachment* attachment);
    Attachment* getAttachment(int symbolIndex, std::string_view name) const; // null: none
    const std::vector<Names>& getAttachments() const { return _attachments; }
    const std::string& getName() const { return _name; }
    void setName(const std::string& name) { _name = name; }
    const std::string& toString() const { return _name; }

protected:
    void onDispose() override;

private:
    std::string _name;
    std::vector<Names> _attachments;
};
