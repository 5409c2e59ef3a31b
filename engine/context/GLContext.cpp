/*
 * Turns requests to draw into quads and sends them to OpenGL ES in few calls. While a frame is
 * recorded, part and drawTriangles place corners through the camera, and quad cuts them to mask
 * and page and appends them to a run of the current segment; each change of target opens a new
 * segment. At the end flush joins runs into calls, compares them with the last frame and sends
 * them unless the picture stands still. Camera and masks belong to the segment opened last, so
 * open must come before useCamera, which reads the target and its size.
 */
#include "engine/context/GLContext.h"
#include "engine/components/GCamera.h"
#include "engine/context/GFilter.h"
#include "engine/textures/GBitmap.h"
#include "engine/textures/GTexture.h"
#include "engine/textures/GTextureManager.h"
#include "engine/textures/PageMemory.h"
#include <algorithm>
#include <cmath>
#include <cstring>
#include <epoxy/gl.h>
#include <stdexcept>
#include <utility>

namespace {

// QUADS follows from the 16-bit indices: 16384 quads have 65536 corners, numbered 0 to 65535.
// PAGES and MATRICES must agree with the shaders, which spell out four pages in a switch and
// declare seven matrices.
constexpr int PAGES = 4, MATRICES = 7, QUADS = 16384;
// Each of the eight edges adds at most one corner to a convex outline, so four corners become at
// most 12. The fan at the end of quad makes 5 quads of these, with i = 1, 3, 5, 7 and 9.
constexpr int PIECES = 5; // quads that are left at most of one that masks and its page's edges cut
constexpr int BUFFERS = 3; // pictures that a display may show in turn
// As much as a square of 256 by 256; join compares it with the summed areas of runs.
constexpr double FREE_AREA = 65536; // pixels that may get a dearer shader than they need, to save a call
// factor(1) gives 8192 and factor(2) gives 16384. The vertex shader holds the same 8192 to undo
// this, so both must change together.
constexpr uint32_t ONE = 8192; // a colour factor of 1; 16 bits reach to 8

// The layout is repeated in the byte offsets and types of point, which must follow any change
// here. The slots page and matrix are 0 at first and are set by take, once it is known which call
// the quad belongs to.
struct Vertex {
    float x, y;
    uint16_t u, v;
    uint16_t red, green, blue, alpha;
    uint8_t page, grey, add, matrix;
};
// The members add up to exactly 24 bytes, so there is no padding, whose stray bytes could make
// equal frames differ in the memcmp of isLikeLast.
static_assert(sizeof(Vertex) == 24);

// The order counts: a higher level's shader can also draw what the lower ones draw, so join may
// take the greater of two levels for both. The numbers are also the LEVEL of the shaders and the
// index into programs.
enum Level : uint8_t { WHITE, TINTED, GREY, MATRIX };

/// Neighbouring quads with the same page, blend and shader.
struct Run {
    // Keeps the page alive until flush clears the runs, even if the caller lets go of it within
    // the frame.
    Ref<GTexturePage> page;
    Ref<GColorMatrixFilter> matrix;
    GBlendMode blend;
    Level level;
    // The vertices of a run begin at first * 4.
    uint32_t first, count; // quads
    // Pixels covered, by the bounding boxes of the quads within the mask; for turned quads and
    // triangles this is more than is really drawn.
    double area;
};

/// What is drawn to one target, one after the other.
struct Segment {
    Ref<GTexturePage> target; // null: the screen
    int width, height;
    // When false, the target keeps what it already shows, as on the return to the screen in the
    // middle of a frame.
    bool clear;
    std::vector<Run> runs;
};

// A place in the target's pixels, with the point of the page, also in pixels, that is shown there.
// quad makes fractions of u and v only when it writes vertices.
struct Corner {
    double x, y, u, v;
};

// Levels 1 and 2 multiply the colour by its alpha here, once per corner, because the pictures'
// colours already contain their alpha. An added quad then gets alpha 0, so that blending leaves
// the background whole. Level 3 leaves both to the fragment shader, which must first limit the
// factors by the pixel's own alpha.
const char* const VERTEX_SHADER = R"(#version 300 es
precision highp float;
layout(location=0) in vec2 place;
layout(location=1) in vec2 uv;
layout(location=2) in vec4 color;
layout(location=3) in vec4 extra;
uniform vec4 size;          // 2/width, 2/height, its sign turned for the screen, offset
out highp vec2 at;
// What a level doesn't need isn't handed over: each value costs something in every triangle.
#if LEVEL > 0
out vec4 tint;
#endif
#if LEVEL > 1 || PAGES > 1
flat out vec4 more;         // page, grey, add, matrix
#endif
void main() {
    at = uv;
#if LEVEL > 1 || PAGES > 1
    more = vec4(extra.x, extra.yz / 255.0, extra.w);
#endif
#if LEVEL > 0
    tint = color * (65535.0 / 8192.0);
#endif
#if LEVEL == 1 || LEVEL == 2
    tint.rgb *= tint.a;
    tint.a *= 1.0 - extra.z / 255.0;
#endif
    gl_Position = vec4(place.x * size.x - 1.0, place.y * size.y + size.w, 0.0, 1.0);
}
)";

