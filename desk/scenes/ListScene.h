#pragma once
#include "engine/node/GNode.h"
#include "host/wrapper/ScrollView.h"
#include "host/wrapper/Slider.h"
#include "host/wrapper/Text.h"
#include <map>

/// A screen made from a template, the way the events' screens are: two thousand players in a list, of which only those in
/// view exist.
class ListScene : public Object {
public:
    ListScene();

protected:
    void onDispose() override;

private:
    Ref<GNode> _node;
    Ref<UiObject> _screen;
};

/// What the screen does; its template fills the fields and names the method.
class ListSceneBehaviour : public UIBehaviour {
public:
    WeakRef<ScrollView> List;
    WeakRef<Text> Message;
    WeakRef<Slider> Jump;
    void onCheer();

protected:
    void Start() override;
    void OnDestroy() override;

private:
    void onItem(int index, bool hide, int anchor);
    std::map<int, Ref<UiObject>> _items;
    std::vector<Ref<UiObject>> _pool;
    int _cheers = 0;
};
