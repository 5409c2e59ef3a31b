#pragma once
#include "host/wrapper/UiObject.h"
#include <string>

/// Reads templates of retained screens. One line tells one thing:
///
///     o:go_1                     a new object; `o:` with a known key goes back to that one
///     s|name|title               its properties: kind, name, value
///     p:go_0                     its parent
///     o:txt_2                    a component of the last new object
///     i|fontSize|48
///     r|image|img_5              a reference, also to what follows later
///     o:cls_3|ShopCardBehaviour  a component by its class
///
/// Kinds of values: s text, i integer, f number, b true or false, d name of an enum's value, p another template,
/// r reference, a and ar lists of references with # between them.
class DataFileDeserializer {
public:
    /// Throws with the template's name and line when it makes no sense.
    static Ref<UiObject> Deserialize(const std::string& text, const std::string& name = "");
};
