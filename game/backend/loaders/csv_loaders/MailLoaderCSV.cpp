/*
 * Registers the mail table and resolves a mail's reward ids through "mails_rewards", dropping
 * entries that stand for nothing.
 */
#include "game/backend/loaders/csv_loaders/MailLoaderCSV.h"
#include "base/Register.h"

static const Register<MailLoaderCSV, DefinitionLoaderCSVBaseClass> registered("MailLoaderCSV");

std::vector<ItemDef> MailLoaderCSV::getRewards(int id) {
    std::vector<ItemDef> rewards = _rewardsLoader->getItems(getValueVectorInt(id, _index_rewards));
    std::erase_if(rewards, &ItemsLoaderCSV::isNothing);
    return rewards;
}
