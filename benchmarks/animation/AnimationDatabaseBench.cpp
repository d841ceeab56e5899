/*
 * Measures three costs of the clip database: building it from the package, querying it, and
 * placing the bones of a body. LoadAll opens the package and builds a new database in each
 * iteration. Query and PoseBody share one database and one rig, which are built at the first call
 * of Database and Rig and then last for the whole process.
 */
#include "animation/AnimationDatabase.h"
#include "animation/AnimationPackage.h"
#include "animation/AnimationQuery.h"
#include "animation/SkeletonPose.h"
#include "engine/AssetPackage.h"
#include "Folders.h"

#include <benchmark/benchmark.h>

using namespace drevan;

namespace {

std::unique_ptr<engine::AssetPackage> OpenPackage()
{
    return engine::AssetPackage::Open(DREVAN_BUILD_DIR "/PackagedAssets/animations.morva3d");
}

const HumanoidRig& Rig()
{
    // The package is a temporary that closes at the end of this statement, so the rig is held by
    // value.
    static const HumanoidRig rig = *AnimationPackage::ReadRig(*OpenPackage());
    return rig;
}

const AnimationDatabase& Database()
{
    // Nothing deletes the database, so it stays valid until the process ends and no time goes into
    // tearing it down.
    static const AnimationDatabase* database = [] {
        auto* loaded = new AnimationDatabase;
        loaded->Load(AnimationPackage::ReadClips(*OpenPackage()), Rig());
        return loaded;
    }();
    return *database;
}

void LoadAll(benchmark::State& state)
{
    for (auto _ : state) {
        const auto package = OpenPackage();
        AnimationDatabase database;
        database.Load(AnimationPackage::ReadClips(*package), *AnimationPackage::ReadRig(*package));
        state.counters["clips"] = static_cast<double>(database.Animations().size());
    }
}
BENCHMARK(LoadAll)->Unit(benchmark::kMillisecond);

/// The query of a body that goes straight ahead.
void Query(benchmark::State& state)
{
    const auto action = static_cast<PlayerAction>(state.range(0));
    const bool isMovement = action == PlayerAction::Movement;
    // The action decides which checks apply. Movement gets strictGait and strictStartDirection,
    // BallControl gets strictGait and checkStartFacing, and Deflect gets only checkStartFacing of
    // these three.
    const AnimationQuery query{.useAction = true,
                               .action = action,
                               .useTargetDirection = true,
                               .targetDirection = {6000, -8000, 0},
                               .useGait = true,
                               .strictGait = isMovement || action == PlayerAction::BallControl,
                               .gait = static_cast<Gait>(state.range(1)),
                               .useDirection = true,
                               .relativeDirection = IntVector3::NegAxisY,
                               .strictStartDirection = isMovement,
                               .checkStartFacing = !isMovement};
    std::vector<int> found;
    // clear() keeps this capacity, so up to 1000 hits need no allocation inside the timed loop.
    found.reserve(1000);
    for (auto _ : state) {
        found.clear();
        Database().Query(found, query);
        benchmark::DoNotOptimize(found.data());
    }
    state.counters["found"] = static_cast<double>(found.size());
}
BENCHMARK(Query)
    ->Args({int(PlayerAction::Movement), int(Gait::Idle)})
    ->Args({int(PlayerAction::Movement), int(Gait::Dribble)})
    ->Args({int(PlayerAction::Movement), int(Gait::Sprint)})
    ->Args({int(PlayerAction::BallControl), int(Gait::Walk)})
    ->Args({int(PlayerAction::Deflect), int(Gait::Idle)});

/// Places all bones of one body, as a tick does.
void PoseBody(benchmark::State& state)
{
    SkeletonPose pose(Rig());
    int frame = 0;
    for (auto _ : state) {
        // The frame runs from 0 to 23 and starts over, so two bodies in a row never share a frame.
        const PlacedFrame placed{
            .animation = &Database().GetAnimation(200), .frame = frame++ % 24, .position = IntVector3::Zero};
        for (size_t node = 0; node < Rig().Nodes().size(); ++node)
            benchmark::DoNotOptimize(pose.BoneMatrix(static_cast<int>(node), placed));
    }
}
BENCHMARK(PoseBody);

} // namespace
