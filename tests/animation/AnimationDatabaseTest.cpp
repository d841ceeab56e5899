/*
 * Tests how clips given as text are loaded into an AnimationDatabase, mirrored, blended into
 * transitions and found by queries. Clip writes the text of a simple movement, and the fixture
 * loads the clips of SomeClips anew for each of its tests, on the small skeleton from Rig. The
 * last two tests fill databases of their own: one with damaged texts, the other with clips whose
 * names start with different letters, so that the result of a query can be written as a short
 * string.
 */
#include "animation/AnimationDatabase.h"
#include "animation/AnimationQuery.h"
#include "animation/HumanoidRig.h"
#include "engine/Log.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace drevan;

namespace {

/// Returns a clip in which a body moves forward (-y) for 24 frames. `speed` is in cm per frame.
AnimationText Clip(std::string name, int speed, std::string properties, std::string extra = "")
{
    // At speed 5 the position in frame 23 is y = -1.15. At speed 0 it is written as "-0.00", which
    // a replacement in FindsMatchingClips relies on.
    const auto place = [speed](int frame) { return fmt::format("{},0,-{:.2f},0", frame, speed * frame / 100.0); };
    // Keys in frames 0, 1, 22 and 23 set the speed at both ends, so changing the last key is
    // enough to change how a clip ends.
    return {
        std::move(name),
        fmt::format("player,{},{},{},{}\nbody,0,0,0,0,1,22,0,0,0,1,23,0,0,0,1\nleft_ankle,0,0,0,0,1\n{}<prop>{}</prop>",
                    place(0), place(1), place(22), place(23), extra, properties)};
}

const HumanoidRig& Rig()
{
    // The ankles are 8000 below a body at 9000, which leaves them at a height of 1000, as the test
    // of AnklePosition expects. They lie on opposite sides in x, so mirroring swaps them.
    static const HumanoidRig rig = *HumanoidRig::Parse("node,player,,0,0,0\nnode,body,player,0,0,9000\n"
                                                       "node,left_ankle,body,1000,0,-8000\n"
                                                       "node,right_ankle,body,-1000,0,-8000\n");
    return rig;
}

/// Some words in the names tell what the clips are for (see kClipWords). From the templates, the database makes
/// transitions between gaits.
std::vector<AnimationText> SomeClips()
{
    // The clips aren't sorted by name, so the tests can tell whether the database does it. The
    // last one has an incomplete key and must be the only one to fail.
    return {
        Clip("kick", 5, "<type>shot</type>", "extension,football,3,0.1,-0.4,0.1\n"),
        Clip("000_idlelevel1", 0, "<idlelevel>1</idlelevel>"),
        Clip("save", 0, "<type>deflect</type><incoming_special_state>ready</incoming_special_state>",
             "extension,football,10,-0.1,0,0.1\n"),
        Clip("b templates dribble", 3, "<steps>2</steps>"),
        Clip("a templates idle", 0, "<steps>1</steps>"),
        Clip("c templates sprint", 7, ""),
        {"broken", "player,0,0"},
    };
}

int IndexOf(const AnimationDatabase& database, std::string_view name)
{
    // An absent name gives -1, which lets a test check that a clip doesn't exist. Don't pass that
    // on to GetAnimation.
    const auto found = std::ranges::find(database.Animations(), name, &HumanoidAnimation::Name);
    return found == database.Animations().end() ? -1 : static_cast<int>(found - database.Animations().begin());
}

class AnimationDatabaseTest : public testing::Test {
protected:
    AnimationDatabase database;

    void SetUp() override
    {
        engine::LogCapture log;
        database.Load(SomeClips(), Rig());
        // A single line in the log also shows that the other six clips were read without
        // complaint.
        EXPECT_EQ(log.Lines().size(), 1u);
        EXPECT_TRUE(log.Contains("broken, line 1"));
    }
    std::vector<std::string> Names(const AnimationQuery& query) const
    {
        std::vector<int> found;
        database.Query(found, query);
        std::vector<std::string> names;
        for (const int index : found)
            names.push_back(database.GetAnimation(index).Name());
        return names;
    }
};

} // namespace

