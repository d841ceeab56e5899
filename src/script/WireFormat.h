#pragma once

#include "engine/LittleEndian.h"
#include "script/Class.h"

namespace drevan::script {

/// Reads the bytes that a script got from somewhere. What isn't there is an error of the script.
class ByteReader {
public:
    explicit ByteReader(std::string_view bytes) : rest(bytes) {}

    bool AtEnd() const { return rest.empty(); }
    std::string_view Bytes(uint64_t count)
    {
        if (count > rest.size()) throw Error("the data is cut");
        const std::string_view bytes = rest.substr(0, count);
        rest.remove_prefix(count);
        return bytes;
    }
    template <class T>
    T Plain()
    {
        return engine::ReadLittleEndian<T>(Bytes(sizeof(T)).data());
    }

private:
    std::string_view rest;
};

using engine::AppendLittleEndian;

/// The value on top of the stack, which belongs to the named field of a message.
template <class T>
T ReadTop(lua_State* L, const std::string& field)
{
    T value{};
    if (!Convert<T>::Read(L, lua_gettop(L), value)) throw Error("'" + field + "' is no " + Convert<T>::Name(L));
    return value;
}

} // namespace drevan::script
