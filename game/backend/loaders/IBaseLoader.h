#pragma once
#include "base/Callback.h"
#include <string>

/// What the loaders manager asks of every table and text loader.
class IBaseLoader {
public:
    virtual ~IBaseLoader() = default;
    virtual void load(const Callback<>& callback, const std::string& url = "", bool preferEmbedded = false) = 0;
    virtual void process() = 0; // reads what has arrived
    virtual std::string name() const = 0;
    virtual bool exists(int id) const = 0;
    virtual void setStrict(int level) = 0;
    virtual bool isLoaded() const = 0;
    virtual void handleUndefinedRecord() = 0;
};

/// A table of variants that apply to one group of players each.
class IGroupLoader {
public:
    virtual ~IGroupLoader() = default;
    virtual std::string getGroup(int id) = 0;
};
