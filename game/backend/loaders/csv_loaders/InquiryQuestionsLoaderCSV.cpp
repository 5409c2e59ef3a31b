/*
 * Registers the loader for inquiry questions, collects a question's answers and finds where the
 * next question starts.
 */
#include "game/backend/loaders/csv_loaders/InquiryQuestionsLoaderCSV.h"
#include "base/Register.h"

static const Register<InquiryQuestionsLoaderCSV, DefinitionLoaderCSVBaseClass> registered("InquiryQuestionsLoaderCSV");

std::vector<InquiryQuestionAnswerDef> InquiryQuestionsLoaderCSV::getQuestionAnswers(int id) {
    std::vector<InquiryQuestionAnswerDef> answers;
    for (int answer : getValueVectorInt(id, _index_answers))
        answers.push_back({answer, _answersLoader->getNameLoc(answer), _answersLoader->getMobileAsset(answer)});
    return answers;
}

int InquiryQuestionsLoaderCSV::getNextQuestionStart(int id) {
    int next = 0;
    // Finds the smallest key above id, in whatever order the keys come: from 5, 2 and 9, id 2
    // leads to 5, and id 9 gives -1.
    for (int key : getKeys())
        if (key > id && (next == 0 || key < next)) next = key;
    return next ? getValueInt(next, _index_start) : -1;
}
