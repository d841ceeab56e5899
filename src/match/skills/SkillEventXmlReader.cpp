#include "match/skills/SkillEventXmlReader.h"

#include "data/ConfigMgr.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include "match/skills/SkillMoment.h"
#include "math/GameLog.h"

#include <pugixml.hpp>

#include <algorithm>

namespace drevan {

namespace {

/// One ability file. The first error is kept and makes the whole file useless.
class File {
public:
    File(std::string_view text, std::string_view name, const SkillEventXmlReader::KeepTime& keepTime)
        : text(text), name(name), keepTime(keepTime)
    {
    }

    std::vector<SkillEvent> Read();

private:
    SkillEvent ReadEvent(pugi::xml_node node);
    SkillActionRecord ReadAction(pugi::xml_node node);
    SkillConditionRecord ReadCondition(pugi::xml_node node);
    void ApplyCondition(const SkillConditionRecord& condition, pugi::xml_node node, SkillEvent& event);
    /// What actions and conditions have in common.
    template <class Record>
    void ReadHead(pugi::xml_node node, Record& record);

    pugi::xml_attribute Needed(pugi::xml_node node, const char* attribute);
    int32_t ReadInt(pugi::xml_node node, const char* attribute, std::string_view value);
    engine::Colour ReadColour(pugi::xml_node node);

    void Fail(pugi::xml_node node, std::string_view what)
    {
        if (error.empty()) error = Place(node) + std::string(what);
    }
    /// The rest of the file can be used.
    void Warn(pugi::xml_node node, const std::string& what)
    {
        if (!what.empty()) warnings.push_back(Place(node) + what);
    }
    std::string Place(pugi::xml_node node) const
    {
        const auto offset = static_cast<size_t>(std::max<ptrdiff_t>(node.offset_debug(), 0));
        const auto line = std::ranges::count(text.substr(0, offset), '\n') + 1;
        return fmt::format("{}, line {}: <{}> ", name, line, node.name());
    }

