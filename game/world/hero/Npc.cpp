/*
 * Shows a figure with a quest mark and lets him talk in a bubble. `init` makes the empty figure
 * and the hidden mark, `setup` fills in his table row and makes the bubble, and `load` fetches the
 * figure or falls back to the default one. `talkTo` opens a talk and `showText` shows its words.
 * Closing the bubble, leaving, the end of the game and disposal all lead to `finishTalk`, which
 * settles the quest once for each talk. While a text shows, no mark can appear.
 */
#include "game/world/hero/Npc.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "base/Text.h"
#include "client/log/MurroError.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "engine/node/GNode.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/NpcLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/INpcQuests.h"
#include "game/backend/storage/EmbeddedData.h"
#include "game/media/assets/QVTextureHelper.h"
#include "game/media/sound/SoundManager.h"
#include "game/media/spines/ClipExtended.h"
#include "game/media/spines/SpineManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/ScreenShape.h"
#include "game/screens/utils/GameHelper.h"
#include "game/world/hero/NpcDialogBubble.h"
#include "game/world/hero/QuestMark.h"
#include <algorithm>

static const Register<Npc, GComponent> registered("Npc");

static constexpr double SECONDS_A_WORD = 0.3, FADE = 1;

// Five words take 5 * 0.3 + 0.5 = 2 seconds.
static double getReadingTime(const std::string& text) { return double(split(text, " ").size()) * SECONDS_A_WORD + 0.5; }

void Npc::init() {
    _spine = make<ClipExtended>();
    _spine->init();
    getNode()->addChild(_spine->getNode());
    auto* mark = GNode::createWithComponent<QuestMark>();
    mark->getNode()->setMouseEnabled(true);
    mark->getNode()->onMouseUp().add(
        bind(this, [this](const GMouseInput& input) { _onMouseClick.dispatch(this, input); }));
    getNode()->addChild(mark->getNode());
    _questMark = mark;
    mark->hide();
}

void Npc::setup(int id, Core* core, int slot, int location, int mineIndex, int x, int y) {
    _id = id;
    _core = core;
    _slot = slot;
    _location = location;
    _mineIndex = mineIndex;
    _x = x;
    _y = y;
    NpcLoaderCSV& table = *core->getLoadersManager()->getNpcLoader();
    _mobile_sound_asset = table.getMobileSoundAsset(id);
    _event_id = table.getEventId(id);
    _pickToken = table.getPickToken(id);
    _pickChild = table.getPickChild(id);
    _idleText = table.getIdleText(id);
    // Becomes the figure's horizontal scale in `showClip`: "left" leaves it as drawn, anything
    // else mirrors it.
    _orientation = table.getOrientation(id) == "left" ? 1 : -1;
    _asset = table.getSpineAsset(id);
    _remote = table.getRemote(id);
    _rows = std::max(1, table.getRows(id));
    _columns = std::max(1, table.getColumns(id));
    _spine->setId(_asset);
    int markY = _rows == 3 ? -160 : _rows == 2 ? -125 : -90;
    // Keeps the mark from rising above -100 in the parent's coordinates. With one row and the node
    // at y = -80 it would be at -170, so `markY` grows by 70 to -20, and -80 - 20 = -100. The
    // node's y counts as it is at this moment.
    if (_location == CITY && ScreenShape::MOBILE_SCREEN) // the bar at the top is near there
        markY += std::max(0, -truncToInt(getNode()->getY() + markY) - 100);
    _questMark->getNode()->setPosition(0, markY);
    _dialogBubble = GNode::createWithComponent<NpcDialogBubble>();
    getNode()->addChild(_dialogBubble->getNode());
    _dialogBubble->setup(core, _rows);
    _dialogBubble->onTapped.add(bind(this, &Npc::stopTalking));
    core->onLastMoment.add(bind(this, [this] { finishTalk(); })); // once the game ends, nobody listens any more
}

// His figure

void Npc::load() {
    if (_asset.empty()) MurroError::warning("Npc.load", "Asset is null/empty for it: " + std::to_string(_id));
    if (_asset.empty() || _asset == "default") return showDefault();
    SpineManager& spines = *_core->getSpineManager();
    // A figure that is already there is shown at once, without a new request.
    if (spines.isSpineLoaded(_asset)) return loadingEnded(spines.getSpineLoader(_asset));
    _loading = true;
    SPINELoader* loader = spines.batchAddSpine(_asset, "npc/" + _asset);
    loader->onEnded().add(bind(this, &Npc::loadingEnded), true);
    // `showClip` then counts him as loaded, although the real figure is still being asked for and
    // replaces this one if it comes.
    if (loader->isFailed()) showDefault(); // meanwhile: last time he couldn't be had
    spines.batchLoad();
}

