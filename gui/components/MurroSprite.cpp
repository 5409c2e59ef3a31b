#include "gui/components/MurroSprite.h"
#include "base/Register.h"
#include "engine/node/GNode.h"

static const Register<MurroSprite, GSprite> registered("MurroSprite");

MurroSprite* MurroSprite::setPosition(double x, double y) { return getNode()->setPosition(x, y), this; }
MurroSprite* MurroSprite::setScaleX(double value) { return getNode()->setScaleX(value), this; }
MurroSprite* MurroSprite::setScaleY(double value) { return getNode()->setScaleY(value), this; }
MurroSprite* MurroSprite::setScale(double value) { return getNode()->setScale(value, value), this; }
MurroSprite* MurroSprite::setRotation(double rotation) { return getNode()->setRotation(rotation), this; }
MurroSprite* MurroSprite::setTexture(const std::string& textureName) { return setTextureId(textureName), this; }
MurroSprite* MurroSprite::setVisible(bool value) { return getNode()->setVisible(value), this; }
MurroSprite* MurroSprite::setParent(GNode* parentNode) { return parentNode->addChild(getNode()), this; }
