#pragma once

#include "engine/Routine.h"
#include "services/WebRequest.h"

#include <atomic>
#include <filesystem>
#include <fstream>

namespace drevan {

/// The download of a file. One thread carries out the transfer; another may follow its progress and move the file to
/// its place in the end.
class DownloadItem {
public:
    using Callback = std::function<void()>;

    /// Saves the file in `folder`, under the name that it has in the address.
    DownloadItem(std::string url, const std::filesystem::path& folder);
    virtual ~DownloadItem() = default;

    /// Downloads the file on the calling thread. Returns what went wrong, or an empty text. FinishDownLoad runs
    /// `callback`.
    virtual std::string StartDownload(std::stop_token stop, Callback callback) = 0;
    /// The progress from 0 to 1; 0 while the length of the file is unknown.
    virtual float GetProcess() const = 0;
    virtual int64_t GetCurrentLength() const = 0;
    virtual int64_t GetLength() const = 0;
    virtual float GetSpeed() const = 0; ///< in KB/s
    /// Moves the file to its place. Does nothing before the download is complete. Throws if there is a file already, as
    /// in a second call.
    virtual void FinishDownLoad() = 0;

    bool IsStartDownload() const { return m_isStartDownload; }
    bool IsFinished() const { return DownloadItemFinish; }

protected:
    const std::string m_srcUrl;
    std::filesystem::path m_saveFilePath;
    std::atomic<bool> m_isStartDownload = false;
    std::atomic<bool> DownloadItemFinish = false;
};

/// Downloads over HTTP. An interrupted download is kept in a ".temp" file, and the next attempt resumes it unless the
/// file on the server has changed.
class HttpDownloadItem : public DownloadItem {
public:
    HttpDownloadItem(std::string url, const std::filesystem::path& folder);

    std::string StartDownload(std::stop_token stop, Callback callback) override;
    float GetProcess() const override;
    int64_t GetCurrentLength() const override { return m_currentLength; }
    int64_t GetLength() const override { return m_fileLength; }
    float GetSpeed() const override { return m_speed; }
    void FinishDownLoad() override;

    /// Downloads the file and moves it to its place, as a routine for the main thread. Throws if that fails.
    engine::Routine Download(Callback callback);

    std::chrono::milliseconds idleTimeout = WebRequest().idleTimeout;

private:
    std::string FetchRest(std::stop_token stop);
    /// Returns the text for `origin`, which differs if the file on the server has changed.
    static std::string Origin(int64_t length, const std::string& tag);
    bool OnHead(const WebHead& head);
    bool OnBody(std::string_view bytes);
    void OpenTemp(std::ios::openmode mode);
    std::string PutInPlace() const;

    /// In bytes. FinishDownLoad ignores shorter files, as they can't be what was asked for.
    static constexpr int64_t kShortest = 11;

    std::filesystem::path m_tempSaveFilePath;
    std::string originFile; ///< keeps `origin` beside the ".temp" file
    std::string origin;     ///< length and ETag of the server's file when the ".temp" file was begun
    std::ofstream fileStream;
    Callback callback;
    std::chrono::steady_clock::time_point startTime;
    int64_t loadLength = 0; ///< bytes received by this transfer
    bool startOver = false;

    std::atomic<int64_t> m_fileLength = 0;
    std::atomic<int64_t> m_currentLength = 0;
    std::atomic<float> m_speed = 0;
    std::atomic<bool> arrived = false;
};

} // namespace drevan
