/*
 * Puts the loading of assets under stress. One test damages the texts of a prefab and a timeline
 * at one place after another and uses whatever the readers still accept. The other opens the same
 * package fifty times and compares the memory and the graphics objects of the last round with
 * those of an early one.
 */
#include "engine/AssetPackage.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/PackageWriter.h"
#include "Folders.h"
#include "stage/MeshBuilder.h"
#include "stage/MeshRenderer.h"
#include "stage/motion/Director.h"
#include "stage/Prefab.h"
#include "stage/TestStage.h"

#include <gtest/gtest.h>

#include <malloc.h>

using namespace drevan;
using namespace drevan::stage;

/// Files that are cut off or changed at any place may be refused, but never crash the program.
TEST(Assets, SurviveDamagedFiles)
{
    const std::string prefab = R"(<Object name="A" at="0 0 5" turned="0 90 0" scale="1 1 1" active="true" layer="1">
<Clip name="in" length="0.1" repeats="true" starts="true" next="in"><Key object="B" of="at" at="0 0.1" is="0 0 0, 1 1 1" ease="InQuad"/><Mark name="x" at="0.1"/></Clip>
<Particles rate="90" burst="9" life="1 2" size="0.1 1" colours="#ffffff #00000080" spread="20" round="0.1"/>
<Object name="B"><Label text="Hi" size="0.5" colour="#ff0000"/><Line points="0 0 0, 1 1 1" width="1 2"/></Object>
<AudioSource starts="true" volume="1"/><Camera order="2" flatHeight="3"/><Box size="1 1 1"/></Object>)";
    const std::string timeline = R"(<Timeline length="0.1"><Track name="A" object="B"><Movement start="0" length="0.1"
easeIn="0.1"><Key of="scale" at="0 0.1" is="1 1 1, 2 2 2"/></Movement><Sound start="0"/></Track></Timeline>)";
    TestStage stage;
    const engine::LogCapture log;
    // Kind 0 cuts the text off before the place, kind 1 puts a "9" there, and kind 2 flips two
    // bits, which turns an ASCII character into a byte beyond ASCII. For example, place 4 gets
    // kind 1, so the prefab begins with "<Obj9ct".
    const auto damage = [](const std::string& good, size_t at, int kind) {
        std::string bytes = kind == 0 ? good.substr(0, at) : good;
        if (kind > 0) bytes[at] = kind == 1 ? '9' : char(bytes[at] ^ 0x84);
        return bytes;
    };
    auto& director = stage.engine.scene.Create("Director").AddComponent<Director>();
    for (size_t at = 0; at < prefab.size(); ++at) {
        if (const auto read = Prefab::Read({"Damaged", damage(prefab, at, int(at % 3))})) {
            engine::SceneObject& object = read->Instantiate();
            stage.engine.Frame(0.05);
            // 16 is no multiple of 3, so the places that are drawn still go through all three
            // kinds of damage.
            if (at % 16 == 0) stage.Render(16, 16);
            object.Destroy();
        }
        // The timeline is shorter than the prefab, and damage() must not write beyond its end.
        if (at >= timeline.size()) continue;
        // The result isn't checked here, so the director also has to cope with a timeline that was
        // refused.
        director.timeline = Timeline::Read({"Damaged", damage(timeline, at, int(at % 3))});
        director.Play();
        stage.engine.Frame(0.05);
        director.Stop();
    }
    // Without this, the test would also pass if the readers said nothing about the damage.
    EXPECT_GT(log.Lines().size(), 100u);
}

/// Loads, shows and unloads textures again and again.
TEST(Assets, AreFreedWithTheirPackage)
{
    TestStage stage;
    const engine::Picture large(1024, 1024);
    const std::string file = DREVAN_BUILD_DIR "/large.png";
    ASSERT_TRUE(large.SavePng(file));
    engine::PackageWriter writer;
    writer.Add("Large.png", *engine::ReadFile(file));
    const std::string bytes = *writer.Bytes();
    MeshBuilder shapes;
    shapes.AddBall({}, 1);
    auto& ball =
        stage.Add<MeshRenderer>("Ball", {0, 0, 5}, shapes.Build(), std::vector{engine::Asset<Material>::Make("Lit")});

    size_t memory = 0;
    int objects = 0;
    for (int i = 0; i < 50; ++i) {
        const auto package = engine::AssetPackage::Open(bytes, "Large");
        ball.Own().texture = package->Load<Texture>("Large.png");
        stage.Render(16, 16);
        const struct mallinfo2 info = mallinfo2();
        // Starting from the sixth round keeps out what is allocated just once, on first use.
        if (i == 5) {
            // Large blocks are mapped separately by malloc and appear only in hblkhd, so both
            // numbers are needed.
            memory = info.uordblks + info.hblkhd;
            objects = stage.engine.Get<Graphics>().ObjectCount();
        }
        if (i < 49) continue;
        // 44 rounds lie between the two measurements. Even 1 MB left behind by each of them would
        // exceed these 24 MB.
        EXPECT_LT(info.uordblks + info.hblkhd, memory + (24 << 20)); // the driver frees some memory a bit later
        EXPECT_EQ(stage.engine.Get<Graphics>().ObjectCount(), objects);
    }
}
