#pragma once
#include "client/signals/BaseSignal.h"
#include "game/managers/GameManagerInstance.h"

class Core;
class Dynamic;

/// The question that the server puts to the player now, if there is one. It opens by itself until it is answered.
class InquiryQuestionsManager : public GameManagerInstance {
public:
    void init(Core* core); // asks the server
    void answerQuestion(int questionId, int answerId);
    bool isAvailable() const { return _questionID > 0; }
    bool isAnswered() const { return _answeredAt > 0; }
    bool isFirstViewedQuestion() const { return _isFirstViewedQuestion; } // he never saw one before
    int getQuestionID() const { return _questionID; }
    Signal1<int> onInquiryQuestionChangeSignal; // its id; 0: there is none

private:
    void checkQuestion_complete(const Dynamic& reply);
    WeakRef<Core> _core;
    int _questionID = 0, _answeredAt = 0, _viewedAt = 0; // the server's seconds
    bool _isFirstViewedQuestion = false;
};
