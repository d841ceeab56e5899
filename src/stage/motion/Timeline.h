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

/// An action of a timeline that lasts for some time. Each Director plays a copy of its own, so clips may keep state
/// while they run.
class TimelineClip {
public:
    virtual ~TimelineClip() = default;

    std::string name;
    double start = 0; ///< in seconds
    double length = 1;
    float easeIn = 0; ///< seconds in which the weight rises from 0 to 1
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
        engine::SceneObject* object; ///< the object that the track is bound to, or null
        double time;                 ///< in seconds since the start of the clip
        float weight;
    };

private:
    friend class Director;
    friend class TimelineClips;
    friend class Timeline;
    virtual void OnStart(const Moment&) {}
    virtual void OnFrame(const Moment&) {} ///< called in every frame of the clip, even if the director's speed is 0
    virtual void OnStop(const Moment&) {}

    std::unique_ptr<TimelineClip> (*copy)(const TimelineClip&) = nullptr;
};

/// Tracks with clips that start at given times. Played by a Director.
class Timeline : public engine::Tracked {
public:
    static constexpr std::string_view kExtension = ".playable"; ///< file extension in UI packages

    static std::unique_ptr<Timeline> Read(const engine::AssetFile& file);

    class Track {
    public:
        std::string name;
        std::string type;   ///< only kept from the file; has no effect
        std::string object; ///< path of the object that the clips act on; the director's own if empty
        std::vector<std::unique_ptr<Track>> tracks;
        std::vector<std::unique_ptr<TimelineClip>> clips;

        /// Adds a clip for the caller to set up. Directors that are already playing the timeline ignore it.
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

    double length = 0; ///< in seconds; up to the end of the last clip if not set
    std::vector<std::unique_ptr<Track>> tracks;
    engine::Handle<engine::AssetPackage> package; ///< package with the assets that the clips name

    /// Returns `length` or, if that isn't set, the end of the last clip, in seconds.
    double Length() const;
    /// Returns the first track with this name at any depth, or null.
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
