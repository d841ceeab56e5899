#include "script/Machine.h"
#include "script/Modules.h"
#include "script/State.h"
#include "script/WireFormat.h"

namespace drevan::script {

namespace {

constexpr int kMaxDepth = 100; ///< levels of nested messages

/// The types of fields, with their numbers in a descriptor.
enum class Type {
    Double = 1,
    Float,
    Int64,
    UInt64,
    Int32,
    Fixed64,
    Fixed32,
    Bool,
    String,
    Group,
    Message,
    Bytes,
    UInt32,
    Enum,
    SFixed32,
    SFixed64,
    SInt32,
    SInt64
};
enum class Wire { Varint = 0, Eight = 1, Bytes = 2, Four = 5 };

Wire WireOf(Type type)
{
    switch (type) {
    case Type::Double:
    case Type::Fixed64:
    case Type::SFixed64: return Wire::Eight;
    case Type::Float:
    case Type::Fixed32:
    case Type::SFixed32: return Wire::Four;
    case Type::String:
    case Type::Message:
    case Type::Bytes: return Wire::Bytes;
    default: return Wire::Varint;
    }
}

struct Field {
    std::string name;
    Type type = Type::Int32;
    bool repeated = false;
    bool packed = false;
    std::string message; ///< the full name of the message type, if it is one
};
using Message = std::map<uint32_t, Field>; ///< fields by number
using Schema = std::map<std::string, Message, std::less<>>;

uint64_t ReadVarint(ByteReader& reader)
{
    uint64_t value = 0;
    for (int shift = 0; shift < 64; shift += 7) {
        const auto byte = reader.Plain<uint8_t>();
        value |= uint64_t(byte & 0x7f) << shift;
        if (byte < 0x80) return value;
    }
    throw Error("a number has too many bytes");
}

void AppendVarint(std::string& out, uint64_t value)
{
    for (; value >= 0x80; value >>= 7)
        out += static_cast<char>(value | 0x80);
    out += static_cast<char>(value);
}

void AppendBytes(std::string& out, std::string_view bytes)
{
    AppendVarint(out, bytes.size());
    out += bytes;
}

/// Encodes small negative numbers as small positive ones, which take fewer bytes.
uint64_t ZigZag(int64_t value) { return uint64_t(value) << 1 ^ uint64_t(value >> 63); }
int64_t UnZigZag(uint64_t value) { return int64_t(value >> 1 ^ (~(value & 1) + 1)); }

struct Tag {
    uint32_t number;
    Wire wire;
};
Tag ReadTag(ByteReader& reader)
{
    const uint64_t tag = ReadVarint(reader);
    return {static_cast<uint32_t>(tag >> 3), static_cast<Wire>(tag & 7)};
}

void Skip(ByteReader& reader, Wire wire)
{
    switch (wire) {
    case Wire::Varint: ReadVarint(reader); return;
    case Wire::Eight: reader.Bytes(8); return;
    case Wire::Bytes: reader.Bytes(ReadVarint(reader)); return;
    case Wire::Four: reader.Bytes(4); return;
    }
    throw Error("the data contains a field of an unknown type");
}

/// Reads a schema from a FileDescriptorSet, which schema compilers write. The field numbers below are those of
/// descriptor.proto.
class SchemaReader {
public:
    explicit SchemaReader(Schema& schema) : schema(schema) {}

    void ReadFiles(std::string_view set)
    {
        Read(set, [&](uint32_t number, std::string_view file, uint64_t) {
            if (number == 1) ReadFile(file);
        });
    }

private:
    /// Calls visit(number, bytes, varint) for each field.
    template <class Visit>
    static void Read(std::string_view message, const Visit& visit)
    {
        for (ByteReader reader(message); !reader.AtEnd();) {
            const Tag tag = ReadTag(reader);
            if (tag.wire == Wire::Bytes)
                visit(tag.number, reader.Bytes(ReadVarint(reader)), 0);
            else if (tag.wire == Wire::Varint)
                visit(tag.number, {}, ReadVarint(reader));
            else
                Skip(reader, tag.wire);
        }
    }

    void ReadFile(std::string_view file)
    {
        std::string package;
        packs = false;
        Read(file, [&](uint32_t number, std::string_view bytes, uint64_t) {
            if (number == 2) package = "." + std::string(bytes);
            if (number == 12) packs = bytes == "proto3";
        });
        Read(file, [&](uint32_t number, std::string_view bytes, uint64_t) {
            if (number == 4) ReadMessage(package, bytes, 0);
        });
    }

