#include "script/Machine.h"
#include "script/Modules.h"
#include "script/State.h"
#include "script/WireFormat.h"

#include <algorithm>

namespace drevan::script {

namespace {

constexpr int kMaxStructDepth = 100; ///< levels of nested structs

struct SprotoType;

struct SprotoField {
    enum class Kind { Integer, Boolean, Text, Struct };

    std::string name;
    Kind kind = Kind::Integer;
    bool list = false;
    const SprotoType* type = nullptr; ///< the type of the struct, if it is one
};
struct SprotoType {
    std::map<int, SprotoField> fields; ///< by tag
};

/// A schema, which scripts define like this: {Person = {name = {0, "string"}, children = {1, "*Person"}}}.
class SprotoSchema {
public:
    using Description = std::map<std::string, std::map<std::string, Table>>;

    explicit SprotoSchema(const Description& description)
    {
        for (const auto& [name, fields] : description)
            types[name];
        for (const auto& [name, fields] : description)
            for (const auto& [fieldName, field] : fields)
                Add(types[name], name + "." + fieldName, fieldName, field.Get<int>(1, -1), field.Get<std::string>(2));
    }

    const SprotoType& Find(const std::string& name) const
    {
        const auto type = types.find(name);
        if (type == types.end()) throw Error("there is no type " + name);
        return type->second;
    }

private:
    void Add(SprotoType& type, const std::string& fullName, const std::string& name, int tag, std::string typeName)
    {
        SprotoField field{name, {}, typeName.starts_with("*"), nullptr};
        if (field.list) typeName.erase(0, 1);
        if (typeName == "integer")
            field.kind = SprotoField::Kind::Integer;
        else if (typeName == "boolean")
            field.kind = SprotoField::Kind::Boolean;
        else if (typeName == "string" || typeName == "binary")
            field.kind = SprotoField::Kind::Text;
        else {
            field.kind = SprotoField::Kind::Struct;
            field.type = &Find(typeName);
        }
        if (tag < 0 || tag >= 0x7fff) throw Error(fullName + " has no valid tag");
        if (!type.fields.emplace(tag, std::move(field)).second)
            throw Error(fullName + " uses the tag of another field");
    }

    std::map<std::string, SprotoType> types;
};

// An encoded struct consists of the number of field words, the words, and then the data of the fields whose word is 0.
// Other even words contain a small number n as 2n + 2, and odd ones skip tags.

/// Encodes the table on top of the stack as a struct.
class Encoder {
public:
    explicit Encoder(lua_State* L) : L(L) {}

    std::string Struct(const SprotoType& type)
    {
        if (++depth > kMaxStructDepth || !lua_checkstack(L, 8)) throw Error("the table is nested too deeply");
        std::string words, data;
        uint16_t count = 0;
        int next = 0;
        const auto addWord = [&](int word) {
            AppendLittleEndian(words, static_cast<uint16_t>(word));
            ++count;
        };
        for (const auto& [tag, field] : type.fields) {
            lua_pushlstring(L, field.name.data(), field.name.size());
            lua_rawget(L, -2);
            if (!lua_isnil(L, -1)) {
                if (tag > next) addWord((tag - next) * 2 - 1);
                next = tag + 1;
                const int64_t number = field.list ? -1 : SmallNumber(field);
                addWord(number < 0 ? 0 : static_cast<int>(number + 1) * 2);
                if (number < 0) AppendBlock(data, field.list ? List(field) : Value(field));
            }
            lua_pop(L, 1);
        }
        --depth;
        std::string out;
        AppendLittleEndian(out, count);
        return out + words + data;
    }

private:
    static void AppendBlock(std::string& out, std::string_view bytes)
    {
        AppendLittleEndian(out, static_cast<uint32_t>(bytes.size()));
        out += bytes;
    }

    /// Returns the value if it fits into the field's word, otherwise -1.
    int64_t SmallNumber(const SprotoField& field)
    {
        if (field.kind == SprotoField::Kind::Boolean) return ReadTop<bool>(L, field.name);
        if (field.kind != SprotoField::Kind::Integer) return -1;
        const auto number = ReadTop<int64_t>(L, field.name);
        return number < 0x7fff ? std::max<int64_t>(number, -1) : -1;
    }

