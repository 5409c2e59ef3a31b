#pragma once
#include "engine/components/GSprite.h"

/// A picture for screens that build themselves in code. Each setter returns the sprite:
///
///     GNode::createWithComponent<MurroSprite>()->setTexture("logo")->setPosition(512, 199)->setParent(node);
class MurroSprite : public GSprite {
public:
    MurroSprite* setPosition(double x, double y);
    MurroSprite* setScaleX(double value);
    MurroSprite* setScaleY(double value);
    MurroSprite* setScale(double value);
    MurroSprite* setRotation(double rotation);
    using GSprite::setTexture;
    MurroSprite* setTexture(const std::string& textureName); // an unknown one shows nothing
    MurroSprite* setVisible(bool value);
    MurroSprite* setParent(GNode* parentNode); // as its last child
};
