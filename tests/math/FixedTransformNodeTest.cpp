/*
 * Checks how a node derives its world pose from its local pose and a parent that SetParent copies.
 * World values are cached, so the child's new position shows only after MarkDirty, and the
 * parent's changes only after another SetParent.
 */
#include "math/FixedTransformNode.h"

#include <gtest/gtest.h>

using namespace drevan;

TEST(FixedTransformNode, FollowsACopyOfItsParent)
{
    FixedTransformNode parent("parent");
    parent.SetLocalPosition({10, 0, 0}, false);
    parent.SetLocalScale(SVector3(2));
    FixedTransformNode child("child");
    child.SetLocalPosition({1, 0, 0}, false);
    child.SetParent(&parent);
    // 10 + 2 * 1: the parent's scale applies to the local position.
    EXPECT_EQ(child.GetWorldPosition(), SVector3(12, 0, 0));
    EXPECT_EQ(child.GetWorldScale(), SVector3(2));

    parent.SetLocalPosition({50, 0, 0}, false);
    child.SetLocalPosition({2, 0, 0}, false);
    EXPECT_EQ(child.GetWorldPosition(), SVector3(12, 0, 0));
    child.MarkDirty();
    EXPECT_EQ(child.GetWorldPosition(), SVector3(14, 0, 0));
    EXPECT_EQ(child.GetParent()->GetWorldPosition(), SVector3(10, 0, 0));

    SQuaternion quarter;
    quarter.SetAngleAxis(SFix::kPiOver2, SVector3::SV001);
    parent.SetLocalRotation(quarter, false);
    child.SetParent(&parent);
    child.MarkDirty();
    // The second SetParent brought in the new place and turn: x = 2, scaled to 4, now points along
    // y.
    EXPECT_LT(child.GetWorldPosition().GetDistance({50, 4, 0}), SFix::kDot01);

    child.SetMode(TransformMode::Absolute);
    child.MarkDirty();
    EXPECT_EQ(child.GetWorldPosition(), SVector3(2, 0, 0));
    EXPECT_EQ(child.GetWorldScale(), SVector3(1));
}