const char* const FRAGMENT_SHADER = R"(#version 300 es
precision highp float;
uniform sampler2D pages[PAGES];
#if LEVEL == 3
uniform mat4 matrices[7];
uniform vec4 offsets[7];
#endif
in highp vec2 at;
#if LEVEL > 0
in vec4 tint;
#endif
#if LEVEL > 1 || PAGES > 1
flat in vec4 more;
#endif
out vec4 o;
vec4 texel() {
#if PAGES == 1
    return texture(pages[0], at);
#else
    switch (int(more.x)) {
    case 0: return texture(pages[0], at);
    case 1: return texture(pages[1], at);
    case 2: return texture(pages[2], at);
    default: return texture(pages[3], at);
    }
#endif
}
void main() {
    vec4 c = texel();
#if LEVEL == 0
    o = c;
#elif LEVEL == 1
    o = c * tint;
#elif LEVEL == 2
    c.rgb = mix(c.rgb, vec3(dot(c.rgb, vec3(0.299, 0.587, 0.114))), more.y);
    o = c * tint;
#else
    int m = int(more.w) - 1;
    if (m >= 0) {
        c.rgb /= max(c.a, 0.002);
        c = clamp(matrices[m] * c + offsets[m], 0.0, 1.0);
        c.rgb *= c.a;
    }
    c.rgb = mix(c.rgb, vec3(dot(c.rgb, vec3(0.299, 0.587, 0.114))), more.y);
    float a = min(tint.a, 1.0 / max(c.a, 0.002));
    o = vec4(min(c.rgb * tint.rgb, vec3(c.a)) * a, c.a * a * (1.0 - more.z));
#endif
}
)";

struct Program {
    GLuint id = 0;
    // A uniform that a program lacks stays at -1, where GL ignores what is sent.
    GLint size = -1, matrices = -1, offsets = -1;
};

// Makes one variant of a source by putting LEVEL and PAGES after its first line, since #version
// has to stay the first. A failure throws with the driver's log.
GLuint compile(GLenum kind, const char* source, int level, int pages) {
    std::string text = source;
    size_t line = text.find('\n') + 1;
    text.insert(line, "#define LEVEL " + std::to_string(level) + "\n#define PAGES " + std::to_string(pages) + "\n");
    const char* whole = text.c_str();
    GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 1, &whole, nullptr);
    glCompileShader(shader);
    GLint good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (good) return shader;
    char log[1000] = "";
    glGetShaderInfoLog(shader, sizeof log, nullptr, log);
    throw std::runtime_error(std::string("A shader does not compile: ") + log);
}

// Negative factors become 0, and those from about 8 upwards become 65535; the 0.5 rounds to the
// nearest step.
uint16_t factor(double value) { return uint16_t(std::clamp(value * ONE + 0.5, 0.0, 65535.0)); }
uint16_t coordinate(double value) { return uint16_t(std::clamp(value, 0.0, 1.0) * 65535 + 0.5); }

/// Cuts a convex outline to what lies between two coordinates.
void cut(std::vector<Corner>& outline, double Corner::*axis, double from, double to) {
    static std::vector<Corner> kept; // its memory is used again
    // One pass for each edge. The sign turns the second around, so that in both passes a distance
    // of 0 or more means inside.
    for (auto [edge, inwards] : {std::pair(from, 1), {to, -1}}) {
        kept.clear();
        for (size_t i = 0; i < outline.size(); ++i) {
            const Corner &a = outline[i], &b = outline[(i + 1) % outline.size()];
            double da = (a.*axis - edge) * inwards, db = (b.*axis - edge) * inwards;
            if (da >= 0) kept.push_back(a);
            // Both signs are strict: a corner exactly on the edge was kept by the line above, and
            // a crossing there would add it twice.
            if ((da > 0 && db < 0) || (da < 0 && db > 0)) {
                // The share of the way from a to b at which the edge lies. With a at 90, b at 110
                // and the upper edge at 100, da is 10 and db is -10, so t is 0.5 and place and
                // texture coordinates both come from the middle.
                double t = da / (da - db);
                kept.push_back(
                    {a.x + (b.x - a.x) * t, a.y + (b.y - a.y) * t, a.u + (b.u - a.u) * t, a.v + (b.v - a.v) * t});
            }
        }
        // The result of this pass is the input of the next, and the old outline's memory serves as
        // the buffer.
        std::swap(outline, kept);
    }
}

} // namespace

