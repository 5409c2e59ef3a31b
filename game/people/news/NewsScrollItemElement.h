#pragma once
#include "client/signals/BaseSignal.h"
#include "game/people/news/NewsMessageData.h"
#include "game/screens/templates/MurroBehaviour.h"
#include "host/wrapper/Image.h"
#include "host/wrapper/Text.h"

class GMouseInput;

/// One of the looks that a mail has in the list: read, chosen or new.
class NewsScrollItemState : public Component {
public:
    WeakRef<Text> TitleText, DateText;
    WeakRef<Image> Icon;
    WeakRef<RectTransform> NotifyIcon; // something waits there

    /// `parent` loads its picture.
    void Set(Core* core, NewsMessageData* data, MurroBehaviour* parent);
    void Refresh();

private:
    WeakRef<NewsMessageData> _data;
};

/// A mail in the list of the news box. A tap chooses it, a drag doesn't.
class NewsScrollItemElement : public MurroBehaviour {
public:
    WeakRef<NewsScrollItemState> DefaultState, SelectedState, NewState;
    Signal1<NewsScrollItemElement*> OnClicked;

    NewsMessageData* getData() const { return _data; }
    void SetData(Core* core, NewsMessageData* data, MurroBehaviour* parent);
    void SetSelected(bool value);
    void Refresh();
    void RefreshState();

protected:
    void Start() override;

private:
    WeakRef<NewsMessageData> _data;
    bool _selected = false;
};
