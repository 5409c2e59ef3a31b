#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// One of the answers that a question offers.
struct InquiryQuestionAnswerDef {
    int id = 0;
    std::string name_loc, mobile_asset;
};

class InquiryQuestionsAnswersLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    std::string getNameLoc(int id) { return getValueString(id, _index_name_loc); }
    std::string getMobileAsset(int id) { return getValueString(id, _index_mobile_asset); }

private:
    Column _index_name_loc{this, "name_loc"};
    Column _index_mobile_asset{this, "mobile_asset"};
};

/// Questions that the server may put to the player, with their answers.
class InquiryQuestionsLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    InquiryQuestionsLoaderCSV() { addSubmodule(_answersLoader.get(), "inquiry_questions_answers"); }
    std::string getNameLoc(int id) { return getValueString(id, _index_name_loc); }
    int getViewedQuestionReq(int id) { return getValueInt(id, _index_viewed_question_req); }
    int getQuestReq(int id) { return getValueInt(id, _index_quest_req); }
    int getOrderID(int id) { return getValueInt(id, _index_order_id); }
    bool isFirst(int id) { return getValueInt(id, _index_is_first) == 1; }
    bool isLast(int id) { return getValueInt(id, _index_is_last) == 1; }     // of a series
    std::vector<InquiryQuestionAnswerDef> getQuestionAnswers(int id);
    int getNextQuestionStart(int id);                      // of the one with the next higher id; -1: none

private:
    Column _index_name_loc{this, "name_loc"};
    Column _index_viewed_question_req{this, "viewed_question_req"};
    Column _index_quest_req{this, "quest_req"};
    Column _index_answers{this, "answers"};
    Column _index_start{this, "start"};
    Column _index_end{this, "end"};
    Column _index_is_first{this, "is_first"};
    Column _index_is_last{this, "is_last"};
    Column _index_order_id{this, "order_id"};
    Ref<InquiryQuestionsAnswersLoaderCSV> _answersLoader = make<InquiryQuestionsAnswersLoaderCSV>();
};
