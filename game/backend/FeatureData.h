#pragma once
#include "base/Object.h"
#include <functional>
#include <vector>

class DataManager;
class Dynamic;

/// A feature's own share of profile and actions, made and ended with the data manager. It names itself where it is
/// written: `static const FeatureData::Register<TowerEventDataManager> registered;`
class FeatureData : public Object {
public:
    virtual void readProfile(const Dynamic&) {}

    using Maker = std::function<Ref<FeatureData>(DataManager*)>;
    static std::vector<Maker>& makers() {
        static auto* list = new std::vector<Maker>;
        return *list;
    }
    template<class T> struct Register {
        Register() {
            makers().push_back([](DataManager* data) -> Ref<FeatureData> { return make<T>(data); });
        }
    };
};
