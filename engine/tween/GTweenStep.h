#pragma once
#include "base/Callback.h"
#include "base/Class.h"
#include "base/Dynamic.h"
#include "base/Object.h"
#include "engine/tween/GEase.h"
#include <string>
#include <vector>

class GTweenSequence;

/// One step of a sequence: some properties of one target, or a wait. Everything is legal from inside its own
/// callbacks, and harmless once it has finished.
class GTweenStep : public Object {
public:
    GTweenStep(Object* target, double seconds);
    GTweenStep(const Dynamic& record, double seconds);

    // What changes. Start values are read when the step starts.
    GTweenStep* to(const std::string& property, double value, GEase ease = nullptr);
    GTweenStep* by(const std::string& property, double amount, GEase ease = nullptr); // start + amount, exactly
    GTweenStep* from(const std::string& property, double value); // in place of the current one
    GTweenStep* curveTo(const std::string& property, double control, double value, GEase ease = nullptr);
    GTweenStep* ease(GEase ease); // for all that stand here now
    GTweenStep* setTarget(Object* target);
    Object* getTarget() const { return _target.get(); }

    // What follows
    GTweenStep* next(double seconds); // a new step on the same target
    GTweenStep* next(Object* target, double seconds);
    GTweenStep* wait(double seconds); // a new step that only waits
    GTweenStep* name(const std::string& name);
    GTweenStep* repeat(const std::string& name, int times = 2147483647); // after this step back to the named one

    // Who hears of it; setting one replaces the earlier one
    GTweenStep* onUpdate(const Callback<>& callback);
    GTweenStep* onComplete(const Callback<>& callback);

    /// Ends this step now, and those before it: values jump to the end, completion runs inside the call, jumps back
    /// are not taken. What follows it goes on as usual.
    void skip();
    void abort(); // the whole sequence: values stay, nothing runs
    void clearCallbacks();
    GTweenSequence* getSequence() const; // null once finished or aborted
    bool isSequenceComplete() const; // also true for an aborted one
    double getDuration() const { return _duration; }
    double getElapsed() const { return _elapsed; } // seconds

private:
    friend class GTween;
    friend class GTweenSequence;

    struct Course {
        std::string property;
        NumberProperty access; // of the target's class; unused for a dynamic record
        double start = 0, control = 0, end = 0, amount = 0;
        GEase ease = nullptr;
        bool relative = false, curved = false, startGiven = false, endGiven = false;
    };

    Course& course(const std::string& property);
    bool isTargetGone() const; // it had one, and that is disposed
    void begin(); // reads the start values
    void write(double part); // 0 to 1 of the way
    void rewind();

    WeakRef<Object> _target;
    Dynamic _record;
    std::vector<Course> _courses;
    std::string _name, _jumpTo;
    Callback<> _onUpdate, _onComplete;
    WeakRef<GTweenSequence> _sequence;
    double _duration = 0, _elapsed = 0;
    int _jumps = 0, _jumpsLeft = 0;
    bool _hadTarget = false, _started = false;
};
