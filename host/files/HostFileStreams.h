#pragma once
#include "client/files/IFileSystem.h"
#include "engine/files/GFileInput.h"

/// A file that is read whole, at once or in the background, and then taken apart.
class HostFileInputStream : public IFileInputStream {
public:
    HostFileInputStream(const std::string& path, bool async, const Callback<>& onReady = {},
                        const IFileSystem::OnError& onError = {});
    size_t bytesAvailable() const override;
    void begin() override;
    void close() override;
    std::string readBytes(size_t length) override;
    std::string readUTFBytes(size_t length) override { return readBytes(length); }
    std::string readUTF() override;

private:
    void opened(bool success);
    std::string _path;
    Ref<GFileInput> _fileInput; // null once closed
    bool _async, _ready = false;
    Callback<> _onReady;
    IFileSystem::OnError _onError;
};

/// Gathers bytes in memory and writes them as a whole file.
class HostFileOutputStream : public IFileOutputStream {
public:
    HostFileOutputStream(const std::string& path, bool async, const Callback<>& onFlush = {},
                         const IFileSystem::OnError& onError = {});
    void begin() override;
    void flush() override;
    void close() override;
    void writeBytes(std::string_view bytes, size_t offset, size_t length) override;
    void writeUTFBytes(std::string_view value) override { writeBytes(value, 0, value.size()); }
    void writeUTF(std::string_view value) override;

private:
    void flushed(bool success);
    std::string _path, _buffer;
    bool _begun = false, _async;
    Ref<class GFileOutput> _fileOutput; // while it writes
    Callback<> _onFlush;
    IFileSystem::OnError _onError;
};
