#pragma once

#include "data/ConfigText.h"
#include "Folders.h"

#include <memory>

namespace drevan {

/// Reads the demonstration tables.
inline std::shared_ptr<Config::Table> DemoTables()
{
    return Config::ReadTextTables(DREVAN_SOURCE_DIR "/content/tables");
}

} // namespace drevan
