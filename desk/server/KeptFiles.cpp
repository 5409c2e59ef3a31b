#include "desk/server/KeptFiles.h"
#include <filesystem>
#include <fstream>
#include <sstream>

namespace fs = std::filesystem;

static constexpr const char* FORMER = ".former";

static Dynamic readOne(const fs::path& path) {
    std::ifstream in(path, std::ios::binary);
    std::stringstream text;
    text << in.rdbuf();
    std::string error;
    return Dynamic::fromJson(text.str(), &error);
}

static bool replace(const fs::path& path, const std::string& content) {
    std::string fresh = path.string() + ".new";
    std::ofstream out(fresh, std::ios::binary);
    out << content;
    out.close();
    if (!out) return false;
    std::error_code isNew, failed;
    fs::copy_file(path, path.string() + FORMER, fs::copy_options::overwrite_existing, isNew);
    fs::rename(fresh, path, failed);
    return !failed;
}

KeptFiles::KeptFiles(std::string folder) : _folder(std::move(folder)) {
    if (!_folder.empty()) fs::create_directories(_folder);
}

Dynamic KeptFiles::read(const std::string& name) const {
    if (_folder.empty()) return {};
    Dynamic content = readOne(fs::path(_folder) / name);
    return content.isObject() ? content : readOne(fs::path(_folder) / (name + FORMER));
}

void KeptFiles::write(const std::string& name, const Dynamic& content) const {
    if (_folder.empty()) return;
    if (std::string text = content.toJson(); replace(fs::path(_folder) / name, text)) _refused.erase(name);
    else _refused[name] = text;
}

bool KeptFiles::keepsAll() const {
    std::erase_if(_refused, [&](const auto& one) { return replace(fs::path(_folder) / one.first, one.second); });
    return _refused.empty();
}
