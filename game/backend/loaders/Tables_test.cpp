#include "client/Config.h"
#include "client/http/IHttpClient.h"
#include "client/log/MurroError.h"
#include "client/testing/MemoryStorage.h"
#include "client/timers/IdTimer.h"
#include "engine/files/BackgroundWork.h"
#include "engine/files/GFileSystem.h"
#include "engine/tween/GTween.h"
#include "game/backend/IConfigCustomValues.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/InfoScreensDef.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/ZIPLoader.h"
#include "game/backend/loaders/csv_loaders/ConfigMobilesLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/ConfigsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/LevelupsLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/PopupHintContentLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/RandomRewardLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/storage/CDNService.h"
#include "game/backend/storage/EmbeddedData.h"
#include "game/backend/storage/LocalStorageService.h"
#include <cmath>
#include <filesystem>
#include <gtest/gtest.h>
#include <map>
#include <zip.h>

namespace {

/// The content delivery network: answers in the next frame with what it has.
class Network : public IHttpClient {
public:
    std::map<std::string, std::string> files; // by path
    std::vector<std::string> asked;
    bool isUp = true;

    int send(const HttpExchange& exchange, const Callback<const HttpReply&>& onComplete) override {
        _waiting.push_back({exchange.url, onComplete});
        return int(++_id);
    }
    void cancel(int) override {}
    int getPendingCount() const override { return int(_waiting.size()); }
    void answer() {
        for (auto& [url, onComplete] : std::exchange(_waiting, {})) {
            std::string path = url.substr(std::string("http://cdn/").size());
            path = path.substr(0, path.find('?'));
            asked.push_back(path);
            HttpReply reply;
            auto found = files.find(path);
            if (isUp && found != files.end()) reply.body = found->second;
            reply.loaded = !reply.body.empty();
            reply.status = reply.loaded ? 200 : 404;
            onComplete(reply);
        }
    }

private:
    std::vector<std::pair<std::string, Callback<const HttpReply&>>> _waiting;
    int _id = 0;
};

struct Tables : testing::Test {
    std::string folder = std::filesystem::temp_directory_path() / ("murro-tables-" + std::to_string(getpid()));
    Ref<Network> network = make<Network>();
    Ref<MemoryStorage> settings = make<MemoryStorage>();
    std::vector<std::string> errors;

    Tables() {
        std::filesystem::remove_all(folder);
        GFileSystem::applicationDirectory = folder + "/app";
        GFileSystem::storageDirectory = folder + "/storage";
        LocalStorageService::assets()->closeDownloads();
        IHttpClient::init(network);
        PersistentStorage::reset();
        PersistentStorage::init([this](const std::string&) { return Ref<IPersistentStorage>(settings.get()); });
        LocalStorageService::cdnRoot = [] { return std::string("http://cdn/"); };
        Session::cdn_root = "http://cdn/";
        MurroError::onError().add(bind(network, [this](const std::string&, const std::string& text) {
            errors.push_back(text.substr(0, text.find("ID:")));
        }));
    }
    ~Tables() override {
        IHttpClient::init(nullptr);
        network->dispose();
        PersistentStorage::reset();
        GTween::disposeAll();
        IdTimer::clearAll();
        LocalizationManager::clear();
        Session::cdn_root = "";
        Session::loadDefinitionsFromZipEnabled = Session::useCrowdin = false;
        std::filesystem::remove_all(folder);
    }
    void pass(double seconds) {
        for (double t = 0; t < seconds; t += 0.25) {
            BackgroundWork::finish();
            network->answer();
            BackgroundWork::finish();
            GTween::update(250);
            IdTimer::processTick(250);
        }
    }
    Ref<LoadersManager> loadAll() {
        Ref<LoadersManager> manager = make<LoadersManager>();
        manager->init(0);
        // without rows
        for (const auto& [file, columns] : manager->describeFiles()) network->files.try_emplace(file, columns);
        bool ready = false;
        manager->load(bind([&ready] { ready = true; }));
        for (int i = 0; i < 400 && !ready; ++i) pass(0.25);
        EXPECT_TRUE(ready);
        return manager;
    }
    template<class T> Ref<T> table(const std::string& name, const std::string& text) {
        network->files["quarn/" + name + ".quarn"] = text;
        Ref<T> loader = make<T>();
        loader->setUrl(name + ".quarn", "quarn/" + name + ".quarn");
        loader->load({});
        pass(40);
        loader->process();
        return loader;
    }
};

std::string pack(const std::map<std::string, std::string>& files) {
    std::string path = std::filesystem::temp_directory_path() / ("murro-pack-" + std::to_string(getpid()));
    zip_t* archive = zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    for (const auto& [name, content] : files)
        zip_file_add(archive, name.c_str(), zip_source_buffer(archive, content.data(), content.size(), 0), 0);
    zip_close(archive);
    std::string bytes(std::filesystem::file_size(path), 0);
    FILE* file = std::fopen(path.c_str(), "rb");
    EXPECT_EQ(std::fread(bytes.data(), 1, bytes.size(), file), bytes.size());
    std::fclose(file);
    std::filesystem::remove(path);
    return bytes;
}

struct Spades : DefinitionLoaderCSVBaseClass {
    Column name{this, "name"}, level{this, "level"}, list{this, "list"};
};

} // namespace

