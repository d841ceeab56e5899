/*
 * Plays a timeline by calling the hooks of its clips. Play copies the clips into parts, OnPlay
 * moves the time and gives each part to Update, which compares the time with the clip's range, and
 * Call finds the object and weight for the hook. Hooks may stop the director or change its time,
 * so isPlaying and isNew are tested again before each part.
 */
#include "stage/motion/Director.h"

#include "engine/Engine.h"
#include "engine/Log.h"

#include <algorithm>
#include <utility>

namespace drevan::stage {

using engine::SceneObject;

void Director::OnEnable()
{
    ClipPlayer::OnEnable();
    if (starts) Play();
}

void Director::OnDisable()
{
    ClipPlayer::OnDisable();
    Stop();
}

void Director::Play()
{
    if (isPlaying || !timeline) return;
    isPlaying = isNew = true;
    if (!parts.empty()) return; // resumes after a pause
    length = timeline->Length();
    AddParts(timeline->tracks);
}

void Director::AddParts(const std::vector<std::unique_ptr<Timeline::Track>>& tracks)
{
    for (const auto& track : tracks) {
        for (const auto& clip : track->clips)
            parts.push_back(std::make_shared<Part>(Part{clip->copy(*clip), track.get(), track->object}));
        AddParts(track->tracks);
    }
}

void Director::Stop()
{
    isPlaying = false;
    // The list is emptied and each flag cleared before the hook runs, so that a hook that calls
    // Stop again can't end a clip twice. The time is reset last because Call still passes it to
    // the hooks.
    for (const auto& part : std::exchange(parts, {}))
        if (std::exchange(part->isActive, false)) Call(*part, &TimelineClip::OnStop);
    time = 0;
}

void Director::SetTime(double seconds)
{
    time = std::max(seconds, 0.0);
    isNew = true;
}

void Director::Bind(const Timeline::Track& track, SceneObject* object) { bound[&track] = object; }

SceneObject* Director::Find(std::string_view path) const
{
    if (path.empty()) return &Object();
    SceneObject* below = Object().Find(path);
    return below ? below : Object().GetScene().Find(path);
}

void Director::OnPlay()
{
    if (!isPlaying) return;
    const engine::Clock& clock = GetEngine().clock;
    // A new time is treated as if it had just been reached, so that even a clip of length 0 that
    // starts exactly there counts as passed.
    const double before = isNew ? time - clock.kRounding : time;
    if (!std::exchange(isNew, false)) time += (isRealTime ? clock.UnscaledFrameTime() : clock.FrameTime()) * speed;
    time = std::clamp(time, 0.0, length);

    // The copy keeps the parts alive and the loop valid if a hook calls Stop, which empties the
    // list.
    const auto all = parts;
    for (const auto& part : all) {
        if (!isPlaying || isNew) return; // a clip has stopped the timeline or changed its time
        Update(*part, before);
    }
    if (!isPlaying || isNew || speed <= 0 || time + clock.kRounding < length) return;
    // Stop drops the parts, so a repeat starts with fresh copies of the clips. In that case onEnd
    // isn't called.
    Stop();
    if (repeats) return Play();
    if (onEnd) onEnd();
}

void Director::Update(Part& part, double before)
{
    const double now = time + engine::Clock::kRounding, start = part.clip->start, end = start + part.clip->length;
    const bool isInside = start <= now && now < end;
    // If a frame goes from 1.0 to 1.1, a clip from 1.02 to 1.05 gets OnStart and OnStop at once,
    // but no OnFrame.
    const bool wasPassed = start > before && end <= now; // a clip shorter than a frame
    if (!part.isActive && (isInside || wasPassed)) {
        part.isActive = true;
        if (!bound.contains(part.track) && !Find(part.object))
            engine::Log::Error("{}: the object {} of its timeline is missing", Object().name, part.object);
        Call(part, &TimelineClip::OnStart);
    }
    // OnStart may have stopped the director, which has then called OnStop already.
    if (!part.isActive) return;
    if (isInside) return Call(part, &TimelineClip::OnFrame);
    part.isActive = false;
    Call(part, &TimelineClip::OnStop);
}

void Director::Call(Part& part, void (TimelineClip::*hook)(const TimelineClip::Moment&))
{
    const auto own = bound.find(part.track);
    // A bound track never falls back to its path, even if its object is null.
    SceneObject* object = own == bound.end() ? Find(part.object) : own->second.Get();
    TimelineClip& clip = *part.clip;
    const double since = std::clamp(time - clip.start, 0.0, clip.length);
    float weight = 1;
    // With an easeIn of 0.5, the weight is 0.5 after 0.25 seconds. Where both eases overlap, the
    // smaller weight counts.
    if (clip.easeIn > 0) weight = std::min(weight, float(since) / clip.easeIn);
    if (clip.easeOut > 0) weight = std::min(weight, float(clip.length - since) / clip.easeOut);
    (clip.*hook)({*this, object, since, weight});
}

} // namespace drevan::stage
