#pragma once
#include "base/Callback.h"
#include "engine/tween/GEase.h"
#include "engine/tween/GTweenStep.h"

class Dynamic;

/// Moves numeric properties of objects over time, and waits. It reads like a sentence:
///
///     GTween::create(lid, 0.3)->to("alpha", 0)->ease(GSine::easeOut)->onComplete(bind(this, &Popup::opened));
///     GTween::delay(2, bind(this, &Popup::close));
///
/// Whoever wants to stop a tween later keeps a `WeakRef<GTweenStep>` of what these calls return.
class GTween {
public:
    /// A first step on `target` that takes `seconds`. It starts by itself with the next update of the tweens.
    static GTweenStep* create(Object* target, double seconds);
    /// The same on the fields of a dynamic object.
    static GTweenStep* createOn(const Dynamic& record, double seconds);
    /// Calls back once; 0 means the next update, never inside this call. It fires though nobody keeps the step.
    static GTweenStep* delay(double seconds, const Callback<>& callback);

    /// Kept for the game, which switches it off. A step that somebody holds is never used again for another tween,
    /// so both settings behave alike.
    static bool enablePooling;
    static void update(double deltaMilliseconds); // the engine's part
    static void disposeAll();
    static int getRunningCount(); // sequences that have not ended
    static double timeScale;

private:
    static GTweenStep* start(Ref<GTweenStep> first);
};