void Npc::loadingEnded(SPINELoader* loader) {
    // After `clearAnimation` a late figure must not start to move again.
    if (_cleared) return;
    // The default figure stands in after a failure, and this brings him back here should the real
    // one load later.
    if (loader && loader->isFailed()) loader->whenLoaded(bind(this, &Npc::loadingEnded));
    // `showClip` is tried only with a loaded figure; if its data can't be used, it returns false
    // and the default is shown as well.
    if (!loader || !loader->isLoaded() ||
        !showClip(_asset, loader->getAtlasData(), loader->getTexture(), loader->getJsonData()))
        showDefault();
}

void Npc::showDefault() {
    constexpr const char* FILE = "assets/npc/default";
    std::string path = FILE;
    MurroError::warning("NPC asset missing", "id = " + std::to_string(_id), false);
    showClip("default", EmbeddedData::instance()->getAsString(path + ".atlas"),
             QVTextureHelper::getTexture(path + ".png"), EmbeddedData::instance()->getAsString(path + ".json"));
}

bool Npc::showClip(const std::string& id, const std::string& atlas, GTexture* texture, const std::string& json) {
    try {
        GClip& clip = *_spine->getSpine();
        clip.setupLoaded(id, atlas, texture);
        clip.addStructureLoaded(id, json);
        // The structure and its animation both go by the id. It repeats only if its type is
        // "loop".
        clip.setActiveStructure(id, id, clip.getAnimationType(id, id) == "loop");
    } catch (const std::exception& error) {
        MurroError::warning("Npc", "finishLoad: npc = " + std::to_string(_id) + " " + error.what());
        // `_loaded` stays as it was, so the caller can still try the default figure.
        return false;
    }
    _spine->getNode()->setScaleX(_orientation);
    if (_isGrayscale) _spine->drawInGrey();
    _loaded = true;
    _loading = false;
    return true;
}

void Npc::clearAnimation() {
    _cleared = true;
    _spine->getSpine()->clearAnimationStates();
}

void Npc::moveOnTop() {
    // Adding him again to the same parent puts him last among its children, and so in front.
    if (GNode* parent = getNode()->getParent()) parent->addChild(getNode());
}

// Talking

bool Npc::isPickToken() const {
    // Zeros and an empty list mean that he takes no token.
    return std::any_of(_pickToken.begin(), _pickToken.end(), [](int token) { return token > 0; });
}

int Npc::getTalkType() const {
    // A child or a token goes before any quest, so he doesn't report `TALK_ACCEPT` even when a
    // quest is on offer.
    if (_pickChild > 0 || isPickToken()) return TALK_TOKEN;
    return INpcQuests::instance && INpcQuests::instance->getAvailableQuestForNpc(_id) ? TALK_ACCEPT : TALK_IDLE;
}

void Npc::talkTo(const Callback<int>& afterText) {
    _afterText = afterText;
    _talking = true;
    // `showText` uses this copy, because by then the quest may be accepted and `getQuestText`
    // could give another text.
    _questText = getQuestText(); // before the talk ends the quest
    moveOnTop();
    if (!_mobile_sound_asset.empty()) _core->getSoundManager()->playSound(_mobile_sound_asset);
    // With a callback the talk stays open until the bubble is gone. Without one it ends right
    // here, and the time the words still need is passed on: 2 seconds of reading and 1 of fading
    // make 3.
    if (afterText) return;
    finishTalk(getReadingTime(getWords(*_questText)) + FADE);
}

/// What he offers begins, and what waited for this talk goes on.
void Npc::finishTalk(double stillSpeaks) {
    // Several ways of ending can meet in one talk; the first one takes the flag and the others do
    // nothing.
    if (!std::exchange(_talking, false)) return;
    INpcQuests* quests = INpcQuests::instance;
    // Set only while the quest calls below run, so that whoever reacts to them can read it through
    // `getLastWords`.
    lastWords = stillSpeaks;
    if (quests && !_pickChild && !isPickToken()) {
        int quest = quests->getAvailableQuestForNpc(_id);
        _hasAsked = quest;
        // An offered quest is accepted; otherwise the talk counts as an action for quests that
        // wait for it.
        if (quest) quests->acceptQuestForNpc(_id, quest);
        else quests->doQuestAction(QuestAction::create("talk", _id));
    }
    lastWords = 0;
    // Taken out before the call, so a callback that begins another talk doesn't lose the new one.
    std::exchange(_afterText, {})(_id);
}

bool Npc::isAsking() const { return _hasAsked && _core->getPopupManager()->isVisiblePopup(); }

std::string Npc::getQuestText() const { return INpcQuests::instance ? INpcQuests::instance->getTextForNpc(_id) : ""; }

std::string Npc::getWords(const std::string& questText) const {
    // A quest's text goes before his usual one; with neither he says "...".
    const std::string& key = questText.empty() ? _idleText : questText;
    return key.empty() ? "..." : LocalizationManager::trans(key); // not everybody has something to say
}

