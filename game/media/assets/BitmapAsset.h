#pragma once
#include "engine/textures/GMaxRectPacker.h"
#include "engine/textures/GTextureShare.h"
#include "game/media/assets/Asset.h"
#include <vector>

/// A picture that becomes a texture under the asset's id. A tester sees the "dev" picture where a file is missing.
class BitmapAsset : public Asset {
public:
    static constexpr const char* PATH_GRAPHICS_ALL = "graphics/all/";
    static constexpr const char* FRAME_SEP = "_X|X_";

    BitmapAsset(const std::string& id, const std::string& src, double pivotX = 0, double pivotY = 0,
                double scaleFactor = 0);
    GTexture* getTexture() const { return _texture.get(); } // null: nobody can read the picture, the game does without
    bool isWanting() const override { return !_loaded || !_texture; }
    GBitmap* getBitmap() const { return _bitmap.get(); } // kept where a texture is packed from it
    void setKeepBitmap(bool value) { _keepBitmap = value; }
    int getWidth() const; // 0 without a picture
    int getHeight() const;

    // How the picture is turned before it becomes a texture
    void flipX() { _flipX = !_flipX, remake(); }
    void flipY() { _flipY = !_flipY, remake(); }
    void rotate(int angle) { _rotation = angle, remake(); }
    bool isFlipX() const { return _flipX; }
    bool isFlipY() const { return _flipY; }
    int rotation() const { return _rotation; }

    /// Adds what an atlas has to take in of this asset: `x` and `y` of each tell where its part of the picture begins.
    struct Part {
        std::string id;
        GRectangle area;
        double pivotX, pivotY;
    };
    virtual std::vector<Part> getParts() const;

protected:
    void onResource(const Resource& resource) override;
    void onLoaderFailed(const LoadError& error) override;
    void onDispose() override;
    std::vector<Part> cutCells(int count, int width, int height) const;
    std::vector<std::string> frameIds(const std::string& atlasId, int count) const;
    double _pivotX, _pivotY, _scaleFactor;

private:
    void bitmapReady(Ref<GBitmap> bitmap);
    void makeTexture();
    /// There will be no picture. One that is broken counts as loaded: whoever waits for it goes on without it.
    void finishWithout(bool isLoaded);
    void remake();
    bool _flipX = false, _flipY = false, _keepBitmap = false;
    int _rotation = 0, _width = 0, _height = 0;
    Ref<GBitmap> _original, _bitmap; // as it was loaded, and as it is turned
    GTextureShare _texture;
};

/// One picture for a screen, with room for its owner's notes.
class ImageAsset : public BitmapAsset {
public:
    using BitmapAsset::BitmapAsset;
    Dynamic userData;

protected:
    void onDispose() override;
};

/// A strip of frames that are packed into an atlas.
class AnimatedAsset : public BitmapAsset {
public:
    AnimatedAsset(const std::string& id, const std::string& src, double pivotX, double pivotY, int frames,
                  int frameWidth, int frameHeight);
    /// Ids of the frames in an atlas; "dev" alone until the asset is loaded.
    std::vector<std::string> getTextureIds(const std::string& atlasId) const;
    std::vector<Part> getParts() const override;

private:
    int _frames, _frameWidth, _frameHeight;
};

/// A sheet of equal cells for the ground of a mine.
class TiledAsset : public BitmapAsset {
public:
    TiledAsset(const std::string& id, const std::string& src, double pivotX, double pivotY, int frameWidth,
               int frameHeight);
    std::vector<std::string> getTextureIds(const std::string& atlasId) const; // none until loaded
    std::vector<Part> getParts() const override;

private:
    int count() const;
    int _frameWidth, _frameHeight;
};
