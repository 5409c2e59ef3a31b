#include "game/screens/popups/SettingsPopup.h"
#include "base/Register.h"
#include "client/Config.h"
#include "client/SystemUtil.h"
#include "client/http/ExtendedLoaderLogic.h"
#include "client/log/DWHEvents.h"
#include "client/timers/TimeUtils.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkinManager.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/ConfigsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/localization/OfferedLanguages.h"
#include "game/backend/login/AppleManager.h"
#include "game/backend/login/DeleteAccountManager.h"
#include "game/backend/login/LoginManager.h"
#include "game/backend/storage/PlayerSettings.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/screens/Curtain.h"
#include "game/screens/ErrorView.h"
#include "game/screens/EventAggregator.h"
#include "game/screens/PopupManager.h"
#include "game/screens/ScreenManager.h"
#include "game/screens/SettingsEvents.h"
#include "game/screens/login/DeleteAccountPopup.h"
#include "game/screens/login/LoginScreenManager.h"
#include "game/screens/tracking/PlayerSettingsTracking.h"
#include "game/screens/utils/ButtonBase.h"
#include "host/services/IShareFriendsExtension.h"
#include "host/services/StaticNativeExtension.h"

static const Register<SettingsPopup, AbstractPopup> registered("SettingsPopup");

/// One row: its name in the prototype, its text, and where its value lives.
struct SettingsPopup::Switch {
    const char *name, *text;
    bool (*get)(Core&);
    void (*set)(Core&, bool);
    bool (*isShown)(Core&);
};

static void setEffects(Core& core, bool on) {
    core.getPlayerSettings()->setEnabledParticleEffects(on);
    core.getEventAggregator()->Trigger(ParticlesSwitched{on});
}
static void setOffScreenIndicator(Core& core, bool on) {
    core.getPlayerSettings()->setEnabledOffScreenIndicator(on);
    core.getEventAggregator()->Trigger(IndicatorSwitched{});
}

const std::vector<SettingsPopup::Switch>& SettingsPopup::switches() {
    auto always = [](Core&) { return true; };
    static const std::vector<Switch> all = {
        {"sounds", "GUI0057", [](Core& c) { return c.getSoundManager()->isSoundOn(); },
         [](Core& c, bool on) { c.getSoundManager()->setSoundOn(on); },
         [](Core& c) { return c.getSoundManager()->isSoundEnabled(); }},
        {"music", "GUI0056", [](Core& c) { return c.getSoundManager()->isMusicOn(); },
         [](Core& c, bool on) { c.getSoundManager()->setMusicOn(on); },
         [](Core& c) { return c.getSoundManager()->isMusicEnabled(); }},
        {"gem_confirm", "GUI2689", [](Core& c) { return c.getPlayerSettings()->isGemConfirmation(); },
         [](Core& c, bool on) { c.getPlayerSettings()->setGemConfirmation(on); }, always},
        {"digging_queue", "GUI3276", [](Core& c) { return c.getPlayerSettings()->isDiggingQueueSettings(); },
         [](Core& c, bool on) { c.getPlayerSettings()->setDiggingQueueSettings(on); },
         [](Core& c) { return c.getLoadersManager()->getConfigsLoader()->getDiggingQueueSize() > 0; }},
        {"effects", "MOB220", [](Core& c) { return c.getPlayerSettings()->isEnabledParticleEffects(); }, setEffects,
         always},
        {"off_screen", "GUI3867", [](Core& c) { return c.getPlayerSettings()->isEnabledOffScreenIndicator(); },
         setOffScreenIndicator, always},
    };
    return all;
}

void SettingsPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    setAutoZoom();
}

void SettingsPopup::show_protected() {
    createSwitches();
    createLanguages();
    createButtons();
    refresh();
    AbstractPopup::show_protected();
}

