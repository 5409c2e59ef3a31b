#include "desk/server/ServerLine.h"
#include "game/backend/Session.h"
#include <httplib.h>

std::optional<std::string> ServerLine::ask(const std::string& address, const std::string& question,
                                           const std::string& body) {
    size_t path = address.find('/', address.find("//") + 2);
    if (path == std::string::npos) return {};
    httplib::Client client(address.substr(0, path));
    client.set_connection_timeout(1);
    client.set_read_timeout(1);
    httplib::Headers who{
        {"X-VER-KEY", Session::verification_key}, {"X-PLAYER-ID", Session::getUid()}, {"BC-PLATFORM", "mobile"}};
    auto reply = client.Post(address.substr(path) + question, who, body, "application/json");
    if (!reply || reply->status != 200) return {};
    return reply->body;
}