    std::string Value(const SprotoField& field)
    {
        std::string out;
        switch (field.kind) {
        case SprotoField::Kind::Integer:
            AppendInteger(out, ReadTop<int64_t>(L, field.name), IsShort(ReadTop<int64_t>(L, field.name)));
            break;
        case SprotoField::Kind::Boolean: out += static_cast<char>(ReadTop<bool>(L, field.name)); break;
        case SprotoField::Kind::Text: out = ReadTop<std::string>(L, field.name); break;
        case SprotoField::Kind::Struct:
            if (!lua_istable(L, -1)) throw Error("'" + field.name + "' isn't a table");
            out = Struct(*field.type);
        }
        return out;
    }

    std::string List(const SprotoField& field)
    {
        if (!lua_istable(L, -1)) throw Error("'" + field.name + "' isn't a list");
        std::string out;
        if (field.kind == SprotoField::Kind::Integer) {
            // All numbers of a list have the same size.
            const auto numbers = ReadTop<std::vector<int64_t>>(L, field.name);
            const bool isShort = std::all_of(numbers.begin(), numbers.end(), IsShort);
            if (!numbers.empty()) out += isShort ? 4 : 8;
            for (int64_t number : numbers)
                AppendInteger(out, number, isShort);
            return out;
        }
        for (int i = 1, count = static_cast<int>(lua_objlen(L, -1)); i <= count; ++i) {
            lua_rawgeti(L, -1, i);
            if (field.kind == SprotoField::Kind::Boolean)
                out += Value(field);
            else
                AppendBlock(out, Value(field));
            lua_pop(L, 1);
        }
        return out;
    }

    static bool IsShort(int64_t number) { return number == static_cast<int32_t>(number); }
    static void AppendInteger(std::string& out, int64_t number, bool isShort)
    {
        if (isShort)
            AppendLittleEndian(out, static_cast<int32_t>(number));
        else
            AppendLittleEndian(out, number);
    }

    lua_State* const L;
    int depth = 0;
};

/// Decodes structs and pushes them as tables.
class Decoder {
public:
    explicit Decoder(lua_State* L) : L(L) {}

    void Struct(const SprotoType& type, std::string_view bytes)
    {
        if (++depth > kMaxStructDepth || !lua_checkstack(L, 8)) throw Error("the data is nested too deeply");
        ByteReader reader(bytes);
        const size_t count = reader.Plain<uint16_t>();
        ByteReader words(reader.Bytes(count * sizeof(uint16_t)));
        lua_newtable(L);
        for (int tag = 0; !words.AtEnd();) {
            const auto word = words.Plain<uint16_t>();
            if (word & 1) {
                tag += (word + 1) / 2;
                continue;
            }
            const std::string_view data = word == 0 ? Block(reader) : std::string_view();
            const auto field = type.fields.find(tag++);
            if (field == type.fields.end()) continue; // the field is from a newer schema
            lua_pushlstring(L, field->second.name.data(), field->second.name.size());
            if (word)
                SmallNumber(field->second, word / 2 - 1);
            else if (field->second.list)
                List(field->second, data);
            else
                Value(field->second, data);
            lua_rawset(L, -3);
        }
        --depth;
    }

private:
    static std::string_view Block(ByteReader& reader) { return reader.Bytes(reader.Plain<uint32_t>()); }

    void SmallNumber(const SprotoField& field, int number)
    {
        if (field.list || field.kind > SprotoField::Kind::Boolean)
            throw Error("the data of '" + field.name + "' doesn't match its type");
        if (field.kind == SprotoField::Kind::Boolean)
            lua_pushboolean(L, number);
        else
            lua_pushinteger(L, number);
    }

