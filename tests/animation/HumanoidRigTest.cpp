#include "animation/HumanoidRig.h"
#include "engine/Log.h"

#include <gtest/gtest.h>

using namespace drevan;

/// A node has a position. A collider has a position and a rotation, and its box a centre and a size.
TEST(HumanoidRig, ReadsNodesAndBoxesWithEitherLineEnd)
{
    // Parents may follow their children: head names neck, and neck names body, before those nodes
    // have been read.
    const std::string text = "collider,head,neck,1,2,3,0,0,0,10000,4,5,6,7,8,9\n"
                             "a remark\n"
                             "node,player,,0,0,0\n"
                             "node,neck,body,0,-20,+15\n"
                             "node,body,player, 1 ,0,9500\n";
    std::string withCarriageReturns = text;
    // The insertion moves the line feed to at + 1. Going on from there would find the same one
    // again, hence the step of 2.
    for (size_t at = 0; (at = withCarriageReturns.find('\n', at)) != withCarriageReturns.npos; at += 2)
        withCarriageReturns.insert(at, "\r");

    for (const std::string& file : {text, withCarriageReturns}) {
        const auto rig = HumanoidRig::Parse(file);
        ASSERT_TRUE(rig);
        EXPECT_EQ(rig->GetNodeInfo("player")->parent, -1);
        EXPECT_EQ(rig->GetNodeInfo("neck")->parent, rig->FindNode("body"));
        EXPECT_EQ(rig->GetNodeInfo("neck")->localPosition, IntVector3(0, -20, 15));
        EXPECT_EQ(rig->GetNodeInfo("nose"), nullptr);
        ASSERT_EQ(rig->GetColliders().size(), 1u);
        const BodyPartCollider& head = rig->GetColliders()[0];
        EXPECT_EQ(head.parent, rig->FindNode("neck"));
        EXPECT_EQ(head.localRotation, IntQuaternion::Identity);
        EXPECT_EQ(head.boxSize, IntVector3(7, 8, 9));
    }
}

TEST(HumanoidRig, RejectsAFaultyFileAndNamesTheLine)
{
    // In order: a number too few, a letter behind a number, a name used twice, an unknown parent,
    // two nodes that are each other's parent, a collider with 12 instead of 13 numbers, and one
    // with an unknown parent.
    for (const char* bad :
         {"node,body,player,0,0", "node,body,player,0,0,1m", "node,player,,0,0,0", "node,body,nobody,0,0,0",
          "node,a,b,0,0,0\nnode,b,a,0,0,0", "collider,head,player,0,0,0,0,0,0,1,0,0,0,0,0",
          "collider,head,nobody,0,0,0,0,0,0,1,0,0,0,0,0,0"})
    {
        engine::LogCapture log;
        EXPECT_FALSE(HumanoidRig::Parse(std::string("node,player,,0,0,0\n") + bad)) << bad;
        EXPECT_TRUE(log.Contains("line 2")) << bad;
    }
}
