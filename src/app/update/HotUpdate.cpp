#include "app/update/HotUpdate.h"

#include "app/boot/LoadResource.h"
#include "app/boot/LoadTipsView.h"
#include "app/update/VersionManager.h"
#include "app/worker/ThreadManager.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "services/LoadingTexts.h"
#include "services/Util.h"
#include "services/WebRequest.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <stdexcept>

namespace drevan {

namespace {

constexpr size_t kLongestList = 4 << 20; // bytes
constexpr double kLongestDelay = 30;     // seconds

float InKB(int64_t bytes) { return float(bytes) / 1024; }

/// Doubles a time once for each failure, up to the limit.
double Doubled(double seconds, int times) { return std::min(std::ldexp(seconds, times), kLongestDelay); }

/// The state of a download, updated by the worker's threads.
struct TransferStatus {
    std::atomic<bool> isOver = false;
    std::atomic<float> loadedKB = 0, speedKBps = 0;
    std::string problem; ///< valid once the download is over; empty if it succeeded

    void Update(const NotiData& report)
    {
        if (report.key == NotiConst::UPDATE_DOWNLOAD_Speed) {
            loadedKB = report.amountKB;
            speedKBps = report.speedKBps;
        } else {
            problem = report.problem;
            isOver = true;
        }
    }
};

} // namespace

engine::Routine HotUpdate::Run()
{
    VersionManager& versions = *manager.VersionManager();
    folderAddress = versions.GetHotUpdateUrl();
    stamp = VersionManager::Stamp();
    co_await ReadList();
    DataFolder folder;
    co_await folder.Lock();
    co_await Compare(folder);
    engine::Log::Report("检测资源更新完毕");
    engine::Log::Report("{}", needed.empty() ? "不需要进入热更流程" : "进入热更流程");
    if (needed.empty()) {
        LoadResource::TryCall(&LoadResource::SetLoadStageSkip, LoadStage::Download);
    } else if (!Util::IsWifi()) {
        std::string question = LoadingTexts::Get("Tips5");
        if (const size_t size = question.find("{0}"); size != std::string::npos)
            question.replace(size, 3, Util::GetSize(neededKB));
        co_await LoadTipsView::Ask(question);
    }
    co_await Download(folder);
    folder.Replace(list, listText, versions.RemoteVersion(), true);
}

engine::Routine HotUpdate::ReadList()
{
    const std::string name = "files.txt";
    while (true) {
        WebText answer;
        co_await FetchText(folderAddress + name + stamp, kLongestList, answer);
        if (!answer.problem.empty()) {
            engine::Log::Error("{}", answer.problem);
        } else if (auto read = FileList::Read(answer.text, "The server's " + name)) {
            list = std::move(*read);
            listText = std::move(answer.text);
            co_return;
        } else {
            answer.problem = "The server's " + name + " is invalid";
        }
        co_await WaitBeforeRetry(answer.problem);
    }
}

engine::Routine HotUpdate::Compare(const DataFolder& folder)
{
    needed.clear();
    neededKB = loadedKB = 0;
    int shown = 0;
    for (size_t i = 0; i < list.files.size(); ++i) {
        const ListedFile& file = list.files[i];
        if (!folder.Has(file)) {
            needed.push_back(file);
            neededKB += InKB(file.size);
        }
        const int percent = int(i * 100 / list.files.size());
        if (percent <= shown) continue;
        shown = percent;
        LoadResource::TryCall(&LoadResource::OnUpdateResourcesInfo, float(percent));
        co_await engine::NextFrame();
    }
    LoadResource::TryCall(&LoadResource::OnUpdateResourcesInfo, 100.0f);
}

engine::Routine HotUpdate::Download(const DataFolder& folder)
{
    if (!needed.empty()) {
        engine::Log::Report("开始热更资源");
        // Any progress begins the loading bar's next stage.
        LoadResource::TryCall(&LoadResource::UpdateResource, 1.0f, neededKB, 100.0);
    }
    for (const ListedFile& file : needed) {
        while (true) {
            std::string problem;
            co_await Download(file, folder.PathOf(file), problem);
            if (folder.Has(file)) break;
            if (problem.empty()) {
                problem = "The server's " + file.name + " doesn't match its list";
                engine::Log::Error("{}", problem);
            }
            co_await WaitBeforeRetry(problem);
        }
        failures = 0;
        loadedKB += InKB(file.size);
    }
    if (!needed.empty()) LoadResource::TryCall(&LoadResource::UpdateResource, neededKB, neededKB, 0.0);
}

engine::Routine HotUpdate::Download(const ListedFile& file, std::string path, std::string& problem)
{
    const double timeout = Doubled(firstTimeout, failures);
    const auto transfer = std::make_shared<TransferStatus>();
    manager.ThreadManager()->AddEvent({.key = NotiConst::UPDATE_DOWNLOAD,
                                       .url = folderAddress + Escaped(file.name, "/") + stamp,
                                       .path = std::move(path),
                                       .maxBytes = file.size},
                                      [transfer](const NotiData& report) { transfer->Update(report); });
    const engine::Clock& clock = engine::Engine::Current().clock;
    float fileKB = 0; // how much of the file has arrived
    for (double idle = 0; !transfer->isOver && idle < timeout; idle += clock.UnscaledFrameTime()) {
        if (transfer->loadedKB != fileKB) idle = 0;
        fileKB = transfer->loadedKB;
        LoadResource::TryCall(&LoadResource::UpdateResource, loadedKB + fileKB, neededKB, double(transfer->speedKBps));
        co_await engine::NextFrame();
    }
    manager.ThreadManager()->DisposeDownLoadClient();
    if (!transfer->isOver) engine::Log::Report("下载资源超时了 重新下载 ： {}", file.name);
    problem = transfer->isOver ? transfer->problem : file.name + ": the server is too slow";
}

engine::Routine HotUpdate::WaitBeforeRetry(std::string problem)
{
    if (problem.starts_with(folderAddress)) problem.erase(0, folderAddress.size()); // the file's name is enough
    if (++failures % 3 == 0) throw std::runtime_error(problem);
    co_await engine::RealSeconds(Doubled(firstDelay, failures - 1));
}

engine::Routine HotUpdate::OnUpdateFailed(std::string problem)
{
    engine::Log::Report("Update Failed!>{}", problem);
    LoadResource::TryCall(&LoadResource::OnUpdateFailed, problem);
    co_await LoadTipsView::Ask("Update Failed!>" + problem);
}

} // namespace drevan
