/*
 * Turns the text of one clip file into a filled HumanoidAnimation. Parse names the clip, hands the
 * text to an AnimationReader and, if that succeeds, normalizes the clip's start yaw. The reader
 * splits the text into lines and moves one shared cursor, `line`, through the sections in their
 * fixed order; the checks that need the whole clip come last. A serious mistake stores an error
 * and ends the reading, while a lesser one is logged and reading goes on. When Parse returns false
 * after that, the clip can be partly filled.
 */
#include "animation/HumanoidAnimation.h"

#include "engine/Log.h"
#include "engine/Text.h"
#include "math/AnimationValueParser.h"
#include "math/GameLog.h"
#include "math/SQuaternion.h"

#include <pugixml.hpp>

#include <algorithm>
#include <string>
#include <variant>
#include <vector>

namespace drevan {

using engine::ParseNumber;
using engine::TextFields;

namespace {

/// The highest frame number: bodies have no room for a longer path.
constexpr int kMaxFrame = 400;
/// The first frame in which a save may touch the ball, because the ball gets keys up to 6 frames before the contact.
constexpr int kFirstDeflectContact = 6;

using Property =
    std::variant<bool AnimationProperties::*, int AnimationProperties::*, std::string AnimationProperties::*,
                 SFix AnimationProperties::*, IntVector3 AnimationProperties::*>;

// Names are compared exactly, including their case. A new property needs only a line here if its
// type is one of those in Property; another type also needs its own ReadValue.
const std::pair<std::string_view, Property> kProperties[] = {
    {"steps", &AnimationProperties::steps},
    {"lastditch", &AnimationProperties::lastDitch},
    {"baseanim", &AnimationProperties::baseAnim},
    {"forcedfoot", &AnimationProperties::forcedFoot},
    {"touchfoot", &AnimationProperties::touchFoot},
    {"specialvar1", &AnimationProperties::specialVar1},
    {"specialvar2", &AnimationProperties::specialVar2},
    {"outgoing_retain_state", &AnimationProperties::outgoingRetainState},
    {"outgoing_special_state", &AnimationProperties::outgoingSpecialState},
    {"incoming_retain_state", &AnimationProperties::incomingRetainState},
    {"incoming_special_state", &AnimationProperties::incomingSpecialState},
    {"triptype", &AnimationProperties::tripType},
    {"priority", &AnimationProperties::priority},
    {"idlelevel", &AnimationProperties::idleLevel},
    {"skill", &AnimationProperties::skill},
    {"failedsave", &AnimationProperties::failedSave},
    {"bumpdirection", &AnimationProperties::bumpDirection},
    {"balldirection", &AnimationProperties::ballDirection},
    {"incomingballdirection", &AnimationProperties::incomingBallDirection},
    {"touch_maxpowerfactor", &AnimationProperties::touchMaxPowerFactor},
    {"touch_difficultyfactor", &AnimationProperties::touchDifficultyFactor},
    {"outgoingballdirection_maxdeviation", &AnimationProperties::outgoingBallDirectionMaxDeviation},
    {"incomingballdirection_maxdeviation", &AnimationProperties::incomingBallDirectionMaxDeviation},
};

// A value that isn't listed leaves the clip's type as it was. The enumerator for "catch" needs a
// different spelling because catch is a C++ keyword.
constexpr std::pair<std::string_view, AnimationTag> kTypes[] = {
    {"outgoingSpecialState", AnimationTag::outgoingSpecialState},
    {"incomingSpecialState", AnimationTag::incomingSpecialState},
    {"specialVar1", AnimationTag::specialVar1},
    {"specialVar2", AnimationTag::specialVar2},
    {"type", AnimationTag::type},
    {"trap", AnimationTag::trap},
    {"deflect", AnimationTag::deflect},
    {"interfere", AnimationTag::interfere},
    {"trip", AnimationTag::trip},
    {"shortpass", AnimationTag::shortpass},
    {"longpass", AnimationTag::longpass},
    {"shot", AnimationTag::shot},
    {"sliding", AnimationTag::sliding},
    {"movement", AnimationTag::movement},
    {"special", AnimationTag::special},
    {"ballcontrol", AnimationTag::ballcontrol},
    {"highpass", AnimationTag::highpass},
    {"catch", AnimationTag::catchs},
    {"outgoingRetainState", AnimationTag::outgoingRetainState},
    {"incomingRetainState", AnimationTag::incomingRetainState},
    {"dash", AnimationTag::dash},
    {"charge", AnimationTag::charge},
    {"fakeshot", AnimationTag::fakeshot},
    {"size", AnimationTag::size},
};

bool ReadValue(std::string_view text, int& value) { return ParseNumber(text, value); }

// Accepts both words in any case, such as "True". For other text, the value becomes false and the
// result tells the caller that it was unreadable.
bool ReadValue(std::string_view text, bool& value)
{
    const std::string word = engine::ToLower(text);
    value = word == "true";
    return value || word == "false";
}

bool ReadValue(std::string_view text, std::string& value)
{
    value = text;
    return true;
}

bool ReadValue(std::string_view text, SFix& value)
{
    value = SFix::Parse(text);
    return true;
}

// Only the direction is kept: the vector (0, -2, 0) is stored as (0, -10000, 0), the length that
// AnimationProperties promises.
bool ReadValue(std::string_view text, IntVector3& value)
{
    value = IntVector3::FromSVector3(AnimationValueParser::VectorFromString(text).GetNormalized());
    return true;
}

bool IsExtension(std::string_view line) { return line.starts_with("extension"); }
bool IsIKClip(std::string_view line) { return line.starts_with("ikclip"); }
// Tracks are recognized by not being anything else. An empty line therefore counts as a track too,
// and ReadTrack then rejects it.
bool IsTrack(std::string_view line)
{
    const bool isExtension = IsExtension(line) && line != "extension"; // that word alone is the name of a track
    return !isExtension && !IsIKClip(line) && !line.starts_with('<');
}

} // namespace

/// Reads the text of a clip file into a clip. The file consists of a line for each track, then "extension" lines, then
/// "ikclip" lines, and finally an XML block "prop" with the properties. Values in a line are separated by commas.
class AnimationReader {
public:
    explicit AnimationReader(HumanoidAnimation& clip) : clip(clip) {}

