#pragma once
#include "base/Object.h"

/// Base of the host's root component: brings the engine up, feeds it frame by frame, and calls `init` once it is ready.
class GProject : public Object {
public:
    /// Starts the engine; `init` follows when it is ready, never after a failed start.
    virtual void start();
    /// One frame of the host, `seconds` after the last one.
    virtual void update(double seconds);
    virtual void postRender();

protected:
    virtual void init() = 0;
    virtual void genomeInitialized_handler();
    virtual void genomeFailed_handler(const std::string& reason);
};
