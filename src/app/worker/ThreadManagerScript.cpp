#include "app/worker/DownloadItem.h"
#include "app/worker/ThreadManager.h"
#include "app/worker/ZipUtility.h"
#include "data/ConfigTable.h"
#include "script/Class.h"
#include "script/State.h"

namespace drevan {

namespace {

/// Passes the worker's reports to a script in the next frame, unless the reported download has been cancelled by then.
void AddEvent(ThreadManager& worker, ThreadJob job, const script::Function& callback)
{
    worker.AddEvent(std::move(job), [callback](const NotiData& report) {
        if (!callback) return;
        callback.GetReference().RunNextFrame([callback, report] {
            if (!report.cancelled.stop_requested()) callback.Call(report);
        });
    });
}

} // namespace

void RegisterThreadManager(script::State& state)
{
    script::Class<NotiConst>(state, "NotiConst")
        .Constant("UPDATE_EXTRACT", NotiConst::UPDATE_EXTRACT)
        .Constant("UPDATE_DOWNLOAD", NotiConst::UPDATE_DOWNLOAD)
        .Constant("UPDATE_DOWNLOAD_Speed", NotiConst::UPDATE_DOWNLOAD_Speed)
        .Constant("UPDATE_FileSize", NotiConst::UPDATE_FileSize)
        .Constant("READ_CONFIG_BIN", NotiConst::READ_CONFIG_BIN)
        .Constant("Un_Zip", NotiConst::Un_Zip)
        .Constant("Down_Zip", NotiConst::Down_Zip)
        .Constant("JOB_FAILED", NotiConst::JOB_FAILED);
    script::Class<NotiData>(state, "NotiData")
        .Constructor<>()
        .Field("key", &NotiData::key)
        .Field("path", &NotiData::path)
        .Field("amountKB", &NotiData::amountKB)
        .Field("secondSizeKB", &NotiData::secondSizeKB)
        .Field("speedKBps", &NotiData::speedKBps)
        .Field("table", &NotiData::table)
        .Field("index", &NotiData::index);

    script::Class<UnzipObserver>(state, "UnzipObserver");
    script::Class<UnzipProgress>(state, "UnzipProgress")
        .Base<UnzipObserver>()
        .Constructor<>()
        .Property("progressKB", [](const UnzipProgress& progress) { return progress.progressKB.load(); })
        .Property("isDone", [](const UnzipProgress& progress) { return progress.isDone.load(); });
    script::Class<ThreadJob>(state, "ThreadJob")
        .Constructor<>()
        .Field("key", &ThreadJob::key)
        .Field("url", &ThreadJob::url)
        .Field("path", &ThreadJob::path)
        .Field("index", &ThreadJob::index)
        .Field("unzipObserver", &ThreadJob::unzipObserver);

    script::Class<DownloadItem>(state, "DownloadItem")
        .Function("GetProcess", &DownloadItem::GetProcess)
        .Function("GetCurrentLength", &DownloadItem::GetCurrentLength)
        .Function("GetLength", &DownloadItem::GetLength)
        .Function("GetSpeed", &DownloadItem::GetSpeed)
        .Function("FinishDownLoad", &DownloadItem::FinishDownLoad)
        .Function("Destroy", [](DownloadItem&) {}) // happens by itself once nobody refers to the item
        .Property("isStartDownload", &DownloadItem::IsStartDownload)
        .Property("DownloadItemFinish", &DownloadItem::IsFinished);
    script::Class<ThreadManager>(state, "ThreadManager")
        .Base<Manager>()
        .Function("AddEvent", &AddEvent)
        .Function("DisposeDownLoadClient", &ThreadManager::DisposeDownLoadClient)
        .Function("MyRemoteCertificateValidationCallback",
                  [](ThreadManager&, const script::Value& /*sender*/, const script::Value& /*certificate*/,
                     std::optional<std::vector<int>> chainProblems, int sslPolicyErrors) {
                      return ThreadManager::MyRemoteCertificateValidationCallback(
                          chainProblems.value_or(std::vector<int>()), sslPolicyErrors);
                  })
        .Property("m_item", &ThreadManager::Item, &ThreadManager::SetItem);

    // Scripts wrap their callbacks in this. A plain function needs no wrapping, so it is returned unchanged.
    state.Run("System = System or {} function System.Action_NotiData(callback) return callback end", "Action_NotiData");
}

} // namespace drevan
