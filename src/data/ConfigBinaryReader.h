#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace drevan::Config {

// The first two items of a configuration file.
constexpr std::string_view kFileMagic = "TT";
constexpr int32_t kFileVersion = 4;

enum class ConfigHeaderResult : int32_t { OK, InvalidTag, InvalidVersion, InvalidType, InvalidData };

/// Reads the bytes of a configuration file. A record gets a reader of its own, which ends with the record but shares
/// the place in the file. The first error ends the whole read: from then on every value is empty and no tag is left.
class ConfigBinaryReader {
public:
    /// Reads from the start of `file`, which must outlive the reader.
    explicit ConfigBinaryReader(std::string_view file) : start{file, 0, {}}, cursor(start), bound(file.size()) {}
    ConfigBinaryReader(const ConfigBinaryReader&) = delete;
    ConfigBinaryReader& operator=(const ConfigBinaryReader&) = delete;

    /// Checks the file's header and ends up at the body. Without an expected build id any will do.
    ConfigHeaderResult ReadHeader(const std::string* expectedBuildId);

    bool HasBytes(size_t count) const
    {
        return cursor.position <= bound && count <= bound - cursor.position && cursor.error.empty();
    }
    /// Fails unless that many bytes are left.
    bool CheckBound(size_t count)
    {
        if (HasBytes(count)) return true;
        Fail("Out of struct bound");
        return false;
    }

    /// The bytes that come next, to the end of the file.
    std::string_view Rest() const { return cursor.file.substr(cursor.position); }

    /// The next tag, or -1 at the end.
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

    /// Reads the length of a record, then has `handler` read the record itself to its end.
    template <class Handler>
    void ReadObject(Handler&& handler)
    {
        const auto length = static_cast<uint32_t>(ReadInt32());
        if (!CheckBound(length)) return;
        ConfigBinaryReader record(*this, cursor.position + length);
        handler(record);
        if (cursor.position != record.bound) Fail("A record is longer than its fields");
    }

    /// Turns each backslash followed by "n" into a line feed in the texts that are read from now on.
    void SetUnescapeNewlines(bool unescape) { unescapeNewlines = unescape; }

    /// Ends the read. Of several errors the first one counts.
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

    Cursor start; // used by the first reader only
    Cursor& cursor;
    size_t bound;
    bool unescapeNewlines = false;
};

} // namespace drevan::Config
