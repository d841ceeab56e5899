/*
 * Writes the tables that the packing has already loaded as the binary file config/configdata.bin.
 */
#include "Pack.h"

#include "data/ConfigBinaryWriter.h"
#include "engine/Files.h"

namespace drevan {

namespace {

const ContentKind tables("tables", [](Packing& packing) {
    return engine::WriteFile(packing.output / "config" / "configdata.bin", Config::WriteConfigFile(packing.tables));
});

} // namespace

} // namespace drevan
