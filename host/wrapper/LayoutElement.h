#pragma once
#include "host/wrapper/Component.h"

/// How a child wants to be laid out. Only the first three have an effect; templates carry the others.
class LayoutElement : public UIBehaviour {
public:
    bool ignoreLayout = false; // it stays where it is and takes no room
    double minWidth = 0, minHeight = 0;
    double preferredWidth = 0, preferredHeight = 0, flexibleWidth = 0, flexibleHeight = 0;
    int layoutPriority = 1;
    std::vector<const char*> prototypeValues() const override;
};

/// Sizes its object to the content that the layout group beside it has laid out.
class ContentSizeFitter : public UIBehaviour {
public:
    // the last two are alike
    static constexpr int FitType_Unconstrained = 0, FitType_MinSize = 1, FitType_PreferredSize = 2;
    int horizontalFit = FitType_Unconstrained, verticalFit = FitType_Unconstrained;
    std::vector<const char*> prototypeValues() const override { return {"enabled", "horizontalFit", "verticalFit"}; }
};
