#pragma once
#include "host/services/INativeStage.h"

/// What every stage has in common: sizes, and keeping the engine's picture as large as the screen.
class NativeStage : public INativeStage {
public:
    explicit NativeStage(Object* native);
    int getWidth() const override { return _width; }
    int getHeight() const override { return _height; }
    std::string getOrientation() const override { return _orientation; }
    bool canBeClosed() const override { return false; }
    bool closeApplication() override { return false; }
    int getX() const { return _x; } // of the safe area, as layouts shift by it
    int getY() const { return _y; }
    int getSafeWidth() const { return _safeWidth; }
    int getSafeHeight() const { return _safeHeight; }
    bool isGenomeReady() const { return _isGenomeReady; }

    Signal0 onGenomeReady;
    Signal1<const std::string&> onGenomeFailed;

protected:
    virtual void onStageResize();
    virtual void initializeGenome2D(Object* nativeStage);
    virtual void onGenome2DInitialized();
    virtual void onGenome2DError(const std::string& error);

    WeakRef<Object> _native;
    int _x = 0, _y = 0, _width = 0, _height = 0, _safeWidth = 0, _safeHeight = 0;
    bool _isGenomeReady = false, _isStageReady = false;
    std::string _orientation = ORIENTATION_RIGHT_SIDE_UP;

private:
    void dispatchResize();
};
