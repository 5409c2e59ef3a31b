#pragma once
#include "base/Dynamic.h"
#include "client/AbstractGameObject.h"
#include <optional>
#include <string>
#include <vector>

class DataManager;
class IBackendCore;

/// What the server knows of the player when the game starts. What many ask for stands here, and what changes while he
/// plays: where he is, his camp, his quests. All else each manager reads for itself, in
/// `GameManagerInstance::readProfile` or from `getMainXml`.
class Profile : public AbstractGameObject {
public:
    static const std::vector<std::string> GENERATOR_MANDATORY_PARAMETERS;

    Profile(DataManager& data, IBackendCore* core);
    void initGenerator(); // asks for it
    void askAgainSoon(); // the server was busy
    bool isHere() const { return _was_generator; }

    const Dynamic& getMainXml() const { return _mainXml; }
    Dynamic getMainXmlValue(const std::string& key, const Dynamic& fallback) const;
    std::string getSegmentationBySegmentCollectionName(const std::string& name) const;
    std::optional<std::string> getConfigCustomValue(const std::string& loader, const std::string& name) const;
    bool isSkinAvailable(const std::string& skinId) const;
    double getServerNextMidnight() const;

    bool isQuestFinished(int questId) const;
    bool isQuestActive(int questId, int step) const;
    void removeQuestFromActive(int questId);

    std::vector<int> finishedQuests;
    int lastRegion = 0, lastMine = 0;
    int campState = 0; // the camp shown: 1 or 2
    int paymentCount = 0;
    int partner_reward_gems = 0; // a present that he hasn't taken yet

protected:
    void dispose_protected() override;

private:
    void callGenerator();
    void callGenerator_ioError();
    void generatorReply(const Dynamic& reply);
    void finishGenerator();

    DataManager& _data;
    WeakRef<IBackendCore> _core;
    Dynamic _mainXml, _customConfigValues;
    std::vector<std::string> _availableSkins;
    bool _was_generator = false;
    int _generator_retry_count = 0;
};
