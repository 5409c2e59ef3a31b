#include "game/people/news/InquiryPopup.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "client/SystemUtil.h"
#include "client/http/ExtendedLoaderLogic.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/InquiryQuestionsLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/login/LoginManager.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/people/news/InquiryQuestionsManager.h"
#include "game/screens/PopupManager.h"
#include "game/screens/login/LinkAccountPopup.h"
#include "game/screens/utils/ButtonBase.h"
#include <algorithm>

static const Register<InquiryPopup, AbstractPopup> registered("InquiryPopup");

namespace {

constexpr const char *INFO = "infoPageWrapper", *QUESTION = "questionPageWrapper", *THANKS = "postQuestionWrapper",
                     *FOLDER = "graphics/gui/";
constexpr int COLUMNS = 3, SIZE = 300, GAP_X = 60, GAP_Y = 10;
constexpr double PICTURE = 200;

std::string text(const char* key) { return LocalizationManager::trans(key); }

} // namespace

void InquiryPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _questionID = dialogData["question_id"].toInt();
    _inputDelay = true;
    setAutoZoom();
}

void InquiryPopup::show_protected() {
    InquiryQuestionsManager& questions = *_core->getGameManagers()->getInquiryQuestionsManager();
    addButton(Button::create(getElement("btn_close"), bind(this, &InquiryPopup::close), _core));
    if (questions.isAnswered()) showPostQuestion();
    else {
        initSocialMediaBottomPart();
        initQuestion();
        if (questions.isFirstViewedQuestion()) initInfo();
        else showPage(QUESTION);
    }
    _assetWrapper->loadAssets();
    AbstractPopup::show_protected();
}

void InquiryPopup::showPage(const char* page) {
    _page = page;
    for (const char* wrapper : {INFO, QUESTION, THANKS}) getElement(wrapper)->setVisible(_page == wrapper);
    getElement("socialMediaWrapper")->setVisible(_page != THANKS);
}

void InquiryPopup::initInfo() {
    addButton(Button::create(getElement("btn_ok"), bind(this, [this] { showPage(QUESTION); }), _core));
    addButton(Button::create(getElement("btn_cancel"), bind(this, &InquiryPopup::close), _core));
    AssetSkin::show(getElement("image"), _assetWrapper->createAsset("inquiry_question_header", false, FOLDER), 420);
    setText("infoText", text("GUI3004"));
    setText("txt_ok", text("GUI3005"));
    setText("txt_cancel", text("GUI3006"));
    showPage(INFO);
}

void InquiryPopup::initQuestion() {
    InquiryQuestionsLoaderCSV& table = *_core->getLoadersManager()->getInquiryQuestionLoader();
    _confirmQuestionButton = addButton(
        Button::create(getElement("btn_confirm_question"), bind(this, &InquiryPopup::onBtnConfirmQuestion), _core));
    setText("questionTitleText", text("GUI3010") + " " + formatNumber(table.getOrderID(_questionID)));
    setText("questionText", LocalizationManager::trans(table.getNameLoc(_questionID)));
    setText("txt_confirm", text("GUI3011"));
    GUIElement* list = getElement("list");
    std::vector<InquiryQuestionAnswerDef> answers = table.getQuestionAnswers(_questionID);
    int rows = std::max(1, (int(answers.size()) + COLUMNS - 1) / COLUMNS);
    list->setPreferredHeight(rows * (SIZE + GAP_Y) - GAP_Y);
    for (size_t i = 0; i < answers.size(); ++i) {
        const InquiryQuestionAnswerDef& answer = answers[i];
        Ref<GUIElement> tile = _assetWrapper->createGUIElement("assets/popups/inquiry_option_prototype.xml");
        tile->setAnchorX(double(i % COLUMNS) * (SIZE + GAP_X));
        tile->setAnchorY(double(i / COLUMNS) * (SIZE + GAP_Y));
        tile->getChildByName("captionText", true)->setModel(LocalizationManager::trans(answer.name_loc));
        AssetSkin::show(tile->getChildByName("image", true),
                        _assetWrapper->createAsset(answer.mobile_asset, false, FOLDER), PICTURE);
        list->addChild(tile);
        addButton(Button::create(tile, bind(this, [this, id = answer.id] { selectOption(id); }), _core));
        _clips.push_back({answer.id, tile});
    }
    selectOption(-1);
}

void InquiryPopup::selectOption(int answerId) {
    _selected_answer_id = answerId;
    for (const Option& option : _clips) {
        bool selected = option.id == answerId;
        option.tile->getChildByName("check", true)->setVisible(selected);
        option.tile->getChildByName("backgroundGreen", true)->setVisible(selected);
        option.tile->getChildByName("backgroundBrown", true)->setVisible(!selected);
    }
    _confirmQuestionButton->setEnabledWithGrayscale(answerId != -1);
}

void InquiryPopup::onBtnConfirmQuestion() {
    if (_selected_answer_id == -1) return;
    _core->getGameManagers()->getInquiryQuestionsManager()->answerQuestion(_questionID, _selected_answer_id);
    showPostQuestion();
}

void InquiryPopup::showPostQuestion() {
    bool isLast = _core->getLoadersManager()->getInquiryQuestionLoader()->isLast(_questionID);
    addButton(Button::create(getElement("fbButton"), bind(this, &InquiryPopup::onFbClick), _core));
    addButton(Button::create(getElement("twitterButton"),
                             bind(this, [] { GetUrlUtil::getUrl(Session::TWITTER_PAGE_URL_BROWSER); }), _core));
    setText("questionAnsweredTittleText", text(isLast ? "GUI3015" : "GUI3012"));
    setText("questionAnsweredInfoText", text(isLast ? "GUI3016" : "GUI3013"));
    setText("questionAnsweredSocialText", text("GUI3014"));
    showPage(THANKS);
}

// The game's pages elsewhere

void InquiryPopup::initSocialMediaBottomPart() {
    addButton(Button::create(getElement("fbIcon"), bind(this, &InquiryPopup::onFbClick), _core));
    addButton(Button::create(getElement("twitterIcon"),
                             bind(this, [] { GetUrlUtil::getUrl(Session::TWITTER_PAGE_URL_BROWSER); }), _core));
    setText(
        "socialMediaText1",
        text(_core->getGameManagers()->getInquiryQuestionsManager()->isFirstViewedQuestion() ? "GUI3007" : "GUI3009"));
    setText("socialMediaText2", text("GUI3008"));
}

/// A guest is asked whether he wants to log in there too.
void InquiryPopup::onFbClick() {
    bool isGuest =
        _core->getLoginManager()->hasGuestLogin() && !Session::isTester() && !SystemUtil::instance().isFakeLoginUsed();
    if (isGuest) _core->getPopupManager()->showDialog<ConfirmFbLoginPopup>(Dynamic::object(), {.alwaysOnTop = true});
    else hideDialog();
    GetUrlUtil::getUrl(Session::FACEBOOK_PAGE_URL_BROWSER);
}

bool InquiryPopup::goBack() {
    bool hasInfo = _core->getGameManagers()->getInquiryQuestionsManager()->isFirstViewedQuestion();
    if (_page != QUESTION || !hasInfo) return false;
    showPage(INFO);
    return true;
}
