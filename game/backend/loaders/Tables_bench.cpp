#include "base/Text.h"
#include "game/backend/loaders/TableData.h"
#include <benchmark/benchmark.h>

// A full-size world: 85 tables with 200,000 rows. Reading them stands beside a plain split of the same bytes.

namespace {

const std::vector<std::string>& world() {
    static const std::vector<std::string> tables = [] {
        std::vector<std::string> made(85, "id|name_loc|mobile_asset|price|items|sold\n");
        for (int row = 0; row < 200000; ++row)
            made[size_t(row) % 85] += std::to_string(row / 85 + 1) + "|GUI" + std::to_string(row) +
                                      "|loot_lantern_of_the_deep|" + std::to_string(row % 977) + "|" +
                                      std::to_string(row % 31) + "," + std::to_string(row % 57) + "|1\n";
        return made;
    }();
    return tables;
}

size_t bytes() {
    size_t sum = 0;
    for (const std::string& table : world()) sum += table.size();
    return sum;
}

void readTables(benchmark::State& state) {
    size_t memory = 0;
    for (auto _ : state) {
        std::vector<TableData> tables(world().size());
        memory = 0;
        for (size_t i = 0; i < tables.size(); ++i) {
            tables[i].add(TableData::readHeader(world()[i], true));
            memory += tables[i].getMemory();
        }
        benchmark::DoNotOptimize(tables.data());
    }
    state.SetBytesProcessed(state.iterations() * int64_t(bytes()));
    state.counters["memory/file"] = double(memory) / double(bytes());
}
BENCHMARK(readTables)->Unit(benchmark::kMillisecond);

void splitLines(benchmark::State& state) {
    for (auto _ : state) {
        std::vector<std::vector<std::string>> tables;
        for (const std::string& table : world()) tables.push_back(split(table, "\n"));
        benchmark::DoNotOptimize(tables.data());
    }
    state.SetBytesProcessed(state.iterations() * int64_t(bytes()));
}
BENCHMARK(splitLines)->Unit(benchmark::kMillisecond);

void readCell(benchmark::State& state) {
    TableData table;
    table.add(TableData::readHeader(world()[0], true));
    int id = 0;
    for (auto _ : state) {
        id = id % 2000 + 1;
        benchmark::DoNotOptimize(table.getCell(id, 3));
    }
}
BENCHMARK(readCell);

} // namespace