TEST_F(Tables, CellsAreReadAsTheyAreAskedFor) {
    Ref<Spades> t = table<Spades>(
        "spades", "id|@name|level|list\n5|Spade|3|3,0,-2,x,7\n 7 |Pick||a,,b\n5|Shovel|4|1\n8|Short\n9|last|1|1");
    EXPECT_EQ(t->getKeys(), (std::vector<int>{5, 7, 8})); // no line feed, no record
    EXPECT_EQ(t->getValueString(5, t->name), "Shovel"); // the later line wins
    EXPECT_EQ(t->getValueInt(7, t->level), 0);
    EXPECT_EQ(t->getValueString(7, t->level), "0"); // a cell stays what it was first read as
    EXPECT_EQ(t->getValueVectorString(7, t->list), (std::vector<std::string>{"a", "b"}));
    EXPECT_EQ(t->getValueInt(8, t->level), 0);
    EXPECT_TRUE(t->getValueVectorInt(8, t->list).empty());
    EXPECT_TRUE(errors.empty());
    EXPECT_EQ(t->getValueInt(5, -1), 0);
    EXPECT_TRUE(std::isnan(t->getValueNumber(0, t->level)));
    EXPECT_TRUE(errors.empty()) << "the player can't mend that";
    Ref<Spades> other = table<Spades>("others", "id|name|level|list\n1|a||3,0,-2,x,7\n");
    EXPECT_EQ(other->getValueVectorInt(1, other->list), (std::vector<int>{3, 7}));
    EXPECT_EQ(other->getValueString(1, other->level), "");
    other->dispose();
    EXPECT_EQ(other->getValueInt(1, 0), 0);
}

/// A costume that was taken out of the tables, and that somebody still owns.
TEST_F(Tables, AnUnknownIdFetchesTheTableAnewOnceForEachVersion) {
    std::string version = "57";
    LocalStorageService::cdnVersion = [&version] { return version; };
    LocalStorageService* cache = LocalStorageService::assets();
    for (bool isNew : {true, false, true}) {
        Ref<Spades> t = table<Spades>("spades", "id|name|level|list\n5|Spade|3|1\n");
        EXPECT_EQ(t->getValueInt(99, t->level, false), 0);
        EXPECT_TRUE(cache->hasOnLocal("quarn/spades.quarn"));
        EXPECT_EQ(t->getValueInt(99, t->level), 0);
        EXPECT_EQ(cache->hasOnLocal("quarn/spades.quarn"), !isNew);
        t->setStrict(2);
        EXPECT_THROW(t->getValueInt(99, t->level), std::runtime_error);
        if (!isNew) version = "58";
    }
    EXPECT_TRUE(errors.empty());
    EXPECT_EQ(settings->values["force_delete_cache"], "");
    LocalStorageService::cdnVersion = [] { return std::string("0"); };
}

