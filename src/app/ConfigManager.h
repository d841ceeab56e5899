#pragma once

#include "services/Base.h"

#include <memory>
#include <string>

namespace drevan {

struct NotiData;
namespace Config {
class Table;
}

/// Has the worker read the configuration file.
class ConfigManager : public Manager {
public:
    /// ConfigMgr tells when it is done, or failed.
    void LoadAsset();
    std::shared_ptr<Config::Table> GetTable() const;

private:
    void BeginReadBin();
    static void OnThreadCompleted(const NotiData& report);

    std::string path; ///< of the last read
};

} // namespace drevan
