#pragma once
#include "base/Callback.h"
#include "base/Object.h"
#include "engine/geom/GRectangle.h"
#include <string>
#include <string_view>
#include <vector>

class GBitmap;
class GTexture;
class GTexturePage;

/// All textures by their id. "g2d_white" always exists.
class GTextureManager {
public:
    static GTexture* getTexture(const std::string& id); // null: none, or disposed
    static std::vector<GTexture*> getTextures();

    static GTexture* createTexture(const std::string& id, const GBitmap& bitmap, double scaleFactor = 1);
    /// From PNG or JPEG bytes, now. Null and an error in the trace when they are broken.
    static GTexture* createTexture(const std::string& id, std::string_view bytes, double scaleFactor = 1);
    /// The same, decoded off the frame: `done` gets the texture or null on a later frame.
    static void createTextureLater(const std::string& id, std::string bytes, double scaleFactor,
                                   Callback<GTexture*> done);
    static GTexture* createRenderTexture(const std::string& id, int width, int height, double scaleFactor = 1);
    /// A part of another texture; its id is `parent_name`.
    static GTexture* createSubTexture(GTexture& parent, const std::string& name, const GRectangle& region,
                                      const GRectangle* frame = nullptr, bool rotated = false, bool prefixId = true);
    /// All parts that an atlas names. Without `prefixIds` their ids are the bare names.
    static std::vector<GTexture*> createSubTextures(GTexture& texture, std::string_view atlasXml,
                                                    bool prefixIds = true);

    static void disposeTexture(const std::string& id);
    /// Disposes every texture, with its picture when asked; "g2d_white" stays.
    static void disposeAll(bool disposeSource = true);
    static size_t getTextureBytes(); // memory of all living pages

private:
    static GTexture* put(const std::string& id, Ref<GTexturePage> page, const GRectangle& region, double scaleFactor);
};
