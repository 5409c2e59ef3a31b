#include "host/wrapper/ScrollPoolHelper.h"
#include "client/utils/ObjectsPool.h"
#include "host/wrapper/HostEngineWrapper.h"
#include "host/wrapper/ScrollView.h"

static constexpr const char* KEY = ""; // all items of a list are alike

void ScrollPoolHelper::TakeAway(ScrollData& data, ScrollView& scroll, ObjectsPool& itemsPool) {
    Ref<Component> item = data.Element.get();
    scroll.RemoveItem(item->GetGUIElement());
    item->getUiObject()->SetActive(false);
    if (!data.UsePool()) return;
    itemsPool.returnToPool(KEY, item);
    data.Element = nullptr;
}

void ScrollPoolHelper::Show(ScrollData& data, ScrollView& scroll, ObjectsPool& itemsPool,
                            IScrollElementProvider& provider, int anchor) {
    if (data.Element) TakeAway(data, scroll, itemsPool);
    if (data.Element) HostEngineWrapper::Destroy(data.Element->getUiObject()); // its own; the new one takes its place
    Ref<Object> item = data.UsePool() ? itemsPool.getFromPool(KEY) : nullptr;
    if (!item) {
        item = provider.CreateElement(data);
        if (data.UsePool()) item = itemsPool.addToPool(KEY, item);
    }
    if (!item) return;
    auto* element = static_cast<Component*>(item.get());
    element->getUiObject()->SetActive(true);
    data.Element = element;
    scroll.AddItem(element->GetGUIElement());
    provider.InvalidateElement(data, element);
    scroll.SetElementPosition(element, anchor);
}

void ScrollPoolHelper::Hide(ScrollData& data, ScrollView& scroll, ObjectsPool& itemsPool,
                            IScrollElementProvider& provider) {
    if (!data.Element) return;
    if (data.UsePool()) provider.OnReturnToPool(data.Element);
    if (data.Element) TakeAway(data, scroll, itemsPool);
}
