#pragma once

#include "engine/Handle.h"
#include "engine/SceneObject.h"
#include "stage/motion/ClipPlayer.h"
#include "stage/motion/Timeline.h"

#include <functional>
#include <map>

namespace drevan::stage {

/// Plays a timeline with objects of the scene.
class Director : public ClipPlayer {
public:
    engine::Asset<Timeline> timeline;
    float speed = 1;    ///< 0 stops the time, but clips are still called in every frame
    bool starts = true; ///< plays as soon as it's enabled
    bool repeats = false;
    bool isRealTime = false; ///< continues while the game is paused
    std::function<void()> onEnd;

    /// Plays the timeline from the current time on, or from the start if it has ended or was stopped.
    void Play();
    /// Stops the time and leaves all clips as they are.
    void Pause() { isPlaying = false; }
    /// Ends all clips and goes back to the start.
    void Stop();
    bool IsPlaying() const { return isPlaying; }

    double Time() const { return time; }
    /// Jumps to a time. Clips that lie completely in between aren't played.
    void SetTime(double seconds);

    /// Makes the clips of a track act on the given object.
    void Bind(const Timeline::Track& track, engine::SceneObject* object);
    /// Finds the object for a path that a clip or track names: below the director's object or else anywhere in the
    /// scene. An empty path stands for the director's object itself.
    engine::SceneObject* Find(std::string_view path) const;
    template <class T>
    T* Find(std::string_view path) const
    {
        const engine::SceneObject* object = Find(path);
        return object ? object->GetComponent<T>() : nullptr;
    }

    static void Describe(auto& fields)
    {
        fields.Field("timeline", &Director::timeline)
            .Field("speed", &Director::speed)
            .Field("starts", &Director::starts)
            .Field("repeats", &Director::repeats)
            .Field("realTime", &Director::isRealTime);
    }

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    /// The copy of a clip that this director plays.
    struct Part {
        std::unique_ptr<TimelineClip> clip;
        const Timeline::Track* track; ///< only used as a key of `bound`
        std::string object;
        bool isActive = false;
    };

    void OnPlay() override;
    void AddParts(const std::vector<std::unique_ptr<Timeline::Track>>& tracks);
    void Update(Part& part, double before);
    void Call(Part& part, void (TimelineClip::*hook)(const TimelineClip::Moment&));

    std::vector<std::shared_ptr<Part>> parts;
    std::map<const Timeline::Track*, engine::Handle<engine::SceneObject>> bound;
    double time = 0;
    double length = 0;
    bool isPlaying = false;
    bool isNew = true; ///< the current time hasn't been shown yet
};

} // namespace drevan::stage