TEST_F(Tables, ATableThatIsCutOrLacksAColumnIsFetchedOnceMore) {
    const std::string whole = "id|name|level|list\n5|Spade|3|1\n6|Pick|4|1\n";
    LocalStorageService* cache = LocalStorageService::assets();
    for (const std::string& kept :
         {whole.substr(0, 30), std::string("id|name\n5|Old\n"), std::string("<html>\n</html>\n")}) {
        cache->writeBytes("quarn/spades.quarn", kept);
        pass(1);
        network->asked.clear();
        EXPECT_EQ(table<Spades>("spades", whole)->getKeys().size(), 2u) << kept;
        EXPECT_EQ(network->asked.size(), 1u) << kept;
        cache->closeDownloads(); // another start
    }
    // The newest version lacks it too: the game does without, and doesn't ask at each start.
    for (size_t requests : {2u, 0u}) {
        network->asked.clear();
        Ref<Spades> t = table<Spades>("picks", "id|name\n5|Pick\n");
        EXPECT_EQ(network->asked.size(), requests);
        EXPECT_EQ(t->getValueString(5, t->name), "Pick");
        EXPECT_EQ(t->getValueInt(5, t->level), 0);
        cache->closeDownloads();
    }
    EXPECT_TRUE(errors.empty());
}

TEST_F(Tables, AFileThatNeverComesDoesNotStopTheGame) {
    network->isUp = false;
    Ref<Spades> t = make<Spades>();
    bool loaded = false;
    t->setUrl("spades.quarn", "quarn/spades.quarn");
    t->load(bind(network, [&] { loaded = true; }));
    pass(100);
    EXPECT_FALSE(loaded);
    pass(60); // five attempts for each of four tries
    EXPECT_TRUE(loaded);
    EXPECT_EQ(network->asked.size(), 20u);
    t->process();
    EXPECT_TRUE(errors.empty());
    EXPECT_FALSE(t->exists(5));
}

TEST_F(Tables, AllTablesComeOneByOneAndThenFromTheCache) {
    network->files["quarn/levelups.quarn"] = "id|xp|reward\n1|100|\n2|250|1,2\n3|900|3\n";
    network->files["quarn/levelups_reward.quarn"] =
        "id|object_id|type|amount|ab_tests\n1|2|material|5|\n2|1|usable|0|\n3|1|usable|2|7,9\n";
    network->files["quarn/levelups_reward_ab_tests.quarn"] =
        "id|group|type|object_id|amount\n7|a|tablet|4|1\n9|b|token|5|6\n";
    Ref<LoadersManager> manager = loadAll();
    EXPECT_EQ(manager->getLoadersLoadedCnt(), 85);
    EXPECT_EQ(network->asked.front(), "quarn/tutorials.quarn");
    EXPECT_EQ(std::count(network->asked.begin(), network->asked.end(), "quarn/locations/locations_8.quarn"), 1);
    LevelupsLoaderCSV* levels = manager->getLevelupsLoader();
    ASSERT_TRUE(levels);
    EXPECT_EQ(levels->getXp(2), 250);
    EXPECT_EQ(levels->getXp(3), 0); // the highest
    EXPECT_EQ(levels->getRewards(2), (std::vector<ItemDef>{{2, "material", 5}}));
    DefinitionLoaderCSVBaseClass::earlyRebalanceGroup = "b";
    EXPECT_EQ(levels->getRewards(3), (std::vector<ItemDef>{{5, "token", 6}}));
    DefinitionLoaderCSVBaseClass::earlyRebalanceGroup = "";
    manager->dispose();
    EXPECT_EQ(manager->getConfigsLoader(), nullptr);

    network->asked.clear();
    network->isUp = false; // the server has gone: the cache has all
    manager = loadAll();
    EXPECT_TRUE(network->asked.empty());
    EXPECT_EQ(manager->getLevelupsLoader()->getXp(1), 100);
    manager->dispose();

    network->isUp = true; // one file changed
    settings->values["environment"] = Config::BUILD_TYPE;
    CDNService::instance().handleCdnResponse(
        "1",
        Dynamic::fromJson(
            R"({"from_version":3,"to_version":4,"file_changes":[{"file_path":"quarn/levelups.quarn"},{"file_path":"../x"},{"file_path":""}]})"));
    EXPECT_EQ(CDNService::instance().getCdnVersion("1"), "4");
    loadAll()->dispose();
    EXPECT_EQ(network->asked, std::vector<std::string>{"quarn/levelups.quarn"});
}

