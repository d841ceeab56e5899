/*
 * Turns a tutorial's XML document and the recorded input that goes with it into a TutorialProcess,
 * or returns null if a value, link or file is bad. A reader made for one document takes each
 * attribute off its element as it parses it, so whatever is left over is unknown and gets logged.
 * Most errors don't stop the reading: they are logged and clear a flag that is looked at once, at
 * the end. The records are read before the links between them are checked, because a link may
 * point forwards. Branch stands apart and only picks the name of the document to read.
 */
#include "tutorial/TutorialProcess.h"

#include "data/ConfigMgr.h"
#include "data/TeamData.h"
#include "stage/XmlFile.h"

namespace drevan {

namespace {

/// The kinds of events, with the attributes that each requires.
struct EventKind {
    std::string_view name;
    RecorderEventType type;
    std::vector<const char*> needs;
};
using enum RecorderEventType;
const EventKind kEventKinds[] = {
    {"Joystick", Joystick, {"Dir"}},
    {"FreeControl", FreeControl, {"TimeOut"}},
    {"ClickButton", ClickButton, {"Button"}},
    {"SwipeUp", SwipeUp, {"Button"}},
    {"SwipeDown", SwipeDown, {"Button"}},
    {"MoveTo", MoveTo, {"TimeOut", "PosX", "PosY"}},
    {"Stop", Stop, {}},
    {"HoldButton", HoldButton, {"Button"}},
    {"ShowPlayerInfo", ShowPlayerInfo, {"Player"}},
    {"SlowMotion", SlowMotion, {"PlayRate", "EndTime"}},
    {"Dialog", Dialog, {"ID"}},
    {"TeamChoice", TeamChoice, {"Choice", "Dialog"}},
    {"ShowSkip", ShowSkip, {}},
    {"Goal", Goal, {"TimeOut"}},
    {"CountDown", CountDown, {"Second"}},
    {"ClickScreen", ClickScreen, {}},
};

/// Pressure and TeamPressure are the same button on the screen.
constexpr TutorialButton kButtons[] = {
    {"Pressure", e_ButtonFunction_Pressure, GuideControl::Pressure},
    {"Sprint", e_ButtonFunction_Sprint, GuideControl::Sprint},
    {"Pass", e_ButtonFunction_ShortPass, GuideControl::Pass},
    {"Shot", e_ButtonFunction_Shot, GuideControl::Shot},
    {"LongPass", e_ButtonFunction_LongPass, GuideControl::Through},
    {"TeamPressure", e_ButtonFunction_Pressure, GuideControl::Pressure},
    {"Switch", e_ButtonFunction_Switch, GuideControl::Switch},
    {"Sliding", e_ButtonFunction_Sliding, GuideControl::Sliding},
    {"Skill", e_ButtonFunction_Skill, GuideControl::Skill},
};

// Fallback for types without an overload of their own, such as int32_t, float and std::string. An
// overload for the exact type wins over this template.
template <class T>
bool ParseField(std::string_view text, T& value)
{
    return stage::ReadValue(text, value);
}
bool ParseField(std::string_view text, SFix& value) { return SFix::TryParse(text, value); }
bool ParseField(std::string_view text, std::vector<int32_t>& values) { return engine::ParseNumbers(text, values); }
bool ParseField(std::string_view text, std::vector<std::string>& values)
{
    engine::TextFields fields(text, '|');
    for (std::string_view field; fields.Next(field);)
        values.emplace_back(field);
    return true;
}
// These fields may be left empty.
template <size_t Count>
bool ParseField(std::string_view text, std::array<std::string, Count>& values)
{
    if (text.empty()) return true;
    std::vector<std::string> read;
    ParseField(text, read);
    // "won|lost" fills an array of two; "won" alone gives one part and is refused, with the array
    // untouched.
    if (read.size() != Count) return false;
    std::ranges::move(read, values.begin());
    return true;
}
bool ParseField(std::string_view text, std::optional<std::array<int32_t, 2>>& values)
{
    if (text.empty()) return true;
    std::vector<int32_t> read;
    if (!engine::ParseNumbers(text, read) || read.size() != 2) return false;
    values = {read[0], read[1]};
    return true;
}
bool ParseField(std::string_view text, TutorialButton& button)
{
    const auto* named = std::ranges::find(kButtons, text, &TutorialButton::name);
    if (named == std::end(kButtons)) return false;
    button = *named;
    return true;
}
bool ParseField(std::string_view text, std::optional<TutorialButton>& button)
{
    // A failed lookup leaves a default button in the optional, but it also makes the reader reject
    // the document, so that button is never used.
    return ParseField(text, button.emplace());
}
bool ParseField(std::string_view text, bool& value)
{
    // Anything but "1", even "true", means false and is not reported.
    value = text == "1";
    return true;
}

/// Reads a document and reports everything that is wrong with it.
class ProcessReader {
public:
    ProcessReader(const engine::AssetFile& document, const TutorialProcess::ReadFile& readFile)
        : file(document), readFile(readFile)
    {
    }

