#pragma once

#include "data/ConfigTable.h"

#include <atomic>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace drevan {

/// Holds the configuration in use, and reads the XML files that come with it. The worker thread delivers a table, the
/// main thread waits for it; the rest is for the main thread.
class ConfigMgr {
public:
    static ConfigMgr& Instance();

    /// A table is there.
    bool Initdone() const { return initDone.load(std::memory_order_acquire); }
    /// The last read failed; an earlier table may still be there. Clear before the next try.
    bool Failed() const { return failed; }
    /// The table in use; one without rows as long as none was read. Any thread may ask; keep the pointer for as long as
    /// you keep rows.
    std::shared_ptr<Config::Table> Table() const { return configTable; }

    /// Takes the result of a read: a table, or none when it failed.
    void ReadBinDone(std::shared_ptr<Config::Table> table);

    /// The text of a file in the package of XML files, or nothing when there is none.
    std::optional<std::string> LoadConfigXML(std::string_view name);
    void UnLoadConfigXML();

    /// Forgets everything, before it is read anew.
    void Clear();

    /// Puts in what a configuration text can't hold as such: a line feed for each "^", a comma for each "*".
    static std::string NewLineHandle(std::string text);

private:
    std::atomic<bool> initDone = false;
    std::atomic<bool> failed = false;
    std::atomic<std::shared_ptr<Config::Table>> configTable = std::make_shared<Config::Table>();
    bool hasXMLPackage = false;
};

} // namespace drevan
