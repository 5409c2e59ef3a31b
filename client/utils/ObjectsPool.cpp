#include "client/utils/ObjectsPool.h"
#include <algorithm>

Ref<Object> ObjectsPool::getFromPool(const std::string& p_key) {
    auto free = _objectsPool.find(p_key);
    if (free == _objectsPool.end() || free->second.empty()) return nullptr;
    Ref<Object> object = free->second.back();
    free->second.pop_back();
    _objectsUsed.push_back(object);
    return object;
}

Ref<Object> ObjectsPool::addToPool(const std::string& p_key, Ref<Object> p_object, bool p_return) {
    if (!p_object) return nullptr;
    _objectsPool[p_key].push_back(p_object);
    return p_return ? getFromPool(p_key) : nullptr;
}

void ObjectsPool::returnToPool(const std::string& p_key, Object* p_object) {
    Ref<Object> held = p_object;
    auto used = std::find(_objectsUsed.begin(), _objectsUsed.end(), p_object);
    if (used != _objectsUsed.end()) _objectsUsed.erase(used);
    auto free = _objectsPool.find(p_key);
    if (free != _objectsPool.end()) free->second.push_back(held);
}

void ObjectsPool::clearPool() {
    _objectsPool.clear();
    _objectsUsed.clear();
}

void ObjectsPool::dispose_protected() {
    clearPool();
    AbstractGameObject::dispose_protected();
}
