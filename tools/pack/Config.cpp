#include "Pack.h"

#include "data/ConfigBinaryWriter.h"
#include "data/ConfigText.h"
#include "engine/Files.h"

namespace drevan {

namespace {

const ContentKind tables("tables", [](Packing& packing) {
    const auto table = Config::ReadTextTables(packing.content / "tables");
    return table && engine::WriteFile(packing.output / "config" / "configdata.bin", Config::WriteConfigFile(*table));
});

} // namespace

} // namespace drevan
