/*
 * Builds SVG elements as text from numbers and colours. The closed shapes write their geometry
 * through attribute and end with paint, which adds the filling and the outline; circle goes
 * through oval and star through path. A stroke has its own colour and so does without paint.
 * Nothing is kept between calls.
 */
#pragma once
#include <string>

// Plain shapes with the dark outline that everything in the game has. y points downwards.
namespace shapes {
// Six significant digits keep the text short: 2.5 stays "2.5", 1/3 becomes "0.333333", and 1234567
// would become "1.23457e+06".
inline std::string text(double value) {
    char buffer[32];
    std::snprintf(buffer, sizeof buffer, "%.6g", value);
    return buffer;
}
inline std::string attribute(const char* name, double value) {
    return std::string(" ") + name + "=\"" + text(value) + "\"";
}
inline std::string paint(const std::string& fill, double line) {
    std::string result = " fill=\"" + fill + "\"";
    // With a width of 0 or less no stroke is written at all, and SVG then draws no outline.
    if (line > 0)
        result +=
            " stroke=\"#2b2030\" stroke-linejoin=\"round\" stroke-linecap=\"round\"" + attribute("stroke-width", line);
    return result;
}
inline std::string box(double x, double y, double width, double height, double radius, const std::string& fill,
                       double line = 3) {
    return "<rect" + attribute("x", x) + attribute("y", y) + attribute("width", width) + attribute("height", height) +
           attribute("rx", radius) + paint(fill, line) + "/>";
}
inline std::string oval(double x, double y, double rx, double ry, const std::string& fill, double line = 3) {
    return "<ellipse" + attribute("cx", x) + attribute("cy", y) + attribute("rx", rx) + attribute("ry", ry) +
           paint(fill, line) + "/>";
}
inline std::string circle(double x, double y, double radius, const std::string& fill, double line = 3) {
    return oval(x, y, radius, radius, fill, line);
}
inline std::string path(const std::string& d, const std::string& fill, double line = 3) {
    return "<path d=\"" + d + "\"" + paint(fill, line) + "/>";
}
/// A line without a filling, in a colour of its own.
inline std::string stroke(const std::string& d, const std::string& color, double width) {
    return "<path d=\"" + d + "\" fill=\"none\" stroke=\"" + color +
           "\" stroke-linecap=\"round\" stroke-linejoin=\"round\"" + attribute("stroke-width", width) + "/>";
}
inline std::string star(double x, double y, double radius, const std::string& fill, double line = 3) {
    // Five points; the inner corners lie at half the radius.
    static const double corners[10][2] = {{0, -1},  {0.29, -0.4},  {0.95, -0.31}, {0.48, 0.15},   {0.59, 0.81},
                                          {0, 0.5}, {-0.59, 0.81}, {-0.48, 0.15}, {-0.95, -0.31}, {-0.29, -0.4}};
    // With radius 10 around 0, 0 the path begins "M0 -10L2.9 -4". d is empty at the first corner
    // only, which makes that one the M; the z at the end draws the last edge back to it.
    std::string d;
    for (auto& corner : corners)
        d += (d.empty() ? "M" : "L") + text(x + corner[0] * radius) + " " + text(y + corner[1] * radius);
    return path(d + "z", fill, line);
}
} // namespace shapes
