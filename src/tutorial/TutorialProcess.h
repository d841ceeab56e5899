#pragma once

#include "driver/InputRecord.h"
#include "hud/GuideLayer.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace drevan {

class TeamData;

/// What a tutorial does at a moment of a record.
enum class RecorderEventType {
    None = 0,
    Joystick = 1,
    FreeControl = 2,
    ClickButton = 3,
    SwipeUp = 4,
    SwipeDown = 5,
    MoveTo = 6,
    Stop = 7,
    HoldButton = 8,
    ShowPlayerInfo = 9,
    SlowMotion = 10,
    Dialog = 11,
    TeamChoice = 12,
    ShowSkip = 13,
    Goal = 14,
    CountDown = 15,
    ClickScreen = 16,
};

/// A button by the name that documents give it.
struct TutorialButton {
    const char* name = "";
    ButtonFunction function = e_ButtonFunction_Size; ///< that is waited for
    int32_t control = GuideControl::ModeButton;      ///< that the screen lights
};

/// One of a record's events. What its kind doesn't use is empty; times are in seconds of the shown clock.
struct TutorialEvent {
    /// Texts that appear while play is slow.
    struct Tip {
        int32_t time = 0;
        int32_t target = 0; ///< the DatabaseID of whom an arrow marks; 0 for nobody
        std::array<std::string, 5> texts;
        TutorialButton button;
    };

    RecorderEventType type = RecorderEventType::None;
    std::optional<int32_t> time; ///< at once without it
    int32_t timeOut = 0;         ///< of a free phase
    int32_t endTime = 0;         ///< of slow motion
    SFix playRate = 1;
    std::optional<TutorialButton> button;
    float direction = -1;            ///< of the stick, in quarter turns from +x; below 0 any
    int32_t dialogue = 0;            ///< the row of FirstMatchGuide with which people begin to talk
    std::vector<std::string> choice; ///< the record that each team leads to,
    std::vector<int32_t> dialogues;  ///< and what is said before
    int32_t seconds = 0;             ///< that are counted down
    std::string text;
    IntVector3 target;
    int32_t player = 0; ///< the DatabaseID of whom a close-up shows; 0 for nobody
    std::vector<Tip> tips;

    /// The user plays himself. That begins once the record has run out.
    bool IsFreePhase() const
    {
        using enum RecorderEventType;
        return type == FreeControl || type == MoveTo || type == Goal;
    }
};

/// A situation that plays by itself, and how its user is led through it.
struct TutorialRecord {
    static constexpr std::string_view kNextPhase = "NextPhase";

    std::string id;
    std::string next;                            ///< the record after it, or kNextPhase; empty at the end
    std::array<std::string, 2> performance;      ///< what is said after a success, and after a failure
    std::optional<std::array<int32_t, 2>> goals; ///< by side, from here on
    bool hidesButtons = false, hidesTime = false;
    bool forbidsPasses = false, forbidsRoutines = false;
    bool isCoached = false; ///< the computer plays for the user
    std::vector<TutorialEvent> events;
    InputRecord input;
};

/// The course of a tutorial or training, as its document tells it.
class TutorialProcess {
public:
    /// Gives a file by its name; nothing when there is none.
    using ReadFile = std::function<std::optional<std::string>(std::string_view name)>;

    /// Null, after error lines that say where, when anything of the document or its records is missing or wrong.
    static std::unique_ptr<TutorialProcess> Read(const std::string& name, const ReadFile& read);
    /// In a qualifying match the document has the number of a group behind its name that the user's team has a player
    /// of.
    static std::string Branch(const std::string& name, const TeamData& team);

    const TutorialRecord* Find(std::string_view id) const;

    bool skipsKickOff = false;
    int32_t team = 0; ///< the user's one has the players of this team; 0 for its own
    std::vector<TutorialRecord> records;
    /// What can be trained: a text and the record that it begins with, or kLeave for the end of the match.
    struct Exercise {
        std::string text, record;
    };
    static constexpr std::string_view kLeave = "leave";
    std::vector<Exercise> exercises;
};

} // namespace drevan
