#include "game/session/Attribution.h"
#include "client/Config.h"
#include "client/log/DWHEvents.h"
#include "client/log/MurroError.h"
#include "game/backend/DataManager.h"
#include "game/backend/Session.h"
#include "game/backend/http/PHP.h"
#include "host/services/IAppsFlyerExtension.h"
#include "host/services/StaticNativeExtension.h"

static IAppsFlyerExtension& device() { return *StaticNativeExtension::instance().appsflyerExtension(); }

void Attribution::start(DataManager* dataManager) {
    device().getConversionData(
        bind(dataManager, [dataManager](const std::string& data) { setAppsflyerData(*dataManager, data, "install"); }));
    device().getRetargetingData(bind(
        dataManager, [dataManager](const std::string& data) { setAppsflyerData(*dataManager, data, "retargeting"); }));
}

void Attribution::setAppsflyerData(DataManager& dataManager, const std::string& data, const char* type) {
    if (data.empty()) return MurroError::info("DataManager - conversionDataCallback empty data");
    std::string uid = device().getAppsFlyerUID();
    auto php = make<PHP>(
        &dataManager, "appsflyer.php",
        bind(&dataManager, [](const Dynamic&) { MurroError::info("AppsFlyer data pushed successfully"); }),
        bind(&dataManager, [](const Dynamic& why) { MurroError::info("AppsFlyer data push failed " + why.toText()); }),
        bind(&dataManager, [] { MurroError::info("AppsFlyer data push failed with connection error"); }));
    php->variables = {{"player_id", Session::getUid()}, {"uid", uid}, {"type", type}, {"data", data}};
    php->callPHP();
    if (!Config::isEmulator()) DWHEvents::sendEventAppsFlyerIdObtained(uid);
}
