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

    /// Puts the job at the end of the queue. From now on this callback gets all reports, also those on older jobs. It
    /// runs on a thread of the worker.
    void AddEvent(ThreadJob job, NotiCallback callback);

    /// Gives up the "UpdateDownload" that runs; no report on it comes any more. Not for callbacks.
    void DisposeDownLoadClient();

    /// The item of the latest "Down_Zip", or null.
    std::shared_ptr<DownloadItem> Item() const;
    void SetItem(std::shared_ptr<DownloadItem> item);

    /// Whether to trust a server's certificate. The errors are a sum: 1 there is none, 2 it is for another name, 4 the
    /// chain of those who vouch for it has problems. Of those problems only an unknown revocation (64) is excused.
    static bool MyRemoteCertificateValidationCallback(const std::vector<int>& chainProblems, int sslPolicyErrors);

    /// How long a server may send nothing.
    std::chrono::milliseconds patience{30000};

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

    mutable std::mutex mutex; ///< guards what follows; never held while a job or a callback runs
    std::condition_variable_any added;
    std::deque<ThreadJob> jobs;
    NotiCallback func;
    std::shared_ptr<DownloadItem> m_item;

    std::mutex downloadMutex; ///< held while a download begins or ends
    std::stop_source givenUp; ///< tells those who have reports on the download but haven't read them yet
    std::jthread download;    ///< goes on beside the jobs
    std::jthread thread;
};

} // namespace drevan
