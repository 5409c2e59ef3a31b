#pragma once
#include <string>
#include <string_view>

class GFont;
class GTexture;
class GTextureFont;

/// All fonts by their id.
class GFontManager {
public:
    static GFont* getFont(const std::string& id); // null: none
    static GTextureFont* getTextureFont(const std::string& id); // null: none, or of another kind
    /// From a page and the text of a `.fnt` file. Null and an error in the trace when that is broken.
    static GTextureFont* createTextureFont(const std::string& id, GTexture* texture, std::string_view fntXml);
    static void disposeAll();
};
