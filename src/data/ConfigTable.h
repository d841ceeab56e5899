#pragma once

#include "data/ConfigRows.h"
#include "data/ConfigTableLogger.h"
#include "data/ConfigVariables.h"

#include <memory>
#include <string_view>
#include <type_traits>

namespace drevan::Config {

class ConfigBinaryReader;

/// All tables of one configuration: a list of rows for each, and lookups by id. It is filled once and then only read,
/// by any thread. Rows live only as long as this object, so keep its pointer for as long as you keep a row.
class Table {
public:
    Table();
    ~Table();
    Table(const Table&) = delete;
    Table& operator=(const Table&) = delete;

    Config::TableLogger TableLogger;

    /// The values of table `C` as numbers. ConfigMgr fills them when it receives this object.
    Config::Variables Variables;

#define TABLE(name, ...) std::vector<Config::name##Define> name;
#include "data/ConfigSchema.inc"

    /// The type of a table's ids: int32_t for all tables except one, whose ids are texts.
    template <class Row>
    using IdOf = std::conditional_t<std::is_same_v<decltype(Row::ID), std::string>, std::string_view, int32_t>;

    // One lookup per table, such as GetPlayerBuffByID(id). If there is no such row it returns `fallback`, and logs an
    // error to TableLogger if `fallback` is null.
#define TABLE(name, ...)                                                                                               \
    const Config::name##Define* Get##name##ByID(IdOf<Config::name##Define> id,                                         \
                                                const Config::name##Define* fallback = nullptr) const                  \
    {                                                                                                                  \
        return static_cast<const Config::name##Define*>(Find(k##name, id, fallback));                                  \
    }
#include "data/ConfigSchema.inc"
    const Config::CDefine* GetCByVariable(std::string_view variable, const Config::CDefine* fallback = nullptr) const
    {
        return static_cast<const Config::CDefine*>(Find(kC, variable, fallback));
    }
    const Config::TeamTacticValueDefine*
    GetTeamTacticValueByValueName(std::string_view name, const Config::TeamTacticValueDefine* fallback = nullptr) const
    {
        return static_cast<const Config::TeamTacticValueDefine*>(Find(kTeamTacticValue, name, fallback));
    }

    /// The position of each table in the schema.
    enum Position : size_t {
#define TABLE(name, ...) k##name,
#include "data/ConfigSchema.inc"
    };
    // The same lookups for generic code.
    const void* Find(size_t position, int32_t id, const void* fallback) const;
    const void* Find(size_t position, std::string_view key, const void* fallback) const;

    /// Reads a configuration file. If anything is wrong with it, logs an error and returns null.
    static std::shared_ptr<Table> Load(const std::string& path);

    /// Returns a digest of the schema. Configuration files contain it, so that files made for another schema are
    /// rejected.
    static const std::string& GetBuildID();

    /// Reads the remaining rows of `reader` and indexes them. Returns false on an error, after which this object
    /// mustn't be used.
    bool Deserialize(ConfigBinaryReader& reader);

    /// Rebuilds the indexes for the lookups. Call it after changing the lists directly. Returns an error message if two
    /// rows of a table have the same id or name, otherwise an empty text.
    std::string BuildIndex();

private:
    struct Index;
    /// Adds a row to the indexes. Returns an error message if another row has the same id or name.
    std::string AddToIndex(size_t position, const void* row);
    template <class Rows, class Key>
    const void* Find(Rows Index::*rows, size_t position, Key key, const void* fallback) const;

    std::vector<Index> indexes; // by position in the schema
};

} // namespace drevan::Config
