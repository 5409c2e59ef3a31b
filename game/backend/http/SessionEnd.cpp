#include "game/backend/http/SessionEnd.h"
#include "game/backend/Session.h"
#include "game/backend/http/PHP.h"

bool SessionEnd::isMeant(int code) {
    return code == PHP::CLIENT_INVALID_SESSION || code == PHP::CLIENT_EXPIRED_SESSION;
}

void SessionEnd::check(const std::string& key, int code, const Dynamic& reply) {
    if (isMeant(code) && key == Session::verification_key) onEnded().dispatch(code, reply);
}

GCallback2<int, const Dynamic&>& SessionEnd::onEnded() {
    static auto* signal = new GCallback2<int, const Dynamic&>;
    return *signal;
}