TEST_F(Tables, TheArchiveBringsAllAtOnce) {
    Session::loadDefinitionsFromZipEnabled = true;
    network->files["quarn.zip"] = pack({{"quarn/levelups.quarn", "id|xp|reward\n1|7|\n2|8|\n"},
                                        {"../evil", "x"},
                                        {"quarn/cities.quarn", "id|req_quest_a|req_quest_step|region_id\n1|0|0|1\n"}});
    Ref<LoadersManager> manager = loadAll();
    EXPECT_EQ(network->asked.front(), "quarn.zip");
    EXPECT_EQ(std::count(network->asked.begin(), network->asked.end(), "quarn/levelups.quarn"), 0);
    EXPECT_EQ(manager->getLevelupsLoader()->getXp(1), 7);
    EXPECT_TRUE(LocalStorageService::assets()->hasOnLocal("quarn/cities.quarn"));
    EXPECT_FALSE(std::filesystem::exists(folder + "/storage/evil"));
    manager->dispose();

    // A table changes while the program lives: the game that begins then has it.
    LocalStorageService::assets()->deleteFile("quarn/levelups.quarn");
    network->files["quarn/levelups.quarn"] = "id|xp|reward\n1|9|\n2|10|\n";
    manager = loadAll();
    EXPECT_EQ(manager->getLevelupsLoader()->getXp(1), 9);
    manager->dispose();
    for (const std::string& broken : {std::string("PK rubbish"), std::string("PK\5\6") + std::string(18, 0),
                                      network->files["quarn.zip"].substr(0, 200)})
        EXPECT_THROW(ZIPLoader::unpack(broken), std::runtime_error);
}

TEST_F(Tables, ConfigurationFitsBuildAndPlayer) {
    std::string columns = "id|environment|platform|mobile_version|sounds|offer_wall|revu_offerwall|low_memory_handling|"
                          "mobile_default_zoom";
    Ref<ConfigMobilesLoaderCSV> mobile = table<ConfigMobilesLoaderCSV>(
        "config_mobiles", columns + "\n1|dev|android|9.9.9|0|0|0|1|2\n2|prod|android|1.6.2|1|1|1|0|0.5\n");
    EXPECT_EQ(mobile->getMobileVersion(), "1.6.2");
    EXPECT_TRUE(mobile->isRevuOfferWallEnabled());
    EXPECT_EQ(mobile->getMobileDefaultZoom(), 0.5);
    EXPECT_EQ(settings->values["low_memory_handling_denied"], "1");
    Ref<ConfigMobilesLoaderCSV> empty = table<ConfigMobilesLoaderCSV>("config_mobiles2", columns + "\n1|x|y|||||0|\n");
    EXPECT_EQ(empty->getMobileVersion(), "");
    EXPECT_TRUE(empty->isLowMemoryHandlingAllowed());

    struct Custom : Object, IConfigCustomValues {
        std::optional<std::string> getConfigCustomValue(const std::string& loader, const std::string& name) override {
            return loader == "config" && name == "digging_queue_size" ? std::optional<std::string>("12") : std::nullopt;
        }
    };
    Ref<Custom> custom = make<Custom>();
    Ref<ConfigsLoaderCSV> configs = table<ConfigsLoaderCSV>(
        "configs", "id|digging_queue_size|starting_stamina|teams_logo_graphics\n4|3|100|5,0,6\n");
    configs->setConfigID(4, custom.get());
    EXPECT_EQ(configs->getDiggingQueueSize(), 12);
    EXPECT_EQ(configs->getStartingStamina(), 100);
    EXPECT_EQ(configs->getTeamsLogoGraphics(), (std::vector<int>{5, 6}));
}

