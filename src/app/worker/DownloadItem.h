#pragma once

#include "engine/Routine.h"
#include "services/WebRequest.h"

#include <atomic>
#include <filesystem>
#include <fstream>

namespace drevan {

/// A file on its way from a server to its place. One thread carries the transfer out, another may watch it and finish
/// it.
class DownloadItem {
public:
    using Callback = std::function<void()>;

    /// The file goes into that folder, under the name that it has in the address.
    DownloadItem(std::string url, const std::filesystem::path& folder);
    virtual ~DownloadItem() = default;

    /// Fetches the file on this thread. Returns what went wrong. `callback` is called when the file is in its place.
    virtual std::string StartDownload(std::stop_token stop, Callback callback) = 0;
    /// The share that is there, from 0 to 1; 0 while the whole isn't known.
    virtual float GetProcess() const = 0;
    virtual int64_t GetCurrentLength() const = 0;
    virtual int64_t GetLength() const = 0;
    virtual float GetSpeed() const = 0; ///< in KB a second
    /// Puts the file in its place once all of it has arrived; does nothing before.
    virtual void FinishDownLoad() = 0;

    bool IsStartDownload() const { return m_isStartDownload; }
    bool IsFinished() const { return DownloadItemFinish; }

protected:
    const std::string m_srcUrl;
    std::filesystem::path m_saveFilePath;
    std::atomic<bool> m_isStartDownload = false;
    std::atomic<bool> DownloadItemFinish = false;
};

/// Downloads over HTTP. What has arrived waits in a ".temp" file, so that the next try goes on where this one ended,
/// unless the server has another file by then.
class HttpDownloadItem : public DownloadItem {
public:
    HttpDownloadItem(std::string url, const std::filesystem::path& folder);

    std::string StartDownload(std::stop_token stop, Callback callback) override;
    float GetProcess() const override;
    int64_t GetCurrentLength() const override { return m_currentLength; }
    int64_t GetLength() const override { return m_fileLength; }
    float GetSpeed() const override { return m_speed; }
    void FinishDownLoad() override;

    /// The whole in one, for a component to run: ends when the file is in its place, or with an exception.
    engine::Routine Download(Callback callback);

    std::chrono::milliseconds patience = WebRequest().patience;

private:
    std::string FetchRest(std::stop_token stop);
    /// By which the file on the server is known again.
    static std::string Origin(int64_t length, const std::string& tag);
    bool OnHead(const WebHead& head);
    bool OnBody(std::string_view bytes);
    void OpenTemp(std::ios::openmode mode);
    std::string PutInPlace() const;

    /// A shorter file can't be what was asked for.
    static constexpr int64_t kShortest = 11;

    std::filesystem::path m_tempSaveFilePath;
    std::string originFile; ///< keeps the origin of what is in the ".temp" file
    std::string origin;
    std::ofstream fileStream;
    Callback callback;
    std::chrono::steady_clock::time_point startTime;
    int64_t loadLength = 0; ///< received by this transfer
    bool startOver = false;

    std::atomic<int64_t> m_fileLength = 0;
    std::atomic<int64_t> m_currentLength = 0;
    std::atomic<float> m_speed = 0;
    std::atomic<bool> arrived = false;
};

} // namespace drevan
