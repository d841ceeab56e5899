/*
 * Parses the XML of one ability into a list of SkillEvent records. Expat calls Start for each
 * opening tag. Start keeps a stack of enclosing elements, and from it decides whether the tag
 * opens an event, belongs directly to one, or is ignored. The Read methods turn attributes into
 * fields, and ApplyCondition copies some conditions into settings of the event itself. Problems
 * take two paths: Fail stops the parser and discards all events, while Warn collects a message and
 * keeps them.
 */
#include "match/skills/SkillEventXmlReader.h"

#include "data/ConfigMgr.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include "match/skills/MatchEventCenter.h"
#include "match/skills/SkillContext.h"

#include <expat.h>

#include <algorithm>
#include <memory>

namespace drevan {

namespace {

/// The start tag of an XML element.
struct Element {
    std::string_view name;
    const char* const* attributes = nullptr; ///< names and values in turn, then null

    const char* Find(std::string_view attribute) const
    {
        for (const auto* at = attributes; *at; at += 2)
            if (attribute == *at) return at[1];
        return nullptr;
    }
    std::string_view Text(std::string_view attribute) const
    {
        const char* text = Find(attribute);
        // A missing attribute and an empty one give the same result here. Where the difference
        // matters, use Find or Required.
        return text ? text : "";
    }
};

/// One ability file, read element by element. The first error makes the whole file invalid.
class File {
public:
    File(std::string_view name, const SkillEventXmlReader::KeepTime& keepTime) : name(name), keepTime(keepTime) {}

    // Call this once per File: the parser can't take a second document after the final one, and
    // the events are moved out.
    std::vector<SkillEvent> Read(std::string_view text);

private:
    void Start();
    void ReadEvent(SkillEvent& event);
    void ReadChild(SkillEvent& event);
    SkillActionRecord ReadAction();
    SkillConditionRecord ReadCondition();
    void ApplyCondition(const SkillConditionRecord& condition, SkillEvent& event);
    /// Reads the attributes that actions and conditions have in common.
    template <class Record>
    void ReadHead(Record& record);

    std::string_view Required(const char* attribute);
    int32_t ReadInt(const char* attribute, std::string_view value);
    engine::Colour ReadColour();

    void Fail(std::string_view what);
    /// Notes a problem that leaves the rest of the file usable.
    void Warn(const std::string& what)
    {
        if (!what.empty()) warnings.push_back(Place() + what);
    }
    std::string Place() const
    {
        return fmt::format("{}, line {}: <{}> ", name, XML_GetCurrentLineNumber(parser.get()), element.name);
    }

