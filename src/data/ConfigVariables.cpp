/*
 * Copies the rows of table `C` into typed variables. ReadVariables starts from the defaults and
 * expands the list of variables to one Read call each; the type of the target selects the Parse
 * overload.
 */
#include "data/ConfigVariables.h"

#include "data/ConfigTable.h"
#include "engine/Text.h"
#include "math/GameLog.h"

namespace drevan::Config {

namespace {

/// Finds variables by name and converts their texts to the type of the target.
class VariableReader {
public:
    explicit VariableReader(const Table& table) : table(table) {}

    template <class T>
    void Read(const std::string& name, T& value) const
    {
        // A fallback that isn't null keeps the lookup from logging its own error, and `->Value`
        // needs no check.
        static const CDefine missing;
        // Parsed into a copy, since a failed attempt may already have changed its target, and the
        // default must survive.
        T read = value;
        if (Parse(table.GetCByVariable(name, &missing)->Value, read))
            value = std::move(read);
        else
            GameLog::Error("The configuration variable {} is missing or invalid; using its default", name);
    }
    template <class T, size_t kCount>
    void Read(const std::string& name, std::array<T, kCount>& series) const
    {
        // Names count from 1: a series X of three reads X1, X2 and X3. Each element keeps its own
        // default on failure.
        for (size_t i = 0; i < kCount; ++i)
            Read(name + std::to_string(i + 1), series[i]);
    }

private:
    static bool Parse(std::string_view text, int32_t& value) { return engine::ParseNumber(text, value); }
    static bool Parse(std::string_view text, SFix& value) { return SFix::TryParse(text, value); }
    static bool Parse(std::string_view text, std::vector<int32_t>& list)
    {
        list.clear();
        return !text.empty() && engine::ParseNumbers(text, list);
    }
    static bool Parse(std::string_view text, Variables::IntPair& pair)
    {
        std::vector<int32_t> list;
        // Further numbers are ignored: 3, 4 and 5 give the pair 3 and 4.
        if (!Parse(text, list) || list.size() < 2) return false;
        pair = {list[0], list[1]};
        return true;
    }

    const Table& table;
};

} // namespace

Variables ReadVariables(const Table& table)
{
    const VariableReader reader(table);
    Variables variables;
#define VARIABLE(type, name, ...) reader.Read(#name, variables.name);
#include "data/ConfigVariables.inc"
    return variables;
}

} // namespace drevan::Config
