/*
 * Adds the state of a match to a picture. For each active player, AddPerson puts a line and a disc
 * on the ground and a figure in his current pose above them. The ball comes last, so that its disc
 * covers those of the players. Coordinates change from match to scene axes on the way.
 */
#include "developer/MatchFigures.h"

#include "animation/EffectAttachPoint.h"
#include "developer/Figure.h"
#include "developer/Painter.h"
#include "match/Match.h"

#include <cmath>
#include <numbers>

namespace drevan {

using engine::Colour;
using engine::Vector3;

namespace {

constexpr Colour kWhite{0.97f, 0.97f, 0.97f};
constexpr Colour kKeeper{0.95f, 0.78f, 0.15f};
constexpr Colour kBlack{0.12f, 0.12f, 0.14f};

engine::FigurePose PoseOf(const SHumanoidBase& body)
{
    const auto toScene = [](SFix x, SFix y, SFix z) { // z points up in the match, y in the scene
        return Vector3{SFix::ToFloat(x), SFix::ToFloat(z), SFix::ToFloat(y)};
    };
    engine::FigurePose pose;
    for (size_t i = 0; i < pose.size(); ++i) {
        // The last column of the matrix is the position. Column 1 is the bone's y axis, which
        // points forwards in the scene, and column 2 its z axis, which points up. Column 0 isn't
        // needed, as the rotation follows from these two.
        const SMatrix4x4& bone = body.GetBonePosition(kBoneNames[i]);
        pose[i].position = toScene(bone.m03, bone.m13, bone.m23);
        pose[i].rotation = engine::Quaternion::LookRotation(toScene(bone.m01, bone.m11, bone.m21),
                                                            toScene(bone.m02, bone.m12, bone.m22));
    }
    return pose;
}

// Four strips through the middle, each turned by 45 degrees against the last, together fill a
// regular octagon. Each strip is as wide as one side of it: for a radius of 0.9 that is 2 * 0.9 *
// tan(22.5°), about 0.75.
void AddDisc(Painter& painter, Vector3 middle, float radius, Colour colour)
{
    constexpr int kStrips = 4;
    constexpr float kStep = std::numbers::pi_v<float> / kStrips;
    for (int i = 0; i < kStrips; ++i) {
        const Vector3 end = Vector3{std::cos(i * kStep), 0, std::sin(i * kStep)} * radius;
        painter.AddStrip(middle - end, middle + end, 2 * radius * std::tan(kStep / 2), colour);
    }
}

void AddPerson(Painter& painter, const MatchPlayerBase& person, Colour shirt)
{
    const Vector3 place = person.Position().Flat().ToEngineVector();
    painter.AddStrip(place, place + person.Velocity().Flat().ToEngineVector(), 0.25f, shirt);
    AddDisc(painter, place, 0.9f, shirt);
    // Shorts, boots, skin and hair keep their default colours.
    AddFigure(painter.solids, PoseOf(person.Body()), {.shirt = shirt, .socks = shirt});
}

} // namespace

void AddMatch(Painter& painter, const Match& match)
{
    for (int32_t side : {0, 1}) {
        const MatchTeam& team = match.TeamAt(side);
        for (const MatchPlayer* player : team.Players()) {
            if (player->IsActive())
                AddPerson(painter, *player, player->IsGoalkeeper() ? kKeeper : team.GetTeamData().ShirtColor);
        }
    }
    const Vector3 ball = match.ball.CurrentPos().ToEngineVector();
    // The discs stay at height 0 below the ball, even when it is in the air. The smaller white one
    // leaves a black ring 0.1 m wide.
    AddDisc(painter, {ball.x, 0, ball.z}, 0.55f, kBlack);
    AddDisc(painter, {ball.x, 0, ball.z}, 0.45f, kWhite);
    painter.solids.colour = kWhite;
    painter.solids.AddBall(ball, 0.12f);
}

} // namespace drevan
