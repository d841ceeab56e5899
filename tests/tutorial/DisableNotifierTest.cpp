/*
 * Checks that switching off a parent object notifies the subscribers of a notifier on its child,
 * in the order of their subscription, and that switching it on doesn't.
 */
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
    std::string notified;
    int32_t second = 0;
    notifier.Subscribe([&] {
        notified += "a";
        // The number is filled in below, before the first notification. In the second round it is
        // no longer subscribed, and removing it again must do no harm.
        notifier.Unsubscribe(second); // the second subscriber is still notified this time
    });
    second = notifier.Subscribe([&] { notified += "b"; });
    notifier.Subscribe([&] { notified += "c"; });
    engine.Frame(0.02);
    EXPECT_EQ(notified, "");

    scene.SetActive(false);
    EXPECT_EQ(notified, "abc");
    scene.SetActive(true);
    scene.SetActive(false);
    EXPECT_EQ(notified, "abcac");
}

} // namespace
} // namespace drevan
