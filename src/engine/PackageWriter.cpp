/*
 * Builds a zip archive in memory from the collected assets, in the order in which they were added,
 * and saves it on request.
 */
#include "engine/PackageWriter.h"

#include "engine/Files.h"
#include "engine/Log.h"

#include <zip.h>

namespace drevan::engine {

std::optional<std::string> PackageWriter::Bytes() const
{
    zip_source_t* memory = zip_source_buffer_create(nullptr, 0, 0, nullptr);
    zip_source_keep(memory); // closing the archive releases one reference
    zip* archive = zip_open_from_source(memory, ZIP_TRUNCATE, nullptr);

    bool good = true;
    for (const auto& [name, bytes] : assets) {
        // The bytes aren't copied and are read only by zip_close, so `assets` has to stay
        // unchanged until then.
        zip_source_t* source = zip_source_buffer(archive, bytes.data(), bytes.size(), 0);
        const zip_int64_t index = zip_file_add(archive, name.c_str(), source, ZIP_FL_ENC_UTF_8);
        // A name that occurs twice fails here; the source then still belongs to the caller.
        if (index < 0) {
            zip_source_free(source);
            good = false;
            break;
        }
        constexpr zip_uint16_t kFirstDate = 1 << 5 | 1; // 1 January 1980, so that the date never makes a difference
        zip_file_set_dostime(archive, index, 0, kFirstDate, 0);
    }

    std::optional<std::string> package;
    // Only a successful zip_close frees the archive; after a failure it has to be discarded.
    if (good && zip_close(archive) == 0) {
        zip_stat_t stat;
        zip_source_stat(memory, &stat);
        package.emplace(stat.size, '\0');
        zip_source_open(memory);
        zip_source_read(memory, package->data(), package->size());
        zip_source_close(memory);
    } else {
        Log::Error("Can't create an asset package: {}", zip_strerror(archive));
        zip_discard(archive);
    }
    zip_source_free(memory);
    return package;
}

bool PackageWriter::Save(const std::string& file) const
{
    const std::optional<std::string> bytes = Bytes();
    return bytes && WriteFile(file, *bytes);
}

} // namespace drevan::engine
