#pragma once
#include "base/Callback.h"
#include <string>
#include <string_view>
#include <vector>

/// A file or folder by its path, whether it exists or not.
class IFile : public Object {
public:
    virtual std::string nativePath() const = 0;
    virtual void preventBackup(bool value) = 0;
    virtual int spaceAvailable() const { return -1; } // unknown
    virtual std::string name() const = 0; // after the last separator
    virtual bool exists() const = 0;
    virtual bool isDirectory() const = 0;
    virtual std::string getRelativePath(const IFile& file) const = 0; // of one that lies below this
    virtual std::vector<Ref<IFile>> getDirectoryListing() const = 0;
    virtual Ref<IFile> resolvePath(const std::string& path) const = 0;
    virtual void createDirectory() = 0; // with its parents
    virtual void deleteFile() = 0;
    virtual void deleteFileAsync() = 0; // tells the listeners of addOnComplete
    virtual void deleteDirectory(bool deleteContent) = 0;
    virtual void addOnComplete(const Callback<>& listener) = 0;
    virtual void removeOnComplete(const Callback<>& listener) = 0;
};

/// Reads a whole file with `begin`, then takes it apart.
class IFileInputStream : public Object {
public:
    bool bigEndian = true;
    virtual size_t bytesAvailable() const = 0; // the whole length, whatever was read of it
    virtual void begin() = 0;
    virtual void close() = 0;
    virtual std::string readBytes(size_t length) = 0;
    virtual std::string readUTFBytes(size_t length) = 0;
    virtual std::string readUTF() = 0;
};

/// Gathers bytes after `begin`; `flush` writes them as the whole file.
class IFileOutputStream : public Object {
public:
    bool bigEndian = true;
    virtual void begin() = 0;
    virtual void flush() = 0;
    virtual void close() = 0;
    virtual void writeBytes(std::string_view bytes, size_t offset = 0, size_t length = std::string_view::npos) = 0;
    virtual void writeUTFBytes(std::string_view value) = 0;
    virtual void writeUTF(std::string_view value) = 0;
};

class IFileSystem : public Object {
public:
    using OnError = Callback<const std::string&>;
    virtual Ref<IFile> applicationStorageDirectory() = 0;
    virtual Ref<IFile> documentsDirectory() = 0;
    virtual Ref<IFile> cacheDirectory() = 0;
    virtual Ref<IFile> applicationDirectory() = 0; // files shipped with the game
    virtual Ref<IFile> getFileAbsolutePath(const std::string& path) = 0;
    virtual Ref<IFileInputStream> openFileForRead(IFile& file) = 0;
    virtual Ref<IFileInputStream> openFileForReadAsync(IFile& file, const Callback<>& onReady,
                                                       const OnError& onError) = 0;
    virtual Ref<IFileOutputStream> openFileForWrite(IFile& file) = 0;
    virtual Ref<IFileOutputStream> openFileForWriteAsync(IFile& file, const Callback<>& onFlush,
                                                         const OnError& onError) = 0;
    virtual void prepareApplicationDirectory(const std::vector<std::string>& files, bool skipExistingFiles) = 0;
};

/// Holds the one implementation, which the host installs.
class FileSystem {
public:
    static void init(Ref<IFileSystem> fileSystem);
    static IFileSystem* instance(); // null before that
};