    void ReadMessage(const std::string& outer, std::string_view description, int depth)
    {
        if (depth > kMaxDepth) throw Error("the schema is nested too deeply");
        std::string name;
        Message message;
        Read(description, [&](uint32_t number, std::string_view bytes, uint64_t) {
            if (number == 1) name = outer + "." + std::string(bytes);
            if (number == 2) ReadField(message, bytes);
        });
        Read(description, [&](uint32_t number, std::string_view bytes, uint64_t) {
            if (number == 3) ReadMessage(name, bytes, depth + 1);
        });
        schema[name] = std::move(message);
    }

    void ReadField(Message& message, std::string_view description)
    {
        Field field;
        uint32_t fieldNumber = 0;
        std::optional<bool> packed;
        Read(description, [&](uint32_t number, std::string_view bytes, uint64_t value) {
            if (number == 1) field.name = bytes;
            if (number == 3) fieldNumber = static_cast<uint32_t>(value);
            if (number == 4) field.repeated = value == 3; // LABEL_REPEATED
            if (number == 5) field.type = static_cast<Type>(value);
            if (number == 6) field.message = bytes;
            if (number == 8)
                Read(bytes, [&](uint32_t option, std::string_view, uint64_t set) {
                    if (option == 2) packed = set != 0;
                });
        });
        field.packed = field.repeated && WireOf(field.type) != Wire::Bytes && packed.value_or(packs);
        message[fieldNumber] = std::move(field);
    }

    Schema& schema;
    bool packs = false; ///< lists of numbers are packed unless their field says otherwise
};

/// Converts tables to messages and back. Works on the interpreter's stack.
class Translator {
public:
    Translator(const Schema& schema, lua_State* L) : schema(schema), L(L) {}

    const Message& Find(std::string_view name) const
    {
        const auto message = schema.find(name);
        if (message == schema.end()) throw Error("there is no message type " + std::string(name.substr(1)));
        return message->second;
    }

    /// Encodes the table on top of the stack as a message.
    std::string Encode(const Message& message)
    {
        CheckDepth();
        std::string out;
        for (const auto& [number, field] : message) {
            lua_pushlstring(L, field.name.data(), field.name.size());
            lua_rawget(L, -2);
            if (!lua_isnil(L, -1)) EncodeField(out, number, field);
            lua_pop(L, 1);
        }
        --depth;
        return out;
    }

    /// Decodes a message and pushes it as a table.
    void Decode(const Message& message, std::string_view bytes)
    {
        CheckDepth();
        lua_newtable(L);
        for (ByteReader reader(bytes); !reader.AtEnd();) {
            const Tag tag = ReadTag(reader);
            const auto field = message.find(tag.number);
            if (field == message.end())
                Skip(reader, tag.wire);
            else
                DecodeField(reader, tag.wire, field->second);
        }
        --depth;
    }

private:
    void CheckDepth()
    {
        if (++depth > kMaxDepth || !lua_checkstack(L, 8)) throw Error("the message is nested too deeply");
    }

    void EncodeField(std::string& out, uint32_t number, const Field& field)
    {
        const auto appendTag = [&](Wire wire) { AppendVarint(out, uint64_t(number) << 3 | static_cast<int>(wire)); };
        if (!field.repeated) {
            appendTag(WireOf(field.type));
            EncodeValue(out, field);
            return;
        }
        if (!lua_istable(L, -1)) throw Error("'" + field.name + "' isn't a list");
        std::string packed;
        for (int i = 1, count = static_cast<int>(lua_objlen(L, -1)); i <= count; ++i) {
            lua_rawgeti(L, -1, i);
            if (!field.packed) appendTag(WireOf(field.type));
            EncodeValue(field.packed ? packed : out, field);
            lua_pop(L, 1);
        }
        if (packed.empty()) return;
        appendTag(Wire::Bytes);
        AppendBytes(out, packed);
    }

    void EncodeValue(std::string& out, const Field& field)
    {
        switch (field.type) {
        case Type::Double: AppendLittleEndian(out, ReadTop<double>(L, field.name)); break;
        case Type::Float: AppendLittleEndian(out, ReadTop<float>(L, field.name)); break;
        case Type::Int64: AppendVarint(out, ReadTop<int64_t>(L, field.name)); break;
        case Type::UInt64: AppendVarint(out, ReadTop<uint64_t>(L, field.name)); break;
        case Type::Enum:
        case Type::Int32: AppendVarint(out, int64_t(ReadTop<int32_t>(L, field.name))); break;
        case Type::UInt32: AppendVarint(out, ReadTop<uint32_t>(L, field.name)); break;
        case Type::SInt32: AppendVarint(out, ZigZag(ReadTop<int32_t>(L, field.name))); break;
        case Type::SInt64: AppendVarint(out, ZigZag(ReadTop<int64_t>(L, field.name))); break;
        case Type::Fixed64: AppendLittleEndian(out, ReadTop<uint64_t>(L, field.name)); break;
        case Type::Fixed32: AppendLittleEndian(out, ReadTop<uint32_t>(L, field.name)); break;
        case Type::SFixed32: AppendLittleEndian(out, ReadTop<int32_t>(L, field.name)); break;
        case Type::SFixed64: AppendLittleEndian(out, ReadTop<int64_t>(L, field.name)); break;
        case Type::Bool: AppendVarint(out, ReadTop<bool>(L, field.name)); break;
        case Type::String:
        case Type::Bytes: AppendBytes(out, ReadTop<std::string_view>(L, field.name)); break;
        case Type::Message:
            if (!lua_istable(L, -1)) throw Error("'" + field.name + "' isn't a table");
            AppendBytes(out, Encode(Find(field.message)));
            break;
        default: throw Error("'" + field.name + "' has a type that isn't supported");
        }
    }

