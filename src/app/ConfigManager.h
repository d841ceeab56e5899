#pragma once

#include "services/Base.h"

#include <memory>
#include <string>

namespace drevan {

struct NotiData;
namespace Config {
class Table;
}

/// Loads the configuration file on the worker thread.
class ConfigManager : public Manager {
public:
    /// Starts loading; ConfigMgr says when that is done or has failed.
    void LoadAsset();
    std::shared_ptr<Config::Table> GetTable() const;

private:
    void BeginReadBin();
    static void OnThreadCompleted(const NotiData& report);

    std::string path; ///< the file that was read last
};

} // namespace drevan