struct GLContext::Machine {
    // Needs a current GL context, as it builds the eight programs and the buffers at once. It
    // throws if the version is too low or a shader fails.
    explicit Machine(GLContext& owner) : owner(owner) {
        if (epoxy_gl_version() < 30) throw std::runtime_error("OpenGL ES 3.0 is missing");
        for (int level = 0; level < 4; ++level)
            for (int many = 0; many < 2; ++many) link(programs[level][many], level, many ? PAGES : 1);
        // Two triangles for each quad, the same for all frames: quad 1 gets 4, 5, 6, 4, 6, 7. The
        // corners must therefore go around the outline in order.
        std::vector<uint16_t> indices;
        for (int quad = 0; quad < QUADS; ++quad)
            for (int corner : {0, 1, 2, 0, 2, 3}) indices.push_back(uint16_t(quad * 4 + corner));
        glGenVertexArrays(1, &vertexArray);
        glBindVertexArray(vertexArray);
        glGenBuffers(1, &indexBuffer);
        // The vertex array remembers this binding, so sendAll binds only the vertex array and the
        // vertex buffer.
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * 2), indices.data(), GL_STATIC_DRAW);
        glGenBuffers(1, &vertexBuffer);
        for (GLuint i = 0; i < 4; ++i) glEnableVertexAttribArray(i);
    }

    void link(Program& program, int level, int pages) {
        program.id = glCreateProgram();
        GLuint parts[] = {compile(GL_VERTEX_SHADER, VERTEX_SHADER, level, pages),
                          compile(GL_FRAGMENT_SHADER, FRAGMENT_SHADER, level, pages)};
        // A deleted shader lives on while it is attached, so it goes together with its program.
        for (GLuint part : parts) glAttachShader(program.id, part), glDeleteShader(part);
        glLinkProgram(program.id);
        GLint good = 0;
        glGetProgramiv(program.id, GL_LINK_STATUS, &good);
        if (!good) throw std::runtime_error("The shaders do not fit together");
        program.size = glGetUniformLocation(program.id, "size");
        program.matrices = glGetUniformLocation(program.id, "matrices");
        program.offsets = glGetUniformLocation(program.id, "offsets");
        // glUniform calls act on the program in use. The texture units never change, so they are
        // set here once: page slot i reads unit i.
        glUseProgram(program.id);
        GLint units[PAGES] = {0, 1, 2, 3};
        glUniform1iv(glGetUniformLocation(program.id, "pages"), pages, units);
    }

    // Recording

    Segment& segment() {
        // Drawing without begin still finds a target: the screen, cleared.
        if (segments.empty()) open(nullptr, true);
        return segments.back();
    }

    // Begins a segment on a target, null being the screen, and resets the masks to its whole area.
    // Zoom, view and origin still are those of the segment before, so useCamera has to follow when
    // a caller draws.
    void open(GTexturePage* target, bool clear) {
        Segment next;
        // Spare segments had their runs cleared before they were put there; only their memory is
        // left.
        if (!spare.empty()) {
            next = std::move(spare.back());
            spare.pop_back();
        }
        next.target = target;
        next.width = target ? target->getWidth() : int(stage.width);
        next.height = target ? target->getHeight() : int(stage.height);
        next.clear = clear;
        segments.push_back(std::move(next));
        masks.assign(1, {0, 0, double(segments.back().width), double(segments.back().height)});
    }

    // Works out the numbers that toScreen uses for the segment now open. The masks start anew with
    // the camera's view, so areas pushed before are gone.
    void useCamera(const GCamera& next) {
        camera = next;
        Segment& s = segment();
        bool plain = s.target; // textures are drawn in their own pixels
        zoomX = plain ? 1 : camera.scaleX;
        zoomY = plain ? 1 : camera.scaleY;
        viewX = plain ? 0 : camera.x;
        viewY = plain ? 0 : camera.y;
        // The normalized view counts from below and pixels from above. A view with y 0 and height
        // 0.5 on a screen 600 high begins at (1 - 0 - 0.5) * 600 = 300, the lower half.
        GRectangle view{std::round(camera.normalizedViewX * s.width),
                        std::round((1 - camera.normalizedViewY - camera.normalizedViewHeight) * s.height),
                        std::round(camera.normalizedViewWidth * s.width),
                        std::round(camera.normalizedViewHeight * s.height)};
        if (plain) view = {0, 0, double(s.width), double(s.height)};
        // The point at the camera's x and y appears in the middle of its view, and zoom and
        // rotation work around it.
        originX = plain ? 0 : view.x + view.width / 2;
        originY = plain ? 0 : view.y + view.height / 2;
        turn = plain ? 0 : -camera.rotation;
        masks.assign(1, view);
    }

    // Gives the run that the next quad belongs to, the last one if nothing differs, else a new
    // one. The reference holds only until another run is added.
    Run& run(GTexturePage* page, GBlendMode blend, Level level, GColorMatrixFilter* matrix) {
        std::vector<Run>& runs = segment().runs;
        uint32_t quad = uint32_t(vertices.size() / 4);
        if (!runs.empty()) {
            Run& last = runs.back();
            // Room for PIECES more is asked for beforehand, because the caller learns only after
            // cutting how many quads it adds, and a run above QUADS would not fit the indices.
            if (last.page == page && last.blend == blend && last.level == level && last.matrix == matrix &&
                last.first + last.count == quad && last.count + PIECES <= QUADS)
                return last;
        }
        runs.push_back({page, matrix, blend, level, quad, 0, 0});
        return runs.back();
    }

    /// Four corners in the target's pixels, texture coordinates in the page's pixels.
    void quad(GTexturePage* page, const Corner (&corners)[4], const GColor& color, GBlendMode blend,
              const GFilter* filter) {
        auto* matrix = dynamic_cast<const GColorMatrixFilter*>(filter);
        bool grey = dynamic_cast<const GDesaturateFilter*>(filter);
        // Factors above 1 need the level that limits colours by alpha; the cheaper shaders
        // multiply without a limit.
        bool bright = color.red > 1 || color.green > 1 || color.blue > 1 || color.alpha > 1;
        // An added quad needs at least this level even in plain white, since WHITE has no tint
        // whose alpha could be set to 0.
        bool tinted =
            color.red != 1 || color.green != 1 || color.blue != 1 || color.alpha != 1 || blend == GBlendMode::ADD;
        Level level = matrix || bright ? MATRIX : grey ? GREY : tinted ? TINTED : WHITE;
        const GRectangle& mask = masks.back();

        double left = corners[0].x, right = left, top = corners[0].y, bottom = top;
        for (const Corner& c : corners) {
            left = std::min(left, c.x), right = std::max(right, c.x);
            top = std::min(top, c.y), bottom = std::max(bottom, c.y);
        }
        // Touching the mask's edge is not enough: a quad from 0 to 10 is dropped by a mask that
        // begins at 10. This comes before run, so hidden quads don't split runs.
        if (!(right > mask.x && left < mask.right() && bottom > mask.y && top < mask.bottom()) || color.alpha <= 0)
            return;
        bool inside = left >= mask.x && right <= mask.right() && top >= mask.y && bottom <= mask.bottom();
        double width = page->getWidth(), height = page->getHeight();
        bool inPage = true;
        for (const Corner& c : corners) inPage = inPage && c.u >= 0 && c.u <= width && c.v >= 0 && c.v <= height;

        // The run may stay empty if cutting leaves nothing, as when only the bounding box of a
        // turned quad meets the mask; gather skips such runs.
        Run& r = run(page, blend, level, const_cast<GColorMatrixFilter*>(matrix));
        uint16_t red = factor(color.red), green = factor(color.green), blue = factor(color.blue),
                 alpha = factor(color.alpha);
        auto write = [&](const Corner& c) {
            vertices.push_back({float(c.x), float(c.y), coordinate(c.u / width), coordinate(c.v / height), red, green,
                                blue, alpha, 0, uint8_t(grey ? 255 : 0), uint8_t(blend == GBlendMode::ADD ? 255 : 0),
                                0});
        };
        r.area += (std::min(right, mask.right()) - std::max(left, mask.x)) *
                  (std::min(bottom, mask.bottom()) - std::max(top, mask.y));
        // The common case needs no cutting and becomes exactly one quad.
        if (inside && inPage) {
            for (const Corner& c : corners) write(c);
            ++r.count;
            return;
        }
        outline.assign(std::begin(corners), std::end(corners));
        if (!inPage) { // a region may reach beyond its page: only what is there is drawn
            // With the pairs exchanged, cut works along u and v while the place on the target is
            // interpolated with them, so the picture is shortened and not squeezed.
            for (Corner& c : outline) std::swap(c.x, c.u), std::swap(c.y, c.v);
            cut(outline, &Corner::x, 0, width), cut(outline, &Corner::y, 0, height);
            for (Corner& c : outline) std::swap(c.x, c.u), std::swap(c.y, c.v);
        }
        cut(outline, &Corner::x, mask.x, mask.right()), cut(outline, &Corner::y, mask.y, mask.bottom());
        // A fan around corner 0, two triangles to a quad. Five corners give 0, 1, 2, 3 and then 0,
        // 3, 4, 4, where the repeated corner makes the second triangle empty. Fewer than three
        // corners give nothing.
        for (size_t i = 1; i + 1 < outline.size(); i += 2) {
            write(outline[0]);
            write(outline[i]);
            write(outline[i + 1]);
            write(outline[std::min(i + 2, outline.size() - 1)]);
            ++r.count;
        }
    }

    Corner toScreen(double x, double y, double u, double v) const {
        // The order matters: first relative to the camera, then zoomed, then turned, and last
        // moved to the middle of the view.
        x = (x - viewX) * zoomX, y = (y - viewY) * zoomY;
        if (turn != 0) {
            double s = std::sin(turn), c = std::cos(turn), t = x * c - y * s;
            y = x * s + y * c;
            x = t;
        }
        return {x + originX, y + originY, u, v};
    }

    /// A part of the texture (its upright native pixels) that fills the target, which the matrix places in the world.
    void part(const GTexture& texture, const GRectangle& source, const GRectangle& target, const GMatrix* m,
              const GColor& color, GBlendMode blend, const GFilter* filter, bool upright = true) {
        GTexturePage* page = texture.getPage();
        if (!page || page->isDisposed()) return;
        const GRectangle& region = texture.getRegion();
        Corner corners[4];
        // The corners go around from the top left: 0 top left, 1 top right, 2 bottom right, 3
        // bottom left, as the indices need them. For a picture of 50 by 20 stored turned, the
        // region is 20 by 50, and the upright top right corner (50, 0) becomes u = 0, v = 50 - 50
        // = 0.
        for (int i = 0; i < 4; ++i) {
            bool right = i == 1 || i == 2, bottom = i >= 2;
            double x = right ? target.right() : target.x, y = bottom ? target.bottom() : target.y;
            double u = right ? source.right() : source.x, v = bottom ? source.bottom() : source.y;
            // stored a quarter turn against the clock
            if (texture.isRotated() && upright) std::swap(u, v), v = region.height - v;
            if (m)
                corners[i] =
                    toScreen(m->a * x + m->c * y + m->tx, m->b * x + m->d * y + m->ty, u + region.x, v + region.y);
            else corners[i] = toScreen(x, y, u + region.x, v + region.y);
        }
        quad(page, corners, color, blend, filter);
    }

    // Sending

    static int blendGroup(GBlendMode blend) {
        // Both use the same blend function, so quads of the two kinds may share a call; each
        // vertex tells by its add value which it is.
        return blend == GBlendMode::ADD ? int(GBlendMode::NORMAL) : int(blend); // add is normal with alpha 0
    }

    // Runs that are drawn at once. Slots not in use stay null, so that the comparison of whole
    // calls in isLikeLast works.
    struct Call {
        GTexturePage* pages[PAGES] = {};
        GColorMatrixFilter* matrices[MATRICES] = {};
        int pageCount = 0, matrixCount = 0, blend = 0;
        Level level = WHITE;
        uint32_t first = 0, count = 0;
        double area = 0;
        bool operator==(const Call&) const = default;
    };

    // Finds the slot of what is wanted or adds it; -1 means full. join has checked for room before
    // take comes here, and a new call is empty.
    template<class T> static int slotOf(T** slots, int& count, int most, T* wanted) {
        for (int i = 0; i < count; ++i)
            if (slots[i] == wanted) return i;
        if (count == most) return -1;
        slots[count] = wanted;
        return count++;
    }

    bool join(Call& call, const Run& run) {
        // The quads of a call must lie in one stretch. The run of a disposed page, which gather
        // leaves out, makes a gap and so ends the call.
        if (!owner.joinsRuns || call.blend != blendGroup(run.blend) || call.first + call.count != run.first ||
            call.count + run.count > QUADS)
            return false;
        int pageCount = call.pageCount;
        bool newPage = std::find(call.pages, call.pages + pageCount, run.page.get()) == call.pages + pageCount;
        Level level = std::max(call.level, run.level);
        double dearer = 0;
        // Counts the pixels that would get a dearer shader than now, first those of the call, then
        // those of the run. A WHITE call of 300 by 300 pixels doesn't take a TINTED run of the
        // same page, since 90000 is above FREE_AREA; one of 200 by 200 does.
        if (level > call.level || (newPage && pageCount == 1)) dearer += call.area;
        if (level > run.level || (newPage || pageCount > 1)) dearer += run.area;
        if (level == call.level && level == run.level && !newPage && pageCount == 1) dearer = 0;
        if (dearer > FREE_AREA) return false;
        return !(newPage && pageCount == PAGES) &&
               !(run.matrix && call.matrixCount == MATRICES &&
                 std::find(call.matrices, call.matrices + MATRICES, run.matrix.get()) == call.matrices + MATRICES);
    }

    void take(Call& call, const Run& run) {
        int page = slotOf(call.pages, call.pageCount, PAGES, run.page.get());
        // Slots count from 1 in the vertices, as 0 means no matrix; the fragment shader takes the
        // 1 off again.
        int matrix = run.matrix ? slotOf(call.matrices, call.matrixCount, MATRICES, run.matrix.get()) + 1 : 0;
        // quad has written 0 for both, so the usual call with one page and no matrix needs no
        // second pass over its vertices.
        if (page || matrix)
            for (size_t i = size_t(run.first) * 4; i < size_t(run.first + run.count) * 4; ++i)
                vertices[i].page = uint8_t(page), vertices[i].matrix = uint8_t(matrix);
        call.level = std::max(call.level, run.level);
        call.count += run.count;
        call.area += run.area;
    }

    void gather(Segment& s, std::vector<Call>& calls) {
        for (const Run& run : s.runs) {
            if (!run.count || run.page->isDisposed()) continue;
            // Only the latest call is tried: joining an earlier one would draw the run below what
            // came in between.
            if (calls.empty() || !join(calls.back(), run)) {
                calls.emplace_back();
                calls.back().first = run.first;
                calls.back().blend = blendGroup(run.blend);
            }
            take(calls.back(), run);
        }
    }

    void send(Segment& s, const std::vector<Call>& calls) {
        if (s.target) {
            if (s.target->isDisposed()) return;
            if (!frameBuffer) glGenFramebuffers(1, &frameBuffer);
            glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer);
            glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, s.target->getHandle(), 0);
        } else {
            glBindFramebuffer(GL_FRAMEBUFFER, 0);
        }
        glViewport(0, 0, s.width, s.height);
        if (s.clear) {
            float grey = s.target ? 0 : owner.emptiness;
            // A texture starts fully transparent, the screen opaque in the owner's shade of grey.
            glClearColor(grey, grey, grey, s.target ? 0 : 1);
            glClear(GL_COLOR_BUFFER_BIT);
        }
        // Row 0 is the top one, as in pictures; only the screen counts from below.
        float down = s.target ? 1 : -1;
        for (const Call& call : calls) {
            Program& program = programs[call.level][call.pageCount > 1];
            glUseProgram(program.id);
            // On a screen 600 high, y = 0 becomes 1, the top, and y = 600 becomes 600 * -2 / 600 +
            // 1 = -1. In a texture the sign is turned, so row 0 is stored first.
            glUniform4f(program.size, 2.0f / float(s.width), down * 2.0f / float(s.height), 0, -down);
            for (int i = 0; i < call.pageCount; ++i) {
                uint32_t handle = call.pages[i]->getHandle();
                glActiveTexture(GLenum(GL_TEXTURE0 + i));
                glBindTexture(GL_TEXTURE_2D, handle);
            }
            if (call.matrixCount) sendMatrices(program, call);
            // The functions expect colours that contain their alpha. MULTIPLY keeps the background
            // where the source is transparent, as its second factor is then 1.
            switch (GBlendMode(call.blend)) {
            case GBlendMode::MULTIPLY: glBlendFunc(GL_DST_COLOR, GL_ONE_MINUS_SRC_ALPHA); break;
            case GBlendMode::SCREEN: glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_COLOR); break;
            case GBlendMode::NONE: glBlendFunc(GL_ONE, GL_ZERO); break;
            default: glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
            }
            // The indices count from 0 in each call, so the attributes are moved to its first quad
            // instead: quad 20000 begins at byte 20000 * 96 = 1920000.
            point(call.first);
            glDrawElements(GL_TRIANGLES, GLsizei(call.count * 6), GL_UNSIGNED_SHORT, nullptr);
            ++drawCalls;
        }
    }

    /// The corners of the quads from there on are drawn next.
    static void point(size_t quad) {
        // With a buffer bound to GL_ARRAY_BUFFER these pointers are byte offsets into it, so
        // sendAll must have bound the vertex buffer.
        const char* start = nullptr;
        start += quad * 4 * sizeof(Vertex);
        glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), start);
        glVertexAttribPointer(1, 2, GL_UNSIGNED_SHORT, GL_TRUE, sizeof(Vertex), start + 8);
        glVertexAttribPointer(2, 4, GL_UNSIGNED_SHORT, GL_TRUE, sizeof(Vertex), start + 12);
        // Not normalized, unlike the two above: page and matrix are needed as whole numbers, and
        // the shader itself divides grey and add by 255.
        glVertexAttribPointer(3, 4, GL_UNSIGNED_BYTE, GL_FALSE, sizeof(Vertex), start + 20);
    }

    void sendMatrices(const Program& program, const Call& call) {
        float values[MATRICES * 16], offsets[MATRICES * 4];
        for (int i = 0; i < call.matrixCount; ++i)
            for (int row = 0; row < 4; ++row) {
                // The filter stores rows of five, GL wants columns of four. The share of green in
                // red, number 1 of the filter, goes to values[4]. The constants are divided by 255
                // because the shader's colours reach from 0 to 1.
                const double* r = &call.matrices[i]->matrix[size_t(row) * 5];
                for (int column = 0; column < 4; ++column) values[i * 16 + column * 4 + row] = float(r[column]);
                offsets[i * 4 + row] = float(r[4] / 255);
            }
        glUniformMatrix4fv(program.matrices, call.matrixCount, GL_FALSE, values);
        glUniform4fv(program.offsets, call.matrixCount, offsets);
    }

    /// What was gathered looks like the frame before it.
    bool isLikeLast() const {
        const Segment& screen = segments.front();
        // Only a frame that draws to nothing but the screen can stand still. The calls compare
        // pages by pointer, so changed contents have to show in PageMemory::changes.
        if (segments.size() > 1 || screen.target || screen.width != last.width || screen.height != last.height ||
            PageMemory::changes != last.pageChanges || calls[0] != last.calls ||
            vertices.size() != last.vertices.size())
            return false;
        for (const Call& call : calls[0])
            if (call.matrixCount) return false; // their numbers may have changed
        // memcmp must not get null pointers, which empty vectors may hold.
        return vertices.empty() ||
               !std::memcmp(vertices.data(), last.vertices.data(), vertices.size() * sizeof(Vertex));
    }

    void flush() {
        // Only grows, so that the inner vectors keep their memory.
        if (calls.size() < segments.size()) calls.resize(segments.size());
        for (size_t i = 0; i < segments.size(); ++i) {
            calls[i].clear();
            gather(segments[i], calls[i]);
        }
        bool mayStand = owner.skipsStill && !segments.empty();
        // After a change the count is 0, then 1 and 2 for equal frames, and all three are sent,
        // one for each of the BUFFERS. From 3 on nothing is sent. A redraw that is due sets the
        // count back to 0 and so starts this again.
        likeLast = mayStand && !std::exchange(isDue, false) && isLikeLast() ? likeLast + 1 : 0;
        if (likeLast < BUFFERS) sendAll();
        if (mayStand) {
            last.width = segments.front().width;
            last.height = segments.front().height;
            last.pageChanges = PageMemory::changes;
            // Swapping saves a copy and hands the older frame's memory to the next recording; the
            // vertices are cleared below, the calls at the next flush.
            std::swap(last.calls, calls[0]);
            std::swap(last.vertices, vertices);
        }
        // Done outside sendAll, so that textures are freed even while the picture stands still.
        std::vector<uint32_t> gone = GTexturePage::takeGoneHandles();
        if (!gone.empty()) glDeleteTextures(GLsizei(gone.size()), gone.data());
        for (Segment& segment : segments) {
            // open takes spare segments as they are, and a Ref left in one would keep its page
            // alive.
            segment.target = nullptr;
            segment.runs.clear();
            spare.push_back(std::move(segment));
        }
        segments.clear();
        vertices.clear();
    }

    /// The last frame once more; false when it can't be had.
    bool repeat() {
        // A width of 0 means that no frame was kept. It also may not interrupt a recording, whose
        // vertices would be exchanged for the old ones.
        if (PageMemory::changes != last.pageChanges || !last.width || !segments.empty()) return false;
        open(nullptr, true);
        std::swap(last.calls, calls[0]);
        std::swap(last.vertices, vertices);
        sendAll();
        // Swapped back, so that the kept frame can be repeated again and compared with the next
        // one.
        std::swap(last.calls, calls[0]);
        std::swap(last.vertices, vertices);
        spare.push_back(std::move(segments.back()));
        segments.clear();
        return true;
    }

    void sendAll() {
        drawCalls = 0;
        glBindVertexArray(vertexArray);
        glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
        glEnable(GL_BLEND);
        glDisable(GL_DEPTH_TEST);
        glDisable(GL_SCISSOR_TEST);
        if (!vertices.empty())
            glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices.size() * sizeof(Vertex)), vertices.data(),
                         GL_STREAM_DRAW);
        // All textures before the screen: what the screen shows of them is whole, and no target is taken up twice.
        for (bool screen : {false, true}) {
            // Without the screen, the texture targets are still drawn.
            if (screen && !owner.showsScreen) continue;
            for (size_t i = 0; i < segments.size(); ++i)
                if (!segments[i].target == screen) send(segments[i], calls[i]);
        }
        warmUp();
    }

    /// Drivers finish a program when something is first drawn with it, which takes as long as a frame or more. So each
    /// of the first frames, while the game still loads, uses another one, without a pixel, in a texture and on the screen.
    void warmUp() {
        constexpr int ALL = 4 * 2 * 2;
        // Without vertices the buffer may have no data for the six indices to read, so this waits
        // for a frame that draws something.
        if (warmed == ALL || vertices.empty()) return;
        // The count runs through level, pages and target: 5 is level 1 with one page, on the
        // screen.
        const Program& program = programs[warmed / 4][warmed / 2 % 2];
        bool isScreen = warmed++ % 2;
        if (!warmTexture) {
            glActiveTexture(GL_TEXTURE0);
            glGenTextures(1, &warmTexture);
            glBindTexture(GL_TEXTURE_2D, warmTexture);
            // GL's default filter expects smaller copies of the picture; without them the texture
            // would count as incomplete.
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
            glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
        }
        if (!frameBuffer) glGenFramebuffers(1, &frameBuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, isScreen ? 0 : frameBuffer);
        if (!isScreen) glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, warmTexture, 0);
        glUseProgram(program.id);
        glUniform4f(program.size, 0, 0, 0, 0); // all corners in one place
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        point(0);
        glDrawElements(GL_TRIANGLES, 6, GL_UNSIGNED_SHORT, nullptr);
    }

    GLContext& owner;
    Program programs[4][2];
    GLuint warmTexture = 0;
    int warmed = 0;
    GLuint vertexArray = 0, vertexBuffer = 0, indexBuffer = 0, frameBuffer = 0;
    GRectangle stage{0, 0, 1, 1};
    GCamera camera;
    // Set by useCamera for the open segment and read by toScreen.
    double zoomX = 1, zoomY = 1, viewX = 0, viewY = 0, originX = 0, originY = 0, turn = 0;
    std::vector<Vertex> vertices;
    std::vector<Segment> segments;
    std::vector<Segment> spare; // used before: a frame like the last one allocates nothing
    std::vector<std::vector<Call>> calls; // by segment
    // Never empty: the last one is what quad cuts to, and each one lies within the one before it.
    std::vector<GRectangle> masks{{0, 0, 1, 1}};
    std::vector<Corner> outline;
    int drawCalls = 0;
    struct {
        int width = 0, height = 0;
        uint32_t pageChanges = 0;
        std::vector<Call> calls;
        std::vector<Vertex> vertices;
    } last; // frame, while still pictures are skipped
    int likeLast = 0; // frames in a row that looked like the one before
    // Set by redraw; the next flush that might skip a frame uses it up.
    bool isDue = false;
    bool cleared = false;

    // Where the component that draws now began
    struct Mark {
        // Sizes to go back to. The last run is kept whole, because a component may lengthen it
        // instead of adding its own.
        size_t vertices = 0, segments = 0, runs = 0;
        Run last;
        std::vector<GRectangle> masks;
    } mark;
};

