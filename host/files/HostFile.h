#pragma once
#include "client/files/IFileSystem.h"
#include "client/signals/BaseSignal.h"

/// A path on the device.
class HostFile : public IFile {
public:
    explicit HostFile(std::string path) : _path(std::move(path)) {}
    std::string nativePath() const override { return _path; }
    void preventBackup(bool value) override;
    std::string name() const override;
    bool exists() const override;
    bool isDirectory() const override;
    std::string getRelativePath(const IFile& file) const override;
    std::vector<Ref<IFile>> getDirectoryListing() const override;
    Ref<IFile> resolvePath(const std::string& path) const override;
    void createDirectory() override;
    void deleteFile() override;
    void deleteFileAsync() override;
    void deleteDirectory(bool deleteContent) override;
    void addOnComplete(const Callback<>& listener) override { _onCompleteSignal.add(listener); }
    void removeOnComplete(const Callback<>& listener) override { _onCompleteSignal.remove(listener); }

private:
    std::string _path;
    Signal0 _onCompleteSignal;
};
