#pragma once
#include "base/Callback.h"
#include "base/Object.h"
#include <cstdint>
#include <string>

/// Reads a whole file, now or in the background, and takes it apart.
class GFileInput : public Object {
public:
    explicit GFileInput(std::string path);
    /// Now: true when it could be read. Later: `done` gets that on the main thread of a later frame.
    bool open();
    void openAsync(Callback<bool> done);
    void close(); // a callback that was waited for never comes

    size_t getBytesAvailable() const; // the whole length
    const std::string& getBytes() const { return _bytes; }
    uint8_t readByte();
    std::string readUTF(); // its length stands in front, two bytes
    std::string readUTFBytes(size_t length);

private:
    std::string _path, _bytes;
    size_t _position = 0;
    int _request = 0; // grows when nobody waits for the last one any more
};
