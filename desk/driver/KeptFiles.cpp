// What may happen to the files that a device keeps: words for scripts.
#include "desk/driver/Driver.h"
#include "engine/files/GFileInput.h"
#include "engine/files/GFileOutput.h"
#include "game/backend/storage/FileLook.h"
#include "game/backend/storage/LocalStorageService.h"
#include <algorithm>
#include <filesystem>
#include <stdexcept>

namespace {

std::string word(const Driver::Words& words, size_t i) { return i < words.size() ? words[i] : ""; }

/// Ids of the kept files whose id begins so.
std::vector<std::string> keptFiles(const std::string& beginning) {
    std::string folder = LocalStorageService::assets()->storage() + "/";
    std::vector<std::string> ids;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
        if (std::string id = entry.path().string().substr(folder.size());
            entry.is_regular_file() && id.starts_with(beginning))
            ids.push_back(id);
    if (ids.empty()) throw std::runtime_error("No file is kept below " + beginning);
    std::sort(ids.begin(), ids.end());
    return ids;
}

std::string read(const std::string& id) {
    Ref<GFileInput> file = make<GFileInput>(LocalStorageService::assets()->resolvePath(id));
    file->open();
    return file->getBytes();
}

/// `spoil mobile/ page`: a hotel's Wi-Fi has answered; `cut`: half of each file is there; `other`: each holds the next one's
/// content.
void spoil(Driver&, const Driver::Words& words) {
    std::vector<std::string> ids = keptFiles(word(words, 1)), contents;
    for (const std::string& id : ids) contents.push_back(read(id));
    for (size_t i = 0; i < ids.size(); ++i) {
        std::string how = word(words, 2), fresh = "<html><body>Welcome! Log in to our Wi-Fi.</body></html>\n";
        if (how == "cut") fresh = contents[i].substr(0, contents[i].size() / 2);
        else if (how == "other") fresh = contents[(i + 1) % ids.size()];
        Ref<GFileOutput> file = make<GFileOutput>(LocalStorageService::assets()->resolvePath(ids[i]));
        file->writeBytes(fresh);
        file->flush();
    }
}

/// `whole quarn/`: fails unless each kept file there is what its name says.
void checkWhole(Driver&, const Driver::Words& words) {
    for (const std::string& id : keptFiles(word(words, 1)))
        if (std::string fault = FileLook::fault(id, read(id)); !fault.empty())
            throw std::runtime_error(id + ": " + fault);
}

const bool added = (Driver::addWord("spoil", spoil), Driver::addWord("whole", checkWhole), true);

} // namespace
