/*
 * Holds the folder functions and the reading and writing of whole files for GFileInput and
 * GFileOutput. Both work on bytes in memory: an input is filled at once and then read from a
 * moving position, an output gathers bytes until it is flushed. The asynchronous forms hand copies
 * to BackgroundWork and come back through a callback, which a request number silences when it is
 * out of date. Turn numbers settle which of several writes to one path stays.
 */
#include "engine/files/GFileSystem.h"
#include "engine/files/BackgroundWork.h"
#include "engine/files/GFileInput.h"
#include "engine/files/GFileOutput.h"
#include <algorithm>
#include <atomic>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <memory>
#include <mutex>
#include <sstream>
#include <stdexcept>
#include <unistd.h>
#include <unordered_map>

namespace fs = std::filesystem;

std::string GFileSystem::applicationDirectory;
std::string GFileSystem::storageDirectory;
std::string GFileSystem::cacheDirectory;

bool GFileSystem::exists(const std::string& path) {
    std::error_code error;
    return fs::exists(path, error);
}

bool GFileSystem::isDirectory(const std::string& path) {
    std::error_code error;
    return fs::is_directory(path, error);
}

std::vector<std::string> GFileSystem::getDirectoryListing(const std::string& path) {
    std::vector<std::string> names;
    std::error_code error;
    for (const fs::directory_entry& entry : fs::directory_iterator(path, error))
        names.push_back(entry.path().filename().string());
    // The file system lists names in no certain order. A folder that can't be opened gives an
    // empty list.
    std::sort(names.begin(), names.end());
    return names;
}

bool GFileSystem::createDirectory(const std::string& path) {
    std::error_code error;
    fs::create_directories(path, error);
    // Asks for the outcome instead of trusting the return value of create_directories, which is
    // false for a folder that was there already.
    return isDirectory(path);
}

bool GFileSystem::deleteFile(const std::string& path) {
    std::error_code error;
    // fs::remove would also delete an empty folder, so folders are turned away first. False as
    // well when there was nothing to delete.
    return !fs::is_directory(path, error) && fs::remove(path, error);
}

bool GFileSystem::deleteDirectory(const std::string& path) {
    std::error_code error;
    if (path.empty() || !fs::is_directory(path, error)) return false;
    fs::remove_all(path, error);
    // False may also mean that a part is gone already and the rest could not be deleted.
    return !error;
}

std::string GFileSystem::getParent(const std::string& path) {
    // With its last slash "/data/saves/" would have "/data/saves" as parent; without it the answer
    // is "/data". A lone "/" is kept.
    std::string whole = path;
    while (whole.size() > 1 && whole.back() == '/') whole.pop_back();
    return fs::path(whole).parent_path().string();
}

void GFileSystem::excludeFromBackup(const std::string&) {} // only phones back up

namespace {

bool readWhole(const std::string& path, std::string& bytes) {
    std::ifstream file(path, std::ios::binary);
    std::error_code error;
    // On some systems a folder opens like a file, so it is ruled out by name.
    if (!file || fs::is_directory(path, error)) return false;
    std::ostringstream content;
    // For an empty file this sets the stream's fail bit, which isn't asked about: an empty file
    // counts as read.
    content << file.rdbuf();
    bytes = std::move(content).str();
    return true;
}

unsigned takeTurn() {
    // The first turn is 1, so the 0 that a new path gets in `latest` is older than any.
    static std::atomic<unsigned> number = 0;
    return ++number;
}

/// A new name may reach the disk before its content does: then the file would be empty.
void sync(const std::string& path) {
    int handle = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (handle < 0) return;
    ::fsync(handle);
    ::close(handle);
}

/// Written aside and then renamed, so that a file is never left half written. Of two that are written at the same time
/// the one stays that was asked for last, whichever is ready first.
bool writeWhole(const std::string& path, const std::string& bytes, unsigned turn, bool isDurable) {
    // Held only for the comparison and the renaming. The slow writing needs no lock, as the turn
    // gives every write a file of its own, such as "save.new7".
    static std::mutex mutex;
    static auto* latest = new std::unordered_map<std::string, unsigned>;
    std::error_code error;
    fs::create_directories(fs::path(path).parent_path(), error);
    std::string aside = path + ".new" + std::to_string(turn);
    {
        std::ofstream file(aside, std::ios::binary | std::ios::trunc);
        // write may only fill a buffer; a full disk can show as late as flush. The block then
        // closes the file before it is synced and renamed.
        if (!file.write(bytes.data(), std::streamsize(bytes.size())) || !file.flush()) {
            fs::remove(aside, error);
            return false;
        }
    }
    if (isDurable) sync(aside);
    std::lock_guard lock(mutex);
    unsigned& last = (*latest)[path];
    // If turns 5 and 6 write the same path and 6 is renamed first, 5 finds last = 6, removes its
    // own file and reports success, since newer content stands there.
    if (last > turn) {
        fs::remove(aside, error);
        return true;
    }
    fs::rename(aside, path, error);
    if (!error) {
        // Raised only after the renaming has worked, so a failed write doesn't keep an older one
        // from taking its place.
        last = turn;
        return true;
    }
    fs::remove(aside, error);
    return false;
}

} // namespace

