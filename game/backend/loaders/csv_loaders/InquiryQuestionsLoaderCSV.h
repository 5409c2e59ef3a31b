#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// One of the answers that a question offers.
struct InquiryQuestionAnswerDef {
    int id = 0;
    std::string name_loc, mobile_asset;
};

class InquiryQuestionsAnswersLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    TextColumn getNameLoc{this, "name_loc"};
    TextColumn getMobileAsset{this, "mobile_asset"};
};

/// Questions that the server may put to the player, with their answers.
class InquiryQuestionsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    InquiryQuestionsLoaderCSV() { addSubmodule(_answersLoader.get(), "inquiry_questions_answers"); }
    TextColumn getNameLoc{this, "name_loc"};
    IntColumn getViewedQuestionReq{this, "viewed_question_req"};
    IntColumn getQuestReq{this, "quest_req"};
    IntColumn getOrderID{this, "order_id"};
    FlagColumn isFirst{this, "is_first"};
    FlagColumn isLast{this, "is_last"}; // of a series
    std::vector<InquiryQuestionAnswerDef> getQuestionAnswers(int id);
    int getNextQuestionStart(int id); // of the one with the next higher id; -1: none

private:
    Column _index_answers{this, "answers"};
    Column _index_start{this, "start"};
    Column _index_end{this, "end"};
    Ref<InquiryQuestionsAnswersLoaderCSV> _answersLoader = make<InquiryQuestionsAnswersLoaderCSV>();
};
