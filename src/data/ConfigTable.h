#pragma once

#include "data/ConfigRows.h"
#include "data/ConfigTableLogger.h"
#include "data/ConfigVariables.h"

#include <memory>
#include <string_view>
#include <type_traits>

namespace drevan::Config {

class ConfigBinaryReader;

/// All tables of one configuration: a list of rows for each, and lookups by id. Filled once, then only read, by any
/// thread. Rows live as long as their table: who keeps a row keeps the table too.
class Table {
public:
    Table();
    ~Table();
    Table(const Table&) = delete;
    Table& operator=(const Table&) = delete;

    Config::TableLogger TableLogger;

    /// Table `C` as numbers, read when the game takes the table over.
    Config::Variables Variables;

#define TABLE(name, ...) std::vector<Config::name##Define> name;
#include "data/ConfigSchema.inc"

    /// int32_t, but for the one table whose ids are texts.
    template <class Row>
    using IdOf = std::conditional_t<std::is_same_v<decltype(Row::ID), std::string>, std::string_view, int32_t>;

    // For each table a lookup like GetPlayerBuffByID(id). A miss gives `otherwise`, or writes an error line to the
    // table's log when there is none.
#define TABLE(name, ...)                                                                                               \
    const Config::name##Define* Get##name##ByID(IdOf<Config::name##Define> id,                                         \
                                                const Config::name##Define* otherwise = nullptr) const                 \
    {                                                                                                                  \
        return static_cast<const Config::name##Define*>(Find(k##name, id, otherwise));                                 \
    }
#include "data/ConfigSchema.inc"
    const Config::CDefine* GetCByVariable(std::string_view variable, const Config::CDefine* otherwise = nullptr) const
    {
        return static_cast<const Config::CDefine*>(Find(kC, variable, otherwise));
    }
    const Config::TeamTacticValueDefine*
    GetTeamTacticValueByValueName(std::string_view name, const Config::TeamTacticValueDefine* otherwise = nullptr) const
    {
        return static_cast<const Config::TeamTacticValueDefine*>(Find(kTeamTacticValue, name, otherwise));
    }

    /// Where each table stands in the schema.
    enum Position : size_t {
#define TABLE(name, ...) k##name,
#include "data/ConfigSchema.inc"
    };
    // The same lookups for code that treats all tables alike.
    const void* Find(size_t position, int32_t id, const void* otherwise) const;
    const void* Find(size_t position, std::string_view key, const void* otherwise) const;

    /// Reads a configuration file. Gives none, and an error line in the log, unless all of it is right.
    static std::shared_ptr<Table> Load(const std::string& path);

    /// Names the schema. A configuration file carries it, so that only files made for this schema are read.
    static const std::string& GetBuildID();

    /// Adds the rows that follow in `reader` and makes them findable. False when the reader holds an error; the table
    /// is then of no use.
    bool Deserialize(ConfigBinaryReader& reader);

    /// Makes the present rows findable; needed after the lists were changed by hand. Gives an error text when two rows
    /// of a table share an id or name, else an empty one.
    std::string BuildIndex();

private:
    struct Index;
    /// Makes a row findable; an error text when another one has its id or name.
    std::string AddToIndex(size_t position, const void* row);
    template <class Rows, class Key>
    const void* Find(Rows Index::*rows, size_t position, Key key, const void* otherwise) const;

    std::vector<Index> indexes; // by position
};

} // namespace drevan::Config
