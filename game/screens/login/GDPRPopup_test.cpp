#include "engine/node/GNode.h"
#include "game/Core.h"
#include "game/screens/login/GDPRPopup.h"
#include <gtest/gtest.h>

namespace {

/// A popup that only has texts.
class Texts : public GDPRPopup {
public:
    std::string process(const char* text, const char* reply = "{}") {
        _format = make<GDPRFormat>(Dynamic::fromJson(reply));
        return processText(text);
    }
};

TEST(GDPRPopup, TextsGetTheirLinks) {
    auto* popup = GNode::createWithComponent<Texts>();
    Ref<GNode> node = popup->getNode();
    EXPECT_EQ(popup->process(""), "");
    EXPECT_EQ(popup->process("a@@@b @ c"), "a\nb @ c");
    const char* link = R"(<a target="_blank" href="https://x.y/z"><font color='#102FDE'><u>here</u></font></a>)";
    EXPECT_EQ(popup->process("See @here@https://x.y/z@!"), std::string("See ") + link + "!");
    EXPECT_EQ(popup->process("@here@https://x.y/z@@@@@here@https://x.y/z@"), std::string(link) + "\n" + link);
    EXPECT_EQ(popup->process("@here@https://never.closed"), "@here@https://never.closed");
    EXPECT_NE(popup->process("PRIVACY_POLICY_LINK_WILL_BE_HERE").find("<u><b>Privacy Policy</b></u>"),
              std::string::npos);
    node->dispose();
}

} // namespace
