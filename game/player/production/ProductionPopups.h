#pragma once
#include "game/screens/popups/YesNoPopup.h"

/// Asks for gems to finish a production now. Its data: "slot_type", "slot_index", "speedup_gems".
class SpeedupPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;
    void okMouseUp_handler(const GMouseInput& input);

protected:
    std::string getViewResourceId() const override { return "assets/popups/speedup_popup_prototype.xml"; }
    void show_protected() override;

private:
    void okMouseUp_confirmed();
};

/// Asks before a place of production changes: its data holds "params", whose first is the place's number, and the
/// "callback" that gets it on a yes.
class ProductionQuestionPopup : public YesNoPopup {
protected:
    virtual std::string getQuestion() const = 0; // a text's key
    void show_protected() override;
    void onConfirmButton_handler() override;
};

/// Buys a place; "msg" is the question.
class BuyProductionSlotPopup : public ProductionQuestionPopup {
protected:
    std::string getQuestion() const override { return getData()["msg"].toText(); }
};

/// Calls off what is made there.
class CancelProductionPopup : public ProductionQuestionPopup {
protected:
    std::string getQuestion() const override { return "MOB211"; }
};
