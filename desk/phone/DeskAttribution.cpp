/*
 * Registers the word `came`, which hands a source to the attribution service as if it had reported
 * an install or a return.
 */
#include "desk/phone/DeskAttribution.h"
#include "desk/driver/Driver.h"
#include "host/services/StaticNativeExtension.h"

static const bool worded = (Driver::addWord("came",
                                            [](Driver&, const Driver::Words& words) {
                                                auto* service = dynamic_cast<HostAppsFlyer*>(
                                                    StaticNativeExtension::instance().appsflyerExtension());
                                                // Read with `at` before `words[1]` is touched: a
                                                // line that is too short throws here instead of
                                                // reading past the end.
                                                const std::string& source = words.at(2);
                                                if (words[1] == "install") service->onConversionDataSuccess(source);
                                                else service->onAppOpenAttribution(source);
                                            }),
                            true);
