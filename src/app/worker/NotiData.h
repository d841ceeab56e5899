#pragma once

#include <functional>
#include <memory>
#include <stop_token>
#include <string>

namespace drevan {

class UnzipObserver;
namespace Config {
class Table;
}

/// The names of the worker's jobs and reports.
struct NotiConst {
    static constexpr const char* UPDATE_EXTRACT = "UpdateExtract";
    static constexpr const char* UPDATE_DOWNLOAD = "UpdateDownload";
    static constexpr const char* UPDATE_DOWNLOAD_Speed = "UpdateDownloadSpeed";
    static constexpr const char* UPDATE_FileSize = "UpdateFileSize";
    static constexpr const char* READ_CONFIG_BIN = "ReadConfigBin";
    static constexpr const char* Un_Zip = "Un_Zip";
    static constexpr const char* Down_Zip = "Down_Zip";
    static constexpr const char* JOB_FAILED = "JobFailed"; ///< the report of a job that has no better one
};

/// Something for the worker to do.
struct ThreadJob {
    std::string key{};
    std::string url{};             ///< an address, several with "|" between them, or a file
    std::string path{};            ///< where the result goes
    int index = 0;                 ///< comes back with the result
    int64_t mostBytes = INT64_MAX; ///< a longer download is cut off
    std::shared_ptr<UnzipObserver> unzipObserver{};
};

/// What the worker reports.
struct NotiData {
    std::string key{};
    std::string path{};
    float amountKB = 0;
    float secondSizeKB = 0; ///< of the second address
    float speedKBps = 0;
    std::shared_ptr<Config::Table> table{};
    int index = 0;
    std::string problem{};      ///< why the job failed
    std::stop_token unwanted{}; ///< has a stop once the download is given up that it reports on
};

using NotiCallback = std::function<void(const NotiData&)>;

} // namespace drevan
