/*
 * Tests dynamic values (reading, writing, repair, calls) and the making and setting of objects by
 * name. The constants below register the test types before any test runs; the tests then reach
 * them by those names.
 */
#include "base/Dynamic.h"
#include "base/Register.h"
#include <gtest/gtest.h>

namespace {

enum class Mood { CALM, ANGRY };
// Lets a text such as "ANGRY" stand for its value; an unknown name would be read as a number and
// end up as 0, which is CALM.
const RegisterEnum<Mood> moods{{"CALM", Mood::CALM}, {"ANGRY", Mood::ANGRY}};

class Animal : public Object {
public:
    int getLegs() const { return _legs; }
    void setLegs(int value) { _legs = value; }
    void rename(const std::string& name) { this->name = name; }
    void grow() { ++_legs; }
    std::string name = "none";
    double weight = 1;
    Mood mood = Mood::CALM;
    WeakRef<Animal> friendOf;

private:
    int _legs = 4;
};
class Dog : public Animal {};
// Deliberately not registered: the class test expects TestDog, its nearest registered base, to
// answer for it.
class Puppy : public Dog {};

const Register<Animal> animal("TestAnimal", [](auto& c) {
    c.property("legs", &Animal::getLegs, &Animal::setLegs);
    c.property("name", &Animal::name);
    c.property("weight", &Animal::weight);
    c.property("mood", &Animal::mood);
    c.property("friendOf", &Animal::friendOf);
    c.method("rename", &Animal::rename);
    c.method("grow", &Animal::grow);
});
// Naming Animal as the base is what gives a Dog the properties "legs" and "mood".
const Register<Dog, Animal> dog("TestDog", [](auto& c) { c.alias("hound"); });

TEST(Dynamic, TellsNullFromAbsentAndKeepsOrder) {
    Dynamic value = Dynamic::fromJson(R"({"b": null, "a": [1, 2.5, "x", {"deep": true}], "big": 3000000000})");
    EXPECT_TRUE(value.has("b"));
    EXPECT_FALSE(value.has("c"));
    // An absent key gives null, and a key of null gives null again, so chains need no checks.
    EXPECT_TRUE(value["c"]["d"].isNull());
    EXPECT_EQ(value["a"][1].toDouble(), 2.5);
    EXPECT_EQ(value.toJson(), R"({"b":null,"a":[1,2.5,"x",{"deep":true}],"big":3000000000})");
    // Passes the eight fields that do without an index and makes it grow several times. Removing
    // "7" then shifts the later fields, so finding "1999" shows that the index was rebuilt.
    for (int i = 0; i < 2000; ++i) value.set(std::to_string(i), i);
    value.remove("7");
    EXPECT_EQ(value["1999"].toInt(), 1999);
    EXPECT_FALSE(value.has("7"));
    EXPECT_EQ(value.keys()[0], "b");
}

TEST(Dynamic, BrokenJsonIsAnError) {
    std::string error;
    // Repair can't help any of these: in the last one the bad byte is replaced, but the closing
    // quote is still absent.
    for (const char* text : {"", "{", "[1,]", "{\"a\":1} x", "\"\xff"}) {
        EXPECT_TRUE(Dynamic::fromJson(text, &error).isNull());
        EXPECT_FALSE(error.empty()) << text;
    }
    // Must be refused at the depth limit, long before the recursion uses up the stack.
    EXPECT_TRUE(Dynamic::fromJson(std::string(100000, '['), &error).isNull());
    EXPECT_THROW(Dynamic::fromJson("{"), std::runtime_error);
}

/// A name with half a letter in it must not empty the list that it stands in.
TEST(Dynamic, RepairsWhatOtherProgramsWrite) {
    // A letter of three bytes cut after two gives two marks. A lone second half gives one, and the
    // pair after it survives as one letter. The text with a zero byte needs its length, or it
    // would end at "a".
    const std::pair<std::string, std::string> texts[] = {
        {"Tunnel Rats\xc3", "Tunnel Rats\uFFFD"},
        {"a\xe2\x82 b", "a\uFFFD\uFFFD b"},
        {R"(\ud83d!)", "\uFFFD!"},
        {R"(\ude00\ud83d\ude00)", "\uFFFD\U0001F600"},
        {"two\nlines\t\\\"", "two\nlines\t\""},
        {std::string("a\0b", 3), std::string("a\0b", 3)},
    };
    for (const auto& [written, expected] : texts) {
        Dynamic list = Dynamic::fromJson("\xEF\xBB\xBF{\"name\":\"" + written + "\",\n\"next\":1}");
        EXPECT_EQ(list["name"].toText(), expected);
        // Shows that the member after the damaged text is still read.
        EXPECT_EQ(list["next"].toInt(), 1);
    }
}

TEST(Dynamic, CallsWithWhatItIsGiven) {
    Ref<Animal> a = make<Animal>();
    Dynamic data = Dynamic::object({{"callback", bind(a, &Animal::rename)}, {"nothing", nullptr}});
    data["callback"]("Rex");
    // Calling null does nothing, so an absent callback needs no test.
    data["nothing"]("Rex");
    EXPECT_EQ(a->name, "Rex");
    data["callback"](5);
    EXPECT_EQ(a->name, "5");
    // Two separate binds of the same object and method must compare equal.
    EXPECT_EQ(data["callback"], Dynamic(bind(a, &Animal::rename)));
    a->dispose();
    data["callback"]("late");
    // `a` still holds the object, so its name can be read, but the bound call no longer reaches
    // it.
    EXPECT_EQ(a->name, "5");
}

TEST(Class, MakesAndSetsByName) {
    Ref<Object> made = Class::find("hound")->create();
    ASSERT_TRUE(made);
    EXPECT_TRUE(setProperty(*made, "legs", "3"));
    EXPECT_TRUE(setProperty(*made, "mood", "ANGRY"));
    EXPECT_FALSE(setProperty(*made, "wings", 2));
    EXPECT_EQ(static_cast<Dog*>(made.get())->getLegs(), 3);
    EXPECT_EQ(static_cast<Dog*>(made.get())->mood, Mood::ANGRY);
    NumberProperty weight(made, "weight"), legs(made, "legs");
    weight.set(2.5);
    legs.set(6.9);
    EXPECT_EQ(weight.get(), 2.5);
    // The property is an int, so 6.9 is cut to 6.
    EXPECT_EQ(legs.get(), 6);
    // `grow` takes no arguments; the text is dropped and the call still works.
    bindNamed<const std::string&>(made, "grow")("ignored");
    EXPECT_EQ(legs.get(), 7);
    EXPECT_EQ(Dynamic(made)["legs"].toInt(), 7);
    Ref<Puppy> puppy = make<Puppy>();
    EXPECT_EQ(Class::of(*puppy).getName(), "TestDog");
    EXPECT_TRUE(Class::of(*puppy).isA(Class::of<Animal>()));
    // Though TestDog answers for the class, what it creates here must be a real Puppy.
    EXPECT_TRUE(dynamic_cast<Puppy*>(Class::of<Puppy>().create().get()));
    made->dispose();
    // Nothing is checked after this: setting a property of a disposed object must simply return.
    weight.set(9);
}

} // namespace