GLContext::GLContext() : _machine(std::make_unique<Machine>(*this)) {
    GTexturePage::takeGoneHandles(); // an earlier context's: their numbers mean others here
    GTexturePage::hasScreen = true;
}
GLContext::~GLContext() = default;

// For a new GL context: the programs and buffers are built again and the old numbers are dropped
// without being deleted. The stage is carried over, as a new Machine starts with 1 by 1; anything
// being recorded is lost.
void GLContext::renew() {
    PageMemory::lost();
    GRectangle stage = _machine->stage;
    _machine = std::make_unique<Machine>(*this);
    _machine->stage = stage;
}

void GLContext::onDispose() {
    GTexturePage::hasScreen = false;
    IGContext::onDispose();
}

void GLContext::begin() {
    _machine->open(nullptr, true);
    _machine->useCamera({});
}

void GLContext::end() { _machine->flush(); }
// Tells after end whether that frame was sent or was left out as a still one.
bool GLContext::hasNewPicture() const { return _machine->likeLast < BUFFERS; }
void GLContext::redraw() { _machine->isDue = true; }
bool GLContext::repeat() { return _machine->repeat(); }
// Takes effect with the next segment, since open reads the size.
void GLContext::resize(const GRectangle& view) { _machine->stage = view; }
GRectangle GLContext::getStageViewRect() const { return _machine->stage; }
int GLContext::getDrawCalls() const { return _machine->drawCalls; }
void GLContext::setCamera(const GCamera& camera) { _machine->useCamera(camera); }
const GCamera& GLContext::getCamera() const { return _machine->camera; }

