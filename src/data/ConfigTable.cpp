/*
 * Fills a Table from a binary file and answers lookups by key. Load checks the file and its
 * header, then Deserialize goes over the records twice: first to count the rows and reserve their
 * memory, then to read each row and index it. The indexes hold plain pointers into the row lists,
 * so a list mustn't outgrow its capacity while they are in use. After direct changes to the lists,
 * BuildIndex makes new ones.
 */
#include "data/ConfigTable.h"

#include "data/ConfigBinaryReader.h"
#include "data/ConfigSchema.h"
#include "engine/Digest.h"
#include "engine/Files.h"
#include "math/GameLog.h"

#include <algorithm>
#include <optional>
#include <unordered_map>

namespace drevan::Config {

namespace {

struct ReadValue {
    ConfigBinaryReader& reader;

    void operator()(int32_t& value) { value = reader.ReadInt32(); }
    void operator()(float& value) { value = reader.ReadFloat(); }
    void operator()(bool& value) { value = reader.ReadBool(); }
    void operator()(std::string& value) { value = reader.ReadString(); }
    // A list is stored as one tagged value per element: a tag that occurs three times in a row's
    // data leads here three times and leaves three elements.
    template <class T>
    void operator()(std::vector<T>& list)
    {
        if (list.empty()) list.reserve(4); // few lists are longer
        (*this)(list.emplace_back());
    }
};

/// Reads the fields of a row. An unknown tag is skipped without its value, so the bytes of that value are taken for
/// tags.
void ReadRow(std::span<const Field> fields, void* row, ConfigBinaryReader& reader)
{
    for (int32_t tag; (tag = reader.TryReadTag()) != -1;) {
        // The low 16 bits are the position and the rest is the type: an Int32 field at position 2
        // has the tag (1 << 16) + 2 = 65538. Comparing the whole tag keeps a value of another type
        // out of the field.
        const size_t position = tag & 0xFFFF;
        if (position < fields.size() && tag == fields[position].Tag(position))
            fields[position].Visit(row, ReadValue{reader});
    }
}

/// Reserves memory for all rows in the body of a file. Rows are large, and moving them costs more than reading them.
void ReserveRows(Table& table, std::string_view body)
{
    std::vector<size_t> counts(Schema().size());
    // A second reader on the same bytes, so the caller's reader stays at the first record for the
    // real pass.
    ConfigBinaryReader reader(body);
    for (int32_t tag; (tag = reader.TryReadTag()) != -1;) {
        // Unsigned, so that one comparison rejects both sides: tag 5 gives 5 - 655360, which wraps
        // to 4294311941 and is beyond every table.
        const auto position = static_cast<uint32_t>(tag - kFirstRecordTag);
        if (position >= counts.size()) continue;
        reader.ReadBytes();
        ++counts[position];
    }
    for (size_t i = 0; i < counts.size(); ++i)
        Schema()[i].reserveRows(table, counts[i]);
}

} // namespace

/// The rows of one table by their keys. A table has at most one number key and one text key.
struct Table::Index {
    // Together with `std::equal_to<>`, `is_transparent` lets `find` take a string_view without
    // building a std::string for each lookup.
    struct TextHash {
        using is_transparent = void;
        size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
    };
    std::unordered_map<int32_t, const void*> byNumber;
    std::unordered_map<std::string, const void*, TextHash, std::equal_to<>> byText;
};

// Defined here because the header only declares Index, and the vector of them needs the complete
// type.
Table::Table() = default;
Table::~Table() = default;

std::string Table::BuildIndex()
{
    std::string error;
    // Old entries may point to rows that have moved or are gone, so nothing is kept.
    indexes.clear();
    indexes.resize(Schema().size());
    for (size_t position = 0; position < indexes.size(); ++position)
        for (size_t i = 0; const void* row = Schema()[position].rowAt(*this, i); ++i)
            if (std::string duplicate = AddToIndex(position, row); error.empty()) error = std::move(duplicate);
    return error;
}

// `indexes` must already have an entry for this position, and the key fields of the row must be
// filled.
std::string Table::AddToIndex(size_t position, const void* row)
{
    const TableSchema& table = Schema()[position];
    std::string error;
    for (const Field& field : table.fields) {
        if (!field.isKey) continue;
        const auto add = [&](auto& rows, const auto& key) {
            // `emplace` doesn't replace an entry, so the first row with a key stays the one that
            // lookups find.
            if (!rows.emplace(key, row).second && error.empty())
                error = fmt::format("Two rows share the {} {} {}", table.name, field.name, key);
        };
        if (field.type == ConfigFieldType::Int32)
            add(indexes[position].byNumber, field.In<int32_t>(row));
        else
            add(indexes[position].byText, field.In<std::string>(row));
    }
    return error;
}

template <class Rows, class Key>
const void* Table::Find(Rows Index::*rows, size_t position, Key key, const void* fallback) const
{
    // Before the first BuildIndex there are no indexes, and every lookup counts as a miss.
    if (position < indexes.size()) {
        const Rows& known = indexes[position].*rows;
        if (const auto row = known.find(key); row != known.end()) return row->second;
    }
    // A caller that passes a fallback expects misses, so only the others are logged. Id 7 in
    // `PlayerBuff` gives "GetPlayerBuffByID failed, ID: 7".
    if (!fallback) {
        constexpr auto kType = std::is_same_v<Key, int32_t> ? ConfigFieldType::Int32 : ConfigFieldType::String;
        const TableSchema& table = Schema()[position];
        const auto field = std::ranges::find_if(table.fields, [](auto& f) { return f.isKey && f.type == kType; });
        TableLogger.LogError("Get{0}By{1} failed, {1}: {2}", table.name, field->name, key);
    }
    return fallback;
}

const void* Table::Find(size_t position, int32_t id, const void* fallback) const
{
    return Find(&Index::byNumber, position, id, fallback);
}

const void* Table::Find(size_t position, std::string_view key, const void* fallback) const
{
    return Find(&Index::byText, position, key, fallback);
}

bool Table::Deserialize(ConfigBinaryReader& reader)
{
    const auto tables = Schema();
    ReserveRows(*this, reader.Rest()); // no row moves from here on
    // For a new table this just creates the empty indexes, which AddToIndex needs before the first
    // row arrives.
    if (std::string error = BuildIndex(); !error.empty()) reader.Fail(std::move(error));
    for (int32_t tag; (tag = reader.TryReadTag()) != -1;) {
        const auto position = static_cast<uint32_t>(tag - kFirstRecordTag);
        if (position >= tables.size()) continue;
        const TableSchema& table = tables[position];
        // The row is indexed after its fields are read, since until then its keys still have their
        // default values.
        reader.ReadObject([&](ConfigBinaryReader& record) {
            void* row = table.addRow(*this);
            ReadRow(table.fields, row, record);
            // Checked for each row: a small file can describe more empty rows than fit into memory.
            if (std::string error = AddToIndex(position, row); !error.empty()) record.Fail(std::move(error));
        });
    }
    return reader.Error().empty();
}

std::shared_ptr<Table> Table::Load(const std::string& path)
{
    // Indexed by the result of ReadHeader; the empty text at 0 means that the header was accepted.
    static constexpr const char* kHeaderErrors[] = {"", "it isn't a configuration file",
                                                    "it has another format version", "it was made for other tables",
                                                    "its content is damaged"};

    const std::optional<std::string> file = engine::ReadFile(path);
    // The reader gets a view of `file`, which therefore has to outlive it.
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
    // Computed on the first call and then shared; C++ makes this initialization happen once even
    // if several threads call.
    static const std::string id = [] {
        std::string schema;
        for (const TableSchema& table : Schema()) {
            schema += table.name;
            // An Int32 list named X adds " X:1s". Renaming, moving or retyping a field therefore
            // changes the digest and invalidates existing files, while defaults don't count.
            for (const Field& field : table.fields)
                schema += fmt::format(" {}:{}{}", field.name, static_cast<int>(field.type), field.isList ? "s" : "");
            schema += '\n';
        }
        return engine::Md5(schema);
    }();
    return id;
}

} // namespace drevan::Config
