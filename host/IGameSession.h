#pragma once
#include "engine/GCallback.h"
#include "engine/geom/GPoint.h"

class GNode;

/// One run of the game between two restarts, as the host sees it. The program installs how one is made; a host without
/// it runs, but shows only what others put into the engine.
class IGameSession : public Object {
public:
    using Maker = Ref<IGameSession> (*)();
    static Maker create; // null: there is no game in this program
    static IGameSession* instance(); // the newest; null while there is none

    IGameSession();
    virtual void init(GNode* root) = 0;
    virtual void update(double milliseconds) = 0;
    virtual void refreshResolution(const GPoint& size, const GPoint& safeSize, const GPoint& safePosition,
                                   bool isOrientationLeft) = 0;
    virtual bool onSystemBackButton() = 0;
    virtual GCallback0& onRestart() = 0; // it wants to begin anew
    virtual GCallback0& onAttachConsole() = 0; // this player may use the developer console
    virtual int getLastMine() { return 0; }
    virtual int getLastRegion() { return 0; }
};
