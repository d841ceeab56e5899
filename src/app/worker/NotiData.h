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

/// Names of the worker's jobs and reports.
struct NotiConst {
    static constexpr const char* UPDATE_EXTRACT = "UpdateExtract";              ///< only reports an "UpdateDownload"
    static constexpr const char* UPDATE_DOWNLOAD = "UpdateDownload";            ///< downloads a file
    static constexpr const char* UPDATE_DOWNLOAD_Speed = "UpdateDownloadSpeed"; ///< reports how that download proceeds
    static constexpr const char* UPDATE_FileSize = "UpdateFileSize";            ///< adds up the sizes of web files
    static constexpr const char* READ_CONFIG_BIN = "ReadConfigBin";             ///< reads the configuration tables
    static constexpr const char* Un_Zip = "Un_Zip";                             ///< unpacks an archive
    static constexpr const char* Down_Zip = "Down_Zip";                         ///< downloads into the data folder
    static constexpr const char* JOB_FAILED = "JobFailed";                      ///< any job but READ_CONFIG_BIN failed
};

/// A job for the worker.
struct ThreadJob {
    std::string key{};
    std::string url{};            ///< a web address, several separated by "|", or a file
    std::string path{};           ///< where to write the result
    int index = 0;                ///< returned in the reports
    int64_t maxBytes = INT64_MAX; ///< a longer download fails
    std::shared_ptr<UnzipObserver> unzipObserver{};
};

/// A report of the worker.
struct NotiData {
    std::string key{};
    std::string path{};
    float amountKB = 0;     ///< downloaded so far or, for "UpdateFileSize", the sum of all sizes
    float secondSizeKB = 0; ///< size of the file at the second address
    float speedKBps = 0;
    std::shared_ptr<Config::Table> table{};
    int index = 0;
    std::string problem{};       ///< why the job failed
    std::stop_token cancelled{}; ///< gets a stop request if the reported download is cancelled
};

using NotiCallback = std::function<void(const NotiData&)>;

} // namespace drevan
