#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace drevan::Config {

// The first two values in a configuration file.
constexpr std::string_view kFileMagic = "TT";
constexpr int32_t kFileVersion = 4;

enum class ConfigHeaderResult : int32_t { OK, InvalidTag, InvalidVersion, InvalidType, InvalidData };

/// Reads a configuration file. Each record gets its own reader, which ends with the record but shares the position in
/// the file. After the first error all readers return only empty values and no further tags.
class ConfigBinaryReader {
public:
    /// Reads from the start of `file`, which must outlive the reader.
    explicit ConfigBinaryReader(std::string_view file) : start{file, 0, {}}, cursor(start), bound(file.size()) {}
    ConfigBinaryReader(const ConfigBinaryReader&) = delete;
    ConfigBinaryReader& operator=(const ConfigBinaryReader&) = delete;

    /// Reads and checks the header of the file. If `expectedBuildId` is null, any build id is accepted.
    ConfigHeaderResult ReadHeader(const std::string* expectedBuildId);

    bool HasBytes(size_t count) const
    {
        return cursor.position <= bound && count <= bound - cursor.position && cursor.error.empty();
    }
    /// Returns whether `count` bytes are left, and calls Fail if they aren't.
    bool CheckBound(size_t count)
    {
        if (HasBytes(count)) return true;
        Fail("Out of struct bound");
        return false;
    }

    /// Returns the rest of the file.
    std::string_view Rest() const { return cursor.file.substr(cursor.position); }

    /// Reads the next tag. Returns -1 at the end.
    int32_t TryReadTag();
    int32_t ReadInt32();
    float ReadFloat();
    bool ReadBool();
    std::string_view ReadBytes();
    std::string ReadString();
    template <class T>
    T ReadEnum()
    {
        return static_cast<T>(ReadInt32());
    }

    /// Reads the length of a record and calls `handler` with a reader for it. The handler must read the whole record.
    template <class Handler>
    void ReadObject(Handler&& handler)
    {
        const auto length = static_cast<uint32_t>(ReadInt32());
        if (!CheckBound(length)) return;
        ConfigBinaryReader record(*this, cursor.position + length);
        handler(record);
        if (cursor.position != record.bound) Fail("A record is longer than its fields");
    }

    /// Sets whether a backslash followed by "n" becomes a line feed in all texts that are read from now on.
    void SetUnescapeNewlines(bool unescape) { unescapeNewlines = unescape; }

    /// Ends reading with an error message. Only the first one is kept.
    void Fail(std::string error);
    const std::string& Error() const { return cursor.error; }

private:
    struct Cursor {
        std::string_view file;
        size_t position = 0;
        std::string error;
    };

    ConfigBinaryReader(ConfigBinaryReader& parent, size_t bound)
        : cursor(parent.cursor), bound(bound), unescapeNewlines(parent.unescapeNewlines)
    {
    }
    template <class T>
    T Read();

    Cursor start; // used by the reader of the whole file only
    Cursor& cursor;
    size_t bound;
    bool unescapeNewlines = false;
};

} // namespace drevan::Config
