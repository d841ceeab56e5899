/*
 * Builds a configuration file in the layout that ConfigBinaryReader expects. Fields are collected
 * into records, and records with their tag and length into the body. The header comes last because
 * it contains the digest of the finished body.
 */
#include "data/ConfigBinaryWriter.h"

#include "data/ConfigBinaryReader.h"
#include "data/ConfigSchema.h"
#include "engine/Digest.h"
#include "engine/LittleEndian.h"

namespace drevan::Config {

namespace {

template <class T>
void Append(std::string& bytes, T value)
{
    engine::AppendLittleEndian(bytes, value);
}

// Preferred over the template for strings, which need their length in bytes first. Whole records
// are written this way too.
void Append(std::string& bytes, const std::string& text)
{
    Append(bytes, static_cast<int32_t>(text.size()));
    bytes += text;
}

/// Writes a field with its tag. In a list, each element gets a tag.
struct WriteField {
    std::string& bytes;
    int32_t tag;

    template <class T>
    void operator()(const T& value)
    {
        Append(bytes, tag);
        Append(bytes, value);
    }
    // An empty list leaves no trace in the record.
    template <class T>
    void operator()(const std::vector<T>& list)
    {
        for (const T& value : list)
            (*this)(value);
    }
};

} // namespace

std::string WriteConfigFile(const Table& table)
{
    std::string body;
    int32_t recordTag = kFirstRecordTag;
    for (const TableSchema& schema : Schema()) {
        for (size_t i = 0; const void* row = schema.rowAt(table, i); ++i) {
            std::string record;
            // Counts every field, even a list that writes nothing, so tags don't depend on the
            // row's content.
            int32_t position = 0;
            for (const Field& field : schema.fields)
                field.Visit(row, WriteField{record, field.Tag(position++)});
            Append(body, recordTag);
            Append(body, record);
        }
        // A table without rows uses up its tag too, so later tables keep theirs.
        ++recordTag;
    }

    std::string file;
    Append(file, std::string(kFileMagic));
    Append(file, kFileVersion);
    Append(file, Table::GetBuildID());
    Append(file, engine::Md5(body));
    return file + body;
}

} // namespace drevan::Config
