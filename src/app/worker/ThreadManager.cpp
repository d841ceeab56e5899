#include "app/worker/ThreadManager.h"

#include "app/worker/DownloadItem.h"
#include "app/worker/ZipUtility.h"
#include "data/AppConst.h"
#include "data/ConfigMgr.h"
#include "data/ConfigTable.h"
#include "engine/FileWriter.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include "services/Util.h"

#include <algorithm>

namespace drevan {

ThreadManager* Base::ThreadManager() const { return facade().GetManager<drevan::ThreadManager>("ThreadManager"); }

namespace {
constexpr float kKB = 1024;
}

ThreadManager::ThreadManager() : thread([this](const std::stop_token& stop) { Work(stop); }) {}

void ThreadManager::AddEvent(ThreadJob job, NotiCallback callback)
{
    const std::lock_guard lock(mutex);
    func = std::move(callback);
    jobs.push_back(std::move(job));
    added.notify_one();
}

void ThreadManager::DisposeDownLoadClient()
{
    const std::lock_guard lock(downloadMutex);
    cancelSource.request_stop();
    download = {}; // stops the thread and waits for its end
}

std::shared_ptr<DownloadItem> ThreadManager::Item() const
{
    const std::lock_guard lock(mutex);
    return m_item;
}

void ThreadManager::SetItem(std::shared_ptr<DownloadItem> item)
{
    const std::lock_guard lock(mutex);
    m_item = std::move(item);
}

bool ThreadManager::MyRemoteCertificateValidationCallback(const std::vector<int>& chainProblems, int sslPolicyErrors)
{
    constexpr int kChainErrors = 4;
    constexpr int kRevocationUnknown = 64;
    if (sslPolicyErrors == 0) return true;
    return sslPolicyErrors == kChainErrors && !chainProblems.empty() &&
           std::ranges::all_of(chainProblems, [](int problem) { return problem == kRevocationUnknown; });
}

void ThreadManager::OnDestroy()
{
    thread = {};
    DisposeDownLoadClient();
}

void ThreadManager::Work(const std::stop_token& stop)
{
    while (true) {
        std::unique_lock lock(mutex);
        added.wait(lock, stop, [this] { return !jobs.empty(); });
        if (stop.stop_requested()) return;
        const ThreadJob job = std::move(jobs.front());
        jobs.pop_front();
        lock.unlock();
        try {
            Run(job, stop);
        } catch (const std::exception& error) {
            Fail(job, error.what(), stop);
        }
    }
}

void ThreadManager::Run(const ThreadJob& job, const std::stop_token& stop)
{
    if (job.key == NotiConst::UPDATE_EXTRACT) // only gets an answer; PackagedFiles copies the files
        Report({.key = NotiConst::UPDATE_DOWNLOAD});
    else if (job.key == NotiConst::UPDATE_DOWNLOAD)
        StartDownload(job);
    else if (job.key == NotiConst::UPDATE_FileSize)
        SumSizes(job, stop);
    else if (job.key == NotiConst::READ_CONFIG_BIN)
        Report({.key = job.key, .table = Config::Table::Load(job.url)});
    else if (job.key == NotiConst::Un_Zip)
        Unzip(job, stop);
    else if (job.key == NotiConst::Down_Zip)
        DownloadZip(job, stop);
}

void ThreadManager::StartDownload(const ThreadJob& job)
{
    const std::lock_guard lock(downloadMutex);
    download = {};
    cancelSource = {};
    download = std::jthread([this, job](const std::stop_token& stop) { Download(job, stop); });
}

void ThreadManager::Download(const ThreadJob& job, const std::stop_token& stop)
{
    using Clock = std::chrono::steady_clock;
    const Clock::time_point start = Clock::now();
    engine::FileWriter file(job.path);
    int64_t received = 0;

    WebRequest request;
    request.address = job.url;
    request.idleTimeout = idleTimeout;
    request.maxBodyBytes = job.maxBytes;
    request.stop = stop;
    request.onBody = [&](std::string_view bytes) {
        received += static_cast<int64_t>(bytes.size());
        const float seconds = std::chrono::duration<float>(Clock::now() - start).count();
        const float amount = static_cast<float>(received) / kKB;
        Report({.key = NotiConst::UPDATE_DOWNLOAD_Speed,
                .amountKB = amount,
                .speedKBps = amount / std::max(seconds, 0.005f),
                .cancelled = cancelSource.get_token()});
        return file.Write(bytes);
    };
    std::string problem = Fetch(request);
    if (problem.empty()) file.Finish();
    if (!file.Problem().empty()) problem = job.path + " can't be written: " + file.Problem();
    if (problem.empty() && !stop.stop_requested())
        Report({.key = job.key, .path = job.path, .index = job.index, .cancelled = cancelSource.get_token()});
    else
        Fail(job, problem, stop);
}

void ThreadManager::SumSizes(const ThreadJob& job, const std::stop_token& stop)
{
    NotiData report{.key = job.key, .path = job.path};
    engine::TextFields addresses(job.url, '|');
    std::string_view address;
    for (int i = 0; addresses.Next(address); ++i) {
        const std::string lower = engine::ToLower(address);
        if (!lower.starts_with("http://") && !lower.starts_with("https://") && !lower.starts_with("ftp://")) continue;

        WebRequest request;
        request.address = address;
        request.idleTimeout = idleTimeout;
        request.stop = stop;
        int64_t bytes = 0;
        if (const std::string problem = FetchSize(request, bytes); !problem.empty()) return Fail(job, problem, stop);
        report.amountKB += static_cast<float>(bytes) / kKB;
        if (i == 1) report.secondSizeKB = static_cast<float>(bytes) / kKB;
    }
    Report(report);
}

void ThreadManager::Unzip(const ThreadJob& job, const std::stop_token& stop)
{
    if (!ZipUtility::UnzipFile(job.url, job.path, AppConst::zipFilePW, job.unzipObserver.get(), stop))
        Fail(job, "", stop);
}

void ThreadManager::DownloadZip(const ThreadJob& job, const std::stop_token& stop)
{
    const auto item = std::make_shared<HttpDownloadItem>(job.url, Util::DataPath());
    item->idleTimeout = idleTimeout;
    SetItem(item);
    if (const std::string problem = item->StartDownload(stop, {}); !problem.empty()) Fail(job, problem, stop);
}

void ThreadManager::Report(const NotiData& report)
{
    NotiCallback newest;
    {
        const std::lock_guard lock(mutex);
        newest = func;
    }
    try {
        if (newest) newest(report);
    } catch (...) {
        engine::Log::Exception("A callback of the worker");
    }
}

void ThreadManager::Fail(const ThreadJob& job, const std::string& problem, const std::stop_token& stop)
{
    if (stop.stop_requested()) return;                                    // cancelled
    if (!problem.empty()) engine::Log::Error("{}: {}", job.key, problem); // otherwise already logged
    // If the configuration can't be read, the report has its usual key but no table.
    const std::string key = job.key == NotiConst::READ_CONFIG_BIN ? job.key : NotiConst::JOB_FAILED;
    Report({.key = key, .path = job.path, .index = job.index, .problem = problem});
}

} // namespace drevan
