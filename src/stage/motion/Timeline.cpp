/*
 * Builds a Timeline from an XML file and searches its tree of tracks. Timeline::Read handles the
 * root and passes its Track elements to ReadTrack, which recurses into nested tracks and lets
 * TimelineClips choose a reader for other elements by their name.
 */
#include "stage/motion/Timeline.h"

#include "stage/motion/TimelineClips.h"
#include "stage/motion/TimelineMovement.h"
#include "stage/sound/TimelineSound.h"

#include <algorithm>

namespace drevan::stage {

namespace {

using Track = Timeline::Track;
using Tracks = std::vector<std::unique_ptr<Track>>;

std::unique_ptr<Track> ReadTrack(XmlFile& file, pugi::xml_node element)
{
    auto track = std::make_unique<Track>();
    std::set<std::string_view> known = file.ReadKnownFields(element, *track);
    const auto& clips = engine::Engine::Current().Get<TimelineClips>();
    for (const pugi::xml_node part : element.children()) {
        if (part.name() == std::string_view("Track"))
            track->tracks.push_back(ReadTrack(file, part));
        else if (auto clip = clips.Read(file, part))
            track->clips.push_back(std::move(clip));
        else
            continue;
        // Other children skip this line, so ReportUnknown can tell them apart, unless
        // ReadKnownFields has already listed them as fields.
        known.insert(part.name());
    }
    file.ReportUnknown(element, known);
    return track;
}

// Returns the latest start plus length of the clips at any depth, or 0 without clips. One clip
// from 0 to 2 and a nested one that starts at 1.5 with length 2.5 give 4.
double EndOf(const Tracks& tracks)
{
    double end = 0;
    for (const auto& track : tracks) {
        end = std::max(end, EndOf(track->tracks));
        for (const auto& clip : track->clips)
            end = std::max(end, clip->start + clip->length);
    }
    return end;
}

// Searches depth first: a match nested in the first track wins over the second track itself.
Track* Find(const Tracks& tracks, std::string_view name)
{
    for (const auto& track : tracks) {
        if (track->name == name) return track.get();
        if (Track* found = Find(track->tracks, name)) return found;
    }
    return nullptr;
}

} // namespace

std::unique_ptr<Timeline> Timeline::Read(const engine::AssetFile& source)
{
    XmlFile file(source);
    if (!file.Root()) return nullptr;
    auto timeline = std::make_unique<Timeline>();
    timeline->package = source.package;
    std::set<std::string_view> known = file.ReadKnownFields(file.Root(), *timeline);
    // Tracks are read below, so they mustn't be reported as unknown here.
    known.insert("Track");
    file.ReportUnknown(file.Root(), known);
    for (const pugi::xml_node track : file.Root().children("Track"))
        timeline->tracks.push_back(ReadTrack(file, track));
    return timeline;
}

// A length of 0 or less counts as not set.
double Timeline::Length() const { return length > 0 ? length : EndOf(tracks); }

Track* Timeline::FindTrack(std::string_view name) const { return Find(tracks, name); }

TimelineClips::TimelineClips(engine::Engine&)
{
    Add<TimelineMovement>("Movement");
    Add<TimelineSound>("Sound");
}

std::unique_ptr<TimelineClip> TimelineClips::Read(XmlFile& file, pugi::xml_node element) const
{
    const auto reader = readers.find(element.name());
    return reader == readers.end() ? nullptr : reader->second(file, element);
}

} // namespace drevan::stage