void GLContext::draw(const GTexture& t, double x, double y, double scaleX, double scaleY, double rotation,
                     const GColor& color, GBlendMode blend, const GFilter* filter) {
    drawSource(t, {0, 0, t.getNativeWidth(), t.getNativeHeight()}, t.getPivotX(), t.getPivotY(), x, y, scaleX, scaleY,
               rotation, color, blend, filter);
}

void GLContext::drawSource(const GTexture& t, const GRectangle& source, double pivotX, double pivotY, double x,
                           double y, double scaleX, double scaleY, double rotation, const GColor& color,
                           GBlendMode blend, const GFilter* filter) {
    scaleX *= t.getScaleFactor();
    scaleY *= t.getScaleFactor();
    // The middle of the source, moved by the pivot, lands on x, y. With a width of 100, no pivot,
    // scale 2 and x = 300, the picture reaches from 300 - 50 * 2 = 200 to 400.
    GRectangle local{-source.width / 2 - pivotX, -source.height / 2 - pivotY, source.width, source.height};
    if (rotation == 0) {
        _machine->part(t, source,
                       {x + local.x * scaleX, y + local.y * scaleY, local.width * scaleX, local.height * scaleY},
                       nullptr, color, blend, filter);
        return;
    }
    double s = std::sin(rotation), c = std::cos(rotation);
    // Scales first, then turns, then moves to x, y.
    GMatrix m{c * scaleX, s * scaleX, -s * scaleY, c * scaleY, x, y};
    _machine->part(t, source, local, &m, color, blend, filter);
}

