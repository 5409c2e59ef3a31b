#include "host/files/HostFile.h"
#include "engine/files/GFileSystem.h"
#include <filesystem>

void HostFile::preventBackup(bool value) {
    if (value) GFileSystem::excludeFromBackup(_path);
}

std::string HostFile::name() const {
    size_t separator = _path.rfind('/');
    if (separator == std::string::npos) separator = _path.rfind('\\');
    return separator == std::string::npos ? _path : _path.substr(separator + 1);
}

bool HostFile::exists() const { return GFileSystem::exists(_path); }
bool HostFile::isDirectory() const { return GFileSystem::isDirectory(_path); }

std::string HostFile::getRelativePath(const IFile& file) const {
    std::string other = file.nativePath();
    return other.size() > _path.size() ? other.substr(_path.size()) : "";
}

std::vector<Ref<IFile>> HostFile::getDirectoryListing() const {
    std::vector<Ref<IFile>> files;
    for (const std::string& name : GFileSystem::getDirectoryListing(_path)) files.push_back(resolvePath(name));
    return files;
}

Ref<IFile> HostFile::resolvePath(const std::string& path) const {
    bool ends = !_path.empty() && (_path.back() == '/' || _path.back() == '\\');
    return make<HostFile>(_path + (ends ? "" : "/") + path);
}

void HostFile::createDirectory() { GFileSystem::createDirectory(_path); }
void HostFile::deleteFile() { GFileSystem::deleteFile(_path); }

void HostFile::deleteFileAsync() {
    deleteFile();
    _onCompleteSignal.dispatch();
}

void HostFile::deleteDirectory(bool deleteContent) {
    if (deleteContent) {
        GFileSystem::deleteDirectory(_path);
        return;
    }
    std::error_code error;
    if (isDirectory()) std::filesystem::remove(_path, error); // refuses one that isn't empty
}
