#include "base/Register.h"
#include "engine/components/GSprite.h"
#include "engine/node/GNode.h"
#include "game/screens/loading/ILoadingSnapshot.h"

namespace {

class DummyLoadingSnapshot : public Object, public ILoadingSnapshot {
public:
    void createSnapshot(Core*, const Callback<GNode*>& callback) override {
        callback(GNode::createWithComponent<GSprite>("snapshot")->getNode());
    }
};

const Register<DummyLoadingSnapshot> registered("DummyLoadingSnapshot");
const Class* snapshotClass = nullptr;

} // namespace

Ref<ILoadingSnapshot> LoadingSnapshotFactory::createLoadingSnapshot() {
    Ref<Object> made = (snapshotClass ? *snapshotClass : Class::of<DummyLoadingSnapshot>()).create();
    return dynamic_cast<ILoadingSnapshot*>(made.get());
}

void LoadingSnapshotFactory::setLoadingSnapshotClass(const Class& type) { snapshotClass = &type; }
