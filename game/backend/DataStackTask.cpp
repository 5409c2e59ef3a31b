#include "game/backend/DataStackTask.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "game/backend/ServerTime.h"
#include "host/services/IDevConsole.h"

namespace {

std::string escape(const std::string& text) {
    return replaceAll(replaceAll(replaceAll(text, "&", "&amp;"), "<", "&lt;"), ">", "&gt;");
}

std::string line(const std::string& tag, const std::string& value) {
    return "<" + tag + ">" + value + "</" + tag + ">\n";
}

} // namespace

DataStackTask::DataStackTask(const std::string& action, const std::string& traceText)
    : xml_string("\n<task>\n" + line("action", action)), timestamp(ServerTime::getTimestamp()), info(traceText),
      action(action) {}

DataStackTask& DataStackTask::with(const char* tag, int value) {
    return element(tag, value).trace("," + formatNumber(value));
}
DataStackTask& DataStackTask::with(const char* tag, double value) {
    return element(tag, value).trace("," + formatNumber(value));
}
DataStackTask& DataStackTask::with(const char* tag, const std::string& value) {
    return element(tag, value).trace("," + value);
}
DataStackTask& DataStackTask::element(const char* tag, int value) { return raw(line(tag, formatNumber(value))); }
DataStackTask& DataStackTask::element(const char* tag, double value) { return raw(line(tag, formatNumber(value))); }
DataStackTask& DataStackTask::element(const char* tag, const std::string& value) {
    return raw(line(tag, escape(value)));
}

DataStackTask& DataStackTask::raw(const std::string& xml) {
    xml_string += xml;
    return *this;
}

DataStackTask& DataStackTask::trace(const std::string& text) {
    info += text;
    return *this;
}

DataStackTask& DataStackTask::quiet() {
    doTrace = false;
    return *this;
}

DataStackTask& DataStackTask::onReply(const Reply& value) {
    reply = value;
    return *this;
}

DataStackTask& DataStackTask::onGoods(const Reply& value) {
    bringsGoods = true;
    return onReply(value);
}

DataStackTask& DataStackTask::usables(const std::map<int, int>& amounts) {
    std::string text;
    for (auto [usable, amount] : amounts)
        text += (text.empty() ? "" : ";") + formatNumber(usable) + "," + formatNumber(amount);
    return text.empty() ? *this : raw(line("usables_after_claim", text)).trace(",usables_after_claim:" + text);
}

DataStackTask& DataStackTask::ghost() {
    return massDig || DevConsoleFactory::getDevConsole()->getTESTER_ghostwalk()
               ? element("ghost_action", 1).trace(",ghost_action")
               : *this;
}

DataStackTask& DataStackTask::finish() {
    if (!_finished) raw("<time>" + formatNumber(timestamp) + "</time>\n</task>\n");
    _finished = true;
    return *this;
}
