/*
 * Times references, weak references, listener dispatch, field lookup and JSON parsing against
 * their counterparts from the standard library or RapidJSON, and a property set by name against
 * one that was looked up beforehand. Each benchmark builds its data before the loop over `state`,
 * so only the loop body is timed. Values that are read but not needed go to `DoNotOptimize`,
 * because the compiler could otherwise drop the work. The two functions of a pair must keep the
 * same counts and sizes, or their results can't be compared.
 */
#include "base/Dynamic.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "engine/GCallback.h"
#include <benchmark/benchmark.h>
#include <functional>
#include <memory>
#include <rapidjson/document.h>

// Each of ours stands beside what one would take otherwise. Run with `build/release/base_bench`.

namespace {

class Ball : public Object {
public:
    double getX() const { return _x; }
    void setX(double value) { _x = value; }
    void hit(int force) { _hits += force; }

private:
    double _x = 0;
    int _hits = 0;
};
// Both property benchmarks depend on this entry: without "x", `setProperty` would return false and
// `NumberProperty` would stay empty, and they would time a failed lookup.
const Register<Ball> registered("BenchBall", [](auto& c) { c.property("x", &Ball::getX, &Ball::setX); });

void copyRef(benchmark::State& state) {
    Ref<Ball> ball = make<Ball>();
    for (auto _ : state) {
        Ref<Ball> copy = ball;
        benchmark::DoNotOptimize(copy.get());
    }
}
BENCHMARK(copyRef);

void copySharedPtr(benchmark::State& state) {
    auto ball = std::make_shared<int>(1);
    for (auto _ : state) {
        std::shared_ptr<int> copy = ball;
        benchmark::DoNotOptimize(copy.get());
    }
}
BENCHMARK(copySharedPtr);

void readWeakRef(benchmark::State& state) {
    Ref<Ball> ball = make<Ball>();
    // `ball` holds the object throughout, so the loop measures reading a live target and not an
    // expired one.
    WeakRef<Ball> weak = ball;
    for (auto _ : state) benchmark::DoNotOptimize(weak.get());
}
BENCHMARK(readWeakRef);

void readWeakPtr(benchmark::State& state) {
    auto ball = std::make_shared<int>(1);
    std::weak_ptr<int> weak = ball;
    // `lock` makes a temporary `shared_ptr`, so each pass also pays for raising and lowering the
    // shared count.
    for (auto _ : state) benchmark::DoNotOptimize(weak.lock().get());
}
BENCHMARK(readWeakPtr);

void dispatchToListeners(benchmark::State& state) {
    std::vector<Ref<Ball>> balls;
    GCallback1<int> list;
    // Callbacks hold their owner only weakly. `balls` keeps the objects alive, otherwise the
    // dispatch would soon have nobody left to call.
    for (int i = 0; i < 100; ++i) list.add(bind(balls.emplace_back(make<Ball>()), &Ball::hit));
    for (auto _ : state) list.dispatch(1);
    // One pass makes 100 calls, so the reported rate is per listener and not per dispatch.
    state.SetItemsProcessed(state.iterations() * 100);
}
BENCHMARK(dispatchToListeners);

void callStdFunctions(benchmark::State& state) {
    std::vector<Ref<Ball>> balls;
    std::vector<std::function<void(int)>> list;
    // The lambda captures a plain pointer and checks nothing before the call; `balls` must outlive
    // `list`'s last use.
    for (int i = 0; i < 100; ++i)
        list.push_back([ball = balls.emplace_back(make<Ball>()).get()](int force) { ball->hit(force); });
    for (auto _ : state)
        for (const auto& listener : list) listener(1);
    state.SetItemsProcessed(state.iterations() * 100);
}
BENCHMARK(callStdFunctions);

void readField(benchmark::State& state) {
    Dynamic object = Dynamic::object();
    for (int i = 0; i < state.range(0); ++i) object.set("field" + std::to_string(i), i);
    // The field added last is the one looked up: "field5" for 6 fields, "field1999" for 2000.
    // Building the name here keeps the concatenation out of the timing.
    std::string name = "field" + std::to_string(state.range(0) - 1);
    for (auto _ : state) benchmark::DoNotOptimize(object[name].toInt());
}
BENCHMARK(readField)->Arg(6)->Arg(2000);

void readFieldOfRapidJson(benchmark::State& state) {
    rapidjson::Document object(rapidjson::kObjectType);
    // Keys are copied into the document through this allocator, since the string each one is built
    // from is a temporary.
    auto& memory = object.GetAllocator();
    for (int i = 0; i < state.range(0); ++i)
        object.AddMember(rapidjson::Value(("field" + std::to_string(i)).c_str(), memory).Move(),
                         rapidjson::Value(i).Move(), memory);
    std::string name = "field" + std::to_string(state.range(0) - 1);
    for (auto _ : state) benchmark::DoNotOptimize(object[name.c_str()].GetInt());
}
BENCHMARK(readFieldOfRapidJson)->Arg(6)->Arg(2000);

void setPropertyByName(benchmark::State& state) {
    Ref<Ball> ball = make<Ball>();
    for (auto _ : state) setProperty(*ball, "x", 2.5);
}
BENCHMARK(setPropertyByName);

void setNumberProperty(benchmark::State& state) {
    Ref<Ball> ball = make<Ball>();
    // The lookup by name happens once, here; the loop then only checks that the object lives and
    // calls the setter.
    NumberProperty x(ball, "x");
    for (auto _ : state) x.set(2.5);
}
BENCHMARK(setNumberProperty);

/// Some 2 MB of what tables look like.
std::string tableText() {
    std::string text = "[";
    // Stops after the element that reaches 2,000,000 bytes, so the text ends slightly above that.
    // The comma comes before each element but the first, which leaves none before the closing
    // bracket. Prices step by 0.25, so element 3 costs 0.75 and the parser meets fractions as well
    // as integers.
    for (int i = 0; text.size() < 2000000; ++i)
        text += (i ? "," : "") + std::string(R"({"id":)") + std::to_string(i) +
                R"(,"name":"A lantern of the deep, number )" + std::to_string(i) + R"(","price":)" +
                formatNumber(i * 0.25) + R"(,"tags":["light","camp"],"sold":true,"next":null})";
    return text + "]";
}

void parseJson(benchmark::State& state) {
    std::string text = tableText();
    for (auto _ : state) benchmark::DoNotOptimize(Dynamic::fromJson(text).size());
    state.SetBytesProcessed(state.iterations() * int64_t(text.size()));
}
BENCHMARK(parseJson)->Unit(benchmark::kMillisecond);

void parseJsonWithRapidJson(benchmark::State& state) { // with the same checks
    std::string text = tableText();
    for (auto _ : state) {
        // Made anew in each pass, so that building and freeing the tree is timed, as it is for the
        // temporary `Dynamic` in `parseJson`.
        rapidjson::Document document;
        document.Parse<rapidjson::kParseFullPrecisionFlag | rapidjson::kParseValidateEncodingFlag>(text.c_str());
        benchmark::DoNotOptimize(document.Size());
    }
    state.SetBytesProcessed(state.iterations() * int64_t(text.size()));
}
BENCHMARK(parseJsonWithRapidJson)->Unit(benchmark::kMillisecond);

} // namespace
