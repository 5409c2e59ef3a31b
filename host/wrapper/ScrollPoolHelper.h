#pragma once
#include "host/wrapper/Component.h"
#include <vector>

class ObjectsPool;
class ScrollView;

/// One entry of a long list. Features derive theirs from it.
class ScrollData : public Object {
public:
    WeakRef<Component> Element; // the item that shows it now, or null
    virtual bool UsePool() const { return true; } // false: it has an item of its own
};

/// The owner of a long list makes and fills its items.
class IScrollElementProvider {
public:
    virtual ~IScrollElementProvider() = default;
    virtual Component* CreateElement(ScrollData& data) = 0; // null: none can be had
    virtual void InvalidateElement(ScrollData& data, Component* element) = 0;
    virtual void OnReturnToPool(Component* element) {}
};

/// Lists of thousands with only as many items as are in view: those that leave show what comes. The owner sets the
/// `ScrollView` to pool mode and passes on what its `InvalidateCallback` tells.
class ScrollPoolHelper {
public:
    template<class T>
    static void InvalidateItems(const std::vector<Ref<T>>& data, int dataIndex, ScrollView& scroll,
                                ObjectsPool& itemsPool, IScrollElementProvider& provider, bool hide, int anchor) {
        if (dataIndex < 0 || dataIndex >= int(data.size())) return;
        if (hide) Hide(*data[size_t(dataIndex)], scroll, itemsPool, provider);
        else Show(*data[size_t(dataIndex)], scroll, itemsPool, provider, anchor);
    }

private:
    static void Show(ScrollData& data, ScrollView& scroll, ObjectsPool& itemsPool, IScrollElementProvider& provider,
                     int anchor);
    static void Hide(ScrollData& data, ScrollView& scroll, ObjectsPool& itemsPool, IScrollElementProvider& provider);
    static void TakeAway(ScrollData& data, ScrollView& scroll, ObjectsPool& itemsPool);
};
