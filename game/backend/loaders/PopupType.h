#pragma once
#include <string>

/// Kinds of popups that the tutorial can open.
struct PopupType {
    static inline const std::string CINEMA = "cinema", CINEMA_TALK = "cinema_talk", INFO = "info",
                                    SPEAKER_HINT = "speaker_hint";
};

/// Tables in which a popup's rows stand.
struct PopupRefTables {
    static inline const std::string POPUP_DIALOGUE = "dialogue", POPUP_INFO_CONTENT = "popup_info_content",
                                    POPUP_HINT_CONTENT = "popup_hint_content";
};

/// What a speaker says.
struct HintPopupContent {
    std::string speaker, content, type;
    int position = 0;
};

struct InfoPopupContent {
    std::string image, speaker, title, text;
};
