#include "gui/components/MurroText.h"
#include "base/Register.h"
#include "engine/node/GNode.h"

static const Register<MurroText, GText> registered("MurroText");

MurroText* MurroText::setWidth(double value) {
    if (_shadow) _shadow->setWidth(value);
    getRenderer().setWidth(value);
    return this;
}

MurroText* MurroText::setHeight(double value) {
    if (_shadow) _shadow->setHeight(value);
    getRenderer().setHeight(value);
    return this;
}

MurroText* MurroText::setPosition(double x, double y) {
    if (_shadow) _shadow->setPosition(x + _shadowOffset.x, y + _shadowOffset.y);
    getNode()->setPosition(x, y);
    return this;
}

MurroText* MurroText::setWordWrap(bool value) {
    if (_shadow) _shadow->setWordWrap(value);
    getRenderer().setWordWrap(value);
    return this;
}

MurroText* MurroText::setVAlign(GVAlignType align) {
    if (_shadow) _shadow->setVAlign(align);
    getRenderer().setVAlign(align);
    return this;
}

MurroText* MurroText::setHAlign(GHAlignType align) {
    if (_shadow) _shadow->setHAlign(align);
    getRenderer().setHAlign(align);
    return this;
}

MurroText* MurroText::setText(const std::string& value) {
    if (_shadow) _shadow->setText(value);
    GText::setText(value);
    return this;
}

MurroText* MurroText::setTextureFont(const std::string& fontName) {
    if (_shadow) _shadow->setTextureFont(fontName);
    _fontName = fontName;
    setFont(fontName);
    return this;
}

MurroText* MurroText::setFontScale(double value) {
    if (_shadow) _shadow->setFontScale(value);
    _fontScale = value;
    getRenderer().setFontScale(value);
    return this;
}

MurroText* MurroText::setVisible(bool value) { return getNode()->setVisible(value), this; }
MurroText* MurroText::setColor(int color) { return getNode()->setColor(color), this; }

MurroText* MurroText::setParent(GNode* parentNode) {
    if (_shadow) _shadow->setParent(parentNode);
    parentNode->addChild(getNode());
    return this;
}

MurroText* MurroText::addShadow(std::optional<GPoint> offset, int color) {
    if (!_shadow) {
        auto* shadow = GNode::createWithComponent<MurroText>();
        const GTextureTextRenderer& own = getRenderer();
        shadow->setTextureFont(_fontName)
            ->setFontScale(_fontScale)
            ->setVAlign(own.getVAlign())
            ->setHAlign(own.getHAlign());
        shadow->setText(getText())->setWidth(own.getWidth())->setHeight(own.getHeight())->setWordWrap(own.isWordWrap());
        if (GNode* parent = getNode()->getParent())
            parent->addChildAt(shadow->getNode(), parent->getChildIndex(getNode()));
        _shadow = shadow;
        _shadowNode = shadow->getNode();
    }
    _shadowOffset = offset.value_or(GPoint{5 * _fontScale, 5 * _fontScale});
    _shadow->setPosition(getNode()->getX() + _shadowOffset.x, getNode()->getY() + _shadowOffset.y)->setColor(color);
    return this;
}

void MurroText::onDispose() {
    _shadowNode = nullptr;
    GText::onDispose();
}
