/*
 * Decodes the header, numbers and texts of a configuration file. Read and ReadBytes check the
 * bound before they touch the data, then advance the position that the readers share. After a
 * failed check, reads return zeros and empty texts without advancing, so a caller can read on and
 * look at the error later. Invalid UTF-8 isn't an error; it is replaced in the text.
 */
#include "data/ConfigBinaryReader.h"

#include "engine/Digest.h"
#include "engine/LittleEndian.h"

#include <algorithm>

namespace drevan::Config {

namespace {

/// Returns the length of the UTF-8 sequence at the start of `text`. If the sequence is invalid, sets `valid` to false
/// and returns the number of bytes that a single replacement character stands for.
size_t SequenceLength(std::string_view text, bool& valid)
{
    // Positions past the end read as 0, which is never a continuation byte, so a sequence that is
    // cut off ends there.
    const auto byte = [&](size_t i) { return i < text.size() ? static_cast<uint8_t>(text[i]) : 0; };
    const uint8_t lead = byte(0);
    valid = lead < 0x80;
    // ASCII leaves here as valid. The rest are continuation bytes without a lead, and bytes that
    // can't start a sequence.
    if (lead < 0xC2 || lead > 0xF4) return 1;

    // The second byte reveals overlong forms, surrogates and code points beyond U+10FFFF.
    const uint8_t lowest = lead == 0xE0 ? 0xA0 : lead == 0xF0 ? 0x90 : 0x80;
    const uint8_t highest = lead == 0xED ? 0x9F : lead == 0xF4 ? 0x8F : 0xBF;
    const size_t length = lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : 4;
    size_t good = 1;
    if (byte(1) >= lowest && byte(1) <= highest) ++good;
    while (good > 1 && good < length && byte(good) >= 0x80 && byte(good) <= 0xBF)
        ++good;
    // For E2 82 followed by "A", two of three bytes are good, so one replacement character stands
    // for both and "A" is kept.
    valid = good == length;
    return good;
}

std::string DecodeUtf8(std::string_view bytes)
{
    if (std::none_of(bytes.begin(), bytes.end(), [](char c) { return c & 0x80; })) return std::string(bytes);

    std::string text;
    while (!bytes.empty()) {
        bool valid = false;
        const size_t length = SequenceLength(bytes, valid);
        text += valid ? bytes.substr(0, length) : "\uFFFD";
        bytes.remove_prefix(length);
    }
    return text;
}

void UnescapeNewlines(std::string& text)
{
    // The backslash is erased and the "n" overwritten, so the text shrinks by one; the search goes
    // on after the line feed.
    for (size_t at = 0; (at = text.find("\\n", at)) != std::string::npos; ++at) {
        text.erase(at, 1);
        text[at] = '\n';
    }
}

} // namespace

// Must be the first read. A mismatch is only returned and not recorded as an error, so callers
// have to check the result. After OK, the position is at the first record.
ConfigHeaderResult ConfigBinaryReader::ReadHeader(const std::string* expectedBuildId)
{
    if (ReadString() != kFileMagic) return ConfigHeaderResult::InvalidTag;
    if (ReadInt32() != kFileVersion) return ConfigHeaderResult::InvalidVersion;
    const std::string buildId = ReadString();
    if (expectedBuildId && buildId != *expectedBuildId) return ConfigHeaderResult::InvalidType;
    const std::string digest = ReadString();
    // The digest covers everything that follows it.
    if (digest != engine::Md5(cursor.file.substr(cursor.position))) return ConfigHeaderResult::InvalidData;
    return ConfigHeaderResult::OK;
}

void ConfigBinaryReader::Fail(std::string error)
{
    if (cursor.error.empty()) cursor.error = std::move(error);
}

template <class T>
T ConfigBinaryReader::Read()
{
    if (!CheckBound(sizeof(T))) return {};
    const T value = engine::ReadLittleEndian<T>(cursor.file.data() + cursor.position);
    cursor.position += sizeof(T);
    return value;
}

// Running out of bytes is the normal end of a record, so this doesn't call Fail. One to three
// stray bytes also give -1; ReadObject then reports them.
int32_t ConfigBinaryReader::TryReadTag() { return HasBytes(sizeof(int32_t)) ? Read<int32_t>() : -1; }
int32_t ConfigBinaryReader::ReadInt32() { return Read<int32_t>(); }
float ConfigBinaryReader::ReadFloat() { return Read<float>(); }
bool ConfigBinaryReader::ReadBool() { return Read<uint8_t>() != 0; }

std::string_view ConfigBinaryReader::ReadBytes()
{
    const auto count = static_cast<uint32_t>(ReadInt32()); // a negative count becomes too large for any bound
    if (!CheckBound(count)) return {};
    // A view into the file, not a copy.
    const auto bytes = cursor.file.substr(cursor.position, count);
    cursor.position += count;
    return bytes;
}

std::string ConfigBinaryReader::ReadString()
{
    std::string text = DecodeUtf8(ReadBytes());
    if (unescapeNewlines) UnescapeNewlines(text);
    return text;
}

} // namespace drevan::Config