    std::unique_ptr<TutorialProcess> Read();

private:
    // Logs a problem and rejects the document, yet returns so that the reader can go on and find
    // further problems.
    template <class... Args>
    void Report(pugi::xml_node at, fmt::format_string<Args...> format, Args&&... args)
    {
        file.Report(at, format, std::forward<Args>(args)...);
        isGood = false;
    }
    /// Moves an attribute into `value`, which stays as it is if there is no such attribute.
    template <class T>
    void Read(pugi::xml_node element, const char* name, T& value)
    {
        const pugi::xml_attribute attribute = element.attribute(name);
        if (attribute && !ParseField(attribute.value(), value))
            Report(element, "{} can't be \"{}\"", name, attribute.value());
        // Has to come after the message, which still uses the attribute's value. If there was no
        // attribute, this does nothing.
        element.remove_attribute(attribute);
    }
    /// Reports the attributes that are left. The document can still be used.
    void ReportUnknown(pugi::xml_node element) const
    {
        for (const pugi::xml_attribute attribute : element.attributes())
            file.Report(element, "{} has no {}", element.name(), attribute.name());
    }
    void ReadRecord(pugi::xml_node element, TutorialRecord& record);
    void ReadEvent(pugi::xml_node element, TutorialEvent& event);
    void ReadExercises(pugi::xml_node element);
    void CheckLinks(pugi::xml_node element, const TutorialRecord& record);
    void CheckLink(pugi::xml_node element, const std::string& id);

