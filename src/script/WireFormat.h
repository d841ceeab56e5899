#pragma once

#include "engine/LittleEndian.h"
#include "script/Class.h"

namespace drevan::script {

/// Reads binary data that a script has received. Missing bytes cause an error in the script.
class ByteReader {
public:
    explicit ByteReader(std::string_view bytes) : rest(bytes) {}

    bool AtEnd() const { return rest.empty(); }
    std::string_view Bytes(uint64_t count)
    {
        if (count > rest.size()) throw Error("the data is incomplete");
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

/// Reads the value on top of the stack. `field` is the field of a message that the value is for; errors name it.
template <class T>
T ReadTop(lua_State* L, const std::string& field)
{
    T value{};
    if (!Convert<T>::Read(L, lua_gettop(L), value)) throw Error("'" + field + "' isn't a " + Convert<T>::Name(L));
    return value;
}

} // namespace drevan::script
