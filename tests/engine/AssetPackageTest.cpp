/*
 * Writes packages with PackageWriter and reads them back through AssetPackage and PackageManifest,
 * with Resources as a second source of assets. The tests settle how names are matched, how long a
 * loaded asset lives, and that damaged or oversized content gives an empty result and a logged
 * error, not wrong bytes. A LogCapture is created just before the step whose errors it is to
 * count.
 */
#include "engine/AssetPackage.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/PackageManifest.h"
#include "engine/PackageWriter.h"
#include "engine/Resources.h"
#include "engine/TestFolder.h"

#include <gtest/gtest.h>

#include <filesystem>

using namespace drevan::engine;
namespace fs = std::filesystem;

TEST(AssetPackage, FindsItsAssetsByName)
{
    PackageWriter writer;
    writer.Add("Main.lua.bytes", "print(1)");
    writer.Add("empty", "");
    const drevan::TestFolder folder;
    const fs::path file = folder.path / "package";
    ASSERT_TRUE(writer.Save(file));
    // The same package is opened from the file and from memory, and both have to answer alike.
    for (const auto& package : {AssetPackage::Open(file), AssetPackage::Open(*ReadFile(file), "memory")}) {
        ASSERT_TRUE(package);
        EXPECT_EQ(package->Names(), (std::vector<std::string>{"Main.lua.bytes", "empty"}));
        // Find ignores case but needs the whole name with its extension, so "main" finds nothing.
        // An asset without bytes is found as an empty text, which differs from nullopt.
        EXPECT_EQ(package->Find("main.LUA.bytes"), "print(1)");
        EXPECT_EQ(package->Find("empty"), "");
        EXPECT_EQ(package->Find("main"), std::nullopt);
    }
    fs::remove(file);
    LogCapture log;
    EXPECT_FALSE(AssetPackage::Open(file));
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
}

TEST(AssetPackage, UnloadsItsAssets)
{
    // Load creates an asset through the static Read of its type. A null result means that the
    // bytes make no asset, as with empty ones here.
    struct Word {
        static std::unique_ptr<Word> Read(const AssetFile& file)
        {
            return file.bytes.empty() ? nullptr : std::make_unique<Word>(Word{file.bytes});
        }
        std::string text;
    };
    PackageWriter writer;
    writer.Add("word", "goal");
    writer.Add("empty", "");
    auto package = AssetPackage::Open(*writer.Bytes(), "words");
    const Asset<Word> word = package->Load<Word>("Word");
    ASSERT_TRUE(word);
    EXPECT_EQ(word->text, "goal");
    // The second Load returns the asset that the first one read, although the name is spelled
    // differently.
    EXPECT_EQ(package->Load<Word>("word"), word);
    EXPECT_FALSE(package->Load<Word>("empty") || package->Load<Word>("missing"));
    package.reset();
    // The package owns the assets that it has loaded. The handle doesn't keep one alive but
    // becomes null with it.
    EXPECT_FALSE(word);

    Resources resources;
    resources.Add("word", "foul");
    Asset<Word> kept = resources.Load<Word>("word");
    // Removes only what nobody holds, so the asset in "kept" stays.
    resources.ClearUnused();
    EXPECT_TRUE(kept);
    // Without this the asset would still be in use at the second ClearUnused, and the new bytes
    // would not be read.
    kept = {};
    resources.Add("word", "corner");
    // Adding new bytes under a name doesn't touch the asset already read from the old ones; it is
    // returned until ClearUnused drops it.
    EXPECT_EQ(resources.Load<Word>("word")->text, "foul");
    resources.ClearUnused();
    EXPECT_EQ(resources.Load<Word>("word")->text, "corner");
}

TEST(AssetPackage, DamagedFilesNeverReturnWrongBytes)
{
    PackageWriter writer;
    const std::string text(300, 'x');
    writer.Add("text", text);
    const std::string good = *writer.Bytes();

    std::vector<std::string> foreign{"neither an archive nor empty"};
    // Adds every shorter beginning of the package, from 0 bytes to one less than the whole.
    for (size_t size = 0; size < good.size(); ++size)
        foreign.push_back(good.substr(0, size));
    for (const std::string& bytes : foreign) {
        LogCapture log;
        ASSERT_FALSE(AssetPackage::Open(bytes, "cut")) << bytes.size();
        ASSERT_EQ(log.Count(LogLevel::Error), 1u);
    }
    // Flips one bit at a time; bit 13, for example, is bit 5 of byte 1. The package may refuse to
    // open, with one error, or open with its one name intact.
    for (size_t bit = 0; bit < good.size() * 8; ++bit) {
        std::string bytes = good;
        bytes[bit / 8] ^= 1 << bit % 8;
        LogCapture log;
        const auto package = AssetPackage::Open(bytes, "damaged");
        ASSERT_TRUE(package ? package->Names() == std::vector<std::string>{"text"} : log.Count(LogLevel::Error) == 1)
            << bit;
        const auto found = package ? package->Find("text") : std::nullopt;
        // Finding nothing counts as right, because value_or then supplies the text itself; only
        // different bytes fail.
        ASSERT_EQ(found.value_or(text), text) << bit;
    }
}

TEST(AssetPackage, LimitsTheSizeOfAnAsset)
{
    PackageWriter writer;
    // 64 << 20 is 67,108,864 bytes, and one more exceeds the limit. Writing and opening still
    // succeed: the limit applies when the asset is read.
    writer.Add("bomb", std::string((64 << 20) + 1, '\0'));
    const auto package = AssetPackage::Open(*writer.Bytes(), "small");
    LogCapture log;
    EXPECT_EQ(package->Find("bomb"), std::nullopt);
    EXPECT_TRUE(log.Contains("bomb in small is too large"));
}

TEST(PackageManifest, ListsAllThatAPackageNeeds)
{
    PackageManifest manifest;
    manifest.Add("hall", {"common", "fonts"});
    manifest.Add("common", {"shaders", "hall"}); // a circular dependency
    manifest.AddVariant("hall.hd");
    PackageWriter writer;
    manifest.Write(writer);

    const auto read = PackageManifest::Read(*AssetPackage::Open(*writer.Bytes(), "PackagedAssets"));
    ASSERT_TRUE(read);
    // Includes what "hall" needs through "common", but not "hall" itself, which the circle leads
    // back to. "fonts" was never added as a package of its own and simply has no dependencies.
    EXPECT_EQ(read->AllDependencies("hall"), (std::vector<std::string>{"common", "fonts", "shaders"}));
    EXPECT_EQ(read->AllDependencies("fonts"), std::vector<std::string>{});
    EXPECT_EQ(read->Variants(), std::vector<std::string>{"hall.hd"});
}
