#pragma once

#include "app/worker/NotiData.h"
#include "services/Base.h"

#include <chrono>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

namespace drevan {

class DownloadItem;

/// The background worker: reads, downloads and unpacks files, one job after the other.
class ThreadManager : public Manager {
public:
    ThreadManager();

    /// Adds a job to the end of the queue. From now on `callback` gets all reports, including those on earlier jobs. It
    /// is called on a thread of the worker.
    void AddEvent(ThreadJob job, NotiCallback callback);

    /// Cancels the running "UpdateDownload", which sends no more reports afterwards. Must not be called by a callback.
    void DisposeDownLoadClient();

    /// The download of the latest "Down_Zip" job, or null.
    std::shared_ptr<DownloadItem> Item() const;
    void SetItem(std::shared_ptr<DownloadItem> item);

    /// Returns whether to trust a server's certificate. `sslPolicyErrors` is a sum of 1 (no certificate), 2 (wrong
    /// name) and 4 (problems in the certificate chain). The only acceptable problem is an unknown revocation status
    /// (64).
    static bool MyRemoteCertificateValidationCallback(const std::vector<int>& chainProblems, int sslPolicyErrors);

    /// How long a server may stay silent before a download fails.
    std::chrono::milliseconds idleTimeout{30000};

protected:
    void OnDestroy() override;

private:
    void Work(const std::stop_token& stop);
    void Run(const ThreadJob& job, const std::stop_token& stop);
    void StartDownload(const ThreadJob& job);
    void Download(const ThreadJob& job, const std::stop_token& stop);
    void SumSizes(const ThreadJob& job, const std::stop_token& stop);
    void Unzip(const ThreadJob& job, const std::stop_token& stop);
    void DownloadZip(const ThreadJob& job, const std::stop_token& stop);

    void Report(const NotiData& report);
    void Fail(const ThreadJob& job, const std::string& problem, const std::stop_token& stop);

    mutable std::mutex mutex; ///< guards the fields up to m_item; never held while a job or a callback runs
    std::condition_variable_any added;
    std::deque<ThreadJob> jobs;
    NotiCallback func; ///< the newest callback
    std::shared_ptr<DownloadItem> m_item;

    std::mutex downloadMutex;      ///< held while a download is started or cancelled
    std::stop_source cancelSource; ///< invalidates the reports on a cancelled download that are still to be handled
    std::jthread download;         ///< runs beside the jobs
    std::jthread thread;
};

} // namespace drevan