void SettingsPopup::createSwitches() {
    for (const Switch& row : switches()) {
        GUIElement* element = getElement(row.name);
        element->setVisible(row.isShown(*_core));
        element->getChildByName("switch_label", true)->setModel(LocalizationManager::trans(row.text));
        addButton(Button::create(element,
                                 bind(this,
                                      [this, &row] {
                                          row.set(*_core, !row.get(*_core));
                                          PlayerSettingsTracking::report(_core, true, 3);
                                          refresh();
                                      }),
                                 _core));
    }
}

/// Each language by its own name.
void SettingsPopup::createLanguages() {
    constexpr int COLUMNS = 5, WIDTH = 300, HEIGHT = 130, FRAME = 150;
    GUIElement *holder = getElement("languages_container"), *panel = getElement("languages_wrapper");
    const std::vector<std::string> offered = OfferedLanguages::get();
    int index = 0, count = int(offered.size());
    panel->setPreferredWidth(FRAME + WIDTH * std::min(count, COLUMNS));
    panel->setPreferredHeight(FRAME + HEIGHT * ((count + COLUMNS - 1) / COLUMNS));
    for (const std::string& lang : offered) {
        Ref<GUIElement> element = make<GUIElement>(GUISkinManager::getSkin("oswald_60_brown_center_middle"));
        element->setName("lang_" + lang);
        element->setAnchorX(index % COLUMNS * WIDTH);
        element->setAnchorY(index / COLUMNS * HEIGHT);
        element->setPreferredWidth(WIDTH);
        element->setPreferredHeight(HEIGHT);
        element->setModel(LocalizationManager::getEmbeddedLoca(LocalizationManager::LANG_CODE, lang).value_or(lang));
        holder->addChild(element);
        addButton(Button::create(element, bind(this, [this, lang] { changeLanguage(lang); }), _core));
        ++index;
    }
}

void SettingsPopup::createButtons() {
    auto add = [this](const char* name, const char* text, const Callback<>& click) {
        setText(std::string(name) + "_label", LocalizationManager::trans(text));
        addButton(Button::create(getElement(name), click, _core));
    };
    auto page = [this](const char* event, const std::string& address) {
        return bind(this, [event = std::string(event), address] {
            if (!event.empty()) DWHEvents::sendSocialMediaButtonClick(event);
            GetUrlUtil::getUrl(address);
        });
    };
    addButton(Button::create(getElement("btn_close"), bind(this, &SettingsPopup::close), _core));
    add("btn_lang", "LANG", bind(this, [this] { getElement("languages_popup")->setVisible(true); }));
    add("btn_support", "MOB169", bind(this, [] { Curtain::openSupport(); }));
    setText("txt_support_textfield", LocalizationManager::trans("GUI2690"));
    add("btn_privacy", "GUI2692", page("", Session::PRIVACY_POLICY_URL));
    add("btn_terms", "GUI2691", page("", Session::EULA_URL));
    add("btn_logout", "MOB186", bind(this, &SettingsPopup::onBtnLogoutClicked));
    add("btn_facebook", "MOB194", bind(this, &SettingsPopup::onBtnFacebookClicked));
    add("btn_portal", "MOB195", bind(this, &SettingsPopup::onBtnPortalClicked));
    addButton(Button::create(getElement("btn_apple"), bind(this, &SettingsPopup::onBtnAppleClicked), _core));
    add("btn_forum", "SETFORUM", page("forum", Session::FORUM_PAGE_URL));
    addButton(
        Button::create(getElement("social_btn_fb"), bind(this, &SettingsPopup::onBtnSocialFacebookClicked), _core));
    addButton(
        Button::create(getElement("social_btn_twitter"), page("twitter", Session::TWITTER_PAGE_URL_BROWSER), _core));
    addButton(Button::create(getElement("social_btn_instragram"),
                             page("instagram", Session::INSTAGRAM_PAGE_URL_BROWSER), _core));
    add("btn_delete_account", "SETDELETE", bind(this, [this] {
            _core->getPopupManager()->showDialog<DeleteAccountPopup>(Dynamic::object(), {.alwaysOnTop = true});
        }));
    add("btn_invite_friends", "SETINVITE",
        bind(this, [] { StaticNativeExtension::instance().shareFriendExtension()->shareText(); }));
}

