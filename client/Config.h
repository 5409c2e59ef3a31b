#pragma once
#include <string>

/// What tells one build from another. The addresses are settings: a build, or the desk, puts its own in their place
/// before the game starts.
class Config {
public:
    static inline const std::string VERSION_NUMBER = "1.6.2";
    static inline const std::string PLATFORM_APPLE = "ios", PLATFORM_GOOGLE = "google", PLATFORM_AIR = "air",
                                    PLATFORM_HUAWEI = "huawei", PLATFORM_EDITOR = "editor";
    static inline const std::string OS_ANDROID = "android", OS_IOS = "ios";
    static inline const std::string BUILD_TYPE_LIVE = "live", BUILD_TYPE_DEV = "dev", BUILD_TYPE_TEST = "test";

    static inline bool PRODUCTION = true;
    static inline std::string PLATFORM = PLATFORM_GOOGLE;
    static inline std::string BUILD_TYPE = BUILD_TYPE_LIVE;
    static inline std::string FB_APP_ID; // the social login's number for this build
    static inline std::string FAKE_PID; // a developer build logs in as this player
    static inline std::string FIREBASE_STATUS = "NULL";
    static inline std::string GATEWAY_URL; // of the game server, ending in /miner/
    static inline std::string GATEWAY_URL_INTERNAL; // the same for developers' logins
    static inline std::string LOG_HOST; // of the log collector

    static std::string OS() { return PLATFORM == PLATFORM_APPLE ? OS_IOS : OS_ANDROID; }
    static std::string LOGSTASH_URL() { return LOG_HOST + (isLive() ? "/applogs/qv/" : "/applogs/qv-dev/"); }
    static bool isPlatform(const std::string& platform) { return PLATFORM == platform; }
    static bool isOperationSystem(const std::string& os) { return OS() == os; }
    static bool isBuildType(const std::string& buildType) { return BUILD_TYPE == buildType; }
    static bool isLive() { return isBuildType(BUILD_TYPE_LIVE); }
    static bool isDev() { return isBuildType(BUILD_TYPE_DEV); }
    static bool isTest() { return isBuildType(BUILD_TYPE_TEST); }
    static bool isEmulator() { return isPlatform(PLATFORM_AIR) || isPlatform(PLATFORM_EDITOR); }
};

/// Keys under which the Apple sign-in keeps its data.
class ConfigValues {
public:
    static inline const std::string LOCAL_STORE_IOS_JWT_TOKEN = "ios_jwt_token";
    static inline const std::string LOCAL_STORE_IOS_USER_ID = "ios_user_id";
};
