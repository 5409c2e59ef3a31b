#include "engine/tween/GTween.h"
#include "base/Dynamic.h"
#include "engine/tween/GTweenSequence.h"
#include <algorithm>
#include <vector>

bool GTween::enablePooling = false;
double GTween::timeScale = 1;

namespace {
std::vector<Ref<GTweenSequence>>& running() {
    static std::vector<Ref<GTweenSequence>> sequences;
    return sequences;
}
uint32_t updateNumber = 0;
bool updating = false;
} // namespace

GTweenStep* GTween::start(Ref<GTweenStep> first) {
    // One made by a callback of the running update starts with the next one.
    Ref<GTweenSequence> sequence = make<GTweenSequence>(updating ? updateNumber : 0);
    GTweenStep* step = first.get();
    sequence->addStep(first);
    running().push_back(sequence);
    return step;
}

GTweenStep* GTween::create(Object* target, double seconds) { return start(make<GTweenStep>(target, seconds)); }

GTweenStep* GTween::createOn(const Dynamic& record, double seconds) { return start(make<GTweenStep>(record, seconds)); }

GTweenStep* GTween::delay(double seconds, const Callback<>& callback) {
    return create(nullptr, seconds)->onComplete(callback);
}

void GTween::update(double deltaMilliseconds) {
    struct Updating {
        Updating() {
            updating = true;
            ++updateNumber;
        }
        ~Updating() { updating = false; } // a callback may throw
    } marker;
    double seconds = deltaMilliseconds * timeScale / 1000;
    auto& list = running();
    for (size_t i = 0, count = list.size(); i < count && i < list.size(); ++i) {
        Ref<GTweenSequence> sequence = list[i];
        if (sequence->_bornIn != updateNumber) sequence->update(seconds);
    }
    std::erase_if(list, [](const Ref<GTweenSequence>& sequence) { return sequence->isComplete(); });
}

void GTween::disposeAll() {
    std::vector<Ref<GTweenSequence>> old;
    old.swap(running());
    for (auto& sequence : old) sequence->abort();
}

int GTween::getRunningCount() {
    return int(std::ranges::count_if(running(), [](auto& sequence) { return !sequence->isComplete(); }));
}
