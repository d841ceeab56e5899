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

/// The kinds of events in a record. docs/tutorials.md says what each does.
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

/// A button that tutorial documents refer to by name.
struct TutorialButton {
    const char* name = "";
    ButtonFunction function = e_ButtonFunction_Size; ///< the input that the user has to give
    int32_t control = GuideControl::ModeButton;      ///< the control that is highlighted
};

/// An event of a record. Fields that its kind doesn't use are empty; times are in seconds on the shown clock.
struct TutorialEvent {
    /// Texts that appear during slow motion.
    struct Tip {
        int32_t time = 0;
        int32_t target = 0;               ///< DatabaseID of the player marked by an arrow, or 0
        std::array<std::string, 5> texts; ///< text keys, in the order of GuideLayer::ShowTips
        TutorialButton button;
    };

    RecorderEventType type = RecorderEventType::None;
    std::optional<int32_t> time; ///< the event begins at once if empty
    int32_t phaseEnd = 0;        ///< end of a free phase
    int32_t endTime = 0;         ///< end of slow motion
    SFix playRate = 1;
    std::optional<TutorialButton> button;
    float direction = -1;            ///< of the stick, in quarter turns from +x; below 0 for any
    int32_t dialogue = 0;            ///< first row of a dialogue in FirstMatchGuide
    std::vector<std::string> choice; ///< the record that each team leads to
    std::vector<int32_t> dialogues;  ///< the dialogue before each of these records
    int32_t seconds = 0;             ///< length of a countdown
    std::string text;
    IntVector3 target;
    int32_t player = 0; ///< DatabaseID of the player in a close-up, or 0
    std::vector<Tip> tips;

    /// True if the user plays freely in this event. Such events begin when the record has ended.
    bool IsFreePhase() const
    {
        using enum RecorderEventType;
        return type == FreeControl || type == MoveTo || type == Goal;
    }
};

/// A recorded situation, and the events that lead the user through it.
struct TutorialRecord {
    static constexpr std::string_view kNextPhase = "NextPhase";

    std::string id;
    std::string next;                            ///< ID of the next record, kNextPhase, or empty at the end
    std::array<std::string, 2> performance;      ///< text keys after a success and after a failure
    std::optional<std::array<int32_t, 2>> goals; ///< score from this record on, by side
    bool hidesButtons = false, hidesTime = false;
    bool forbidsPasses = false, forbidsRoutines = false; ///< passes of the computer, tactic routines of both teams
    bool isCoached = false;                              ///< the computer plays for the user
    std::vector<TutorialEvent> events;
    InputRecord input;
};

/// The course of a tutorial or training session, as read from its document.
class TutorialProcess {
public:
    /// Returns the contents of a file, or nothing if it doesn't exist.
    using ReadFile = std::function<std::optional<std::string>(std::string_view name)>;

    /// Reads a document and its records. If anything is missing or wrong, logs where it is and returns null.
    static std::unique_ptr<TutorialProcess> Read(const std::string& name, const ReadFile& read);
    /// Returns the name of the document for a qualifying match: `name` and the number of a player group from which the
    /// user's team has a player.
    static std::string Branch(const std::string& name, const TeamData& team);

    const TutorialRecord* Find(std::string_view id) const;

    bool skipsKickOff = false;
    int32_t team = 0; ///< team whose players the user gets, or 0 for the user's own
    std::vector<TutorialRecord> records;
    /// An exercise of a training session: a text key, and the ID of its first record or kLeave to end the match.
    struct Exercise {
        std::string text, record;
    };
    static constexpr std::string_view kLeave = "leave";
    std::vector<Exercise> exercises;
};

} // namespace drevan
