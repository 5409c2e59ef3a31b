#include "host/services/SoomlaAdQualityExtension.h"
#include "host/services/DeviceLibraries.h"
#include <utility>

void SoomlaAdQualityExtension::SetUserId(const std::string& p_pid) {
    DeviceLibraries::use("SoomlaAdQualityExtension", [&] {
        std::string former = std::exchange(_userId, p_pid);
        if (former.empty()) {
            _sdk->setUserConsent(true);
            _sdk->initialize(APP_KEY, {.userId = p_pid});
        } else if (former != p_pid) _sdk->changeUserId(p_pid);
    });
}
