#include "game/people/news/NewsScrollItemElement.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/MailLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/StoriesLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "host/wrapper/RectTransform.h"

static const Register<NewsScrollItemState, Component> state("NewsScrollItemState", [](auto& c) {
    c.template members<&NewsScrollItemState::TitleText, &NewsScrollItemState::DateText, &NewsScrollItemState::Icon,
                       &NewsScrollItemState::NotifyIcon>();
});
static const Register<NewsScrollItemElement, UIBehaviour> element("NewsScrollItemElement", [](auto& c) {
    c.template members<&NewsScrollItemElement::DefaultState, &NewsScrollItemElement::SelectedState,
                       &NewsScrollItemElement::NewState>();
});

// Looks

void NewsScrollItemState::Set(Core* core, NewsMessageData* data, MurroBehaviour* parent) {
    struct Kind {
        const char *type, *title, *icon;
    };
    static constexpr Kind KINDS[] = {{"community_selection", "GUI3662", "ico_survey"},
                                     {"gift", "GUI3659", "free_story_gift"},
                                     {"info", "GUI3663", "info"},
                                     {"normal", "GUI3663", "letter_icon"},
                                     {"survey", "GUI3661", "ico_survey"},
                                     {"system", "GUI3660", "letter_icon"}};
    _data = data;
    MailLoaderCSV& table = *core->getLoadersManager()->getMailLoader();
    std::string type = table.getMessageType(data->def_id), title;
    for (const Kind& kind : KINDS) {
        if (type != kind.type) continue;
        title = LocalizationManager::trans(kind.title);
        if (Icon) Icon->setSprite(kind.icon);
    }
    if (int event = table.getEventId(data->def_id); event >= 1) {
        StoriesLoaderCSV& events = *core->getLoadersManager()->getStoriesLoader();
        parent->StopLoadSpriteToImage(Icon);
        parent->LoadSpriteToImage(Icon, events.getShelfGraphics(event), "graphics/map/");
        title = LocalizationManager::transToUpperCase(events.getNameLoc(event));
    }
    if (std::string header = table.getHeaderLoc(data->def_id); !header.empty())
        title = LocalizationManager::trans(header);
    if (TitleText) TitleText->setText(title);
    if (DateText) DateText->setText(data->getDate());
    Refresh();
}

void NewsScrollItemState::Refresh() {
    if (NotifyIcon && _data) NotifyIcon->getUiObject()->SetActive(_data->isReadyToClaim() || _data->isNew());
}

// The element

void NewsScrollItemElement::Start() {
    MurroBehaviour::Start();
    GUIElement& element = *GetGUIElement();
    element.setMouseEnabled(true);
    element.setMouseChildren(true);
    element.onMouseUp().add(bind(this, [this](const GMouseInput&) { OnClicked.dispatch(this); }));
}

void NewsScrollItemElement::SetData(Core* core, NewsMessageData* data, MurroBehaviour* parent) {
    _data = data;
    for (NewsScrollItemState* look : {DefaultState.get(), SelectedState.get(), NewState.get()})
        if (look) look->Set(core, data, parent);
    Refresh();
}

void NewsScrollItemElement::SetSelected(bool value) { _selected = value; }

void NewsScrollItemElement::Refresh() {
    for (NewsScrollItemState* look : {DefaultState.get(), SelectedState.get(), NewState.get()})
        if (look) look->Refresh();
    RefreshState();
}

void NewsScrollItemElement::RefreshState() {
    if (!_data) return;
    NewsScrollItemState* shown = _data->isNew() ? NewState : _selected ? SelectedState : DefaultState;
    for (NewsScrollItemState* look : {DefaultState.get(), SelectedState.get(), NewState.get()})
        if (look) look->getUiObject()->SetActive(look == shown);
}