void GLContext::drawMatrix(const GTexture& t, const GMatrix& matrix, const GColor& color, GBlendMode blend,
                           const GFilter* filter) {
    const GRectangle& region = t.getRegion(); // as it is stored: a rotated one is not turned upright here
    double f = t.getScaleFactor();
    GRectangle local{(-region.width / 2 - t.getPivotX()) * f, (-region.height / 2 - t.getPivotY()) * f,
                     region.width * f, region.height * f};
    _machine->part(t, {0, 0, region.width, region.height}, local, &matrix, color, blend, filter, false);
}

void GLContext::drawRect(const GTexture& t, const GRectangle& source, const GRectangle& target, const GColor& color,
                         GBlendMode blend, const GFilter* filter) {
    _machine->part(t, source, target, nullptr, color, blend, filter);
}

void GLContext::drawRectMatrix(const GTexture& t, const GRectangle& source, const GRectangle& target,
                               const GMatrix& matrix, const GColor& color, GBlendMode blend, const GFilter* filter) {
    _machine->part(t, source, target, &matrix, color, blend, filter);
}

// Takes three indices for each triangle and ignores a rest of one or two. Each index must be lower
// than the number of vertices. u and v from 0 to 1 span the upright picture.
void GLContext::drawTriangles(const GTexture& t, std::span<const GVertex> vertices, std::span<const uint16_t> indices,
                              const GColor& color, GBlendMode blend, const GFilter* filter) {
    GTexturePage* page = t.getPage();
    if (!page || page->isDisposed()) return;
    const GRectangle& region = t.getRegion();
    double width = t.getNativeWidth(), height = t.getNativeHeight();
    for (size_t i = 0; i + 2 < indices.size(); i += 3) {
        Corner corners[4];
        for (size_t k = 0; k < 4; ++k) { // a quad whose last two corners are one is a triangle
            const GVertex& v = vertices[indices[i + std::min<size_t>(k, 2)]];
            double u = v.u * width, w = v.v * height;
            if (t.isRotated()) std::swap(u, w), w = region.height - w;
            corners[k] = _machine->toScreen(v.x, v.y, u + region.x, w + region.y);
        }
        _machine->quad(page, corners, color, blend, filter);
    }
}

