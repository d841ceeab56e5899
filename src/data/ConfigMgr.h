#pragma once

#include "data/ConfigTable.h"

#include <atomic>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace drevan {

/// Holds the configuration in use and reads the XML files that come with it. A worker thread delivers the configuration
/// through ReadBinDone while the main thread waits. Any thread may call Table; everything else is for the main thread.
class ConfigMgr {
public:
    static ConfigMgr& Instance();

    /// True as soon as a configuration has been loaded.
    bool Initdone() const { return initDone.load(std::memory_order_acquire); }
    /// True if the last load failed; an earlier configuration may still be in use. Call Clear before trying again.
    bool Failed() const { return failed; }
    /// Returns the configuration in use, or one without rows if none has been loaded. Keep the pointer for as long as
    /// you keep rows.
    std::shared_ptr<Config::Table> Table() const { return configTable; }

    /// Takes over a loaded configuration, or null if loading failed.
    void ReadBinDone(std::shared_ptr<Config::Table> table);

    /// Returns the content of a file in the package of XML files, or nothing if there is no such file.
    std::optional<std::string> LoadConfigXML(std::string_view name);
    void UnLoadConfigXML();

    /// Discards everything, so that it can be loaded again.
    void Clear();

    /// Replaces the placeholders in a configuration text: "^" with a line feed and "*" with a comma.
    static std::string NewLineHandle(std::string text);

private:
    std::atomic<bool> initDone = false;
    std::atomic<bool> failed = false;
    std::atomic<std::shared_ptr<Config::Table>> configTable = std::make_shared<Config::Table>();
    bool hasXMLPackage = false;
};

} // namespace drevan
