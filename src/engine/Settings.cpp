/*
 * Keeps settings in memory and merges them into a file that other programs may write too. The
 * constructor reads the file, or its backup if that fails; the setters change only the memory and
 * note the key in a set of changed keys. Save reads the file again under a lock, applies just the
 * noted keys and writes both copies. Pack and Read are each other's inverse and must change
 * together, as must the secret keys they share.
 */
#include "engine/Settings.h"

#include "engine/Digest.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/SecretBox.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <charconv>
#include <filesystem>
#include <optional>

namespace drevan::engine {

// The file begins with the digest of everything that follows. Then come the settings, each with its kind, its key and
// its value, the last two as "<size>:<bytes>". A second file has the same content, in case the first gets damaged.

namespace {

constexpr char kNumber = 'n';
constexpr char kText = 't';
constexpr char kSecret = 's';

constexpr size_t kDigestSize = 32;

// The size in front lets a text contain any bytes, even colons: "volume" becomes "6:volume".
std::string Packed(std::string_view text) { return fmt::format("{}:{}", text.size(), text); }

/// Removes the first text from a string of texts that Packed has written, and returns it. Returns nothing if the string
/// is damaged.
std::optional<std::string_view> ReadPacked(std::string_view& rest)
{
    size_t size = 0;
    const char* const end = std::from_chars(rest.data(), rest.data() + rest.size(), size).ptr;
    rest.remove_prefix(end - rest.data());
    // The rest still begins with the colon, so a complete text needs more than `size` bytes. For
    // "3:abc" the rest is ":abc" with 4 bytes, which is enough; ":ab" with 3 is not.
    if (rest.empty() || rest[0] != ':' || size >= rest.size()) return {};
    const std::string_view text = rest.substr(1, size);
    rest.remove_prefix(1 + size);
    return text;
}

/// Renames a damaged file, so that somebody may still repair it. Returns false if there is none.
bool PutAside(const std::string& file)
{
    std::error_code error;
    std::filesystem::rename(file, file + ".damaged", error);
    return !error;
}

/// Locks the file's folder as long as it lives. Other programs that share the folder have to wait.
struct FolderLock {
    // Waits until no other holder has the lock. O_CLOEXEC keeps started programs from inheriting
    // the descriptor and with it the lock.
    explicit FolderLock(const std::string& file)
        : folder(open(std::filesystem::path(file).parent_path().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC))
    {
        flock(folder, LOCK_EX);
    }
    ~FolderLock() { close(folder); }
    FolderLock(const FolderLock&) = delete;
    const int folder;
};

} // namespace

Settings::Settings(std::string path) : file(std::move(path)), backup(file + ".last"), box(file + ".key")
{
    if (file.empty() || Read(file, values)) return;
    const bool damaged = PutAside(file);
    if (Read(backup, values)) {
        Log::Error("{} is damaged or missing; using its backup copy", file);
        // Marks every key as changed. Otherwise Save would see nothing to do and the main file
        // would stay missing.
        for (const auto& [key, value] : values)
            changed.insert(key);
    } else if (PutAside(backup) || damaged) {
        Log::Error("{0} is damaged and was renamed to {0}.damaged; starting without stored settings", file);
    }
}

Settings::~Settings() { Save(); }

bool Settings::Read(const std::string& from, Values& all)
{
    const std::optional<std::string> bytes = ReadFile(from);
    // A file of just the digest is valid and holds no settings.
    if (!bytes || bytes->size() < kDigestSize) return false;
    std::string_view rest = std::string_view(*bytes).substr(kDigestSize);
    if (!bytes->starts_with(Md5(rest))) return false;

    Values read;
    while (!rest.empty()) {
        const char kind = rest[0];
        rest.remove_prefix(1);
        const auto key = ReadPacked(rest);
        const auto value = ReadPacked(rest);
        if (!key || !value) return false;
        if (kind == kNumber) {
            int number = 0;
            std::from_chars(value->data(), value->data() + value->size(), number);
            read.emplace(*key, number);
        } else if (kind == kText) {
            read.emplace(*key, std::string(*value));
        } else if (std::optional<std::string> secret = box.Open(*value)) {
            // Remembering the key here makes the next Pack encrypt it again without a new call of
            // KeepSecret.
            read.emplace(*key, std::move(*secret));
            secrets.emplace(*key);
        } else {
            Log::Error("{}: {} can't be decrypted and is dropped", from, *key);
        }
    }
    // Assigned only once everything has been read, so a damaged file leaves the caller's values as
    // they were.
    all = std::move(read);
    return true;
}

std::string Settings::Pack(const Values& all) const
{
    std::string records;
    for (const auto& [key, value] : all) {
        // A number 80 under "volume" becomes "n6:volume2:80".
        if (const int* number = std::get_if<int>(&value)) {
            records += kNumber + Packed(key) + Packed(std::to_string(*number));
        } else if (const std::string& text = std::get<std::string>(value); !secrets.contains(key)) {
            records += kText + Packed(key) + Packed(text);
        } else if (const std::optional<std::string> sealed = box.Seal(text)) {
            records += kSecret + Packed(key) + Packed(*sealed);
        } else {
            Log::Error("{} can't be encrypted and isn't stored", key);
        }
    }
    return Md5(records) + records;
}

bool Settings::Save()
{
    if (file.empty() || changed.empty()) return true;
    const FolderLock lock(file); // or another program could store something between reading and writing
    Values all;
    // Starts from what the file holds now, so that keys stored by other programs since the last
    // reading survive. They go back into the file but not into `values`. If the file can't be
    // read, all values in memory are written.
    if (!Read(file, all)) all = values;
    for (const std::string& key : changed) {
        all.erase(key);
        // A changed key without a value was deleted, so it stays erased.
        if (const auto value = values.find(key); value != values.end()) all.insert(*value);
    }
    const std::string bytes = Pack(all);
    // After a failure the changed keys are kept, and the next Save tries them again.
    if (!WriteFile(file, bytes) || !WriteFile(backup, bytes)) return false;
    changed.clear();
    return true;
}

int Settings::GetInt(std::string_view key, int fallback) const
{
    const auto value = values.find(key);
    const int* number = value == values.end() ? nullptr : std::get_if<int>(&value->second);
    return number ? *number : fallback;
}

std::string Settings::GetString(std::string_view key, std::string_view fallback) const
{
    const auto value = values.find(key);
    const std::string* text = value == values.end() ? nullptr : std::get_if<std::string>(&value->second);
    return text ? *text : std::string(fallback);
}

void Settings::SetInt(std::string_view key, int value) { Set(key, value); }

void Settings::SetString(std::string_view key, std::string_view value) { Set(key, std::string(value)); }

void Settings::Set(std::string_view key, Value value)
{
    // Setting an equal value causes no write. The kind counts too: the text "5" replaces the
    // number 5.
    if (const auto old = values.find(key); old != values.end() && old->second == value) return;
    values.insert_or_assign(std::string(key), std::move(value));
    changed.emplace(key);
}

bool Settings::Has(std::string_view key) const { return values.contains(key); }

void Settings::Delete(std::string_view key)
{
    if (const auto value = values.find(key); value != values.end()) {
        values.erase(value);
        // The key must be noted, or Save would take the old value from the file again.
        changed.emplace(key);
    }
}

void Settings::KeepSecret(std::string_view key)
{
    // Only the first call for a key counts. A value that exists already is marked as changed, so
    // that the next Save replaces its readable copy in the file.
    if (secrets.emplace(key).second && Has(key)) changed.emplace(key);
}

} // namespace drevan::engine
