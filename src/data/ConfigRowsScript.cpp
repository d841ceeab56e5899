/*
 * Makes the row structs available to scripts. Each table in the schema list expands to one class
 * registration, and its fields become `.Field` calls chained to the constructor.
 */
#include "data/ConfigRows.h"
#include "script/Class.h"

namespace drevan {

void RegisterConfigRows(script::State& state)
{
#define TABLE(name, ...)                                                                                               \
    {                                                                                                                  \
        using Row = Config::name##Define;                                                                              \
        script::Class<Row>(state, "Config." #name "Define").Constructor<>() __VA_ARGS__;                               \
    }
// Works only inside TABLE, whose block declares `Row`. The other field macros forward here because
// `Field` gets the member pointer, which carries the type.
#define INT(name) .Field(#name, &Row::name)
#define INT_FROM(name, value) INT(name)
#define FLOAT(name) INT(name)
#define BOOL(name) INT(name)
#define TEXT(name) INT(name)
#define INTS(name) INT(name)
#define TEXTS(name) INT(name)
#include "data/ConfigSchema.inc"
}

} // namespace drevan
