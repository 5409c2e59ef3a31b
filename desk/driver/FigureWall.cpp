/*
 * Builds a node tree that shows one figure in several poses, laid out as a grid. The figure's
 * files are read once into a Figure, then the wished movements become a list of shots, each a
 * movement's name and a part of its length between 0 and 1. For each shot a fresh component is
 * made, moved to that part and frozen, and its bounds tell how it is scaled and centred in its
 * cell. Two kinds of document are handled, clips and Spine skeletons, and their content decides
 * which it is.
 */
#include "desk/driver/FigureWall.h"
#include "base/Dynamic.h"
#include "engine/components/GText.h"
#include "engine/components/clip/GClip.h"
#include "engine/files/GFileInput.h"
#include "engine/files/GFileSystem.h"
#include "engine/node/GNode.h"
#include "engine/spine/GSpineComponent.h"
#include "engine/textures/GTextureManager.h"
#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace {

// Shots taken of a single movement. The first is at its start and the last at its very end, so the
// step is 1/11 of its length.
constexpr int MOMENTS = 12;

std::string read(const std::string& path) {
    Ref<GFileInput> file = make<GFileInput>(GFileSystem::applicationDirectory + "/" + path);
    if (!file->open()) throw std::runtime_error("Can't read " + path);
    return file->getBytes();
}

struct Figure {
    std::string path, atlas, document;
    bool isClip;
    GTexture* texture;

    explicit Figure(const std::string& documentPath) : path(documentPath.substr(0, documentPath.rfind('.'))) {
        document = read(path + ".json");
        // Some documents share the sheet of their folder.
        std::string sheet = path;
        // The figure's own atlas wins. Each shared name is tried only while the sheet chosen so
        // far has no atlas, and both are looked for in the figure's own folder.
        for (const char* shared : {"/murro", "/lucky_cards"})
            if (!GFileSystem::exists(GFileSystem::applicationDirectory + "/" + sheet + ".atlas"))
                sheet = GFileSystem::getParent(path) + shared;
        atlas = read(sheet + ".atlas");
        isClip = Dynamic::fromJson(document).has("bounds");
        texture = GTextureManager::getTexture(sheet);
        // The sheet's name is the texture's key, so figures that share a sheet also share one
        // texture, and the picture is read only for the first of them.
        if (!texture) texture = GTextureManager::createTexture(sheet, read(sheet + ".png"));
        if (!texture) throw std::runtime_error("No picture for " + path);
    }

    /// On a node of its own, so far into a movement.
    GNode* stand(GNode& wall, const std::string& movement, double part, GRectangle& bounds) const {
        if (isClip) {
            auto* clip = GNode::createWithComponent<GClip>();
            wall.addChild(clip->getNode());
            clip->setup(path, atlas, texture);
            clip->addStructureLoaded(path, document);
            clip->setActiveStructure(path, movement);
            TrackEntry* entry = clip->getActiveAnimationState()->getCurrent();
            // The time is set directly, and the update by 0 then applies the pose without moving
            // it on.
            entry->time = entry->endTime * part;
            clip->update(0);
            clip->pause();
            bounds = clip->getBounds();
            return clip->getNode();
        }
        auto* spine = GNode::createWithComponent<GSpineComponent>();
        wall.addChild(spine->getNode());
        spine->setup(atlas, texture);
        spine->addSkeleton(path, document);
        spine->setActiveSkeleton(path);
        GSpine* skeleton = spine->getSpine();
        // Taken before the movement is set, so all shots of one skeleton get the same scale and
        // can be compared.
        bounds = skeleton->getBounds();
        skeleton->setAnimation(0, movement, false);
        // The duration is turned into thousandths: a movement of 2 at part 0.4 is advanced by 800.
        skeleton->update(skeleton->getAnimationDuration(movement) * part * 1000);
        skeleton->timeScale = 0;
        return spine->getNode();
    }
};

} // namespace

Ref<GNode> FigureWall::build(const std::string& path, const std::string& movement, double width, double height) {
    Figure figure(path);
    std::vector<std::pair<std::string, double>> shots;
    for (const std::string& name : Dynamic::fromJson(figure.document)["animations"].keys())
        if (movement.empty()) shots.emplace_back(name, 0.4);
    for (int i = 0; i < MOMENTS && !movement.empty(); ++i) shots.emplace_back(movement, double(i) / (MOMENTS - 1));
    if (shots.empty()) throw std::runtime_error(path + " has no movements");

    Ref<GNode> wall = make<GNode>("figures");
    // Chosen so that cells come out roughly square. 12 shots on 1920 x 1080 give sqrt(21.3),
    // rounded up to 5 columns, then 3 rows with cells of 384 x 360.
    int columns = int(std::ceil(std::sqrt(double(shots.size()) * width / height)));
    int rows = (int(shots.size()) + columns - 1) / columns;
    double cellWidth = width / columns, cellHeight = height / rows;
    for (size_t i = 0; i < shots.size(); ++i) {
        double left = double(int(i) % columns) * cellWidth, top = double(int(i) / columns) * cellHeight;
        GRectangle bounds;
        GNode* node = figure.stand(*wall, shots[i].first, shots[i].second, bounds);
        // Bounds below 1 count as 1, which keeps an empty figure from dividing by zero.
        double scale =
            0.6 * std::min(cellWidth / std::max(1.0, bounds.width), cellHeight / std::max(1.0, bounds.height));
        node->setScale(scale, scale);
        node->setPosition(left + cellWidth / 2 - (bounds.x + bounds.width / 2) * scale,
                          top + cellHeight * 0.45 - (bounds.y + bounds.height / 2) * scale);
        // The label follows its figure as the next child, so figures have the even indices of the
        // wall and labels the odd ones. The figures' test relies on this.
        auto* label = GNode::createWithComponent<GText>();
        wall->addChild(label->getNode());
        label->setFont("font_regular");
        label->getRenderer().setAutoSize(true);
        label->setText(shots[i].first);
        label->getNode()->setPosition(left + 8, top + cellHeight - 44);
    }
    return wall;
}
