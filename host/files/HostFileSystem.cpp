#include "host/files/HostFileSystem.h"
#include "engine/files/GFileSystem.h"
#include "host/files/HostFile.h"
#include "host/files/HostFileStreams.h"

Ref<IFile> HostFileSystem::applicationStorageDirectory() { return make<HostFile>(GFileSystem::storageDirectory); }
Ref<IFile> HostFileSystem::documentsDirectory() { return make<HostFile>(GFileSystem::storageDirectory); }
Ref<IFile> HostFileSystem::cacheDirectory() { return make<HostFile>(GFileSystem::cacheDirectory); }
Ref<IFile> HostFileSystem::applicationDirectory() { return make<HostFile>(GFileSystem::applicationDirectory); }
Ref<IFile> HostFileSystem::getFileAbsolutePath(const std::string& path) { return make<HostFile>(path); }

Ref<IFileInputStream> HostFileSystem::openFileForRead(IFile& file) {
    return make<HostFileInputStream>(file.nativePath(), false);
}

Ref<IFileInputStream> HostFileSystem::openFileForReadAsync(IFile& file, const Callback<>& onReady,
                                                           const OnError& onError) {
    return make<HostFileInputStream>(file.nativePath(), true, onReady, onError);
}

Ref<IFileOutputStream> HostFileSystem::openFileForWrite(IFile& file) {
    return make<HostFileOutputStream>(file.nativePath(), false);
}

Ref<IFileOutputStream> HostFileSystem::openFileForWriteAsync(IFile& file, const Callback<>& onFlush,
                                                             const OnError& onError) {
    return make<HostFileOutputStream>(file.nativePath(), true, onFlush, onError);
}
