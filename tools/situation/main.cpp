/*
 * Brings a match into a chosen position by the steps on the command line and saves a picture of
 * it. main hands the steps to Situation::Do one by one; they change the match, or the view in the
 * case of "near", and Draw shows what they have led to. Their order matters: "tactics" replaces
 * the match, so whatever earlier steps did to the ball and the players is gone, while "near" can
 * stand anywhere.
 */
#include "data/MatchData.h"
#include "developer/MatchFigures.h"
#include "developer/Painter.h"
#include "developer/Pitch.h"
#include "Folders.h"
#include "match/DemoMatch.h"
#include "Steps.h"

using namespace drevan;

namespace {

constexpr const char* kUsage = R"(situation PICTURE [STEP...]
    Carries out the steps in order, then draws the match between the demonstration squads from above, as a PNG:
tactics:A:B
    Starts a new match with these rows of TeamTactic for the two sides.
ball:X:Y
    Puts the ball there, in metres from the centre spot. Side 0 attacks to the right.
restart:KIND:SIDE
    Places everybody for a kick-off, goal-kick, free-kick, corner, throw-in or penalty of that side.
shape:MOMENTUM
    Puts both teams in formation, with side 0 between defending (0.5) and attacking (1.5).
run:SECONDS
    Plays on for that long.
near:METRES
    Shows only that area around the ball, from the side.
)";

class Situation : public DemoMatch {
public:
    // Skips the kick-off so that the first step, or Draw if there is none, finds open play.
    Situation() { FinishKickOff(); }

    /// Returns false if the step isn't understood.
    bool Do(Step step);
    bool Draw(const std::string& path) const;

private:
    /// Plays until the kick-off is over.
    void FinishKickOff()
    {
        // Advances by the smallest amount Run takes, so that it stops as soon as play is open.
        while (!match->IsOpenPlay())
            Run(1);
    }
    void BeginWith(const std::array<int32_t, 2>& tactics);
    void TakeUpShape(SFix momentum);

    float visible = 0; ///< metres around the ball; 0 for the whole pitch
};

bool Situation::Do(Step step)
{
    // Reading a field moves on to the next, so the reads below must keep the order of the fields:
    // for ball:10:-5 the name, then X, then Y.
    const std::string_view name = step.Word();
    if (name == "tactics") {
        const auto home = static_cast<int32_t>(step.Number());
        BeginWith({home, static_cast<int32_t>(step.Number())});
    } else if (name == "ball") {
        const int64_t x = step.Distance();
        PlaceBall({x, step.Distance(), 0});
    } else if (name == "restart") {
        const auto restart = FindRestart(step.Word());
        // Leaves before either team has been moved.
        if (!restart) return false;
        const auto taking = static_cast<int32_t>(step.Number());
        // Both teams take their places for the same restart; `taking` tells them whose it is.
        for (int32_t side : {0, 1})
            match->TeamAt(side).GetTeamAi().PlaceForSetPiece(*restart, taking);
    } else if (name == "shape") {
        TakeUpShape(static_cast<float>(step.Number()));
    } else if (name == "run") {
        // Run counts hundredths of a second: run:1.5 becomes 150.
        Run(static_cast<int>(step.Number() * 100));
    } else if (name == "near") {
        visible = static_cast<float>(step.Number());
    } else {
        return false;
    }
    return true;
}

void Situation::BeginWith(const std::array<int32_t, 2>& tactics)
{
    // The tactics go into the data first, since the new match is made from it.
    for (int32_t side : {0, 1})
        match->data.GetTeamData(side)->ChangeTactic(tactics[side]);
    // The new match is complete before the assignment destroys the old one, whose constants, data
    // and content it is given.
    match = std::make_unique<Match>(match->constants, match->data, match->content);
    FinishKickOff();
}

void Situation::TakeUpShape(SFix momentum)
{
    const IntVector3 ball = match->ball.CurrentPos().Flat();
    // Side 0 gets the ball, in the person of its last player, before the loop asks for formation
    // targets.
    State(*match).ballOwner = match->TeamAt(0).Players().back()->GetPlayerIndex();
    PlacePlayer(State(*match).ballOwner, ball);
    for (int32_t side : {0, 1}) {
        MatchTeam& team = match->TeamAt(side);
        // The sides mirror each other around 1: if side 0 attacks with 1.5, side 1 defends with
        // 0.5. This is set before the team's players are placed.
        State(team.GetTeamAi()).momentum = side == 0 ? momentum : 2 - momentum;
        for (const MatchPlayer* player : team.Players()) {
            PlacePlayer(player->GetPlayerIndex(), player->IsGoalkeeper()
                                                      ? team.OwnGoalVector() * 50
                                                      : team.GetTeamAi().FormationTarget(*player, false));
        }
    }
}

bool Situation::Draw(const std::string& path) const
{
    constexpr int kWidth = 1640, kHeight = 1120;
    const float length = SFix::ToFloat(GameDefines::pitchHalfW) * 2;
    const float width = SFix::ToFloat(GameDefines::pitchHalfH) * 2;
    Painter painter(DREVAN_SOURCE_DIR "/content");
    AddPitch(painter, length, width);
    AddMatch(painter, *match);
    const engine::Vector3 ball = match->ball.CurrentPos().ToEngineVector();
    // Looks at the ball from 20 metres up and 35 metres to the side.
    const Painter::View near = {ball + engine::Vector3{0, 20, -35}, ball, visible};
    // Looks straight down on the centre spot, with 10 metres more than the pitch's width in view.
    const Painter::View all = {{0, 1000, 0}, {0, 0, 0}, width + 10};
    const auto picture = painter.Draw(visible > 0 ? near : all, kWidth, kHeight);
    return picture && picture->SavePng(path);
}

} // namespace

int main(int count, char** arguments)
{
    if (count < 2) {
        fmt::print("{}", kUsage);
        return 1;
    }
    Situation situation;
    // A step that fails leaves no picture behind, as Draw is then skipped.
    const bool isGood =
        DoSteps({arguments + 2, arguments + count}, kUsage, [&](Step step) { return situation.Do(step); });
    return isGood && situation.Draw(arguments[1]) ? 0 : 1;
}
