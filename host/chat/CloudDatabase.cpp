#include "host/chat/CloudDatabase.h"

namespace chat {

static Ref<CloudDatabase>& installed() {
    static auto* database = new Ref<CloudDatabase>; // never destroyed: statics end in any order
    return *database;
}

void CloudDatabase::install(Ref<CloudDatabase> database) { installed() = database; }
CloudDatabase* CloudDatabase::instance() { return installed().get(); }

} // namespace chat
