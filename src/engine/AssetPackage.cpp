#include "engine/AssetPackage.h"

#include "engine/Log.h"
#include "engine/Text.h"

#include <zip.h>

namespace drevan::engine {

namespace {
/// An archive holds the name of each entry twice. ZIP_CHECKCONS rejects archives in which the two names differ.
constexpr int kFlags = ZIP_RDONLY | ZIP_CHECKCONS;
constexpr size_t kMaxBytes = 64 << 20; // per asset; otherwise a small file could fill up the memory
} // namespace

std::string AssetPackage::FileName(std::string_view name)
{
    return std::string(name).append(name.ends_with(kExtension) ? "" : kExtension);
}

std::unique_ptr<AssetPackage> AssetPackage::Open(const std::string& file)
{
    int code = 0;
    zip* archive = zip_open(file.c_str(), kFlags, &code);
    zip_error_t error;
    zip_error_init_with_code(&error, code);
    return Open(archive, error, file, {});
}

std::unique_ptr<AssetPackage> AssetPackage::Open(std::string bytes, std::string name)
{
    auto kept = std::make_unique<std::string>(std::move(bytes)); // the archive reads from it as long as it is open
    zip_error_t error;
    zip_error_init(&error);
    if (kept->empty()) zip_error_set(&error, ZIP_ER_NOZIP, 0); // libzip would take it for a new archive
    zip_source_t* source = kept->empty() ? nullptr : zip_source_buffer_create(kept->data(), kept->size(), 0, &error);
    zip* archive = source ? zip_open_from_source(source, kFlags, &error) : nullptr;
    if (!archive && source) zip_source_free(source);
    return Open(archive, error, std::move(name), std::move(kept));
}

std::unique_ptr<AssetPackage> AssetPackage::Open(zip* archive, zip_error& error, std::string name,
                                                 std::unique_ptr<std::string> bytes)
{
    if (!archive) Log::Error("{} isn't an asset package: {}", name, zip_error_strerror(&error));
    zip_error_fini(&error);
    if (!archive) return nullptr;
    return std::unique_ptr<AssetPackage>(new AssetPackage(archive, std::move(name), std::move(bytes)));
}

AssetPackage::AssetPackage(zip* archive, std::string name, std::unique_ptr<std::string> bytes)
    : archive(archive), name(std::move(name)), bytes(std::move(bytes))
{
    const zip_int64_t count = zip_get_num_entries(archive, 0);
    for (zip_int64_t i = 0; i < count; ++i) {
        const char* asset = zip_get_name(archive, i, 0);
        if (!asset || std::string_view(asset).ends_with('/')) continue; // a folder
        names.emplace_back(asset);
        indices.emplace(ToLower(asset), i);
    }
}

AssetPackage::~AssetPackage() { zip_discard(archive); }

std::optional<std::string> AssetPackage::Find(std::string_view asset) const
{
    const auto index = indices.find(ToLower(asset));
    if (index == indices.end()) return {};

    // The size stated in the archive may be wrong, so the asset is read to its end.
    std::string content;
    char block[1 << 16];
    zip_int64_t size = -1;
    if (zip_file_t* file = zip_fopen_index(archive, index->second, 0)) {
        while (content.size() <= kMaxBytes && (size = zip_fread(file, block, sizeof block)) > 0)
            content.append(block, size);
        zip_fclose(file);
    }
    if (size != 0) {
        Log::Error("{} in {} is {}", asset, name, size < 0 ? "damaged" : "too large");
        return {};
    }
    return content;
}

} // namespace drevan::engine