    void DecodeField(ByteReader& reader, Wire wire, const Field& field)
    {
        lua_pushlstring(L, field.name.data(), field.name.size());
        if (!field.repeated) {
            DecodeValue(reader, wire, field);
            lua_rawset(L, -3);
            return;
        }
        lua_pushvalue(L, -1);
        lua_rawget(L, -3);
        if (lua_isnil(L, -1)) {
            lua_pop(L, 1);
            lua_newtable(L);
        }
        int count = static_cast<int>(lua_objlen(L, -1));
        const auto add = [&](ByteReader& from, Wire as) {
            DecodeValue(from, as, field);
            lua_rawseti(L, -2, ++count);
        };
        // Lists of numbers may be packed or not, regardless of the schema.
        if (wire == Wire::Bytes && WireOf(field.type) != Wire::Bytes)
            for (ByteReader packed(reader.Bytes(ReadVarint(reader))); !packed.AtEnd();)
                add(packed, WireOf(field.type));
        else
            add(reader, wire);
        lua_rawset(L, -3);
    }

    void DecodeValue(ByteReader& reader, Wire wire, const Field& field)
    {
        if (wire != WireOf(field.type)) throw Error("the data of '" + field.name + "' doesn't match its type");
        switch (field.type) {
        case Type::Double: Put(reader.Plain<double>()); break;
        case Type::Float: Put(reader.Plain<float>()); break;
        case Type::Int64: Put(static_cast<int64_t>(ReadVarint(reader))); break;
        case Type::UInt64: Put(ReadVarint(reader)); break;
        case Type::Enum:
        case Type::Int32: Put(static_cast<int32_t>(ReadVarint(reader))); break;
        case Type::UInt32: Put(static_cast<uint32_t>(ReadVarint(reader))); break;
        case Type::SInt32:
        case Type::SInt64: Put(UnZigZag(ReadVarint(reader))); break;
        case Type::Fixed64: Put(reader.Plain<uint64_t>()); break;
        case Type::Fixed32: Put(reader.Plain<uint32_t>()); break;
        case Type::SFixed32: Put(reader.Plain<int32_t>()); break;
        case Type::SFixed64: Put(reader.Plain<int64_t>()); break;
        case Type::Bool: Put(ReadVarint(reader) != 0); break;
        case Type::String:
        case Type::Bytes: Put(reader.Bytes(ReadVarint(reader))); break;
        case Type::Message: Decode(Find(field.message), reader.Bytes(ReadVarint(reader))); break;
        default: throw Error("'" + field.name + "' has a type that isn't supported");
        }
    }

    template <class T>
    void Put(T value)
    {
        Convert<T>::Push(L, value);
    }

    const Schema& schema;
    lua_State* const L;
    int depth = 0;
};

struct Protobuf {};

} // namespace

void OpenProtobuf(State& state)
{
    detail::Machine& machine = state.GetMachine();
    const auto schema = std::make_shared<Schema>();
    machine.functionData.push_back(schema);

    struct Context {
        detail::Machine* machine;
        Schema* schema;
    } const context{&machine, schema.get()};
    Class<Protobuf>(state, "pb")
        .Static("load",
                [context](std::string_view descriptors) { SchemaReader(*context.schema).ReadFiles(descriptors); })
        .Static("encode",
                [context](const std::string& type, const Table& message) {
                    lua_State* L = message.GetReference().Push();
                    if (!L) throw Error("there is no message");
                    Translator translator(*context.schema, L);
                    return translator.Encode(translator.Find("." + type));
                })
        .Static("decode", [context](const std::string& type, std::string_view bytes) {
            lua_State* L = context.machine->current;
            Translator translator(*context.schema, L);
            translator.Decode(translator.Find("." + type), bytes);
            return Table(Reference(L));
        });
}

} // namespace drevan::script
