#pragma once
#include "client/signals/EventSignal.h"
#include "engine/GCallback.h"
#include "engine/components/GComponent.h"
#include "engine/tween/RunningTween.h"
#include "game/world/mine/MineTile.h"
#include <optional>
#include <string>
#include <vector>

class ClipExtended;
class Core;
class GMouseInput;
class GTexture;
class NpcDialogBubble;
class QuestMark;
class SPINELoader;

/// Somebody in a mine, in the camp or in a city, with a mark over his head when he has a quest. His owner makes a node
/// with him on it, calls `setup` and `load`, places the node and listens to `onMouseClick`.
class Npc : public GComponent {
public:
    static constexpr int CAMP = 1, CITY = 2, MINE = 3; // where
    static constexpr int TALK_IDLE = 0, TALK_ACCEPT = 1, TALK_TOKEN = 2, TALK_MATERIAL_SELLER = 3, TALK_OFFERWALL = 4,
                         TALK_OFFERWALL_DOUBLE_PROMOTION = 5;

    void init() override;
    virtual void setup(int id, Core* core, int slot, int location, int mineIndex = -1, int x = 0, int y = 0);
    virtual void load();
    void setGrayscale(bool value) { _isGrayscale = value; } // before `load`
    bool isLoaded() const { return _loaded; }
    bool isLoading() const { return _loading; }

    int getId() const { return _id; }
    int getSlot() const { return _slot; }
    int getMineIndex() const { return _mineIndex; }
    int getX() const { return _x; } // his cell
    int getY() const { return _y; }
    int getRows() const { return _rows; } // of cells that he takes
    int getColumns() const { return _columns; }
    int getEventId() const { return _event_id; }
    const std::string& getMobileSoundAsset() const { return _mobile_sound_asset; }
    bool isRemote() const { return _remote; } // the hero needn't come near
    WeakRef<MineTile> mineTile;

    // Talking. A talk ends, and its quest begins, when the text has been read.
    virtual bool canTalk() const { return true; }
    virtual int getTalkType() const;
    int getPickChild() const { return _pickChild; } // above 0: a child that the hero takes home
    bool isPickToken() const;
    void talkTo(const Callback<int>& afterText = {}); // gets his id
    bool isAsking() const; // he has just given a quest that will open in a moment: a tap is no answer to it yet
    void showText(GNode* parentContainer = nullptr); // in mines a layer over everything
    bool showingText = false;
    double getTextTime() const { return _textTime; } // seconds that one reads it
    /// Seconds that somebody still speaks whose talk ends a quest right now; 0: it ends in another way.
    static double getLastWords() { return lastWords; }
    event::Signal2<Npc*, const GMouseInput&>& onMouseClick() { return _onMouseClick; } // also on his mark

    // His quest's mark
    int refreshQuestMark(); // the type that shows now; after quests may have changed
    virtual void showQuestMark(int type);
    virtual std::string getMarkText() const { return ""; }
    void hideQuestMark();
    int getQuestMarkType() const;
    int getQuestMarkColor() const; // -1: it has none

    // Leaving: the owner sets it, and hears when he has said his last words
    bool beingRemoved = false;
    GCallback1<Npc*> onRemoveNpcCamp, onRemoveNpcCity, onRemoveNpcMine;
    void clearAnimation();
    void moveOnTop();
    ClipExtended* getSpine() const { return _spine; }

protected:
    void onDispose() override;
    void showDefault();
    bool showClip(const std::string& id, const std::string& atlas, GTexture* texture, const std::string& json);
    WeakRef<Core> _core;
    Ref<ClipExtended> _spine;
    WeakRef<QuestMark> _questMark;
    std::string _asset;
    int _slot = 0, _location = MINE;

private:
    void loadingEnded(SPINELoader* loader);
    void finishTalk(double stillSpeaks = 0.1); // seconds
    std::string getWords(const std::string& questText) const;
    inline static double lastWords = 0;
    void removeDialog();
    void stopTalking(); // the player has read it
    void removeNpc();
    int _id = 0, _x = 0, _y = 0, _mineIndex = -1, _event_id = 0, _pickChild = 0, _rows = 1, _columns = 1;
    std::vector<int> _pickToken;
    std::string getQuestText() const; // key of what he says about a quest
    std::optional<std::string> _questText; // for the talk that has begun
    std::string _idleText, _mobile_sound_asset;
    double _orientation = 1, _textTime = 0;
    bool _remote = false, _loaded = false, _loading = false, _isGrayscale = false, _cleared = false, _talking = false,
         _hasAsked = false;
    WeakRef<NpcDialogBubble> _dialogBubble;
    Callback<int> _afterText;
    RunningTween _leaving, _reading, _fading;
    WeakRef<SPINELoader> _spineLoader;
    event::Signal2<Npc*, const GMouseInput&> _onMouseClick;
};
