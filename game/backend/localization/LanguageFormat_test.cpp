/*
 * Checks the written forms in English, German, Czech and Polish against fixed strings. Each block
 * makes a loader with a few texts, which sets the language in LocalizationManager's shared state
 * and clears that state when the block ends. The blocks therefore must not overlap.
 */
#include "base/Text.h"
#include "client/testing/MemoryStorage.h"
#include "game/backend/Figures.h"
#include "game/backend/localization/LanguageFormat.h"
#include "game/backend/localization/LocalizationManager.h"
#include <gtest/gtest.h>

namespace {

// A loader that has its texts from the start. As isLoaded() is true at once, loadLang has nothing
// to do: the next trans finds the loader ready and takes the texts over.
struct Language : Object, ILocalizationsLoader {
    LangData texts;
    Language(const std::string& lang, const LangData& texts) : texts(texts) {
        LocalizationManager::clear();
        // Must come before the texts are taken over, since initLangData marks them as belonging to
        // the language set at that time.
        LocalizationManager::setLang(lang);
        LocalizationManager::load({this}, lang, {}, true);
    }
    ~Language() override { LocalizationManager::clear(); }
    LangData getLangData() override { return texts; }
    void loadLang(const std::string&, const Callback<>&, const Callback<>&) override {}
    bool isLoaded() const override { return true; }
};

/// A blank where no line ends is "_" in what is expected.
void expect(std::initializer_list<std::pair<std::string, const char*>> cases) {
    // Makes no-break spaces visible, so that a plain blank in their place fails the test.
    for (const auto& [written, expected] : cases) EXPECT_EQ(replaceAll(written, "\u00A0", "_"), expected);
}

TEST(LanguageFormat, EachLanguageWritesNumbersAndDaysInItsOwnWay) {
    PersistentStorage::reset();
    // setLang saves the language, so a storage in memory has to be there before the first loader
    // is made.
    PersistentStorage::init([](const std::string&) -> Ref<IPersistentStorage> { return make<MemoryStorage>(); });
    using F = LanguageFormat;
    // Noon UTC on 16 January 2026: localtime gives the same day in time zones less than twelve
    // hours away.
    constexpr double JANUARY = 1768564800;
    {
        auto english =
            make<Language>("EN", LangData{{"SHME55", "XXX days"}, {"SHME55_ONE", "XXX day"}, {"MOB146", "XXX h"}});
        // Among the edge cases are a negative number that rounds to zero, a percentage that loses
        // its ".0", and a currency without a sign. One hour with a limit of one hour already
        // counts as days and is rounded up to "1 day".
        expect({{F::number(1234567), "1,234,567"},
                {F::number(-150), "-150"},
                {F::number(-0.2), "0"},
                {formatThousands(-1500), "-1,500"},
                {F::percent(41.2, 1), "41.2%"},
                {F::percent(100, 1), "100%"},
                {F::price(4.99, "EUR"), "€4.99"},
                {F::price(4.5, "chf"), "CHF_4.50"},
                {F::hours(5400), "1.5_h"},
                {F::date(JANUARY), "16_Jan_2026"},
                {LocalizationManager::formatTime(3600, 1), "1 day"},
                {F::amountOf("Wood", 10), "+10 Wood"}});
    }
    {
        auto german = make<Language>("DE", LangData{{"SHME55", "XXX Tage"}, {"SHME55_ONE", "XXX Tag"}});
        // Zero takes the plain key in German, and an amount of zero leaves just the name.
        expect({{F::number(1800), "1.800"},
                {F::percent(41.2, 1), "41,2_%"},
                {F::price(1004.99, "EUR"), "1.004,99_€"},
                {F::date(JANUARY), "16.01.2026"},
                {F::counted("SHME55", 0), "0 Tage"},
                {F::counted("SHME55", 1), "1 Tag"},
                {F::amountOf("Tagesmarke", 10), "Tagesmarke +10"},
                {F::amountOf("Tagesmarke", 0), "Tagesmarke"}});
    }
    {
        Language czech(
            "CZ", {{"SHME55", "XXX dní"}, {"SHME55_ONE", "XXX den"}, {"SHME55_FEW", "XXX dny"}, {"OLD", "XXX kusů"}});
        // 22 is not FEW in Czech, unlike in Polish below. "OLD" has no "_FEW" text, so 2 falls
        // back to the plain key.
        expect({{F::number(1800), "1_800"},
                {F::price(49, "CZK"), "49,00_Kč"},
                {F::counted("SHME55", 1), "1 den"},
                {F::counted("SHME55", 4), "4 dny"},
                {F::counted("SHME55", 22), "22 dní"},
                {F::counted("OLD", 2), "2 kusů"}}); // a server's file that has no forms yet
    }
    {
        auto polish = make<Language>("PL", LangData{{"SHME55", "XXX dni"}, {"SHME55_FEW", "XXX few"}});
        // 12 and 22 end in the same digit but take different forms.
        expect({{F::counted("SHME55", 12), "12 dni"}, {F::counted("SHME55", 22), "22 few"}});
    }
    PersistentStorage::reset();
}

} // namespace
