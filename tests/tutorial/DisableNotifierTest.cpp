#include "tutorial/DisableNotifier.h"
#include "engine/Engine.h"
#include "engine/SceneObject.h"

#include <gtest/gtest.h>

#include <string>

namespace drevan {
namespace {

TEST(DisableNotifierTest, NotifiesItsSubscribersInOrder)
{
    engine::Engine engine;
    engine::SceneObject& scene = engine.scene.Create("Close-up");
    auto& notifier = engine.scene.Create("Rig", &scene).AddComponent<DisableNotifier>();
    std::string heard;
    int32_t second = 0;
    notifier.Subscribe([&] {
        heard += "a";
        notifier.Unsubscribe(second); // the second subscriber is still notified this time
    });
    second = notifier.Subscribe([&] { heard += "b"; });
    notifier.Subscribe([&] { heard += "c"; });
    engine.Frame(0.02);
    EXPECT_EQ(heard, "");

    scene.SetActive(false);
    EXPECT_EQ(heard, "abc");
    scene.SetActive(true);
    scene.SetActive(false);
    EXPECT_EQ(heard, "abcac");
}

} // namespace
} // namespace drevan