GFileInput::GFileInput(std::string path) : _path(std::move(path)) {}

bool GFileInput::open() {
    _position = 0;
    return readWhole(_path, _bytes);
}

void GFileInput::openAsync(Callback<bool> done) {
    struct Result {
        std::string bytes;
        bool read = false;
    };
    // Shared by work and callback. The thread writes only here and never into the input itself,
    // which the main thread may be using meanwhile.
    auto result = std::make_shared<Result>();
    int request = ++_request;
    // The input lives on until its file was read.
    BackgroundWork::run([result, path = _path] { result->read = readWhole(path, result->bytes); },
                        bind([this, self = Ref<GFileInput>(this), result, done, request] {
                            // Both close and another openAsync raise _request: if this one was 1
                            // and it now stands at 2, the result is dropped without a call.
                            if (request != _request || isDisposed()) return;
                            _bytes = std::move(result->bytes);
                            _position = 0;
                            done(result->read);
                        }));
}

void GFileInput::close() { ++_request; }
size_t GFileInput::getBytesAvailable() const { return _bytes.size(); }

std::string GFileInput::readUTFBytes(size_t length) {
    // _position never passes the end, so this subtraction can't wrap, while _position + length
    // could for a huge length.
    if (length > _bytes.size() - _position) throw std::out_of_range("The file " + _path + " ends here");
    std::string part = _bytes.substr(_position, length);
    _position += length;
    return part;
}

uint8_t GFileInput::readByte() { return uint8_t(readUTFBytes(1)[0]); }

std::string GFileInput::readUTF() {
    // Two statements, because the order of two calls within one expression isn't fixed. The high
    // byte comes first: bytes 1 and 2 mean a length of 258.
    size_t length = size_t(readByte()) << 8;
    length |= readByte();
    return readUTFBytes(length);
}

GFileOutput::GFileOutput(std::string path) : _path(std::move(path)) {}

void GFileOutput::writeByte(uint8_t value) { _bytes += char(value); }
void GFileOutput::writeBytes(std::string_view bytes) { _bytes += bytes; }

void GFileOutput::writeInt(int32_t value) {
    // Highest byte first: 258 becomes 0, 0, 1, 2.
    for (int shift = 24; shift >= 0; shift -= 8) _bytes += char(uint32_t(value) >> shift);
}

void GFileOutput::writeUTF(std::string_view text) {
    // Two bytes hold no greater length. Thrown before anything is added, so the gathered bytes
    // stay as they were.
    if (text.size() > 65535) throw std::out_of_range("A text of more than 65535 bytes needs writeBytes");
    writeByte(uint8_t(text.size() >> 8));
    writeByte(uint8_t(text.size()));
    writeBytes(text);
}

// The bytes are kept after writing; a second flush writes them all again, with what was added
// since.
bool GFileOutput::flush() { return writeWhole(_path, _bytes, takeTurn(), _isDurable); }

void GFileOutput::flushAsync(Callback<bool> done) {
    auto written = std::make_shared<bool>(false);
    int request = ++_request;
    // Bytes and turn are taken now, not when a thread gets to it: what is added later doesn't slip
    // in, and a flush asked for later wins.
    BackgroundWork::run([written, path = _path, bytes = _bytes, turn = takeTurn(),
                         isDurable = _isDurable] { *written = writeWhole(path, bytes, turn, isDurable); },
                        bind([this, self = Ref<GFileOutput>(this), written, done, request] {
                            if (request == _request && !isDisposed()) done(*written);
                        }));
}

// Silences only the callback; a write that was already asked for still takes place.
void GFileOutput::close() { ++_request; }
