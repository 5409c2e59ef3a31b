/*
 * Keeps, for each room, the moment of the last message seen, and stores the list as JSON in one
 * file of the storage directory. load() gives a separate object and SetLastSeenMessage changes
 * only the memory, so nothing lasts until save() writes the whole list again. Rooms are searched
 * one by one.
 */
#include "host/chat/LastSeenChatKeysData.h"
#include "engine/files/GFileInput.h"
#include "engine/files/GFileOutput.h"
#include "engine/files/GFileSystem.h"
#include <algorithm>

namespace chat {

// Put together at each call, so the storage directory must be set before the first load or save.
static std::string getFile() { return GFileSystem::storageDirectory + "/ChatLastSeenKeys"; }

LastSeenChatKeysData LastSeenChatKeysData::load() {
    LastSeenChatKeysData data;
    Ref<GFileInput> file = make<GFileInput>(getFile());
    if (!GFileSystem::exists(getFile()) || !file->open()) return data;
    std::string error;
    // The names must match those in save(). Seconds travel as a double, which holds whole numbers
    // exactly up to 2^53, far beyond any date in use.
    for (const Dynamic& item : Dynamic::fromJson(file->getBytes(), &error)["Data"].items())
        data.Data.push_back({item["ChatId"].toText(),
                             {int64_t(item["Key"]["Seconds"].toDouble()), item["Key"]["Nanoseconds"].toInt()}});
    return data;
}

void LastSeenChatKeysData::save() const {
    Dynamic items = Dynamic::array();
    for (const LastSeenChatKeysItem& item : Data)
        items.push(Dynamic::object({{"ChatId", item.ChatId},
                                    {"Key", Dynamic::object({{"Seconds", double(item.Key.seconds)},
                                                             {"Nanoseconds", item.Key.nanoseconds}})}}));
    Ref<GFileOutput> file = make<GFileOutput>(getFile());
    file->writeBytes(Dynamic::object({{"Data", items}}).toJson());
    file->flush(); // lost when it fails: some messages count as unseen again
}

// A room without an entry gives the zero moment, which is earlier than any message after 1970, so
// all of its messages count as later.
Timestamp LastSeenChatKeysData::GetLastSeenMessage(const std::string& chatId) const {
    auto item = std::find_if(Data.begin(), Data.end(), [&](const auto& i) { return i.ChatId == chatId; });
    return item == Data.end() ? Timestamp() : item->Key;
}

// Takes the moment as it is: an earlier one replaces a later one too.
void LastSeenChatKeysData::SetLastSeenMessage(const std::string& chatId, int64_t seconds, int nanoseconds) {
    auto item = std::find_if(Data.begin(), Data.end(), [&](const auto& i) { return i.ChatId == chatId; });
    // Inserting may move the vector's storage, so the iterator is taken anew from insert() before
    // the key is written through it.
    if (item == Data.end()) item = Data.insert(item, {chatId, {}});
    item->Key = {seconds, nanoseconds};
}

} // namespace chat
