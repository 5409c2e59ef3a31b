#pragma once
#include "client/files/IFileSystem.h"

/// The device's files for the client library.
class HostFileSystem : public IFileSystem {
public:
    Ref<IFile> applicationStorageDirectory() override;
    Ref<IFile> documentsDirectory() override;
    Ref<IFile> cacheDirectory() override;
    Ref<IFile> applicationDirectory() override;
    Ref<IFile> getFileAbsolutePath(const std::string& path) override;
    Ref<IFileInputStream> openFileForRead(IFile& file) override;
    Ref<IFileInputStream> openFileForReadAsync(IFile& file, const Callback<>& onReady, const OnError& onError) override;
    Ref<IFileOutputStream> openFileForWrite(IFile& file) override;
    Ref<IFileOutputStream> openFileForWriteAsync(IFile& file, const Callback<>& onFlush,
                                                 const OnError& onError) override;
    // they lie there already
    void prepareApplicationDirectory(const std::vector<std::string>& files, bool skipExistingFiles) override {}
};
