/*
 * Writes numbers, prices, dates and counted things by a table with one row of rules for each
 * language. The row is looked up anew at every use from the language that LocalizationManager
 * holds, so a change of language shows in the next text. Grouping and rounding happen in one
 * helper, on which the number, percent and price texts build. Patterns are filled with plain
 * blanks, which become no-break spaces at the end. Counted things choose a key by plural form and
 * leave the filling to LocalizationManager::trans.
 */
#include "game/backend/localization/LanguageFormat.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/utils/NumberFormatUtil.h"
#include "game/backend/localization/LocalizationManager.h"
#include <cmath>
#include <ctime>
#include <map>

namespace {

enum class Form { ONE, FEW, MANY };

Form oneOrMany(int n) { return n == 1 ? Form::ONE : Form::MANY; }
// Zero takes the singular too, unlike in oneOrMany.
Form french(int n) { return n <= 1 ? Form::ONE : Form::MANY; }
Form czech(int n) { return n == 1 ? Form::ONE : n >= 2 && n <= 4 ? Form::FEW : Form::MANY; }
// Expects that the caller has dealt with ONE. 22 ends in 2 and lies outside 12 to 14, so it is
// FEW; 12 is MANY although it ends in 2 as well.
Form fewByLastDigit(int n) {
    return n % 10 >= 2 && n % 10 <= 4 && (n % 100 < 12 || n % 100 > 14) ? Form::FEW : Form::MANY;
}
Form polish(int n) { return n == 1 ? Form::ONE : fewByLastDigit(n); }
// 21 and 101 are ONE, but 11 and 111 are not: they go on to fewByLastDigit, which makes them MANY.
Form russian(int n) { return n % 10 == 1 && n % 100 != 11 ? Form::ONE : fewByLastDigit(n); }
// FEW covers 0, 2 to 19 and also 101 to 119, as the last two digits decide: 119 gives 19, but 120
// gives 20 and is MANY.
Form romanian(int n) { return n == 1 ? Form::ONE : n == 0 || (n % 100 > 0 && n % 100 < 20) ? Form::FEW : Form::MANY; }

/// "#" stands for the number, "$" for the currency. No line ends at a blank.
struct Language {
    const char *thousands, *point, *percent, *price, *date;
    Form (*form)(int n);
};

const std::map<std::string, Language> LANGUAGES = {
    {"EN", {",", ".", "#%", "$#", "%-d %b %Y", oneOrMany}},
    {"SK", {" ", ",", "# %", "# $", "%-d. %-m. %Y", czech}},
    {"CZ", {" ", ",", "# %", "# $", "%-d. %-m. %Y", czech}},
    {"DE", {".", ",", "# %", "# $", "%d.%m.%Y", oneOrMany}},
    {"DK", {".", ",", "# %", "# $", "%d.%m.%Y", oneOrMany}},
    {"ES", {".", ",", "# %", "# $", "%d/%m/%Y", oneOrMany}},
    {"FR", {" ", ",", "# %", "# $", "%d/%m/%Y", french}},
    {"HU", {" ", ",", "#%", "# $", "%Y. %m. %d.", oneOrMany}},
    {"IT", {".", ",", "#%", "# $", "%d/%m/%Y", oneOrMany}},
    {"NL", {".", ",", "#%", "$ #", "%d-%m-%Y", oneOrMany}},
    {"PL", {" ", ",", "#%", "# $", "%d.%m.%Y", polish}},
    {"PT", {".", ",", "#%", "# $", "%d/%m/%Y", oneOrMany}},
    {"RO", {".", ",", "# %", "# $", "%d.%m.%Y", romanian}},
    {"SE", {" ", ",", "# %", "# $", "%Y-%m-%d", oneOrMany}},
    {"FI", {" ", ",", "# %", "# $", "%-d.%-m.%Y", oneOrMany}},
    {"TR", {".", ",", "%#", "$#", "%d.%m.%Y", oneOrMany}},
    {"BG", {" ", ",", "# %", "# $", "%d.%m.%Y", oneOrMany}},
    {"GR", {".", ",", "#%", "# $", "%d/%m/%Y", oneOrMany}},
    {"RU", {" ", ",", "# %", "# $", "%d.%m.%Y", russian}},
};

const Language& language() {
    // Before a language is set getLang() is empty, finds no row and gets the English one.
    auto found = LANGUAGES.find(LocalizationManager::getLang());
    return found != LANGUAGES.end() ? found->second : LANGUAGES.at("EN");
}

std::string unbroken(const std::string& text) { return replaceAll(text, " ", "\u00A0"); }

// The sign is added last, so that it doesn't count as a digit in the grouping. It is left out when
// rounding leaves only zeros: -0.2 without decimals is "0", not "-0".
std::string write(double value, int decimals) { // with exactly so many
    std::string digits = formatFixed(std::abs(value), decimals);
    size_t whole = digits.find('.');
    std::string text = digits.substr(0, whole);
    // Works from the right, so that earlier insertions don't shift later places: "1234567" gets a
    // separator at 4, then at 1. Three digits start at 0 and get none in front.
    for (int i = int(text.size()) - 3; i > 0; i -= 3) text.insert(size_t(i), language().thousands);
    if (whole != std::string::npos) text += language().point + digits.substr(whole + 1);
    return (value < 0 && digits.find_first_of("123456789") != std::string::npos ? "-" : "") + text;
}

} // namespace