    /// Returns false if the text is malformed.
    bool Read(std::string_view text);

    // The error that Read has found, and the line that it's in.
    std::string_view Error() const { return error; }
    int Line() const { return line; }

private:
    bool ReadTrack(std::string_view text);
    bool ReadExtension(std::string_view text);
    bool ReadIKClips(std::string_view text);
    bool ReadPropertyBlock(std::span<const std::string_view> block);
    bool ReadProperty(std::string_view name, std::string_view value);
    bool CheckContact();
    bool CheckTracks();
    bool Reject(std::string_view why);
    /// Logs a mistake that leaves the rest of the file usable. Always returns false.
    bool Warn(std::string_view text, const char* what) const
    {
        engine::Log::Warning("Animation {}: '{}' {}", clip.name, text, what);
        return false;
    }

    HumanoidAnimation& clip;
    // The number of lines consumed so far. A line is counted before it's read, so during the
    // reading this is also its number, starting from 1.
    int line = 0;
    // The line of the last extension that the clip knows, for errors that CheckContact finds after
    // the cursor has moved on.
    int extensionLine = 0;
    // Only a view, so the text behind it has to outlive the reader. String literals and the static
    // descriptions of pugixml do.
    std::string_view error;
};

bool HumanoidAnimation::Parse(std::string_view fileName, std::string_view text)
{
    if (fileName.empty()) {
        GameLog::Error("Empty Animation Name");
        return false;
    }
    // Set before reading, because warnings print the name and UpdateDerived, called by
    // NormalizeStartYaw, searches it for words.
    name = fileName;
    AnimationReader reader(*this);
    if (!reader.Read(text)) {
        GameLog::Error("Animation {}, line {}: {}", fileName, reader.Line(), reader.Error());
        return false;
    }
    // Turns tracks, extensions and directions together, so all of them have to be read by now.
    NormalizeStartYaw();
    return true;
}

bool AnimationReader::Read(std::string_view text)
{
    std::vector<std::string_view> lines;
    std::string_view next;
    for (TextFields split(text, '\n'); split.Next(next);)
        lines.push_back(next);

    // Consumes lines for as long as `belongs` accepts them. A section may thus be empty, but a
    // line out of order ends up in the property block, where the check for a single "prop" refuses
    // it.
    const auto readLines = [&](auto belongs, auto read) {
        while (line < std::ssize(lines) && belongs(lines[line]))
            if (!(this->*read)(lines[line++])) return false;
        return true;
    };
    // The order matters: && evaluates from left to right, so subspan sees `line` after the earlier
    // sections have moved it, and the first failure keeps its own error and line.
    return readLines(IsTrack, &AnimationReader::ReadTrack) && readLines(IsExtension, &AnimationReader::ReadExtension) &&
           readLines(IsIKClip, &AnimationReader::ReadIKClips) && ReadPropertyBlock(std::span(lines).subspan(line)) &&
           CheckContact() && CheckTracks();
}

// After the track's name come keys without separators between them: a frame and three position
// values for "player", a frame and four rotation values for other tracks. So
// "player,0,0,0,0,10,0,-1,0" has two keys, at frames 0 and 10.
bool AnimationReader::ReadTrack(std::string_view text)
{
    if (text.empty()) return Reject("the line is empty");
    TextFields fields(text);
    std::string_view track, field;
    fields.Next(track);
    const bool isRoot = track == "player";
    while (fields.Next(field)) {
        int frame = 0;
        if (!ParseNumber(field, frame)) {
            Warn(field, "isn't a frame number");
            // Keys before this field stay in the clip; the rest of the line is left out.
            break;
        }
        // AddKey makes the clip one frame longer than its highest key, so this also limits a clip
        // to 401 frames.
        if (frame < 0 || frame > kMaxFrame) return Reject("a key frame lies outside 0 to 400");
        SFix values[4];
        bool allNumbers = true;
        for (SFix& value : std::span(values, isRoot ? 3 : 4)) {
            if (!fields.Next(field)) return Reject("a key is incomplete");
            // Warn returns false, so a bad value clears allNumbers but the loop goes on. Every bad
            // value of the key gets logged before the key is dropped.
            allNumbers &= SFix::TryParse(field, value) || Warn(field, "isn't a number");
        }
        if (!allNumbers) break;
        const auto& [x, y, z, w] = values;
        BonePose pose;
        if (isRoot)
            pose.position = IntVector3::FromSVector3({x, y, z});
        else
            pose.rotation = IntQuaternion::FromSQuaternion({x, y, z, w}).Normalized();
        clip.AddKey(track, frame, pose);
    }
    return true;
}

bool AnimationReader::ReadExtension(std::string_view text)
{
    TextFields fields(text);
    std::string_view field;
    fields.Next(field);
    // The first field is the word "extension" itself, the second the name.
    if (!fields.Next(field)) return Reject("the extension has no name");
    KeyedAnimationExtension* extension = clip.GetExtension(field);
    // Only extensions that were added to the clip before parsing are found. Others are skipped
    // without an error, and their keys aren't checked.
    if (!extension) return true;
    extensionLine = line;
    while (fields.Next(field)) {
        int frame = 0;
        if (!ParseNumber(field, frame)) Warn(field, "isn't a frame number");
        if (frame < 0 || frame > kMaxFrame) return Reject("a key frame lies outside 0 to 400");
        SVector3 position;
        for (SFix* value : {&position.x, &position.y, &position.z}) {
            if (!fields.Next(field)) return Reject("a key is incomplete");
            if (!SFix::TryParse(field, *value)) Warn(field, "isn't a number");
        }
        extension->SetKey(frame, IntVector3::FromSVector3(position));
    }
    return true;
}

// Each range takes three fields, so "ikclip,left,3,12,right,0,8" adds two ranges: left from 3 to
// 12 and right from 0 to 8. A side other than "left" counts as right.
bool AnimationReader::ReadIKClips(std::string_view text)
{
    TextFields fields(text);
    std::string_view side, first, last;
    fields.Next(side);
    while (fields.Next(side)) {
        IKClipRange range{.side = side == "left" ? IKSide::Left : IKSide::Right};
        if (!fields.Next(first) || !fields.Next(last)) return Reject("an ikclip is incomplete");
        if (!ParseNumber(first, range.firstFrame) || !ParseNumber(last, range.lastFrame))
            return Reject("an ikclip needs whole numbers as frames");
        clip.ikClips.push_back(range);
    }
    return true;
}

// Joins the remaining lines without their line breaks and notes where each one ends in the joined
// text, because pugixml reports positions as offsets, while errors need line numbers.
bool AnimationReader::ReadPropertyBlock(std::span<const std::string_view> block)
{
    std::string xml;
    std::vector<size_t> lineEnds;
    for (const std::string_view text : block) {
        // For a line of nothing but \r, find_last_not_of gives npos, and npos + 1 wraps to 0, so
        // the line becomes empty.
        xml += text.substr(0, text.find_last_not_of('\r') + 1);
        lineEnds.push_back(xml.size());
    }
    const auto rejectAt = [&, firstLine = line + 1](ptrdiff_t offset, std::string_view why) {
        const auto end = std::ranges::upper_bound(lineEnds, static_cast<size_t>(offset));
        line = firstLine + static_cast<int>(end - lineEnds.begin());
        return Reject(why);
    };

    pugi::xml_document document;
    // Parsed as a fragment, so that text around the block isn't ignored.
    const pugi::xml_parse_result result =
        document.load_buffer(xml.data(), xml.size(), pugi::parse_default | pugi::parse_fragment, pugi::encoding_utf8);
    if (!result) return rejectAt(result.offset, result.description());
    const pugi::xml_node root = document.first_child();
    // In an empty block there is no first node, and offset_debug gives -1 for it; max turns that
    // into the start of the block. A sibling means that there is something else besides "prop".
    if (root.name() != std::string_view("prop") || root.next_sibling())
        return rejectAt(std::max<ptrdiff_t>(root.offset_debug(), 0), "the file has to end with one block \"prop\"");

    for (const pugi::xml_node property : root.children()) {
        // Loose text between the properties is ignored.
        if (property.type() != pugi::node_element) continue;
        std::string text;
        for (const pugi::xml_node part : property) // comments split the text into several parts
            text += part.value();
        if (!ReadProperty(property.name(), engine::Trimmed(text)))
            return rejectAt(property.offset_debug(), "the property has an unreadable value");
    }
    return true;
}

// Returns false only if the value of a known property can't be read. Unknown names and types don't
// cost the whole clip.
bool AnimationReader::ReadProperty(std::string_view name, std::string_view value)
{
    if (name == "type") {
        const auto word = std::ranges::find(kTypes, value, &std::pair<std::string_view, AnimationTag>::first);
        if (word != std::end(kTypes)) clip.type = word->second;
        return true;
    }
    // The presence of this element is enough; its value isn't looked at.
    if (name == "leftfoot") {
        clip.foot = FootSide::Left;
        return true;
    }
    const auto property = std::ranges::find(kProperties, name, &std::pair<std::string_view, Property>::first);
    if (property == std::end(kProperties)) {
        Warn(name, "isn't a known property");
        return true;
    }
    // The variant holds a pointer to the member, and the type of that member selects the ReadValue
    // overload.
    return std::visit([&](auto member) { return ReadValue(value, clip.properties.*member); }, property->second);
}

// Runs after the properties, because the limit for saves depends on the clip's type. A clip
// without a ball, or with a ball that has no keys, passes.
bool AnimationReader::CheckContact()
{
    const KeyedAnimationExtension* ball = clip.GetExtension("football");
    IntVector3 position;
    int first = 0, last = 0;
    if (!ball || !ball->FirstKey(position, first)) return true;
    // The cursor is at the property block by now, so it's moved back for the error message.
    line = extensionLine;
    ball->GetKeyAt(ball->KeyCount() - 1, position, last);
    // Frames count from 0: with 25 frames, a contact at 24 is accepted and one at 25 refused.
    if (last >= clip.FrameCount()) return Reject("the ball contact lies after the end of the clip");
    if (clip.AnimationType() != AnimationTag::deflect || first >= kFirstDeflectContact) return true;
    return Reject("a deflect clip can't touch the ball before frame 6");
}

// UpdateDerived and NormalizeStartYaw take the first track as the root and the second as the body,
// so the file has to list "player" first and "body" next.
bool AnimationReader::CheckTracks()
{
    if (clip.FrameCount() > 1 && clip.Tracks().size() > 1) return true;
    line = 1;
    return Reject("a clip needs two frames or more, and the tracks \"player\" and \"body\"");
}

// Always returns false, so that a caller can store the error and leave in one statement.
bool AnimationReader::Reject(std::string_view why)
{
    error = why;
    return false;
}

} // namespace drevan
