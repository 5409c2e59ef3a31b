#include "engine/tween/GTweenStep.h"
#include "base/Register.h"
#include "engine/GDebug.h"
#include "engine/tween/GTweenSequence.h"
#include <algorithm>

static const Register<GTweenStep, Object> registered("GTweenStep", [](auto&) {});

GTweenStep::GTweenStep(Object* target, double seconds) : _duration(std::max(0.0, seconds)) { setTarget(target); }

GTweenStep::GTweenStep(const Dynamic& record, double seconds) : _record(record), _duration(std::max(0.0, seconds)) {}

GTweenStep* GTweenStep::setTarget(Object* target) {
    _target = target;
    _hadTarget = target != nullptr;
    _record = Dynamic();
    return this;
}

GTweenStep::Course& GTweenStep::course(const std::string& property) {
    for (Course& course : _courses)
        if (course.property == property) return course;
    _courses.push_back({});
    _courses.back().property = property;
    return _courses.back();
}

GTweenStep* GTweenStep::to(const std::string& property, double value, GEase ease) {
    Course& c = course(property);
    c.end = value;
    c.endGiven = true;
    c.relative = false;
    if (ease) c.ease = ease;
    return this;
}

GTweenStep* GTweenStep::by(const std::string& property, double amount, GEase ease) {
    Course& c = course(property);
    c.amount = amount;
    c.relative = true;
    if (ease) c.ease = ease;
    return this;
}

GTweenStep* GTweenStep::from(const std::string& property, double value) {
    Course& c = course(property);
    c.start = value;
    c.startGiven = true;
    return this;
}

GTweenStep* GTweenStep::curveTo(const std::string& property, double control, double value, GEase ease) {
    to(property, value, ease);
    Course& c = course(property);
    c.control = control;
    c.curved = true;
    return this;
}

GTweenStep* GTweenStep::ease(GEase ease) {
    for (Course& c : _courses) c.ease = ease;
    return this;
}

GTweenStep* GTweenStep::next(double seconds) {
    Ref<GTweenStep> step = make<GTweenStep>(_target.get(), seconds);
    step->_record = _record;
    step->_hadTarget = _hadTarget;
    if (GTweenSequence* sequence = _sequence.get()) sequence->addStep(step);
    return step.get();
}

GTweenStep* GTweenStep::next(Object* target, double seconds) { return next(seconds)->setTarget(target); }

GTweenStep* GTweenStep::wait(double seconds) { return next(seconds); }

GTweenStep* GTweenStep::name(const std::string& name) {
    _name = name;
    return this;
}

GTweenStep* GTweenStep::repeat(const std::string& name, int times) {
    _jumpTo = name;
    _jumps = _jumpsLeft = times;
    return this;
}

GTweenStep* GTweenStep::onUpdate(const Callback<>& callback) {
    _onUpdate = callback;
    return this;
}

GTweenStep* GTweenStep::onComplete(const Callback<>& callback) {
    _onComplete = callback;
    return this;
}

void GTweenStep::skip() {
    if (GTweenSequence* sequence = getSequence()) sequence->skipTo(*this);
}

void GTweenStep::abort() {
    if (GTweenSequence* sequence = getSequence()) sequence->abort();
}

void GTweenStep::clearCallbacks() {
    _onUpdate = {};
    _onComplete = {};
}

GTweenSequence* GTweenStep::getSequence() const {
    GTweenSequence* sequence = _sequence.get();
    return sequence && !sequence->isComplete() ? sequence : nullptr;
}

bool GTweenStep::isSequenceComplete() const { return !getSequence(); }

bool GTweenStep::isTargetGone() const { return _hadTarget && !_target.get(); }

void GTweenStep::begin() {
    if (_started) return;
    _started = true;
    Object* target = _target.get();
    if (!target && _record.isNull()) return;
    for (Course& c : _courses) {
        if (target) c.access = NumberProperty(target, c.property);
        if (target && !c.access) {
            GDebug::warning("GTween: no number named " + c.property + " in " + Class::of(*target).getName());
            continue;
        }
        if (!c.startGiven) c.start = target ? c.access.get() : _record[c.property].toDouble();
        if (c.relative) c.end = c.start + c.amount;
        else if (!c.endGiven) c.end = target ? c.access.get() : _record[c.property].toDouble();
    }
}

void GTweenStep::write(double part) {
    Object* target = _target.get();
    if (!target && _record.isNull()) return;
    // By position: a setter may run code that adds to this step.
    for (size_t i = 0; i < _courses.size(); ++i) {
        const Course& c = _courses[i];
        double t = part >= 1 || !c.ease ? part : c.ease(part);
        double value = c.end;
        if (part < 1 && c.curved) value = (1 - t) * (1 - t) * c.start + 2 * (1 - t) * t * c.control + t * t * c.end;
        else if (part < 1) value = c.start + (c.end - c.start) * t;
        if (!target) _record.set(c.property, value);
        else if (c.access) NumberProperty(c.access).set(value); // a copy: the setter may add courses
        if (target && target->isDisposed()) return;
    }
}

void GTweenStep::rewind() {
    _started = false;
    _elapsed = 0;
    _jumpsLeft = _jumps;
}