std::string LanguageFormat::number(double value, int decimals) {
    std::string text = write(value, decimals);
    // `decimals` limits how many zeros may go, which protects those of the whole part: 100 with
    // one decimal is "100.0", loses one zero, then its point, and stays "100".
    while (decimals > 0 && text.back() == '0') {
        text.pop_back();
        --decimals;
    }
    if (text.ends_with(language().point)) text.pop_back();
    return unbroken(text);
}

std::string LanguageFormat::percent(double value, int decimals) {
    // number() has already replaced its own blanks; the outer call is for the blank in the
    // pattern, as in "# %".
    return unbroken(StringUtils::replaceFirst(language().percent, "#", number(value, decimals)));
}

std::string LanguageFormat::price(double amount, const std::string& currency) {
    static const std::map<std::string, std::string> SIGNS = {{"EUR", "€"},  {"USD", "$"},  {"GBP", "£"}, {"CZK", "Kč"},
                                                             {"PLN", "zł"}, {"HUF", "Ft"}, {"JPY", "¥"}};
    // The code is compared in capitals, so "chf" works like "CHF". A currency without a sign of
    // its own is shown by this code.
    std::string code = toUpperCase(currency), pattern = language().price;
    auto sign = SIGNS.find(code);
    // A word needs a blank: "CHF 4.99".
    if (sign == SIGNS.end() || isalpha(sign->second[0])) pattern = StringUtils::replaceFirst(pattern, "$#", "$ #");
    bool isWhole = code == "JPY" || code == "HUF" || code == "KRW";
    // Uses write, not number, because a price keeps its zeros: 4.5 becomes "4.50". The three
    // currencies above are rounded to whole amounts.
    pattern = StringUtils::replaceFirst(pattern, "#", write(amount, isWhole ? 0 : 2));
    return unbroken(StringUtils::replaceFirst(pattern, "$", sign != SIGNS.end() ? sign->second : code));
}

std::string LanguageFormat::hours(double seconds) {
    return unbroken(LocalizationManager::trans("MOB146", {number(seconds / 3600, 1)}));
}

std::string LanguageFormat::date(double seconds) {
    char text[40];
    time_t time = time_t(seconds);
    // The day is that of the device's time zone. strftime returns the length written, which sets
    // the length of the string.
    return unbroken({text, strftime(text, sizeof text, language().date, localtime(&time))});
}

std::string LanguageFormat::counted(const std::string& key, int n) {
    Form form = language().form(n);
    LocalizationManager::Replacements amount = {number(n)};
    std::string text = form == Form::MANY ? ""
                                          : LocalizationManager::trans(key + (form == Form::ONE ? "_ONE" : "_FEW"),
                                                                       amount, true, "", "");
    return text.empty() ? LocalizationManager::trans(key, amount) : text;
}

std::string LanguageFormat::amountOf(const std::string& name, int n) {
    if (!n) return name;
    // A negative number brings its own minus; only the plus has to be added.
    std::string amount = (n > 0 ? "+" : "") + number(n);
    // Compares addresses of table rows, which works because language() returns a reference into
    // LANGUAGES. A language without a row therefore counts as English here too.
    return &language() == &LANGUAGES.at("EN") ? amount + " " + name : name + " " + amount;
}
