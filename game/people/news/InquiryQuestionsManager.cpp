#include "game/people/news/InquiryQuestionsManager.h"
#include "game/Core.h"
#include "game/backend/BackendManagers.h"
#include "game/backend/DataManager.h"
#include "game/backend/JsonValues.h"
#include "game/backend/ServerTime.h"
#include "game/backend/http/ServerApi.h"
#include "game/backend/records/ScreenType.h"
#include "game/managers/GameManagers.h"
#include "game/people/news/InquiryPopup.h"
#include "game/player/hud/HudButton.h"
#include "game/screens/PopupManager.h"

static InquiryQuestionsManager* questions(Core& core) {
    return core.getGameManagers() ? core.getGameManagers()->getInquiryQuestionsManager() : nullptr;
}

static const HudButton::Register
    button({.name = "inquiryQuestionButton",
            .icon = "ico_question",
            .isShown =
                [](Core& core) {
                    return core.getActiveScreen() == ScreenType::CAMP_UPPER && questions(core) &&
                           questions(core)->isAvailable();
                },
            .open =
                [](Core& core) {
                    core.getPopupManager()->showDialog(
                        "InquiryPopup", Dynamic::object({{"question_id", questions(core)->getQuestionID()}}),
                        {.multiInstance = false});
                },
            .getBadge = [](Core& core) { return questions(core)->isAnswered() ? 0 : 1; }});

void InquiryQuestionsManager::init(Core* core) {
    _core = core;
    _core->getBackendManagers()->getServerApi()->getValidInquiryQuestion(
        bind(this, &InquiryQuestionsManager::checkQuestion_complete));
}

void InquiryQuestionsManager::checkQuestion_complete(const Dynamic& reply) {
    if (isDisposed() || !_core || _core->isDisposed()) return;
    for (const Dynamic& record : readList(reply["records"])) {
        auto read = [&](const char* field, int& value) {
            if (!readText(record[field]).empty()) value = readInt(record[field]);
        };
        read("question_id", _questionID);
        read("answered_at", _answeredAt);
        read("viewed_at", _viewedAt);
        if (!readText(record["first"]).empty()) _isFirstViewedQuestion = readText(record["first"]) == "true";
    }
    if (isAvailable() && !isAnswered()) {
        _core->getPopupManager()->showDialog<InquiryPopup>(Dynamic::object({{"question_id", _questionID}}));
        if (_viewedAt == 0) {
            _core->getDataManager()->viewInquiryQuestion(_questionID);
            _viewedAt = ServerTime::now();
        }
    }
    onInquiryQuestionChangeSignal.dispatch(_questionID);
}

void InquiryQuestionsManager::answerQuestion(int questionId, int answerId) {
    if (isDisposed() || !_core) return;
    _core->getDataManager()->answerInquiryQuestion(questionId, answerId);
    _answeredAt = ServerTime::now();
    onInquiryQuestionChangeSignal.dispatch(questionId);
}