    const std::string_view text, name;
    const SkillEventXmlReader::KeepTime& keepTime;
    std::string error;
    std::vector<std::string> warnings;
};

std::vector<SkillEvent> File::Read()
{
    pugi::xml_document document;
    const pugi::xml_parse_result result =
        document.load_buffer(text.data(), text.size(), pugi::parse_default | pugi::parse_doctype);
    if (!result) {
        engine::Log::Error("{}: {} at byte {}", name, result.description(), result.offset);
        return {};
    }
    for (const pugi::xml_node node : document) {
        if (node.type() == pugi::node_doctype)
            error = fmt::format("{}: has a document type", name);
        else if (node != document.document_element())
            Fail(node, "stands beside the root element");
    }

    struct Events : pugi::xml_tree_walker {
        std::vector<pugi::xml_node> nodes;
        bool for_each(pugi::xml_node& node) override
        {
            if (std::string_view(node.name()) == "Event") nodes.push_back(node);
            return true;
        }
    } found;
    document.document_element().traverse(found);

    std::vector<SkillEvent> events;
    for (const pugi::xml_node node : found.nodes) {
        if (!error.empty()) break;
        events.push_back(ReadEvent(node));
        events.back().OrderIndex = static_cast<int32_t>(events.size()) - 1;
    }
    if (!error.empty()) {
        engine::Log::Error("{}", error);
        return {};
    }
    for (const std::string& warning : warnings)
        engine::Log::Error("{}", warning);
    return events;
}

SkillEvent File::ReadEvent(pugi::xml_node node)
{
    SkillEvent event;
    event.Trigger = static_cast<SkillTrigger>(ReadInt(node, "ID", Needed(node, "ID").value()));
    event.Name = Needed(node, "Name").value();
    event.Comment = Needed(node, "Comment").value();

    const auto readTrigger = [&](pugi::xml_node child, const char* attribute, SkillTrigger& trigger) {
        if (const pugi::xml_attribute value = child.attribute(attribute))
            trigger = static_cast<SkillTrigger>(ReadInt(child, attribute, value.value()));
    };
    for (const pugi::xml_node child : node) {
        const std::string_view kind = child.name();
        if (kind == "PreEvent") {
            readTrigger(child, "PreEvent", event.PreEvent);
        } else if (kind == "OutEvent") {
            readTrigger(child, "OutEvent", event.OutEvent);
        } else if (kind == "Action") {
            event.Actions.push_back(ReadAction(child));
        } else if (kind == "Condition") {
            event.Conditions.push_back(ReadCondition(child));
            ApplyCondition(event.Conditions.back(), child, event);
        }
    }
    return event;
}

template <class Record>
void File::ReadHead(pugi::xml_node node, Record& record)
{
    record.Kind = static_cast<decltype(record.Kind)>(ReadInt(node, "ID", Needed(node, "ID").value()));
    record.Name = Needed(node, "Name").value();
    record.Comment = Needed(node, "Comment").value();
    record.EditorColor = ReadColour(node);
    const std::string_view row = node.attribute("Row").value();
    if (!row.empty()) record.Row = ReadInt(node, "Row", row);
}

SkillActionRecord File::ReadAction(pugi::xml_node node)
{
    SkillActionRecord action;
    ReadHead(node, action);
    action.ActionValueText = node.attribute("ActionValue").value();
    engine::ParseNumbers(action.ActionValueText, action.ActionValues);
    constexpr const char* kValues[] = {"Value1", "Value2", "Value3", "Value4"};
    for (size_t i = 0; i < action.Values.size(); ++i) {
        action.ValueTexts[i] = node.attribute(kValues[i]).value();
        engine::ParseNumbers(action.ValueTexts[i], action.Values[i]);
    }
    const std::string_view count = node.attribute("OnEventDoCount").value();
    if (!count.empty()) action.DoCount = ReadInt(node, "OnEventDoCount", count);
    Warn(node, SkillActions::Prepare(action));
    return action;
}

SkillConditionRecord File::ReadCondition(pugi::xml_node node)
{
    SkillConditionRecord condition;
    ReadHead(node, condition);
    condition.StrValueText = node.attribute("StrValue").value();
    engine::ParseNumbers(condition.StrValueText, condition.Values);
    Warn(node, SkillConditions::Prepare(condition));
    return condition;
}

void File::ApplyCondition(const SkillConditionRecord& condition, pugi::xml_node node, SkillEvent& event)
{
    switch (condition.Kind) {
    case SkillCondition::IsActive: event.NeedsActive = true; break;
    case SkillCondition::EventDoCount:
        if (condition.Values.empty())
            Fail(node, "needs a StrValue");
        else
            event.DoCountLimit = condition.Values[0];
        break;
    case SkillCondition::ActiveStartTiming:
        if (!keepTime) break;
        if (condition.Values.size() == 4)
            event.KeepTime = keepTime(std::span(condition.Values).last<3>());
        else
            GameLog::Log("skill {0} ActiveStartTiming Param Error", name);
        break;
    default: break;
    }
}

pugi::xml_attribute File::Needed(pugi::xml_node node, const char* attribute)
{
    const pugi::xml_attribute found = node.attribute(attribute);
    if (!found) Fail(node, fmt::format("has no {}", attribute));
    return found;
}

int32_t File::ReadInt(pugi::xml_node node, const char* attribute, std::string_view value)
{
    int32_t number = 0;
    if (!engine::ParseNumber(value, number)) Fail(node, fmt::format("has '{}' for its {}", value, attribute));
    return number;
}

engine::Colour File::ReadColour(pugi::xml_node node)
{
    engine::TextFields pieces(Needed(node, "Color").value());
    const auto next = [&] {
        std::string_view piece;
        pieces.Next(piece);
        return static_cast<float>(ReadInt(node, "Color", piece)) / 255.0f;
    };
    const float red = next(), green = next(), blue = next();
    return {red, green, blue};
}

} // namespace

std::string SkillEventXmlReader::GetFileName(int32_t id, SkillKind kind)
{
    const char* const prefix = kind == SkillKind::TeamStrategy ? "TeamStrategy_"
                               : kind == SkillKind::Skill      ? "SkillEvent_"
                                                               : "TechEvent_";
    return prefix + std::to_string(id) + ".xml";
}

std::vector<SkillEvent> SkillEventXmlReader::LoadEvents(int32_t id, SkillKind kind, const KeepTime& keepTime)
{
    const std::string file = GetFileName(id, kind);
    const std::optional<std::string> text = ConfigMgr::Instance().LoadConfigXML(file);
    return text ? ReadEvents(*text, file, keepTime) : std::vector<SkillEvent>();
}

std::vector<SkillEvent> SkillEventXmlReader::ReadEvents(std::string_view text, std::string_view fileName,
                                                        const KeepTime& keepTime)
{
    return File(text, fileName, keepTime).Read();
}

} // namespace drevan
