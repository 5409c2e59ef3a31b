#pragma once
#include "base/Callback.h"
#include <map>
#include <string>

class Dynamic;

/// When an action leaves: so many seconds may it wait for others, or one of these.
namespace SendTime {
constexpr int AT_ONCE = 0; // with the next frame
constexpr int WITHIN_DELAY = -1; // within some seconds
constexpr int UNSCHEDULED = -2; // with whatever leaves next
} // namespace SendTime

/// One game action on its way to the server: a piece of XML, a line for the log, and who hears the answer. Elements keep
/// the order in which they are added.
///
///     addTask(DataStackTask("team_create").with("name", name).onReply(bind(this, &Teams::created)), SendTime::AT_ONCE);
class DataStackTask {
public:
    /// Starts the action; its name begins the line in the log.
    explicit DataStackTask(const std::string& action) : DataStackTask(action, action) {}
    DataStackTask(const std::string& action, const std::string& traceText);

    // An element, and its value in the log
    DataStackTask& with(const char* tag, int value);
    DataStackTask& with(const char* tag, double value);
    DataStackTask& with(const char* tag, const std::string& value); // &, < and > are escaped
    // Only one of the two
    DataStackTask& element(const char* tag, int value);
    DataStackTask& element(const char* tag, double value);
    DataStackTask& element(const char* tag, const std::string& value);
    DataStackTask& flag(const char* tag, bool isSet) { return isSet ? element(tag, 1) : *this; }
    DataStackTask& raw(const std::string& xml);
    DataStackTask& trace(const std::string& text);
    DataStackTask& quiet(); // no line in the log

    /// Hears the server's result of this very action, once, when all went well. Most need nobody.
    using Reply = Callback<const Dynamic&>;
    DataStackTask& onReply(const Reply& reply);
    /// The same for one that brings goods: they are the player's, though he leaves meanwhile.
    DataStackTask& onGoods(const Reply& reply);

    /// The usables held after a claim, so that the server can compare. An empty map adds nothing.
    DataStackTask& usables(const std::map<int, int>& amounts);
    /// Marks what a tester did while walking through walls or digging in bulk.
    DataStackTask& ghost();
    /// Adds when it was made and closes it. The queue does it for those that aren't closed.
    DataStackTask& finish();

    static inline bool massDig = false; // a tester digs whole areas; the mine's screen sets it

    bool has_video_reward = false;
    std::string xml_string;
    double timestamp;
    bool doTrace = true;
    std::string info;
    std::string action;
    Reply reply;
    bool bringsGoods = false;

private:
    bool _finished = false;
};
