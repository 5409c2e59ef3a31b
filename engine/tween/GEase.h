#pragma once

/// A course from 0 to 1.
using GEase = double (*)(double t);

struct GLinear {
    static double none(double t);
};
struct GSine {
    static double easeIn(double t);
    static double easeOut(double t);
    static double easeInOut(double t);
};
struct GQuad {
    static double easeIn(double t);
    static double easeOut(double t);
    static double easeInOut(double t);
};
struct GCubic {
    static double easeIn(double t);
    static double easeOut(double t);
    static double easeInOut(double t);
};
struct GQuart {
    static double easeIn(double t);
    static double easeOut(double t);
    static double easeInOut(double t);
};
struct GQuint {
    static double easeIn(double t);
    static double easeOut(double t);
    static double easeInOut(double t);
};
struct GBack {
    static double easeIn(double t);
    static double easeOut(double t);
    static double easeInOut(double t);
};
struct GElastic {
    static double easeIn(double t);
    static double easeOut(double t);
    static double easeInOut(double t);
};
struct GBounce {
    static double easeIn(double t);
    static double easeOut(double t);
    static double easeInOut(double t);
};
