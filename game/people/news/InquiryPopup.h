#pragma once
#include "game/screens/AbstractPopup.h"

/// A question of the game's makers with pictured answers, of which the player takes one. Who meets such a question for
/// the first time reads what it is about before. Data: "question_id".
class InquiryPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/inquiry_prototype.xml"; }
    void show_protected() override;
    bool goBack() override;

private:
    struct Option {
        int id;
        WeakRef<GUIElement> tile;
    };
    void showPage(const char* page);
    void initInfo();
    void initQuestion();
    void initSocialMediaBottomPart();
    void showPostQuestion();
    void selectOption(int answerId); // -1: none
    void onBtnConfirmQuestion();
    void onFbClick();

    int _questionID = 0, _selected_answer_id = -1;
    std::vector<Option> _clips;
    WeakRef<ButtonBase> _confirmQuestionButton;
    std::string _page;
};