void GLContext::pushMask(const GRectangle& area) {
    Machine& m = *_machine;
    Corner a = m.toScreen(area.x, area.y, 0, 0), b = m.toScreen(area.right(), area.bottom(), 0, 0);
    const GRectangle outer = m.masks.back();
    // Rounded to whole pixels and cut to the mask around it. Within 0 to 100, an area from 90 to
    // 130 becomes 90 to 100; one that lies outside gets the size 0, not a negative one.
    double left = std::max(outer.x, std::round(std::min(a.x, b.x))),
           right = std::min(outer.right(), std::round(std::max(a.x, b.x)));
    double top = std::max(outer.y, std::round(std::min(a.y, b.y))),
           bottom = std::min(outer.bottom(), std::round(std::max(a.y, b.y)));
    m.masks.push_back({left, top, std::max(0.0, right - left), std::max(0.0, bottom - top)});
}

void GLContext::popMask() {
    // The first mask, the target or the camera's view, always stays.
    if (_machine->masks.size() > 1) _machine->masks.pop_back();
}

void GLContext::openComponent() {
    Machine& m = *_machine;
    // Opens a segment if there is none, so the mark counts at least one.
    Segment& s = m.segment();
    m.mark.vertices = m.vertices.size();
    m.mark.segments = m.segments.size();
    m.mark.runs = s.runs.size();
    if (!s.runs.empty()) m.mark.last = s.runs.back();
    m.mark.masks = m.masks;
}

