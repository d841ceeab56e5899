/*
 * Builds encrypted archives with libzip in a TestFolder, unpacks them with ZipUtility::UnzipFile,
 * and then checks the files on disk, the calls to the observer and the log. MakeArchive writes
 * each archive, Observer records what was unpacked and how the run ended, and a LogCapture set up
 * before the call collects its messages. One test mixes good entries with names that lead out of
 * the target folder. The other goes through calls that have to fail, partly with archives damaged
 * byte by byte.
 */
#include "app/worker/ZipUtility.h"

#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/TestFolder.h"

#include <gtest/gtest.h>
#include <zip.h>

#include <utility>
#include <vector>

using namespace drevan;

namespace {

const std::string kPassword = "open sesame";

/// Creates an archive with the given entries. Those whose name ends with "/" are folders.
std::string MakeArchive(const std::filesystem::path& file,
                        const std::vector<std::pair<std::string, std::string>>& entries)
{
    zip_t* archive = zip_open(file.c_str(), ZIP_CREATE, nullptr);
    for (const auto& [name, text] : entries) {
        if (name.ends_with('/')) {
            zip_dir_add(archive, name.c_str(), 0);
            continue;
        }
        // With 0 as its last argument, zip_source_buffer neither copies nor frees the text. libzip
        // reads it only in zip_close, so the entries must stay alive and unchanged until then; the
        // caller's vector sees to that.
        const auto index =
            zip_file_add(archive, name.c_str(), zip_source_buffer(archive, text.data(), text.size(), 0), 0);
        zip_file_set_encryption(archive, index, ZIP_EM_TRAD_PKWARE, kPassword.c_str());
    }
    EXPECT_EQ(zip_close(archive), 0);
    return file;
}

// Refuses one entry by name and keeps every call in order, so that a test can see a missing, extra
// or repeated report.
struct Observer : UnzipProgress {
    bool AcceptEntry(const ZipEntry& entry) override { return entry.name != "unwanted"; }
    void EntryDone(const ZipEntry& entry) override
    {
        // The base method has to run as well, because Observer itself sets neither progressKB nor
        // isDone, which the test reads.
        UnzipProgress::EntryDone(entry);
        done.push_back(entry.name);
    }
    void Done(bool success) override
    {
        UnzipProgress::Done(success);
        ends.push_back(success);
    }
    std::vector<std::string> done;
    std::vector<bool> ends;
};

} // namespace

TEST(ZipUtility, UnpacksIntoItsFolderOnly)
{
    const TestFolder folder;
    // Two entries are expected to arrive. The folders aren't reported as done, the observer
    // refuses "unwanted", and the last three lead outside, with one warning each. With backslashes
    // as separators, "a\..\..\outside" enters a, returns to out and then leaves it, so it means
    // the same as "../outside".
    const std::string archive = MakeArchive(folder.path / "a.zip", {{"./", ""},
                                                                    {"sub/", ""},
                                                                    {"sub/one", std::string(50000, 'x')},
                                                                    {"other\\two", "2"},
                                                                    {"unwanted", "3"},
                                                                    {"../outside", "4"},
                                                                    {"a\\..\\..\\outside", "5"},
                                                                    {"/outside", "6"}});
    Observer observer;
    engine::LogCapture log;
    // The output path has a backslash as well, yet the files are looked up below under "out/", so
    // it must count as a separator on each platform.
    EXPECT_TRUE(ZipUtility::UnzipFile(archive, folder.path.string() + "\\out", kPassword, &observer));
    EXPECT_EQ(observer.done, (std::vector<std::string>{"sub/one", "other\\two"}));
    EXPECT_EQ(observer.ends, std::vector{true});
    EXPECT_TRUE(observer.isDone);
    EXPECT_GT(observer.progressKB, 0);
    EXPECT_EQ(engine::ReadFile(folder.path / "out/sub/one"), std::string(50000, 'x'));
    EXPECT_EQ(engine::ReadFile(folder.path / "out/other/two"), "2");
    EXPECT_FALSE(std::filesystem::exists(folder.path / "out/unwanted"));
    EXPECT_FALSE(std::filesystem::exists(folder.path / "outside"));
    EXPECT_FALSE(std::filesystem::exists("/outside"));
    EXPECT_EQ(log.Count(engine::LogLevel::Warning), 3u);
}

TEST(ZipUtility, ReportsFailuresOnce)
{
    const TestFolder folder;
    // Now and then a wrong password passes the archive's own check, and only the checksums of the texts reveal it. Very
    // short texts could match theirs by accident.
    const std::string archive = MakeArchive(folder.path / "a.zip", {{"one", "first text"}, {"two", "second text"}});
    // A zip archive has its central directory at the end, so the first half alone lacks the list
    // of entries.
    std::string cut = *engine::ReadFile(archive);
    cut.resize(cut.size() / 2);
    engine::WriteFile(folder.path / "cut.zip", cut);
    std::string renamed = *engine::ReadFile(archive);
    // The last "two" is the name in the central directory, which follows the entries themselves.
    // Flipping the lowest bit turns "t" into "u", so the directory says "uwo" while the entry's
    // own header still says "two".
    renamed[renamed.rfind("two")] ^= 1;
    engine::WriteFile(folder.path / "renamed.zip", renamed);
    const std::string out = folder.path / "out";

    struct Case {
        std::string archive, output, password;
        bool logged;
    };
    // An empty archive or output path fails without a log message, but the observer still hears of
    // it.
    for (const Case& c :
         {Case{archive, out, "wrong", true}, Case{archive, out, "", true},
          Case{folder.path / "cut.zip", out, kPassword, true}, Case{folder.path / "renamed.zip", out, kPassword, true},
          Case{folder.path / "missing.zip", out, kPassword, true}, Case{archive, "", kPassword, false},
          Case{"", out, kPassword, false}})
    {
        Observer observer;
        engine::LogCapture log;
        EXPECT_FALSE(ZipUtility::UnzipFile(c.archive, c.output, c.password, &observer));
        // Comparing the whole list also catches a second call of Done.
        EXPECT_EQ(observer.ends, std::vector{false});
        EXPECT_EQ(log.Contains("[ZipUtility.UnzipFile]: "), c.logged) << c.archive;
        // All cases share the output folder, so a file left behind by one would fail the later
        // ones too. In the renamed archive "one" is intact, but it must not remain either.
        EXPECT_FALSE(std::filesystem::exists(out + "/one"));
    }
}