TEST_F(AnimationDatabaseTest, NumbersClipsByName)
{
    const auto& clips = database.Animations();
    ASSERT_GT(clips.size(), 5u);
    // The last five clips are the idle one, which has no mirrored twin, and "kick" and "save" with
    // theirs. The templates themselves aren't kept under their own names, and all clips before
    // these five are transitions.
    const size_t transitions = clips.size() - 5;
    // Transitions come in pairs with the mirrored clip first, whereas "kick" stands before its
    // twin.
    for (size_t i = 0; i < transitions; i += 2)
        EXPECT_EQ(clips[i].Name(), clips[i + 1].Name() + "_mirror");
    EXPECT_EQ(clips[transitions].Name(), "000_idlelevel1");
    EXPECT_EQ(clips[transitions + 1].Name(), "kick");
    EXPECT_EQ(clips[transitions + 2].Name(), "kick_mirror");
    EXPECT_EQ(clips[transitions + 4].Name(), "save_mirror");

    std::vector<AnimationText> files = SomeClips();
    // The same files in reverse order must get the same numbers, so an index doesn't depend on the
    // order in which files are found.
    std::ranges::reverse(files);
    AnimationDatabase other;
    engine::LogCapture log;
    other.Load(std::move(files), Rig());
    ASSERT_EQ(other.Animations().size(), clips.size());
    for (size_t i = 0; i < clips.size(); ++i)
        EXPECT_EQ(other.Animations()[i].Name(), clips[i].Name());
}

/// The names of transitions contain the gaits (v), and in degrees how the body is turned (b) and how it changes
/// direction (a).
TEST_F(AnimationDatabaseTest, BlendsTemplatesIntoTransitions)
{
    EXPECT_EQ(IndexOf(database, "autogen [v1 b0.0000] => [v3 b0.0000 a0.0000]"), -1)
        << "there is no transition straight from dribbling to sprinting";
    const int turn = IndexOf(database, "autogen [v0 b0.0000] => [v1 b0.0000 a89.9972]");
    ASSERT_GE(turn, 0);
    const HumanoidAnimation& clip = database.GetAnimation(turn);
    EXPECT_EQ(clip.properties.steps, 2) << "the properties come from the second template";
    EXPECT_EQ(clip.properties.priority, 1);
    EXPECT_EQ(clip.FrameCount(), 24);
    EXPECT_EQ(clip.StartSpeedKey(), 0);
    EXPECT_EQ(clip.EndSpeedKey(), 35000);
    // 15708 is a quarter turn in units of 1/10000 radian, as pi / 2 is about 1.5708. It matches
    // the 89.9972 degrees in the name; the tolerance of 100 is about 0.6 degrees.
    EXPECT_NEAR(clip.EndMoveAngleL(), 15708, 100);
    EXPECT_NEAR(clip.EndYawOffsetL(), 0, 300);
}

TEST_F(AnimationDatabaseTest, FindsTheBodyPartThatMeetsTheBall)
{
    const HumanoidAnimation& kick = database.GetAnimation(IndexOf(database, "kick"));
    // The frame is that of the ball's key. The ball and the left ankle both have a positive x, the
    // right ankle a negative one, and in the mirrored clip the sides change.
    EXPECT_EQ(kick.properties.contactFrame, 3);
    EXPECT_EQ(kick.properties.contactBone, "left_ankle");
    EXPECT_EQ(database.GetAnimation(IndexOf(database, "kick_mirror")).properties.contactBone, "right_ankle");
    EXPECT_EQ(kick.AnklePosition(true, 2), IntVector3(999, 0, 1000));
    EXPECT_EQ(database.GetSector(kick.properties.endSector).level, Gait::Walk);

    const HumanoidAnimation& idle = database.GetAnimation(IndexOf(database, "000_idlelevel1"));
    // This clip has no key for the ball, so there is no contact.
    EXPECT_EQ(idle.properties.contactFrame, -1);
    EXPECT_EQ(idle.properties.endSector, 0);

    const KeyedAnimationExtension& ball =
        *database.GetAnimation(IndexOf(database, "save_mirror")).GetExtension("football");
    EXPECT_EQ(ball.KeyCount(), 4) << "three more keys lead the ball to the contact";
    IntVector3 position;
    // The file gives the ball only in frame 10, yet a position is expected in frame 4, too.
    EXPECT_TRUE(ball.TryGetPosition(4, position));
}