    stage::XmlFile file;
    // Refers to the caller's function, which must outlive the reader.
    const TutorialProcess::ReadFile& readFile;
    TutorialProcess process;
    bool isGood = true;
};

std::unique_ptr<TutorialProcess> ProcessReader::Read()
{
    pugi::xml_node root = file.Root();
    if (!root) return nullptr;
    process.skipsKickOff = root.remove_attribute("SkipKickOff"); // true if there is one
    Read(root, "TeamID", process.team);
    ReportUnknown(root);
    for (const pugi::xml_node element : root.children("Record"))
        ReadRecord(element, process.records.emplace_back());
    if (process.records.empty()) Report(root, "the document has no Record");
    // The first loop added one record for each Record element, even for a faulty one, so elements
    // and records can be walked in step.
    auto record = process.records.begin();
    for (const pugi::xml_node element : root.children("Record"))
        CheckLinks(element, *record++);
    // Exercises refer to records too, so they also wait until all are there. Only the first Choice
    // is read.
    if (const pugi::xml_node choice = root.child("Choice")) ReadExercises(choice);
    return isGood ? std::make_unique<TutorialProcess>(std::move(process)) : nullptr;
}

void ProcessReader::ReadRecord(pugi::xml_node element, TutorialRecord& record)
{
    Read(element, "ID", record.id);
    Read(element, "NextID", record.next);
    Read(element, "Performance", record.performance);
    Read(element, "Goals", record.goals);
    Read(element, "HideCtrl", record.hidesButtons);
    Read(element, "HideTime", record.hidesTime);
    Read(element, "NoPass", record.forbidsPasses);
    Read(element, "NoPerk", record.forbidsRoutines);
    Read(element, "CoachMode", record.isCoached);
    ReportUnknown(element);
    for (const pugi::xml_node child : element.children("Event"))
        ReadEvent(child, record.events.emplace_back());

    // Record "intro" takes its input from "intro.txt".
    const std::string name = record.id + ".txt";
    const std::optional<std::string> bytes = readFile(name);
    // No bytes means the file is missing; bytes that InputRecord can't read mean it is damaged.
    // Both leave `input` empty and reject the document.
    std::optional<InputRecord> input = bytes ? InputRecord::Read(*bytes, name) : std::nullopt;
    if (input)
        record.input = std::move(*input);
    else
        Report(element, "the input file of record \"{}\" is {}", record.id, bytes ? "damaged" : "missing");
}

void ProcessReader::ReadEvent(pugi::xml_node element, TutorialEvent& event)
{
    std::string name;
    Read(element, "Name", name);
    const auto* kind = std::ranges::find(kEventKinds, name, &EventKind::name);
    if (kind == std::end(kEventKinds)) return Report(element, "there is no event \"{}\"", name);
    event.type = kind->type;
    // Must precede the calls of Read below, which remove the attributes it looks for.
    for (const char* needed : kind->needs)
        if (!element.attribute(needed)) Report(element, "{} needs a {}", name, needed);
    // Every known kind goes through all of these, so an attribute that is of no use to this kind
    // is accepted without a message.
    Read(element, "Time", event.time);
    Read(element, "TimeOut", event.phaseEnd);
    Read(element, "EndTime", event.endTime);
    Read(element, "PlayRate", event.playRate);
    Read(element, "Button", event.button);
    Read(element, "Dir", event.direction);
    Read(element, "ID", event.dialogue);
    Read(element, "Choice", event.choice);
    Read(element, "Dialog", event.dialogues);
    Read(element, "Second", event.seconds);
    Read(element, "Text", event.text);
    Read(element, "Player", event.player);
    int32_t x = 0, y = 0;
    Read(element, "PosX", x);
    Read(element, "PosY", y);
    // The document gives whole metres and the match counts 10000 to a metre: PosX 12 and PosY -5
    // become (120000, -50000, 0).
    event.target = IntVector3(x, y, 0) * 10000;
    ReportUnknown(element);
    for (const pugi::xml_node child : element.children()) {
        // Nodes that aren't elements, such as text, are no tips. An element is taken as a tip
        // whatever its name.
        if (child.type() != pugi::node_element) continue;
        TutorialEvent::Tip& tip = event.tips.emplace_back();
        Read(child, "Time", tip.time);
        Read(child, "Target", tip.target);
        for (size_t i = 0; i < tip.texts.size(); ++i)
            Read(child, fmt::format("Text{}", i + 1).c_str(), tip.texts[i]);
        Read(child, "Button", tip.button);
        ReportUnknown(child);
    }
}

// Pairs the IDs in `record` with the child elements by position: with "a|leave", the first child
// starts record a and the second ends the match.
void ProcessReader::ReadExercises(pugi::xml_node element)
{
    std::vector<std::string> first;
    Read(element, "record", first);
    ReportUnknown(element);
    auto record = first.begin();
    for (const pugi::xml_node child : element.children()) {
        // Children beyond the last ID are skipped without a message; IDs beyond the last child are
        // reported after the loop.
        if (child.type() != pugi::node_element || record == first.end()) continue;
        if (*record != TutorialProcess::kLeave) CheckLink(child, *record);
        TutorialProcess::Exercise& exercise = process.exercises.emplace_back();
        Read(child, "Text", exercise.text);
        ReportUnknown(child);
        exercise.record = *record++;
    }
    if (process.exercises.empty() || record != first.end()) Report(element, "a choice needs a text for each record");
}

void ProcessReader::CheckLinks(pugi::xml_node element, const TutorialRecord& record)
{
    // An empty ID ends the course and kNextPhase is a keyword, so neither is looked up.
    if (!record.next.empty() && record.next != TutorialRecord::kNextPhase) CheckLink(element, record.next);
    for (const TutorialEvent& event : record.events) {
        if (event.choice.size() != event.dialogues.size()) Report(element, "a choice needs a dialogue for each record");
        for (const std::string& id : event.choice)
            CheckLink(element, id);
    }
}

void ProcessReader::CheckLink(pugi::xml_node element, const std::string& id)
{
    if (!process.Find(id)) Report(element, "there is no record \"{}\"", id);
}

} // namespace

std::unique_ptr<TutorialProcess> TutorialProcess::Read(const std::string& name, const ReadFile& readFile)
{
    const std::string document = name + ".xml";
    if (std::optional<std::string> text = readFile(document))
        return ProcessReader({document, std::move(*text)}, readFile).Read();
    engine::Log::Error("The tutorial {} is missing", document);
    return nullptr;
}

// The order of the groups in the table decides, not that of the team. With groups 7 and 12, a team
// that has players of both or of neither gets `name` with 7, and a team with players of 12 alone
// gets `name` with 12.
std::string TutorialProcess::Branch(const std::string& name, const TeamData& team)
{
    const std::vector<int32_t> groups = ConfigMgr::Instance().Table()->Variables.BranchPlayerID;
    const auto hasPlayer = [&](int32_t group) {
        for (int32_t i = 0; i < team.GetPlayerNum(); ++i)
            if (team.GetPlayerData(i)->PlayerGroup == group) return true;
        return false;
    };
    // Without groups the name stays bare. This also guards front() below, which needs at least one
    // element.
    if (groups.empty()) return name;
    const auto found = std::ranges::find_if(groups, hasPlayer);
    return name + std::to_string(found == groups.end() ? groups.front() : *found);
}

// If an ID occurs twice, the first record wins. The pointer leads into `records`, so adding or
// removing records can make it dangle.
const TutorialRecord* TutorialProcess::Find(std::string_view id) const
{
    const auto found = std::ranges::find(records, id, &TutorialRecord::id);
    return found == records.end() ? nullptr : &*found;
}

} // namespace drevan
