#pragma once
#include "base/Callback.h"

class Class;
class Core;
class GNode;

/// Makes a picture of the game to show while something loads. The caller hangs its node up in the same frame.
class ILoadingSnapshot {
public:
    virtual ~ILoadingSnapshot() = default;
    virtual void createSnapshot(Core* core, const Callback<GNode*>& callback) = 0;
};

/// Chooses the class that makes them; without another one the picture is empty.
class LoadingSnapshotFactory {
public:
    static Ref<ILoadingSnapshot> createLoadingSnapshot();
    static void setLoadingSnapshotClass(const Class& type);
};
