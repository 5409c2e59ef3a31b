#pragma once
#include "base/Object.h"
#include <functional>
#include <string>

/// Small values that outlive the game's end, as texts under keys.
class IPersistentStorage : public Object {
public:
    virtual bool isSet(const std::string& key) = 0;
    virtual void storeString(const std::string& key, const std::string& value) = 0;
    virtual std::string loadString(const std::string& key, const std::string& defaultValue) = 0;
    virtual void storeFloat(const std::string& key, double value) = 0;
    virtual double loadFloat(const std::string& key, double defaultValue) = 0;
    virtual void storeBool(const std::string& key, bool value) = 0;
    virtual bool loadBool(const std::string& key, bool defaultValue) = 0;
};

/// Knows how a store is made, and keeps one for each prefix.
class PersistentStorage {
public:
    using Maker = std::function<Ref<IPersistentStorage>(const std::string& prefix)>;
    static void init(Maker maker); // throws when it was called before
    static bool isInitialized();
    static IPersistentStorage* getByKey(const std::string& key);
    static void reset(); // for tests
};
