/*
 * Builds an InputRecord from lines of text. ReadRecordText cuts each line at its # and hands the
 * rest to one RecordText, which gathers everything in its record. A line that starts with a number
 * holds the stick or a button from that time on; any other line is a setting chosen by its first
 * word. Times only reach frames that record.steps already has, so the "length" line has to come
 * before them. A bad line doesn't end the reading, so that one run logs them all, but no record is
 * returned then.
 */
#include "RecordText.h"

#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include "Steps.h"

#include <algorithm>
#include <cmath>
#include <sstream>

namespace drevan {

namespace {

constexpr std::pair<std::string_view, ButtonFunction> kButtons[] = {
    {"ShortPass", e_ButtonFunction_ShortPass}, {"LongPass", e_ButtonFunction_LongPass},
    {"HighPass", e_ButtonFunction_HighPass},   {"Shot", e_ButtonFunction_Shot},
    {"Sliding", e_ButtonFunction_Sliding},     {"Pressure", e_ButtonFunction_Pressure},
    {"Switch", e_ButtonFunction_Switch},       {"Sprint", e_ButtonFunction_Sprint},
    {"Skill", e_ButtonFunction_Skill},
};

// Keeps what it has gathered in `record` from one call of Read to the next. A line that fails may
// already have changed the record, so after a failure it has to be dropped as a whole.
class RecordText {
public:
    /// Returns false if the line can't be understood.
    bool Read(std::istringstream line);

    InputRecord record;

private:
    bool ReadHead(const std::string& word, std::istream& line);
    bool ReadStep(double time, std::istream& line);
    bool ReadPlaces(std::istream& line, int side);
    /// Returns the steps from the given time on, for that many seconds.
    std::span<InputFrame> Steps(double time, double length);
};

bool ReadPlace(std::istream& line, IntVector3& place)
{
    double x = 0, y = 0;
    if (!(line >> x >> y)) return false;
    // There are 10000 units to a metre, so "55 35" becomes {550000, 350000, 0}. Rounding matters
    // because a decimal fraction times 10000 can end just below the whole number, and cutting it
    // off would lose a unit.
    place = {std::lround(x * 10000), std::lround(y * 10000), 0};
    return true;
}

bool RecordText::Read(std::istringstream line)
{
    std::string word;
    if (!(line >> word)) return true;
    double time = 0;
    if (!(engine::ParseNumber(word, time) ? ReadStep(time, line) : ReadHead(word, line))) return false;
    // Words left over are a mistake, too: in "seed 5 6" the 6 keeps the stream from reaching its
    // end.
    line >> std::ws;
    return line.eof();
}

bool RecordText::ReadHead(const std::string& word, std::istream& line)
{
    if (word == "seed") return bool(line >> record.seed);
    if (word == "side") return bool(line >> record.side);
    if (word == "owner") return bool(line >> record.owner);
    if (word == "ball") return ReadPlace(line, record.ball);
    if (word == "side0") return ReadPlaces(line, 0);
    if (word == "side1") return ReadPlaces(line, 1);
    if (word == "difficulty") {
        int percent = 0;
        line >> percent;
        record.difficulty = SFix::FromRatio(percent, 100);
        return bool(line);
    }
    if (word == "clock") {
        uint64_t minutes = 0, seconds = 0;
        char colon = 0;
        line >> minutes >> colon >> seconds;
        // "45:30" is 2730 seconds, so 2730000 milliseconds on the match clock before the division
        // by its speed.
        record.time = (minutes * 60 + seconds) * 1000 / GameDefines::kMatchTimeSpeed;
        return line && colon == ':';
    }
    if (word == "restart") {
        std::string name;
        line >> name;
        const auto restart = FindRestart(name);
        record.restart = restart.value_or(SetPieceType::None);
        return restart.has_value();
    }
    if (word == "length") {
        double seconds = 0;
        line >> seconds;
        // The limit of 600 seconds keeps a mistyped number from asking for a huge array. Steps()
        // for the stick relies on the same limit.
        record.steps.resize(size_t(std::lround(std::clamp(seconds, 0.0, 600.0) * 1000 / InputFrame::kMs)));
        return bool(line);
    }
    return false;
}

bool RecordText::ReadPlaces(std::istream& line, int side)
{
    // Each side has 11 places in a row, so side 1 starts at index 11. Reading stops at the first
    // place that fails.
    const std::span<IntVector3> places(record.places);
    return std::ranges::all_of(places.subspan(size_t(side) * 11, 11),
                               [&](IntVector3& place) { return ReadPlace(line, place); });
}

std::span<InputFrame> RecordText::Steps(double time, double length)
{
    const auto index = [&](double seconds) {
        // Adding 0.5 before the cut to a whole number rounds to the nearest frame. The clamp keeps
        // both ends within the recording, so a time after its end gives an empty span.
        return size_t(std::clamp<double>(seconds * 1000 / InputFrame::kMs + 0.5, 0, double(record.steps.size())));
    };
    const size_t first = index(time);
    return std::span(record.steps).subspan(first, index(time + length) - first);
}

bool RecordText::ReadStep(double time, std::istream& line)
{
    std::string word;
    line >> word;
    if (word == "Stick") {
        IntVector3 direction;
        if (!ReadPlace(line, direction)) return false;
        // The stick stays where it is until the end, as no recording is longer than 600 seconds. A
        // later line overwrites the frames from its own time on, so the lines of the stick have to
        // be in order of time.
        for (InputFrame& step : Steps(time, 600))
            step.direction = direction.NormalizedOr({});
        return true;
    }
    double length = 0;
    const auto* button = std::ranges::find(kButtons, word, &std::pair<std::string_view, ButtonFunction>::first);
    if (button == std::end(kButtons) || !(line >> length)) return false;
    // Unlike the stick, a button is held for a length of its own: "2.5 Shot 0.3" presses it from
    // 2.5 to 2.8 seconds.
    for (InputFrame& step : Steps(time, length))
        step.Press(button->second);
    return true;
}

} // namespace

std::optional<InputRecord> ReadRecordText(const std::filesystem::path& file)
{
    const std::optional<std::string> text = engine::ReadFile(file.string());
    if (!text) {
        engine::Log::Error("{} can't be read", file.string());
        return std::nullopt;
    }
    RecordText reader;
    bool isGood = true;
    int number = 0;
    engine::TextFields lines(*text, '\n');
    for (std::string_view line; lines.Next(line);) {
        ++number;
        if (reader.Read(std::istringstream(std::string(line.substr(0, line.find('#')))))) continue;
        engine::Log::Error("{}, line {}: \"{}\" isn't understood", file.string(), number, line);
        isGood = false;
    }
    return isGood ? std::optional(std::move(reader.record)) : std::nullopt;
}

} // namespace drevan