    const std::string_view name;
    // Only a reference is kept, so the function must outlive the File. ReadEvents ensures this by
    // using the File within a single expression.
    const SkillEventXmlReader::KeepTime& keepTime;
    const std::unique_ptr<XML_ParserStruct, decltype(&XML_ParserFree)> parser{XML_ParserCreate(nullptr),
                                                                              &XML_ParserFree};
    // Its name and attributes point into expat's memory and are valid only during the callback.
    // Whatever has to last, such as a warning, must be copied into a string before that.
    Element element;                     ///< the element that has just started
    std::vector<std::ptrdiff_t> parents; ///< the enclosing elements: an index into `events`, or -1 for others
    std::vector<SkillEvent> events;
    std::string error;
    std::vector<std::string> warnings;
};

std::vector<SkillEvent> File::Read(std::string_view text)
{
    XML_SetUserData(parser.get(), this);
    // Expat takes plain function pointers, so the lambdas can't capture anything. They get this
    // File through the user data set above.
    XML_SetElementHandler(
        parser.get(),
        [](void* file, const char* name, const char** attributes) {
            static_cast<File*>(file)->element = {name, attributes};
            static_cast<File*>(file)->Start();
        },
        [](void* file, const char*) { static_cast<File*>(file)->parents.pop_back(); });
    XML_SetStartDoctypeDeclHandler(parser.get(), [](void* file, const char* name, const char*, const char*, int) {
        // The attributes stay null here, so Find must not be called. Fail needs only the name.
        static_cast<File*>(file)->element = {name};
        static_cast<File*>(file)->Fail("has a document type");
    });
    const XML_Status status = XML_Parse(parser.get(), text.data(), static_cast<int>(text.size()), true);
    if (error.empty() && status == XML_STATUS_OK) {
        for (const std::string& warning : warnings)
            engine::Log::Error("{}", warning);
        // `events` is a member, so without the move it would be copied.
        return std::move(events);
    }
    // An empty error means that expat itself rejected the text. After a Fail, expat reports only
    // that parsing was aborted, so the earlier message is kept instead.
    if (error.empty())
        error = fmt::format("{}, line {}: {}", name, XML_GetCurrentLineNumber(parser.get()),
                            XML_ErrorString(XML_GetErrorCode(parser.get())));
    engine::Log::Error("{}", error);
    return {};
}

void File::Fail(std::string_view what)
{
    // Stopping doesn't leave the current callback: the calling method runs on with empty text or 0
    // and may fail again. Only the first message is kept, since later ones may just follow from
    // it.
    if (error.empty()) error = Place().append(what);
    XML_StopParser(parser.get(), false);
}

void File::Start()
{
    const bool isRoot = parents.empty();
    const std::ptrdiff_t parent = isRoot ? -1 : parents.back();
    // Push before anything can fail, because the end handler pops once per element, and expat may
    // still call it for an empty element after a stop. The -1 also makes children of an action or
    // condition be ignored.
    parents.push_back(-1);
    if (element.name == "Event" && !isRoot) {
        // An index is stored because `events` may move its elements as it grows. Inside the second
        // event of a file the stack is -1, 1, and a tag in it finds parent 1.
        parents.back() = std::ssize(events);
        ReadEvent(events.emplace_back());
    } else if (parent >= 0) {
        ReadChild(events[parent]);
    }
}

void File::ReadEvent(SkillEvent& event)
{
    // The event is already in the list, so the first one gets 0.
    event.OrderIndex = static_cast<int32_t>(events.size()) - 1;
    event.Trigger = static_cast<SkillTrigger>(ReadInt("ID", Required("ID")));
    if (!MatchEventCenter::CanHappen(event.Trigger)) Warn("has a trigger that is never raised");
    event.Name = Required("Name");
    event.Comment = Required("Comment");
}

void File::ReadChild(SkillEvent& event)
{
    const auto readTrigger = [&](const char* attribute, SkillTrigger& trigger) {
        // Without the attribute, the trigger keeps its default. A value that isn't a number makes
        // the file invalid.
        if (const char* value = element.Find(attribute)) trigger = static_cast<SkillTrigger>(ReadInt(attribute, value));
    };
    if (element.name == "PreEvent") {
        readTrigger("PreEvent", event.PreEvent);
    } else if (element.name == "OutEvent") {
        readTrigger("OutEvent", event.OutEvent);
    } else if (element.name == "Action") {
        event.Actions.push_back(ReadAction());
    } else if (element.name == "Condition") {
        event.Conditions.push_back(ReadCondition());
        // The condition also stays in the list; this only adds its effect on the event as a whole.
        ApplyCondition(event.Conditions.back(), event);
    }
}

template <class Record>
void File::ReadHead(Record& record)
{
    // The number is cast unchecked, so Kind can hold a value that the enum doesn't name.
    record.Kind = static_cast<decltype(record.Kind)>(ReadInt("ID", Required("ID")));
    record.Name = Required("Name");
    record.Comment = Required("Comment");
    record.EditorColor = ReadColour();
    const std::string_view row = element.Text("Row");
    if (!row.empty()) record.Row = ReadInt("Row", row);
}

SkillActionRecord File::ReadAction()
{
    SkillActionRecord action;
    ReadHead(action);
    action.ActionValueText = element.Text("ActionValue");
    engine::ParseNumbers(action.ActionValueText, action.ActionValues);
    // There must be a name here for each list in `action.Values`, since the loop runs over those
    // lists.
    constexpr const char* kValues[] = {"Value1", "Value2", "Value3", "Value4"};
    for (size_t i = 0; i < action.Values.size(); ++i) {
        action.ValueTexts[i] = element.Text(kValues[i]);
        engine::ParseNumbers(action.ValueTexts[i], action.Values[i]);
    }
    const std::string_view count = element.Text("OnEventDoCount");
    if (!count.empty()) action.DoCount = ReadInt("OnEventDoCount", count);
    // Prepare gets the record last, when its numbers have been parsed. A complaint is only a
    // warning, so the action stays in the event.
    Warn(SkillActions::Prepare(action));
    return action;
}

SkillConditionRecord File::ReadCondition()
{
    SkillConditionRecord condition;
    ReadHead(condition);
    condition.StrValueText = element.Text("StrValue");
    engine::ParseNumbers(condition.StrValueText, condition.Values);
    Warn(SkillConditions::Prepare(condition));
    return condition;
}

void File::ApplyCondition(const SkillConditionRecord& condition, SkillEvent& event)
{
    switch (condition.Kind) {
    case SkillCondition::IsActive: event.NeedsActive = true; break;
    case SkillCondition::EventDoCount:
        if (condition.Values.empty())
            Fail("needs a StrValue");
        else
            event.DoCountLimit = condition.Values[0];
        break;
    case SkillCondition::ActiveStartTiming:
        if (!keepTime) break;
        // The first of the four numbers isn't used for the time: from 5, 10, 20, 30 the function
        // gets 10, 20, 30.
        if (condition.Values.size() == 4)
            event.KeepTime = keepTime(std::span(condition.Values).last<3>());
        else
            Warn("needs four numbers in its StrValue");
        break;
    default: break;
    }
}

std::string_view File::Required(const char* attribute)
{
    if (!element.Find(attribute)) Fail(fmt::format("has no {}", attribute));
    return element.Text(attribute);
}

int32_t File::ReadInt(const char* attribute, std::string_view value)
{
    int32_t number = 0;
    if (!engine::ParseNumber(value, number)) Fail(fmt::format("has '{}' for its {}", value, attribute));
    return number;
}

engine::Colour File::ReadColour()
{
    engine::TextFields pieces(Required("Color"));
    const auto next = [&] {
        std::string_view piece;
        pieces.Next(piece);
        return static_cast<float>(ReadInt("Color", piece)) / 255.0f;
    };
    // Each call takes the next piece, so the order of these declarators decides which colour gets
    // which number. Pieces of 255, 51 and 0 give 1, 0.2 and 0.
    const float red = next(), green = next(), blue = next();
    return {red, green, blue};
}

} // namespace

std::string SkillEventXmlReader::GetFileName(int32_t id, SkillKind kind)
{
    const char* const prefix = kind == SkillKind::TeamStrategy ? "TeamStrategy_"
                               : kind == SkillKind::Skill      ? "SkillEvent_"
                                                               : "TechEvent_";
    // For example, ID 12 of kind Skill gives SkillEvent_12.xml. Kinds other than TeamStrategy and
    // Skill share the TechEvent_ prefix.
    return prefix + std::to_string(id) + ".xml";
}

std::vector<SkillEvent> SkillEventXmlReader::LoadEvents(int32_t id, SkillKind kind, const KeepTime& keepTime)
{
    const std::string file = GetFileName(id, kind);
    const std::optional<std::string> text = ConfigMgr::Instance().LoadConfigXML(file);
    // A caller can't tell a missing file from a malformed one by the result, as both give an empty
    // list.
    return text ? ReadEvents(*text, file, keepTime) : std::vector<SkillEvent>();
}

std::vector<SkillEvent> SkillEventXmlReader::ReadEvents(std::string_view text, std::string_view fileName,
                                                        const KeepTime& keepTime)
{
    return File(fileName, keepTime).Read(text);
}

} // namespace drevan
