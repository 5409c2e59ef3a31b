/*
 * Keeps the installed store in a holder that is made once and never deleted.
 */
#include "billing/IStoreModule.h"

static Ref<IStoreModule>& installed() {
    static auto* held = new Ref<IStoreModule>;
    return *held;
}

IStoreModule* IStoreModule::instance() { return installed(); }
void IStoreModule::install(Ref<IStoreModule> store) { installed() = store; }