    void Value(const SprotoField& field, std::string_view data)
    {
        switch (field.kind) {
        case SprotoField::Kind::Integer: Integer(data); break;
        case SprotoField::Kind::Boolean: lua_pushboolean(L, ByteReader(data).Plain<uint8_t>()); break;
        case SprotoField::Kind::Text: lua_pushlstring(L, data.data(), data.size()); break;
        case SprotoField::Kind::Struct: Struct(*field.type, data);
        }
    }

    void Integer(std::string_view data)
    {
        ByteReader reader(data);
        Convert<int64_t>::Push(L, data.size() == 4 ? reader.Plain<int32_t>() : reader.Plain<int64_t>());
    }

    void List(const SprotoField& field, std::string_view data)
    {
        lua_newtable(L);
        ByteReader reader(data);
        size_t size = 1; // of each number or boolean; other entries contain their own size
        if (field.kind == SprotoField::Kind::Integer && !reader.AtEnd()) {
            size = reader.Plain<uint8_t>();
            if (size != 4 && size != 8) throw Error("'" + field.name + "' has numbers of the wrong size");
        }
        for (int i = 1; !reader.AtEnd(); ++i) {
            Value(field, field.kind <= SprotoField::Kind::Boolean ? reader.Bytes(size) : Block(reader));
            lua_rawseti(L, -2, i);
        }
    }

    lua_State* const L;
    int depth = 0;
};

// Packed data leaves out zeros. For each group of eight bytes, a mask byte tells which of them aren't 0, and only these
// follow. After the mask 0xff comes the number of further groups that aren't packed, and then all of these groups.

constexpr size_t kGroup = 8;

std::string Pack(std::string bytes)
{
    bytes.resize((bytes.size() + kGroup - 1) / kGroup * kGroup);
    const auto countSet = [&](size_t group) {
        return kGroup - std::count(bytes.begin() + group, bytes.begin() + group + kGroup, '\0');
    };
    std::string out;
    for (size_t at = 0; at < bytes.size();) {
        if (countSet(at) == kGroup) {
            size_t end = at + kGroup;
            // Packing a group that contains only one or two zeros isn't worth ending the run of unpacked groups.
            while (end < bytes.size() && end - at < 256 * kGroup && countSet(end) >= 6)
                end += kGroup;
            out += '\xff';
            out += static_cast<char>((end - at) / kGroup - 1);
            out.append(bytes, at, end - at);
            at = end;
            continue;
        }
        const size_t mask = out.size();
        out += '\0';
        for (size_t i = 0; i < kGroup; ++i, ++at) {
            if (!bytes[at]) continue;
            out[mask] |= static_cast<char>(1 << i);
            out += bytes[at];
        }
    }
    return out;
}

std::string Unpack(std::string_view packed)
{
    std::string out;
    for (ByteReader reader(packed); !reader.AtEnd();) {
        const auto mask = reader.Plain<uint8_t>();
        if (mask == 0xff) {
            out += reader.Bytes((reader.Plain<uint8_t>() + 1) * kGroup);
            continue;
        }
        for (size_t i = 0; i < kGroup; ++i)
            out += mask >> i & 1 ? reader.Plain<char>() : '\0';
    }
    return out;
}

struct Sproto {};

} // namespace

void OpenSproto(State& state)
{
    detail::Machine* machine = &state.GetMachine();
    Class<SprotoSchema>(state, "sproto.Schema")
        .Function("encode",
                  [](const SprotoSchema& schema, const std::string& type, const Table& table) {
                      lua_State* L = table.GetReference().Push();
                      if (!L) throw Error("there is no table to encode");
                      return Encoder(L).Struct(schema.Find(type));
                  })
        .Function("decode", [machine](const SprotoSchema& schema, const std::string& type, std::string_view bytes) {
            Decoder(machine->current).Struct(schema.Find(type), bytes);
            return Table(Reference(machine->current));
        });
    Class<Sproto>(state, "sproto.core")
        .Static("newproto",
                [](const SprotoSchema::Description& types) { return std::make_shared<SprotoSchema>(types); })
        .Static("pack", &Pack)
        .Static("unpack", &Unpack);
}

} // namespace drevan::script