TEST_F(Tables, RewardsAreDrawnByTheirWeights) {
    network->files["quarn/random_rewards_items.quarn"] =
        "id|object_id|type|amount|chance|region_id\n1|1|material|[level]*2|10|0\n2|2|material|(1+2)*3.5|30|3\n3|3|"
        "usable|4|60|4\n";
    Ref<RandomRewardLoaderCSV> pools =
        table<RandomRewardLoaderCSV>("random_rewards", "id|name|items\n1|all|1,2,3\n2|one|3\n3|none|\n");
    EXPECT_EQ(pools->getItems(1, 0, 10).size(), 3u);
    EXPECT_EQ(pools->getItems(1, 3, 10).size(), 2u);
    EXPECT_EQ(pools->getItems(1, 0, 10)[0].amount, 20);
    EXPECT_EQ(pools->getItems(1, 0, 10)[1].amount, 10);
    std::map<int, int> drawn;
    for (int seed = 1; seed <= 3000; ++seed) ++drawn[pools->getRandomRewardFromPool(1, 0, seed, 1)->def_id];
    EXPECT_NEAR(drawn[1], 300, 120);
    EXPECT_NEAR(drawn[3], 1800, 240);
    EXPECT_EQ(pools->getRandomRewardFromPool(1, 0, 77, 1)->def_id, pools->getRandomRewardFromPool(1, 0, 77, 5)->def_id);
    EXPECT_EQ(pools->getRandomRewardFromPool(2, 0, 5, 1)->def_id, 3);
    EXPECT_FALSE(pools->getRandomRewardFromPool(3, 0, 5, 1));
    EXPECT_EQ(errors.size(), 2u);
}

TEST_F(Tables, RowsOfAPopupComeInTheirOrder) {
    auto hints = table<PopupHintContentLoaderCSV>(
        "popup_hint_contents",
        "id|content_id|order_id|speaker|type|content|position\n1|12|3|||c|\n2|12|1|||a|\n3|13|1|||x|\n4|12|2|||b|\n");
    EXPECT_EQ(hints->getContentList(12), (std::vector<int>{2, 4, 1}));
    EXPECT_TRUE(hints->getContentList(99).empty());
    InfoScreensDef pages({{2, "", "second", ""}, {1, "", "first", ""}});
    EXPECT_EQ(pages.getDescAtPage(1), "first");
    EXPECT_EQ(pages.getDescAtPage(0), "");
}

