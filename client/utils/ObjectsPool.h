#pragma once
#include "client/AbstractGameObject.h"
#include <map>
#include <string>

/// Cards and other parts of lists that are used again instead of being built anew, by a key for each kind.
class ObjectsPool : public AbstractGameObject {
public:
    Ref<Object> getFromPool(const std::string& p_key); // null: none is free
    /// Takes in a new object; with `p_return` it is handed straight back as used.
    Ref<Object> addToPool(const std::string& p_key, Ref<Object> p_object, bool p_return = true);
    void returnToPool(const std::string& p_key, Object* p_object);
    void clearPool(); // forgets them; they are not disposed
    int getUsedCount() const { return int(_objectsUsed.size()); }

protected:
    void dispose_protected() override;

private:
    std::map<std::string, std::vector<Ref<Object>>> _objectsPool;
    std::vector<Ref<Object>> _objectsUsed;
};
