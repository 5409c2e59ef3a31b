#pragma once
#include "host/IGameSession.h"

class Core;

/// The game as the host runs it: one core.
class CoreSession : public IGameSession {
public:
    static void install(); // from now on the host starts the game
    CoreSession();
    Core* getCore() const { return _core.get(); }
    void init(GNode* root) override;
    void update(double milliseconds) override;
    void refreshResolution(const GPoint& size, const GPoint& safeSize, const GPoint& safePosition,
                           bool isOrientationLeft) override;
    bool onSystemBackButton() override;
    GCallback0& onRestart() override;
    GCallback0& onAttachConsole() override;
    int getLastMine() override;
    int getLastRegion() override;

protected:
    void onDispose() override;

private:
    Ref<Core> _core;
};