TEST_F(Tables, TextsComeInThePlayersLanguage) {
    EmbeddedData::instance()->addData(
        "assets/langs/login_screen_locas.xml",
        Resource{"<texts><langs><language id='EN'><item index='HELLO'>Hello</item><item index='SHME55'>XXX "
                 "days</item></language>"
                 "<language id='CZ'><item index='HELLO'>Ahoj</item></language></langs></texts>",
                 nullptr});
    for (auto [given, lang] : std::initializer_list<std::pair<const char*, const char*>>{
             {"pt-BR", "PT"}, {"English", "EN"}, {"", "EN"}, {"da", "DK"}, {"sv", "SE"}, {"el", "GR"}, {"cs", "CZ"}})
        EXPECT_EQ(LocalizationManager::setLang(given), lang);
    EXPECT_EQ(settings->values["settings_lang"], "CZ");
    EXPECT_EQ(LocalizationManager::trans("HELLO"), "Ahoj");
    EXPECT_EQ(LocalizationManager::trans("SHME55", {5}), "5 days"); // only English has it
    EXPECT_EQ(LocalizationManager::trans("NO"), "??NO??");
    EXPECT_EQ(LocalizationManager::trans("NO", {}, true, "", ""), "");
    EXPECT_EQ(LocalizationManager::formatTime(3725), "01:02:05");
    EXPECT_EQ(LocalizationManager::formatTime(359999), "99:59:59");
    EXPECT_EQ(LocalizationManager::formatTime(360000), "5 days");
    EXPECT_EQ(LocalizationManager::formatTime(3600, 1), "1 days");

    Session::useCrowdin = true;
    network->files["localization_crowdin/hash_file.csv"] = "EN/localization.csv,aa\nCZ/localization.csv,3f9a";
    network->files["localization_crowdin/CZ/localization.csv"] =
        "HELLO*#*Nazdar\nGET*#*Vezmi XXX h@@@za ΧΧΧ…\nodd*#*b*#*c";
    Ref<LoadersManager> manager = make<LoadersManager>();
    auto load = [&] {
        auto isReady = std::make_shared<bool>(false); // the answer may come later, or twice
        LocalizationManager::load(manager->getLocalizationLoaders(), LocalizationManager::getLang(),
                                  bind([isReady] { *isReady = true; }), true);
        pass(2);
        return *isReady;
    };
    EXPECT_TRUE(load());
    EXPECT_EQ(LocalizationManager::trans("HELLO"), "Nazdar");
    EXPECT_EQ(LocalizationManager::trans("GET", {5, "x"}), "Vezmi 5 h\nza x...");
    EXPECT_EQ(LocalizationManager::trans("GET", {5, "x"}, false), "Vezmi 5 h za x...");
    EXPECT_EQ(LocalizationManager::transToUpperCase("GET", {5, "ž"}, false, "", false), "VEZMI 5 H ZA ž...");
    EXPECT_EQ(LocalizationManager::trans("odd"), "b*#*c");
    EXPECT_TRUE(std::filesystem::exists(folder + "/storage/assets/localization_crowdin/cz/3f9a_localization.csv"));
    network->asked.clear();
    EXPECT_TRUE(load()); // the hash is the same: only the list was asked for
    EXPECT_EQ(network->asked, std::vector<std::string>{"localization_crowdin/hash_file.csv"});
    network->files["localization_crowdin/hash_file.csv"] = "CZ/localization.csv,../../x\n";
    EXPECT_TRUE(load());

    network->files["localization_crowdin/CZ/localization.csv"] = "<html>Log in</html>"; // a hotel's Wi-Fi
    network->files["localization_crowdin/hash_file.csv"] = "CZ/localization.csv,4a\n";
    load();
    pass(2);
    EXPECT_EQ(LocalizationManager::trans("HELLO"), "Nazdar");
    network->files["localization_crowdin/CZ/localization.csv"] = "HELLO*#*Zdar\n";
    EXPECT_TRUE(load());
    EXPECT_EQ(LocalizationManager::trans("HELLO"), "Zdar");
    LocalStorageService::assets()->writeBytes("localization_crowdin/cz/4a_localization.csv", "<html>Log in</html>");
    pass(1);
    EXPECT_TRUE(load());
    EXPECT_EQ(LocalizationManager::trans("HELLO"), "Zdar");

    // German can't be had, and then he doesn't want to wait for it: the old texts stay.
    std::string heard;
    auto change = [&](const std::string& lang) {
        LocalizationManager::load(manager->getLocalizationLoaders(), lang, bind([&, lang] { heard += lang; }), true,
                                  bind([&] { heard += "-"; }));
    };
    change("DE");
    pass(200);
    EXPECT_EQ(heard, "-");
    EXPECT_EQ(LocalizationManager::trans("HELLO"), "Zdar");
    network->files["localization_crowdin/DE/localization.csv"] = "HELLO*#*Hallo\n";
    change("DE");
    LocalizationManager::stopLoading();
    pass(5);
    EXPECT_EQ(LocalizationManager::trans("HELLO"), "Zdar");
    change("DE");
    change("CZ"); // he has thought better of it
    pass(5);
    EXPECT_EQ(heard, "-CZ");
    EXPECT_EQ(LocalizationManager::trans("HELLO"), "Zdar");
    manager->dispose();

    Session::useCrowdin = false;
    network->files["localization/XML/CZ/localization.xml"] =
        "<x><language><category><item index='HELLO'><![CDATA[Servus]]></item><item "
        "index='BAD'/></category></language></x>";
    manager = make<LoadersManager>();
    EXPECT_TRUE(load());
    EXPECT_EQ(LocalizationManager::trans("HELLO"), "Servus");
    manager->dispose();
}