TEST(AnimationDatabase, SurvivesADamagedFile)
{
    const AnimationText whole = Clip("save", 3, "<type>deflect</type><balldirection>0,-1,0</balldirection>",
                                     "extension,football,10,-0.1,0,0.1\nikclip,left,1,9\n");
    engine::LogCapture log;
    int loaded = 0;
    const auto load = [&](std::string text) {
        AnimationDatabase database;
        database.Load({{"damaged", std::move(text)}}, Rig());
        // Counts the texts that still give a clip. The checks at the end make sure that both
        // outcomes occur often: damage that is tolerated and damage that is logged.
        loaded += !database.Animations().empty();
        std::vector<int> found;
        // A wrong value may get through loading and only matter once a filter reads it. The result
        // is of no interest here; the query just has to return.
        database.Query(found, {.allowLastDitch = true, .useDirection = true, .relativeDirection = {1, 0, 0}});
    };
    // Each position gives seven texts: one that is cut off there, which is empty for i = 0, and
    // six with another character in that place. Now and then that character is the original one,
    // and the text stays whole.
    for (size_t i = 0; i < whole.text.size(); ++i) {
        load(whole.text.substr(0, i));
        for (const char wrong : {'9', ',', '-', '\n', '<', '\0'}) {
            std::string text = whole.text;
            text[i] = wrong;
            load(std::move(text));
        }
    }
    EXPECT_GT(loaded, 100);
    EXPECT_GT(log.Lines().size(), 100u);
}

