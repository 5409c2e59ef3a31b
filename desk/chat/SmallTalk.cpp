#include "desk/chat/SmallTalk.h"
#include <map>

namespace {

const std::map<std::string, SmallTalk> LANGUAGES = {
    {"EN",
     {.earlier = {"Good morning, diggers!", "Has anybody found the blue key in the pyramid yet?",
                  "Left corner, behind the two statues. Bring a lot of energy.", "Found it, thank you!",
                  "I could use some rope, if somebody has too much of it", "Sent you some",
                  "Welcome to all who are here for the first time. Ask when you are stuck."},
      .remarks = {"Just finished a whole island. My pickaxe is smoking!",
                  "Who else keeps opening chests before reading what the people want?",
                  "Tip: the oven works while you sleep, so fill it in the evening",
                  "I need two more coins for my house. Two!", "Back to the mine. See you later",
                  "Does anybody know what the old map in the camp is for?",
                  "My cat has just walked over the screen and dug up a gem"},
      .hellos = {"hi", "hey", "hello", "good"},
      .greetings = {"Hi! Good to see you", "Hello there!", "Hey, welcome back"},
      .answers = {"I had the same question yesterday. Try the map, it shows where it is",
                  "No idea, but I want to know it too", "Yes! Took me a while though"},
      .replies = {"Ha, same here", "Nice one!", "Well done", "Let's dig!"},
      .question = "How is the digging going?"}},
    {"DE",
     {.earlier = {"Guten Morgen zusammen!", "Hat schon jemand den blauen Schlüssel in der Pyramide gefunden?",
                  "Linke Ecke, hinter den zwei Statuen. Nimm viel Energie mit.", "Gefunden, danke!",
                  "Ich könnte Seil brauchen, falls jemand zu viel davon hat", "Hab dir welches geschickt",
                  "Willkommen an alle, die zum ersten Mal hier sind. Fragt, wenn ihr nicht weiterkommt."},
      .remarks = {"Gerade eine ganze Insel geschafft. Meine Spitzhacke raucht!",
                  "Wer öffnet auch immer erst die Truhen und liest dann, was die Leute wollen?",
                  "Tipp: Der Ofen arbeitet, während ihr schlaft. Also abends füllen!",
                  "Mir fehlen noch zwei Münzen für mein Haus. Zwei!", "Zurück in die Mine. Bis später",
                  "Weiß jemand, wofür die alte Karte im Lager ist?",
                  "Meine Katze ist gerade über den Bildschirm gelaufen und hat einen Edelstein ausgegraben"},
      .hellos = {"hi", "hey", "hallo", "guten", "moin", "servus"},
      .greetings = {"Hi! Schön, dass du da bist", "Hallo!", "Hey, da bist du ja wieder"},
      .answers = {"Das habe ich mich gestern auch gefragt. Schau auf die Karte, da steht es",
                  "Keine Ahnung, aber ich will es auch wissen", "Ja! Hat aber eine Weile gedauert"},
      .replies = {"Ha, geht mir auch so", "Sehr schön!", "Gut gemacht", "Auf in die Mine!"},
      .question = "Wie läuft es beim Graben?"}},
    {"CZ",
     {.earlier = {"Dobré ráno všem!", "Našel už někdo modrý klíč v\u00A0pyramidě?",
                  "Levý roh, za těmi dvěma sochami. Vezmi si hodně energie.", "Mám ho, díky!",
                  "Hodilo by se mi lano, jestli ho má někdo moc", "Něco ti posílám",
                  "Vítejte všichni, kdo jste tu poprvé. Ptejte se, když nebudete vědět, jak dál."},
      .remarks = {"Celý ostrov je hotový! Z\u00A0krumpáče se mi kouří!",
                  "Kdo ještě otvírá truhly dřív, než si přečte, co lidé chtějí?",
                  "Tip: pec pracuje, i\u00A0když spíte, tak ji večer naplňte", "Chybí mi ještě dvě mince na dům. Dvě!",
                  "Zpátky do dolu. Uvidíme se později", "Ví někdo, k\u00A0čemu je ta stará mapa v\u00A0táboře?",
                  "Kočka mi právě přešla přes obrazovku a\u00A0vykopala drahokam"},
      .hellos = {"ahoj", "čau", "nazdar", "dobrý", "dobré", "zdravím"},
      .greetings = {"Ahoj! Hezky, že jsi tady", "Nazdar!", "Ahoj, vítej zpátky"},
      .answers = {"To mě včera taky zajímalo. Koukni na mapu, tam to je", "Nevím, ale taky by mě to zajímalo",
                  "Jo! Ale chvíli mi to trvalo"},
      .replies = {"Ha, já taky", "Pěkně!", "Dobrá práce", "Jde se kopat!"},
      .question = "Jak jde kopání?"}},
};

} // namespace

const SmallTalk& SmallTalk::in(const std::string& language) {
    auto found = LANGUAGES.find(language);
    return found != LANGUAGES.end() ? found->second : LANGUAGES.at("EN");
}
