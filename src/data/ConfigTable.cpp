#include "data/ConfigTable.h"

#include "data/ConfigBinaryReader.h"
#include "data/ConfigSchema.h"
#include "engine/Digest.h"
#include "engine/Files.h"
#include "math/GameLog.h"

#include <optional>
#include <unordered_map>

namespace drevan::Config {

namespace {

struct TextHash {
    using is_transparent = void;
    size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};

// Where in its list the row with a key stands.
using PositionsByText = std::unordered_map<std::string, uint32_t, TextHash, std::equal_to<>>;
template <class Row>
using PositionsByID = std::conditional_t<std::is_same_v<Table::IdOf<Row>, int32_t>,
                                         std::unordered_map<int32_t, uint32_t>, PositionsByText>;

/// Writes an error text when a key occurs twice and there is none yet.
template <class Positions, class Row, class Key>
void Fill(Positions& positions, const std::vector<Row>& rows, Key Row::*key, const char* what, std::string& error)
{
    positions.clear();
    positions.reserve(rows.size());
    for (const Row& row : rows) {
        if (!positions.emplace(row.*key, static_cast<uint32_t>(positions.size())).second && error.empty())
            error = fmt::format("Two rows share the {} {}", what, row.*key);
    }
}

template <class Positions, class Row, class Key>
const Row* Find(const Positions& positions, const std::vector<Row>& rows, const Key& key)
{
    const auto found = positions.find(key);
    return found == positions.end() ? nullptr : &rows[found->second];
}

struct ReadValue {
    ConfigBinaryReader& reader;

    void operator()(int32_t& value) { value = reader.ReadInt32(); }
    void operator()(float& value) { value = reader.ReadFloat(); }
    void operator()(bool& value) { value = reader.ReadBool(); }
    void operator()(std::string& value) { value = reader.ReadString(); }
    template <class T>
    void operator()(std::vector<T>& list)
    {
        if (list.empty()) list.reserve(4); // few lists are longer
        (*this)(list.emplace_back());
    }
};

/// A tag that is no field of the row is passed over.
void ReadRow(std::span<const Field> fields, void* row, ConfigBinaryReader& reader)
{
    for (int32_t tag; (tag = reader.TryReadTag()) != -1;) {
        const size_t position = tag & 0xFFFF;
        if (position < fields.size() && tag == fields[position].Tag(position))
            fields[position].Visit(row, ReadValue{reader});
    }
}

/// Makes room for all rows of a file's body at once: rows are large, and moving them costs more than reading them.
void ReserveRows(Table& table, std::string_view body)
{
    std::vector<size_t> counts(Schema().size());
    ConfigBinaryReader reader(body);
    for (int32_t tag; (tag = reader.TryReadTag()) != -1;) {
        const auto position = static_cast<uint32_t>(tag - kFirstRecordTag);
        if (position >= counts.size()) continue;
        reader.ReadBytes();
        ++counts[position];
    }
    for (size_t i = 0; i < counts.size(); ++i)
        Schema()[i].reserveRows(table, counts[i]);
}

} // namespace

struct Table::Index {
#define TABLE(name, ...) PositionsByID<Config::name##Define> name;
#include "data/ConfigSchema.inc"
    PositionsByText CByVariable;
    PositionsByText TeamTacticValueByValueName;
};

Table::Table() : index(std::make_unique<Index>()) {}
Table::~Table() = default;

#define TABLE(name, ...)                                                                                               \
    const Config::name##Define* Table::Get##name##ByID(IdOf<Config::name##Define> id,                                  \
                                                       const Config::name##Define* otherwise) const                    \
    {                                                                                                                  \
        if (const auto* row = Find(index->name, name, id)) return row;                                                 \
        if (!otherwise) TableLogger.LogError("Get" #name "ByID failed, ID: {0}", id);                                  \
        return otherwise;                                                                                              \
    }
#include "data/ConfigSchema.inc"

const CDefine* Table::GetCByVariable(std::string_view variable, const CDefine* otherwise) const
{
    if (const auto* row = Find(index->CByVariable, C, variable)) return row;
    if (!otherwise) TableLogger.LogError("GetCByVariable failed, Variable: {0}", variable);
    return otherwise;
}

const TeamTacticValueDefine* Table::GetTeamTacticValueByValueName(std::string_view name,
                                                                  const TeamTacticValueDefine* otherwise) const
{
    if (const auto* row = Find(index->TeamTacticValueByValueName, TeamTacticValue, name)) return row;
    if (!otherwise) TableLogger.LogError("GetTeamTacticValueByValueName failed, ValueName: {0}", name);
    return otherwise;
}

std::string Table::BuildIndex()
{
    std::string error;
#define TABLE(name, ...) Fill(index->name, name, &Config::name##Define::ID, #name " ID", error);
#include "data/ConfigSchema.inc"
    Fill(index->CByVariable, C, &CDefine::Variable, "C Variable", error);
    Fill(index->TeamTacticValueByValueName, TeamTacticValue, &TeamTacticValueDefine::ValueName,
         "TeamTacticValue ValueName", error);
    return error;
}

bool Table::Deserialize(ConfigBinaryReader& reader)
{
    const auto tables = Schema();
    ReserveRows(*this, reader.Rest());
    for (int32_t tag; (tag = reader.TryReadTag()) != -1;) {
        const auto position = static_cast<uint32_t>(tag - kFirstRecordTag);
        if (position >= tables.size()) continue;
        const TableSchema& table = tables[position];
        reader.ReadObject([&](ConfigBinaryReader& record) { ReadRow(table.fields, table.addRow(*this), record); });
    }
    if (reader.Error().empty()) {
        if (std::string error = BuildIndex(); !error.empty()) reader.Fail(std::move(error));
    }
    return reader.Error().empty();
}

std::shared_ptr<Table> Table::Load(const std::string& path)
{
    static constexpr const char* kHeaderErrors[] = {"", "it is no configuration file", "it has another format version",
                                                    "it was made for other tables", "its content is damaged"};

    const std::optional<std::string> file = engine::ReadFile(path);
    ConfigBinaryReader reader(file ? std::string_view(*file) : std::string_view());
    const auto header = reader.ReadHeader(&GetBuildID());
    std::string error = file ? reader.Error() : "it cannot be read";
    if (error.empty()) error = kHeaderErrors[static_cast<int>(header)];

    auto table = std::make_shared<Table>();
    if (error.empty() && !table->Deserialize(reader)) error = reader.Error();
    if (error.empty()) return table;
    GameLog::Error("Can't load the configuration {}: {}", path, error);
    return nullptr;
}

const std::string& Table::GetBuildID()
{
    static const std::string id = [] {
        std::string schema;
        for (const TableSchema& table : Schema()) {
            schema += table.name;
            for (const Field& field : table.fields)
                schema += fmt::format(" {}:{}{}", field.name, static_cast<int>(field.type), field.isList ? "s" : "");
            schema += '\n';
        }
        return engine::Md5(schema);
    }();
    return id;
}

} // namespace drevan::Config
