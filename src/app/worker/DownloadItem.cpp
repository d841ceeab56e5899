#include "app/worker/DownloadItem.h"

#include "engine/Files.h"

#include <fmt/format.h>

#include <algorithm>
#include <thread>

namespace drevan {

namespace fs = std::filesystem;

DownloadItem::DownloadItem(std::string url, const fs::path& folder)
    : m_srcUrl(std::move(url)),
      m_saveFilePath(folder / fs::path(m_srcUrl.substr(0, m_srcUrl.find_first_of("?#"))).filename())
{
}

HttpDownloadItem::HttpDownloadItem(std::string url, const fs::path& folder)
    : DownloadItem(std::move(url), folder), m_tempSaveFilePath(fs::path(m_saveFilePath).replace_extension(".temp")),
      originFile(m_tempSaveFilePath.string() + ".origin")
{
}

std::string HttpDownloadItem::StartDownload(std::stop_token stop, Callback whenFinished)
{
    callback = std::move(whenFinished);
    DownloadItemFinish = arrived = false;
    loadLength = 0;
    startTime = std::chrono::steady_clock::now();

    std::error_code error; // ignored here, as writing the file would then fail, too
    fs::create_directories(m_saveFilePath.parent_path(), error);
    OpenTemp(std::ios::app);
    const uintmax_t size = fs::file_size(m_tempSaveFilePath, error);
    m_currentLength = error ? 0 : static_cast<int64_t>(size);
    origin = engine::ReadFile(originFile).value_or("");

    std::string problem = FetchRest(stop);
    if (startOver) {
        m_currentLength = 0;
        problem = FetchRest(stop);
    }
    fileStream.close();
    if (!fileStream) { // deletes the partial file, as the disk may be full
        problem = m_tempSaveFilePath.string() + " can't be written";
        fs::remove(m_tempSaveFilePath, error);
        fs::remove(originFile, error);
    }
    if (!problem.empty()) return problem;
    m_fileLength = m_currentLength.load();
    arrived = true;
    return {};
}

std::string HttpDownloadItem::FetchRest(std::stop_token stop)
{
    startOver = false;
    WebRequest request;
    request.address = m_srcUrl;
    request.firstByte = m_currentLength;
    request.tag = origin.substr(origin.find(' ') + 1);
    request.idleTimeout = idleTimeout;
    request.stop = std::move(stop);
    request.onHead = [this](const WebHead& head) { return OnHead(head); };
    request.onBody = [this](std::string_view bytes) { return OnBody(bytes); };
    return Fetch(request);
}

std::string HttpDownloadItem::Origin(int64_t length, const std::string& tag)
{
    return fmt::format("{} {}", length, tag);
}

bool HttpDownloadItem::OnHead(const WebHead& head)
{
    // Either the partial file is already complete, or the file on the server has changed.
    if (head.status == WebHead::kRangeNotSatisfiable && m_currentLength > 0) {
        startOver = head.total != m_currentLength;
        return false;
    }
    if (head.status >= 400) return true;
    if (head.status == WebHead::kPartialContent && m_currentLength > 0) {
        const bool sameFile = origin.empty() || origin == Origin(head.total, head.tag);
        startOver = !sameFile || head.firstByte != m_currentLength;
        if (startOver) return false;
    } else {
        OpenTemp(std::ios::trunc);
        m_currentLength = 0;
        engine::WriteFile(originFile, Origin(head.length, head.tag));
    }
    m_fileLength = head.length < 0 ? 0 : head.length + m_currentLength;
    m_isStartDownload = true;
    return true;
}

bool HttpDownloadItem::OnBody(std::string_view bytes)
{
    fileStream.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    loadLength += static_cast<int64_t>(bytes.size());
    m_currentLength += static_cast<int64_t>(bytes.size());
    const std::chrono::duration<float> elapsed = std::chrono::steady_clock::now() - startTime;
    m_speed = static_cast<float>(loadLength) / 1024 / elapsed.count();
    return fileStream.good();
}

void HttpDownloadItem::OpenTemp(std::ios::openmode mode)
{
    fileStream = std::ofstream(m_tempSaveFilePath, std::ios::binary | mode);
}

float HttpDownloadItem::GetProcess() const
{
    const int64_t length = m_fileLength;
    if (length < 1) return 0;
    return std::min(1.0f, static_cast<float>(m_currentLength) / static_cast<float>(length));
}

void HttpDownloadItem::FinishDownLoad()
{
    if (!arrived || m_fileLength < kShortest) return;
    if (const std::string problem = PutInPlace(); !problem.empty()) throw std::runtime_error(problem);
    m_isStartDownload = false;
    DownloadItemFinish = true;
    if (callback) callback();
}

std::string HttpDownloadItem::PutInPlace() const
{
    std::error_code error;
    if (fs::exists(m_saveFilePath, error))
        error = std::make_error_code(std::errc::file_exists);
    else
        fs::rename(m_tempSaveFilePath, m_saveFilePath, error);
    std::error_code ignored;
    if (!error) fs::remove(originFile, ignored);
    return error ? fmt::format("{} can't be created: {}", m_saveFilePath.string(), error.message()) : "";
}

engine::Routine HttpDownloadItem::Download(Callback whenInPlace)
{
    std::string problem;
    std::atomic<bool> over = false;
    const std::jthread transfer([&](const std::stop_token& stop) {
        problem = StartDownload(stop, {});
        over = true;
    });
    co_await engine::Until([&] { return over.load(); });
    m_isStartDownload = false;
    if (problem.empty()) problem = PutInPlace();
    if (!problem.empty()) throw std::runtime_error(problem);
    if (whenInPlace) whenInPlace();
}

} // namespace drevan
