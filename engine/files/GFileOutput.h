#pragma once
#include "base/Callback.h"
#include "base/Object.h"
#include <cstdint>
#include <string>
#include <string_view>

/// Gathers bytes and writes them as one file; missing folders are created, and a file is never left half written.
class GFileOutput : public Object {
public:
    explicit GFileOutput(std::string path);
    void writeByte(uint8_t value);
    void writeInt(int32_t value);
    void writeUTF(std::string_view text);
    void writeBytes(std::string_view bytes);
    /// The file is there also when the battery dies right after: that takes milliseconds more.
    void setDurable() { _isDurable = true; }
    bool flush();
    void flushAsync(Callback<bool> done);
    void close();

private:
    std::string _path, _bytes;
    bool _isDurable = false;
    int _request = 0;
};
