/*
 * Picks a judge for a file by the beginning and the ending of its id and lets it look at the
 * bytes. The judge answers with its reason for refusing them, or with an empty string, and that
 * answer goes to the caller unchanged. The judges here look for a sign that a web page or a file
 * of another kind lacks. They share no state, so the order of calls doesn't matter.
 */
#include "game/backend/storage/FileLook.h"
#include "base/Dynamic.h"
#include "base/Text.h"
#include "engine/components/clip/atlas/Atlas.h"
#include "engine/components/clip/atlas/AtlasPage.h"
#include "engine/textures/PictureFormat.h"
#include <algorithm>
#include <cctype>
#include <cstring>

namespace {

constexpr std::string_view ORDER_MARK = "\xEF\xBB\xBF";

std::string unless(bool isFine, const char* reason) { return isFine ? "" : reason; }

/// JSON with the list that the game wants of it.
bool hasList(std::string_view bytes, const char* list) {
    // An empty list will do: {"bones":[]} passes as a figure, while a value of another type under
    // that key doesn't.
    std::string error;
    return Dynamic::fromJson(bytes, &error)[list].isArray();
}

/// Its first line holds names of columns. Which ones it must have, its loader knows.
std::string judgeTable(std::string_view bytes) {
    // The carriage return belongs, so that files with Windows line ends pass; a web page fails at
    // its first `<`.
    auto belongs = [](unsigned char c) { return std::isalnum(c) || std::strchr("_@|- \r", c); };
    if (bytes.starts_with(ORDER_MARK)) bytes.remove_prefix(ORDER_MARK.size());
    std::string_view header = bytes.substr(0, bytes.find('\n'));
    // A header as long as the whole input means that no line break was found, so a table cut off
    // in its first line is refused. In "id|@stamina|type\n1|2|a\n" the header takes 16 of 23
    // characters.
    bool isWhole = !header.empty() && header.size() < bytes.size();
    return unless(isWhole && std::ranges::all_of(header, belongs), "it has no columns");
}

/// Reads all its lines, and needs no textures for that.
std::string judgeAtlas(std::string_view bytes) {
    struct NoTextures : TextureLoader {
        void loadPage(AtlasPage&, const std::string&) override {}
        void loadRegion(AtlasRegion&) override {}
        void unloadPage(AtlasPage&) override {}
    };
    try {
        return unless(!make<Atlas>(bytes, make<NoTextures>().get())->regions.empty(), "it names no pictures");
    } catch (const std::exception& error) {
        return error.what();
    }
}

std::string judgeTexts(std::string_view bytes) { return unless(contains(bytes, "*#*"), "there is no text in it"); }
std::string judgeHashes(std::string_view bytes) {
    return unless(contains(bytes, "/localization.csv,"), "there is no hash in it");
}
std::string judgePlan(std::string_view bytes) { return unless(hasList(bytes, "floor"), "it has no floors"); }
std::string judgeFigure(std::string_view bytes) { return unless(hasList(bytes, "bones"), "it has no bones"); }
std::string judgeSound(std::string_view bytes) { return unless(bytes.starts_with("OggS"), "it is no sound"); }
std::string judgeArchive(std::string_view bytes) { return unless(bytes.starts_with("PK"), "it is no archive"); }

// The first row that fits decides. An empty folder fits every id, so a special rule for pictures
// of one folder has to stand above those rows.
constexpr struct {
    std::string_view folder, ending;
    std::string (*judge)(std::string_view);
} KINDS[] = {
    {"quarn/", ".quarn", judgeTable},
    {"localization_crowdin/", "localization.csv", judgeTexts},
    {"localization_crowdin/", "hash_file.csv", judgeHashes},
    {"json/floors/", ".json", judgePlan},
    {"mobile/", ".json", judgeFigure},
    {"mobile/", ".atlas", judgeAtlas},
    {"mobile/", ".ogg", judgeSound},
    {"", ".png", PictureFormat::fault},
    {"", ".jpg", PictureFormat::fault},
    {"", ".zip", judgeArchive},
};

} // namespace

std::string FileLook::fault(const std::string& id, std::string_view bytes) {
    // What follows a question mark is cut off: "localization.csv?hash=3f" is judged as
    // "localization.csv". Without one, `find` gives npos and the whole id stays.
    std::string_view name = std::string_view(id).substr(0, id.find('?'));
    for (const auto& kind : KINDS)
        if (name.starts_with(kind.folder) && name.ends_with(kind.ending)) return kind.judge(bytes);
    return "";
}
