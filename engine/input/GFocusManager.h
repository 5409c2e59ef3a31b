#pragma once

/// Something that can have the keyboard.
class IGFocusable {
public:
    virtual ~IGFocusable() = default;
    virtual void gotFocus() = 0;
    virtual void lostFocus() = 0;
};

/// Knows who has the keyboard.
class GFocusManager {
public:
    static void setFocus(IGFocusable* focusable); // null: nobody
    static IGFocusable* getFocus();
    static void forget(IGFocusable* focusable); // it is going away: no lostFocus
    /// The last touch has taken the keyboard from somebody: whoever taps beside a field may mean no more than that.
    static bool isTakenByTouch();
};