void Npc::showText(GNode* parentContainer) {
    if (showingText) return;
    // The text kept by `talkTo` is used up here. If there is none, it is looked up now.
    std::string text = getWords(std::exchange(_questText, std::nullopt).value_or(getQuestText()));
    GNode* bubble = _dialogBubble->getNode();
    // In a foreign container the bubble takes his own position, which fits only if both share the
    // same coordinates.
    bubble->setPosition(parentContainer ? getNode()->getX() : 0, parentContainer ? getNode()->getY() : 0);
    (parentContainer ? parentContainer : getNode())->addChild(bubble);
    _dialogBubble->showText(_location, text);
    hideQuestMark();
    showingText = true;
    // `_textTime` leaves out the fading. A text of 2 seconds starts to hide at 2, and
    // `removeDialog` follows at 3.
    double delay = _textTime = getReadingTime(text);
    _reading = GTween::delay(delay, bind(_dialogBubble.get(), &NpcDialogBubble::onStartHide));
    _fading = GTween::create(_dialogBubble->getElement(), delay)
                  ->next(FADE)
                  ->to("alpha", 0)
                  ->onComplete(bind(this, &Npc::removeDialog));
    // He fades together with his bubble. `beingRemoved` is read here, so if it is set later it
    // counts only when the player closes the text.
    if (beingRemoved)
        _leaving =
            GTween::create(getNode(), delay)->next(FADE)->to("alpha", 0)->onComplete(bind(this, &Npc::removeNpc));
}

/// Who leaves then goes at once, too.
void Npc::stopTalking() {
    if (!showingText) return;
    // Stopped first, so the timed end doesn't follow the one below and remove him or the bubble
    // twice.
    for (RunningTween* tween : {&_leaving, &_reading, &_fading}) tween->stop();
    _dialogBubble->onStartHide();
    removeDialog();
    if (beingRemoved)
        _leaving = GTween::create(getNode(), FADE)->to("alpha", 0)->onComplete(bind(this, &Npc::removeNpc));
}

void Npc::removeDialog() {
    _dialogBubble->removeDialog();
    // The order matters: `showQuestMark` refuses while a text shows, and the mark must reflect the
    // quests as `finishTalk` leaves them.
    showingText = false;
    finishTalk();
    refreshQuestMark();
}

void Npc::removeNpc() {
    // The talk is settled before the owner hears of it, since he may dispose of him then. Any
    // place but city and camp counts as a mine.
    finishTalk();
    (_location == CITY ? onRemoveNpcCity : _location == CAMP ? onRemoveNpcCamp : onRemoveNpcMine).dispatch(this);
}

// His mark

int Npc::refreshQuestMark() {
    INpcQuests* quests = INpcQuests::instance;
    int active = quests ? quests->getActiveQuestWithNpc(_id) : 0,
        offered = quests ? quests->getAvailableQuestForNpc(_id) : 0;
    // An active quest decides the type before an offered one. The special talks come afterwards
    // and can replace that mark.
    if (active || offered) showQuestMark(active ? QuestMark::TYPE_ACCEPT : QuestMark::TYPE_OBJECTIVE);
    else hideQuestMark();
    int talk = getTalkType();
    if (talk == TALK_MATERIAL_SELLER) showQuestMark(QuestMark::TYPE_MATERIAL_SELLER);
    if (talk == TALK_OFFERWALL_DOUBLE_PROMOTION) showQuestMark(QuestMark::TYPE_OFFERWALL_DOUBLE_PROMOTION);
    if (talk == TALK_OFFERWALL) showQuestMark(QuestMark::TYPE_OFFERWALL);
    return getQuestMarkType();
}

void Npc::showQuestMark(int type) {
    if (showingText) return;
    int color = -1;
    // The two offerwall marks need no quest and keep color -1. Any other type needs one, and an
    // offered quest gives its color before an active one.
    if (type != QuestMark::TYPE_OFFERWALL && type != QuestMark::TYPE_OFFERWALL_DOUBLE_PROMOTION) {
        INpcQuests* quests = INpcQuests::instance;
        int quest = !quests                                ? 0
                    : quests->getAvailableQuestForNpc(_id) ? quests->getAvailableQuestForNpc(_id)
                                                           : quests->getActiveQuestWithNpc(_id);
        if (!quest) return;
        color = quests->getMarkColor(quest);
    }
    _questMark->playConfig(QuestMark::CONFIG_NPC, type, color, getMarkText());
}

void Npc::hideQuestMark() {
    if (_questMark) _questMark->hide();
}
int Npc::getQuestMarkType() const { return _questMark ? _questMark->questMarkType : 0; }
int Npc::getQuestMarkColor() const { return getQuestMarkType() > 0 ? _questMark->bubble_color : -1; }

void Npc::onDispose() {
    // Dropped before `finishTalk`, so the quest is still settled but nobody is called back by
    // somebody who is going away.
    _afterText = {};
    // who leaves before he has read it all has talked nevertheless
    finishTalk();
    // Their ends would otherwise call into him and his bubble after both are gone.
    for (RunningTween* tween : {&_leaving, &_reading, &_fading}) tween->stop();
    if (_dialogBubble && _dialogBubble->getNode()) _dialogBubble->getNode()->dispose(); // it may hang elsewhere
    GComponent::onDispose();
}