TEST(AnimationQuery, FindsMatchingClips)
{
    const auto replaced = [](AnimationText clip, std::string_view part, std::string_view by) {
        // If the part isn't in the text, rfind gives npos and replace throws std::out_of_range, so
        // a change to the format in Clip can't go unnoticed.
        clip.text.replace(clip.text.rfind(part), part.size(), by);
        return clip;
    };
    AnimationDatabase database;
    // Unlike "kick" above, these clips get no mirrored twins, so each letter stands for one clip.
    // The rotations of h and i end with 0.7071, the sine and cosine of 45 degrees: a quaternion
    // with these as z and w turns the body by 90 degrees about z, and a negative z turns it the
    // other way.
    database.Load(
        {Clip("a 000_idlelevel1", 0, ""),
         Clip("b 000_idlelevel1 ball in hand", 0,
              "<incoming_retain_state>elbow</incoming_retain_state>"
              "<outgoing_retain_state>elbow</outgoing_retain_state>"),
         Clip("c 000_idlelevel1 lying", 0, "<incoming_special_state>lying</incoming_special_state>"),
         Clip("d 000_idlelevel1 dribble", 3, "<type>movement</type><specialvar2>2</specialvar2>"),
         Clip("e 000_idlelevel1 walk", 5, "<type>trip</type><triptype>2</triptype>"),
         Clip("f 000_idlelevel1 sprint", 7, "<type>trip</type><lastditch>true</lastditch>"),
         Clip("g 000_idlelevel1 pass", 5,
              "<type>longpass</type><balldirection>0,-1,0</balldirection>"
              "<incomingballdirection>0,1,0</incomingballdirection>"),
         replaced(Clip("h 000_idlelevel1 turn left", 0, "<type>shot</type>"), "23,0,0,0,1", "23,0,0,0.7071,0.7071"),
         replaced(Clip("i 000_idlelevel1 turn right", 0, "<type>shot</type>"), "23,0,0,0,1", "23,0,0,-0.7071,0.7071"),
         Clip("j 000_idlelevel1 strong", 0,
              "<type>dash</type><forcedfoot>strong</forcedfoot><leftfoot/><touchfoot>left</touchfoot>"),
         replaced(Clip("k 000_idlelevel1 start to sprint", 0, "<type>charge</type>"), "23,0,-0.00,0", "23,0,-0.07,0")},
        Rig());

    using enum PlayerAction;
    // Clips move along -y. The ball directions below lie on both sides of a limit: (6000, -8000)
    // has a cosine of 0.8 to forward and is accepted, (8000, -6000) has 0.6 and isn't. The
    // incoming direction with z = -10000 must match as well, so its height may not count.
    const IntVector3 forward = IntVector3::NegAxisY;
    // The letters follow the clips' numbers, not the alphabet: the trip e comes after the shots h
    // and i. Without any filter b and c are still left out, as they need a state that the query
    // doesn't name, and f needs allowLastDitch. An action without clips of its own can find
    // others: Header gets the movement clips, but HighPass gets none.
    const struct {
        const char* expected; ///< the first letters of the clips that are found, in order
        PlayerAction action;  ///< None for any
        AnimationQuery query;
    } cases[] = {
        {"adghiejk", None, {}},
        {"adghiefjk", None, {.allowLastDitch = true}},
        {"g", ThroughPass, {}},
        {"", HighPass, {}},
        {"ad", Header, {}},
        {"a", Movement, {.useGait = true, .gait = Gait::Idle}},
        {"ad", Movement, {.useGait = true, .gait = Gait::Dribble}},
        {"d", Movement, {.useGait = true, .idleStartOnlyIdle = true, .gait = Gait::Dribble}},
        {"d", Movement, {.useGait = true, .gait = Gait::Walk}},
        {"", Movement, {.useGait = true, .strictGait = true, .gait = Gait::Walk}},
        {"ef", Trip, {.allowLastDitch = true, .useGait = true, .gait = Gait::Dribble}},
        {"e", Trip, {.allowLastDitch = true, .useGait = true, .noSprintStartFromDribble = true, .gait = Gait::Dribble}},
        {"k", Charge, {.useGait = true, .gait = Gait::Dribble}},
        {"", Charge, {.useGait = true, .endSpeedBetween = true, .gait = Gait::Dribble}},
        {"e", Trip, {.allowLastDitch = true, .noSprintEnd = true}},
        {"d", Movement, {.useEndGait = true, .endGait = Gait::Dribble}},
        {"f", Trip, {.allowLastDitch = true, .useTripLevel = true, .tripLevel = 1}},
        {"a", Movement, {.specialVar1 = 1, .specialVar2 = 3}},
        {"c", None, {.specialState = "lying"}},
        {"b", None, {.retainState = "elbow"}},
        {"b", None, {.retainState = "the other hand"}},
        {"", Movement, {.touchQuality = TouchQuality::HoldBall}},
        {"hi", Shot, {}},
        // A body that turns left would turn its back on a target to the right.
        {"i", Shot, {.useTargetDirection = true, .targetDirection = {-9000, 4000, 0}, .relativeDirection = forward}},
        {"g", ThroughPass, {.useOutgoingBallDirection = true, .outgoingBallDirection = {6000, -8000, 0}}},
        {"", ThroughPass, {.useOutgoingBallDirection = true, .outgoingBallDirection = {8000, -6000, 0}}},
        {"g", ThroughPass, {.useIncomingBallDirection = true, .incomingBallDirection = {6000, 8000, -10000}}},
        {"", ThroughPass, {.useIncomingBallDirection = true, .incomingBallDirection = {8000, 6000, 0}}},
        {"g", ThroughPass, {.useDirection = true, .relativeDirection = {9999, -100, 0}}},
        {"", ThroughPass, {.useDirection = true, .relativeDirection = {9999, -100, 0}, .strictStartDirection = true}},
        {"j", Dash, {.useFootPreference = true}},
        {"", Dash, {.useFootPreference = true, .preferredFoot = FootSide::Left}},
    };
    // Copies each row, because the action still has to be entered into its query and the table is
    // const.
    for (auto [expected, action, query] : cases) {
        SCOPED_TRACE(fmt::format("{} {}", expected, int(action)));
        query.useAction = action != None;
        query.action = action;
        std::vector<int> found;
        database.Query(found, query);
        std::string letters;
        for (const int index : found)
            letters += database.GetAnimation(index).Name()[0];
        EXPECT_EQ(letters, expected);
    }
}