// Ends what openComponent began; without keep, its quads, runs and segments are taken back. There
// is a single mark, so components can't be nested.
void GLContext::closeComponent(bool keep) {
    Machine& m = *_machine;
    if (!keep) {
        m.vertices.resize(m.mark.vertices);
        m.segments.resize(m.mark.segments);
        std::vector<Run>& runs = m.segment().runs;
        runs.resize(m.mark.runs);
        // Cutting off runs isn't enough: if the last run had 3 quads and the component made it 5,
        // its count and area must go back too.
        if (!runs.empty()) runs.back() = m.mark.last;
    }
    // In both cases, so that a mask left open doesn't reach the next component.
    m.masks = m.mark.masks;
}

// A texture without a page changes nothing, and drawing goes on where it was. Otherwise a default
// camera follows, and coordinates are the pixels of the page.
void GLContext::setRenderTarget(GTexture* target, bool clear) {
    if (!target) return resetRenderTarget();
    if (!target->getPage()) return;
    _machine->open(target->getPage(), clear);
    _machine->useCamera({});
}

void GLContext::resetRenderTarget() {
    GCamera camera = _machine->camera;
    _machine->open(nullptr, false);
    // The numbers for toScreen still are those of the texture and have to be worked out again for
    // the screen.
    _machine->useCamera(camera);
}

namespace {

// GL hands over the lowest row of the screen first, so flip turns the rows around; textures are
// stored with row 0 on top.
Ref<GBitmap> readFrameBuffer(int width, int height, bool flip) {
    Ref<GBitmap> bitmap = make<GBitmap>(width, height);
    std::vector<uint8_t> pixels(size_t(width) * size_t(height) * 4);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    size_t row = size_t(width) * 4;
    for (int y = 0; y < height; ++y)
        std::memcpy(bitmap->data() + row * size_t(y), &pixels[row * size_t(flip ? height - 1 - y : y)], row);
    // Takes the alpha out of the colours again, rounded: 64 with alpha 128 becomes (64 * 255 + 64)
    // / 128 = 128. Pixels with alpha 0 stay as they are, and the limit of 255 catches added
    // colours that exceed their alpha.
    for (size_t i = 0; i < pixels.size(); i += 4) {
        uint8_t* p = bitmap->data() + i;
        if (flip) p[3] = 255; // the screen has no alpha
        else if (p[3])
            for (int c = 0; c < 3; ++c) p[c] = uint8_t(std::min(255, (p[c] * 255 + p[3] / 2) / p[3]));
    }
    return bitmap;
}

} // namespace

// Reads what has been sent; quads recorded since the last end are not in it.
Ref<GBitmap> GLContext::readPixels() {
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    return readFrameBuffer(int(_machine->stage.width), int(_machine->stage.height), true);
}

// Gives the whole page and not just the texture's region, or null if there is no page. Drawings
// into it appear only after end.
Ref<GBitmap> GLContext::readTexture(GTexture& texture) {
    GTexturePage* page = texture.getPage();
    if (!page) return nullptr;
    if (!_machine->frameBuffer) glGenFramebuffers(1, &_machine->frameBuffer);
    uint32_t handle = page->getHandle();
    glBindFramebuffer(GL_FRAMEBUFFER, _machine->frameBuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, handle, 0);
    Ref<GBitmap> bitmap = readFrameBuffer(page->getWidth(), page->getHeight(), false);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    return bitmap;
}
