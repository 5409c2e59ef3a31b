#pragma once
#include "game/backend/storage/Resource.h"

/// Reads one shipped file, off the frame: text, a decoded picture or bytes. It tries three times, and ends with exactly
/// one call of its completion.
class FFileLoader : public Object {
public:
    static constexpr const char* TYPE_STRING = "String";
    static constexpr const char* TYPE_BITMAP = "Bitmap";
    static constexpr const char* TYPE_BYTES = "Bytes";
    static constexpr int MAX_TRIES = 3;

    FFileLoader(std::string path, std::string type, std::string resourceId = "");
    void load(const Callback<FFileLoader*>& complete);
    static std::string typeOf(const std::string& path); // by its ending

    bool success = false;
    std::string error; // why it failed
    const std::string& getResourceId() const { return _resourceId.empty() ? _path : _resourceId; }
    const Resource& getResult() const { return _result; }

private:
    void read();
    std::string _path, _type, _resourceId;
    Resource _result;
    Callback<FFileLoader*> _complete;
    int _tries = 0;
};
