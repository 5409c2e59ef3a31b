/*
 * Copies a rectangle of a picture pixel by pixel and lets a distance function decide what stays.
 * That one distance gives the soft edge, the depth of the rim and, by its change from pixel to
 * pixel, the side from which the rim is lit.
 */
#include "host/minigames/PictureCutter.h"
#include "engine/textures/GBitmap.h"
#include <algorithm>
#include <cmath>

namespace {

constexpr double RIM = 9, LIGHT = 0.42; // pixels; how far the rim goes toward white or black

// Alpha stays as it is. With a light of 0.42 a channel of 100 becomes 165, with -0.42 it becomes
// 58.
uint32_t shade(uint32_t argb, double light) {
    uint32_t shaded = argb & 0xFF000000;
    for (int shift : {0, 8, 16}) {
        double channel = argb >> shift & 0xFF;
        channel += light > 0 ? (255 - channel) * light : channel * light;
        shaded |= uint32_t(std::clamp(channel, 0.0, 255.0)) << shift;
    }
    return shaded;
}

} // namespace

Ref<GBitmap> PictureCutter::cut(const GBitmap& picture, int left, int top, int width, int height, const Edge& edge) {
    Ref<GBitmap> part = make<GBitmap>(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            double px = x + 0.5, py = y + 0.5, outside = edge(px, py);
            if (outside >= 0.5) continue;
            // A knob may reach over the picture's last pixel by a hair.
            uint32_t color = picture.getPixel(std::clamp(left + x, 0, picture.getWidth() - 1),
                                              std::clamp(top + y, 0, picture.getHeight() - 1));
            if (outside > -RIM) { // the light comes from the top left
                // The distance grows outward, so on a left or upper edge these differences are
                // negative and the light positive. It is full at the edge and gone RIM pixels
                // inside.
                double dx = edge(px + 1, py) - outside, dy = edge(px, py + 1) - outside;
                color = shade(color, -(dx + dy) * M_SQRT1_2 * LIGHT * (1 + outside / RIM));
            }
            // A pixel whose middle lies right on the edge keeps half its alpha.
            double alpha = (color >> 24) * std::clamp(0.5 - outside, 0.0, 1.0);
            part->setPixel(x, y, (color & 0xFFFFFF) | uint32_t(alpha + 0.5) << 24);
        }
    return part;
}

double PictureCutter::box(double x, double y, double width, double height, double radius) {
    // Both are negative in the box's core. For a 10 by 10 box with radius 2 the middle gives -3
    // and -3, hence -5 in the end.
    double dx = std::abs(x - width / 2) - width / 2 + radius, dy = std::abs(y - height / 2) - height / 2 + radius;
    double ox = std::max(dx, 0.0), oy = std::max(dy, 0.0);
    return std::sqrt(ox * ox + oy * oy) + std::min(std::max(dx, dy), 0.0) - radius;
}

double PictureCutter::circle(double x, double y, double radius) { return std::sqrt(x * x + y * y) - radius; }
