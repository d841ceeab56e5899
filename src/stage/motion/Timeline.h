#pragma once

#include "engine/AssetCache.h"
#include "engine/Handle.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace drevan::engine {
class SceneObject;
}

namespace drevan::stage {

class Director;

/// Something that a timeline does for a while. The director that plays it has a copy of its own, which may keep what it
/// needs meanwhile.
class TimelineClip {
public:
    virtual ~TimelineClip() = default;

    std::string name;
    double start = 0; ///< in seconds
    double length = 1;
    float easeIn = 0; ///< seconds in which its weight rises from 0 to 1
    float easeOut = 0;

    static void Describe(auto& fields)
    {
        fields.Field("name", &TimelineClip::name)
            .Field("start", &TimelineClip::start)
            .Field("length", &TimelineClip::length)
            .Field("easeIn", &TimelineClip::easeIn)
            .Field("easeOut", &TimelineClip::easeOut);
    }

protected:
    struct Moment {
        Director& director;
        engine::SceneObject* object; ///< that the track is bound to, or null
        double time;                 ///< since the clip began
        float weight;
    };

private:
    friend class Director;
    friend class TimelineClips;
    friend class Timeline;
    virtual void OnStart(const Moment&) {}
    virtual void OnFrame(const Moment&) {} ///< in each frame, also while the timeline stands still
    virtual void OnStop(const Moment&) {}

    std::unique_ptr<TimelineClip> (*copy)(const TimelineClip&) = nullptr;
};

/// What happens when: tracks with clips, as a Director plays them.
class Timeline : public engine::Tracked {
public:
    static constexpr std::string_view kExtension = ".playable"; ///< of files in UI packages

    static std::unique_ptr<Timeline> Read(const engine::AssetFile& file);

    class Track {
    public:
        std::string name;
        std::string type;
        std::string object; ///< the path of what its clips act on: that of the director unless it is said
        std::vector<std::unique_ptr<Track>> tracks;
        std::vector<std::unique_ptr<TimelineClip>> clips;

        /// To be set up by the caller. Who plays the timeline already doesn't see it.
        template <class T>
        T& Add(double start, double length)
        {
            std::unique_ptr<T> clip = Make<T>();
            T& added = *clip;
            added.start = start;
            added.length = length;
            clips.push_back(std::move(clip));
            return added;
        }

        static void Describe(auto& fields)
        {
            fields.Field("name", &Track::name).Field("type", &Track::type).Field("object", &Track::object);
        }
    };

    double length = 0; ///< in seconds; up to its last clip's end unless it is said
    std::vector<std::unique_ptr<Track>> tracks;
    engine::Handle<engine::AssetPackage> package; ///< that its clips name assets of

    /// Up to the end of the last clip.
    double Length() const;
    /// The first one of that name, however deep, or null.
    Track* FindTrack(std::string_view name) const;

    static void Describe(auto& fields) { fields.Field("length", &Timeline::length); }

private:
    friend class TimelineClips;
    template <class T>
    static std::unique_ptr<T> Make(const T& from = T())
    {
        auto clip = std::make_unique<T>(from);
        clip->copy = [](const TimelineClip& other) -> std::unique_ptr<TimelineClip> {
            return Make<T>(static_cast<const T&>(other));
        };
        return clip;
    }
};

} // namespace drevan::stage
