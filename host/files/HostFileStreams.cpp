#include "host/files/HostFileStreams.h"
#include "engine/files/GFileOutput.h"
#include <stdexcept>

HostFileInputStream::HostFileInputStream(const std::string& path, bool async, const Callback<>& onReady,
                                         const IFileSystem::OnError& onError)
    : _path(path), _fileInput(make<GFileInput>(path)), _async(async), _onReady(onReady), _onError(onError) {}

size_t HostFileInputStream::bytesAvailable() const {
    return _fileInput && _ready ? _fileInput->getBytesAvailable() : 0;
}

void HostFileInputStream::begin() {
    if (!_fileInput) throw std::logic_error("The file " + _path + " is closed");
    if (_async) {
        _fileInput->openAsync(
            bind(this, [this, self = Ref<HostFileInputStream>(this)](bool success) { opened(success); }));
        return;
    }
    _ready = _fileInput->open();
    if (!_ready) throw std::runtime_error("Can't read " + _path);
}

void HostFileInputStream::opened(bool success) {
    _ready = success;
    if (success) _onReady();
    else _onError("Can't read " + _path);
}

void HostFileInputStream::close() {
    _onReady = {};
    _onError = {};
    if (_fileInput) _fileInput->close();
    _fileInput = nullptr;
}

std::string HostFileInputStream::readBytes(size_t length) {
    if (!_fileInput || !_ready) throw std::logic_error("The file " + _path + " was not read yet");
    return _fileInput->readUTFBytes(length);
}

std::string HostFileInputStream::readUTF() {
    std::string length = readBytes(2);
    uint8_t first = uint8_t(length[0]), second = uint8_t(length[1]);
    return readBytes(bigEndian ? first << 8 | second : second << 8 | first);
}

HostFileOutputStream::HostFileOutputStream(const std::string& path, bool async, const Callback<>& onFlush,
                                           const IFileSystem::OnError& onError)
    : _path(path), _async(async), _onFlush(onFlush), _onError(onError) {}

void HostFileOutputStream::begin() {
    _buffer.clear();
    _begun = true;
}

void HostFileOutputStream::writeBytes(std::string_view bytes, size_t offset, size_t length) {
    if (!_begun) throw std::logic_error("begin() must come before writing to " + _path);
    if (length == std::string_view::npos && offset <= bytes.size()) length = bytes.size() - offset;
    if (offset > bytes.size() || length > bytes.size() - offset)
        throw std::out_of_range("More bytes asked for than there are, for " + _path);
    _buffer.append(bytes, offset, length);
}

void HostFileOutputStream::writeUTF(std::string_view value) {
    if (value.size() > 65535) throw std::out_of_range("A text of more than 65535 bytes needs writeUTFBytes");
    char high = char(value.size() >> 8), low = char(value.size());
    const char length[] = {bigEndian ? high : low, bigEndian ? low : high};
    writeBytes({length, 2}, 0, 2);
    writeUTFBytes(value);
}

void HostFileOutputStream::flush() {
    if (!_begun) throw std::logic_error("begin() must come before flush() of " + _path);
    _begun = false;
    _fileOutput = make<GFileOutput>(_path);
    _fileOutput->writeBytes(_buffer);
    _buffer = {};
    if (_async) {
        _fileOutput->flushAsync(
            bind(this, [this, self = Ref<HostFileOutputStream>(this)](bool success) { flushed(success); }));
        return;
    }
    if (!_fileOutput->flush()) throw std::runtime_error("Can't write " + _path);
    _fileOutput = nullptr;
}

void HostFileOutputStream::flushed(bool success) {
    _fileOutput = nullptr;
    if (success) _onFlush();
    else _onError("Can't write " + _path);
}

void HostFileOutputStream::close() {
    _onFlush = {};
    _onError = {};
    if (_fileOutput) _fileOutput->close();
    _fileOutput = nullptr;
    _buffer = {};
    _begun = false;
}
