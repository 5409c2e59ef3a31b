#pragma once
#include "base/Callback.h"
#include "base/Dynamic.h"
#include "base/Object.h"
#include "engine/tween/GEase.h"
#include <string>

class GTweenSequence;
class GTweenStep;

/// Moves numeric properties of objects over time, and waits. It reads like a sentence:
///
///     GTween::create(lid, 0.3)->to("alpha", 0)->ease(GSine::easeOut)->onComplete(bind(this, &Popup::opened));
///     GTween::delay(2, bind(this, &Popup::close));
class GTween {
public:
    /// A first step on `target` that takes `seconds`. It starts by itself with the next update of the tweens.
    static GTweenStep* create(Object* target, double seconds);
    /// Calls back once; 0 means the next update, never inside this call. It fires though nobody keeps the step.
    static GTweenStep* delay(double seconds, const Callback<>& callback);

    static bool enablePooling;
    static void update(double deltaMilliseconds);       // the engine's part
    static void disposeAll();
    static double timeScale;
};

/// One step of a sequence: some properties of one target, or a wait. Everything is legal from inside its own
/// callbacks, and harmless once it has finished.
class GTweenStep : public Object {
public:
    // What changes. Start values are read when the step starts.
    GTweenStep* to(const std::string& property, double value, GEase ease = nullptr);
    GTweenStep* by(const std::string& property, double amount, GEase ease = nullptr);   // start + amount, exactly
    GTweenStep* from(const std::string& property, double value);                        // in place of the current one
    GTweenStep* curveTo(const std::string& property, double control, double value, GEase ease = nullptr);
    GTweenStep* ease(GEase ease);                       // for all that stand here now
    GTweenStep* setTarget(Object* target);

    // What follows
    GTweenStep* next(double seconds);                   // a new step on the same target
    GTweenStep* next(Object* target, double seconds);
    GTweenStep* wait(double seconds);                   // a new step that only waits
    GTweenStep* name(const std::string& name);
    GTweenStep* repeat(const std::string& name, int times = 2147483647);   // after this step back to the named one

    // Who hears of it; setting one replaces the earlier one
    GTweenStep* onUpdate(const Callback<>& callback);
    GTweenStep* onComplete(const Callback<>& callback);

    void skip();                                        // values jump to the end, completion runs now
    void abort();                                       // the whole sequence: values stay, nothing runs
    void clearCallbacks();
    GTweenSequence* getSequence() const;                // null once finished or aborted
    bool isSequenceComplete() const;                    // also true for an aborted one
    double getDuration() const;
    double getElapsed() const;
};