/// In that network's own app; where there is none, the browser shows the page a moment later.
void SettingsPopup::onBtnSocialFacebookClicked() {
    constexpr double APP_OPENS = 1;
    DWHEvents::sendSocialMediaButtonClick("facebook");
    GetUrlUtil::getUrl(Session::FACEBOOK_PAGE_URL_APP);
    GTween::delay(APP_OPENS, bind(_core.get(), [core = _core] {
                      if (core->isAppActive() && GetTimer::getTimeFromLastActivate() > 1)
                          GetUrlUtil::getUrl(Session::FACEBOOK_PAGE_URL_BROWSER);
                  }));
}

void SettingsPopup::refresh() {
    if (!_core) return;
    getElement("languages_popup")->setVisible(false);
    setText("txt_title", LocalizationManager::transToUpperCase("MOB183"));
    for (const Switch& row : switches()) getElement(row.name)->setState(row.get(*_core) ? "on" : "default");

    // Whoever has an account may leave it; a guest may get one.
    LoginManager* login = _core->getLoginManager();
    bool isGuest = login->hasGuestLogin(),
         mayDoAll = Session::isTester() || Config::isEmulator() || (isGuest && !Config::isLive());
    AppleManager* apple = login->getAppleManager();
    getElement("btn_logout")->setVisible(!isGuest || mayDoAll);
    getElement("btn_facebook")->setVisible(isGuest || mayDoAll);
    getElement("btn_portal")->setVisible(isGuest || mayDoAll);
    getElement("btn_apple")->setVisible((isGuest || mayDoAll) && apple && apple->loginAvailable());
    getElement("btn_delete_account")
        ->setVisible(_core->getGameManagers()->getDeleteAccountManager()->isAccountDeletionAllowed());
    getElement("btn_invite_friends")
        ->setVisible(StaticNativeExtension::instance().shareFriendExtension()->canShareText());

    std::string who = SystemUtil::instance().isFakeLoginUsed() ? " (FAKE LOGIN)"
                      : Session::isTester()                    ? " (TESTER)"
                                                               : "";
    setText("txt_version_value", LocalizationManager::trans("GUI2693") + " " + Config::VERSION_NUMBER + "     " +
                                     LocalizationManager::trans("GUI2694") + ": " + Session::getUid() + who);
}

/// The server is told, and its answer brings the new texts.
void SettingsPopup::changeLanguage(const std::string& lang) {
    getElement("languages_popup")->setVisible(false);
    if (lang == LocalizationManager::getLang()) return;
    WeakRef<Core> core = _core;
    core->getDataManager()->changeLanguage(lang);
    hideDialog();
    GTween::delay(0, bind(core.get(), [core] { core->getCurtain()->showLoading(); }));
}

void SettingsPopup::onClose() {
    GUIElement* languages = getElement("languages_popup");
    if (languages && languages->isVisible()) languages->setVisible(false);
    else AbstractPopup::onClose();
}

// Account

void SettingsPopup::onBtnLogoutClicked() {
    _core->getDataManager()->logoutDevice(); // he is logged out once the server has said so
    _core->getCurtain()
        ->showErrorView()
        ->setTitle(LocalizationManager::trans("GUI2695"))
        ->setDesc(" ")
        ->restartBtnVisible(false);
}

void SettingsPopup::onBtnFacebookClicked() {
    LoginManager* login = _core->getLoginManager();
    _core->getLoginScreenManagerInstance();
    login->loginWithFacebook();
    hideDialog();
}

void SettingsPopup::onBtnAppleClicked() {
    LoginManager* login = _core->getLoginManager();
    if (AppleManager* apple = login->getAppleManager(); apple && apple->loginAvailable()) {
        login->setLoginTypeApple();
        apple->login();
    }
    hideDialog();
}

void SettingsPopup::onBtnPortalClicked() {
    _core->getLoginScreenManagerInstance()->show();
    hideDialog();
}
