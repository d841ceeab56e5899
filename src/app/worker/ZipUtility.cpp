#include "app/worker/ZipUtility.h"

#include "engine/FileWriter.h"
#include "engine/Log.h"

#include <zip.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <filesystem>
#include <memory>

namespace drevan {

namespace fs = std::filesystem;

namespace {

std::string ForwardSlashes(std::string path)
{
    std::ranges::replace(path, '\\', '/');
    return path;
}

/// Unpacks one archive. Each method returns an error text, which is empty on success.
class Unpacking {
public:
    Unpacking(fs::path folder, UnzipObserver* observer, std::stop_token stop)
        : folder(std::move(folder)), observer(observer), stop(std::move(stop))
    {
    }
    ~Unpacking() { zip_discard(archive); }

    std::string Open(std::FILE* stream, const std::string& password)
    {
        zip_error_t error;
        zip_error_init(&error);
        zip_source_t* source = zip_source_filep_create(stream, 0, -1, &error);
        if (!source)
            std::fclose(stream);
        else if (!(archive = zip_open_from_source(source, ZIP_RDONLY | ZIP_CHECKCONS, &error)))
            zip_source_free(source);
        const std::string text = archive ? "" : zip_error_strerror(&error);
        zip_error_fini(&error);
        if (archive && !password.empty()) zip_set_default_password(archive, password.c_str());
        return text;
    }

    std::string UnpackAll()
    {
        std::error_code error;
        fs::create_directories(folder, error);
        std::string problem = error ? folder.string() + ": " + error.message() : "";
        for (zip_int64_t i = 0, count = zip_get_num_entries(archive, 0); i < count && problem.empty(); ++i)
            problem = Unpack(i);
        return problem;
    }

private:
    std::string Unpack(zip_uint64_t index)
    {
        zip_stat_t stat;
        if (zip_stat_index(archive, index, 0, &stat) != 0) return zip_strerror(archive);
        const ZipEntry entry{stat.name, stat.comp_size};
        if (entry.name.empty() || (observer && !observer->AcceptEntry(entry))) return {};

        const std::string target = ForwardSlashes(entry.name);
        const fs::path name = fs::path(target).lexically_normal();
        if (name.is_absolute() || *name.begin() == "..") {
            engine::Log::Warning("{} would be outside {} and is skipped", entry.name, folder.string());
            return {};
        }
        if (target.ends_with('/')) {
            std::error_code error;
            fs::create_directories(folder / name, error);
            return error ? entry.name + ": " + error.message() : "";
        }
        std::string problem = WriteFile(index, folder / name);
        if (problem.empty() && observer) observer->EntryDone(entry);
        return problem.empty() ? problem : entry.name + ": " + problem;
    }

    std::string WriteFile(zip_uint64_t index, const fs::path& target)
    {
        const std::unique_ptr<zip_file_t, decltype(&zip_fclose)> source(zip_fopen_index(archive, index, 0),
                                                                        &zip_fclose);
        if (!source) return zip_strerror(archive);
        engine::FileWriter file(target);
        char block[1 << 14];
        zip_int64_t size = 0;
        while ((size = zip_fread(source.get(), block, sizeof block)) > 0 &&
               file.Write({block, static_cast<size_t>(size)}))
            if (stop.stop_requested()) return "cancelled";
        if (size < 0) return zip_file_strerror(source.get());
        return file.Finish(false) ? "" : "can't be written";
    }

    const fs::path folder;
    UnzipObserver* const observer;
    const std::stop_token stop;
    zip_t* archive = nullptr;
};

bool End(const std::string& problem, UnzipObserver* observer)
{
    if (!problem.empty()) engine::Log::Error("[ZipUtility.UnzipFile]: {}", problem);
    if (observer) observer->Done(problem.empty());
    return problem.empty();
}

} // namespace

bool ZipUtility::UnzipFile(const std::string& filePathName, std::string outputPath, const std::string& password,
                           UnzipObserver* observer, std::stop_token stop)
{
    std::FILE* stream = nullptr;
    if (!filePathName.empty() && !outputPath.empty()) {
        stream = std::fopen(filePathName.c_str(), "rbe");
        if (!stream) return End(filePathName + ": " + std::strerror(errno), observer);
    }
    return UnzipFile(stream, std::move(outputPath), password, observer, std::move(stop));
}

bool ZipUtility::UnzipFile(std::FILE* inputStream, std::string outputPath, const std::string& password,
                           UnzipObserver* observer, std::stop_token stop)
{
    if (!inputStream || outputPath.empty()) {
        if (inputStream) std::fclose(inputStream);
        if (observer) observer->Done(false);
        return false;
    }
    Unpacking unpacking(ForwardSlashes(std::move(outputPath)), observer, std::move(stop));
    std::string problem = unpacking.Open(inputStream, password);
    if (problem.empty()) problem = unpacking.UnpackAll();
    return End(problem, observer);
}

void UnzipProgress::EntryDone(const ZipEntry& entry)
{
    progressKB = progressKB + static_cast<float>(entry.compressedSize) / 1024;
}

void UnzipProgress::Done(bool success)
{
    isDone = success;
    if (success)
        engine::Log::Report("解压成功！！！");
    else
        engine::Log::Error("解压失败！！！！！！");
}

} // namespace drevan
