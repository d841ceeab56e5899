/*
 * Times loading a binary config file and finding a row by ID. Both benchmarks get their rows from
 * FullTable, which builds them through the schema; LoadRows first writes them to a temporary file,
 * while FindRow looks them up in memory.
 */
#include "data/ConfigBinaryWriter.h"
#include "data/ConfigSchema.h"
#include "data/ConfigTable.h"

#include <benchmark/benchmark.h>

#include <filesystem>
#include <fstream>

using namespace drevan;

namespace {

/// Gives a field a value of usual length.
struct FillField {
    int id;

    void operator()(int32_t& value) { value = id; }
    void operator()(float& value) { value = static_cast<float>(id); }
    void operator()(bool& value) { value = true; }
    void operator()(std::string& value) { value = "some_name_" + std::to_string(id); }
    template <class T>
    void operator()(std::vector<T>& list)
    {
        for (int i = 0; i < 3; ++i)
            (*this)(list.emplace_back());
    }
};

/// Returns tables with the given number of rows in all, spread evenly, with two thirds of their fields filled as in the
/// real ones.
std::shared_ptr<Config::Table> FullTable(int rows)
{
    auto table = std::make_shared<Config::Table>();
    for (int i = 0; i < rows; ++i) {
        // Row i goes to the schema entry i modulo the number of entries, so their row counts
        // differ by one at most.
        const auto& schema = Config::Schema()[i % Config::Schema().size()];
        void* row = schema.addRow(*table);
        // Of five fields, 0, 1, 3 and 4 are filled and 2 keeps its default.
        for (size_t k = 0; k < schema.fields.size(); ++k)
            if (k % 3 < 2) schema.fields[k].Visit(row, FillField{i});
    }
    table->BuildIndex();
    return table;
}

void LoadRows(benchmark::State& state)
{
    const auto path = std::filesystem::temp_directory_path() / "drevan_bench_config.bin";
    // The stream is a temporary, so the file is flushed and closed before the first Load reads it.
    std::ofstream(path, std::ios::binary) << WriteConfigFile(*FullTable(static_cast<int>(state.range(0))));
    for (auto _ : state) {
        auto table = Config::Table::Load(path);
        state.PauseTiming();
        // Freed here, or the destructor would run at the end of the iteration with the clock on.
        table.reset();
        state.ResumeTiming();
    }
    state.counters["bytes"] = static_cast<double>(std::filesystem::file_size(path));
    std::filesystem::remove(path);
}
BENCHMARK(LoadRows)->Arg(100000)->Unit(benchmark::kMillisecond);

void FindRow(benchmark::State& state)
{
    const auto table = FullTable(100000);
    size_t i = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(table->GetPlayerBuffByID(table->PlayerBuff[i++ % table->PlayerBuff.size()].ID));
}
BENCHMARK(FindRow);

} // namespace
