#pragma once

#include "engine/Handle.h"
#include "engine/SceneObject.h"
#include "stage/motion/Player.h"
#include "stage/motion/Timeline.h"

#include <functional>
#include <map>

namespace drevan::stage {

/// Plays a timeline with the objects of the scene.
class Director : public Player {
public:
    engine::Asset<Timeline> timeline;
    float speed = 1;    ///< with 0 its time stands still, but its clips go on being called
    bool starts = true; ///< plays as soon as it can
    bool repeats = false;
    bool isRealTime = false; ///< goes on while the game stands still
    std::function<void()> onEnd;

    /// From where it is, or from the start when it had come to its end.
    void Play();
    /// Its time and all that it does stand still.
    void Pause() { isPlaying = false; }
    /// Ends what it does and goes back to the start.
    void Stop();
    bool IsPlaying() const { return isPlaying; }

    double Time() const { return time; }
    /// What lies between isn't played.
    void SetTime(double seconds);

    /// Has the clips of a track act on that object.
    void Bind(const Timeline::Track& track, engine::SceneObject* object);
    /// An object by the path that a clip or track names: below the director's own, which is meant by an empty one, or
    /// else anywhere.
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
    struct Part {
        std::unique_ptr<TimelineClip> clip;
        const Timeline::Track* track; ///< only to look up what it is bound to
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
    bool isNew = true; ///< hasn't shown the moment where it is
};

} // namespace drevan::stage
