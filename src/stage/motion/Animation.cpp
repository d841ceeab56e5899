/*
 * Reads keyframe clips and plays them on an object. Play only adds a Playback to the list. Advance
 * moves each one on in every frame and, once its delay is over, calls Begin, which makes its
 * movers and ends other clips that change the same fields. Ending a clip just sets isOver; the
 * entry is erased after the loop in Advance, so callbacks can call Play and Stop while the list is
 * being walked.
 */
#include "stage/motion/Animation.h"

#include "stage/XmlFile.h"

#include <algorithm>
#include <cmath>

namespace drevan::stage {

using engine::Asset;

std::unique_ptr<Clip> Clip::Read(const engine::AssetFile& source)
{
    XmlFile file(source);
    return file.Root() ? Read(file, file.Root()) : nullptr;
}

std::unique_ptr<Clip> Clip::Read(XmlFile& file, pugi::xml_node element)
{
    auto clip = std::make_unique<Clip>();
    file.ReadFields(element, *clip);
    clip->package = file.Package();
    // The negated test also catches NaN. Keys at 0, 0.5 and 2 give a length of 2; without keys the
    // length stays 0.
    if (!(clip->length > 0)) {
        clip->length = 0;
        for (const Keys& keys : clip->keys)
            for (const float at : keys.at)
                clip->length = std::max(clip->length, at);
    }
    return clip;
}

void Animation::ReadClip(engine::SceneObject& object, XmlFile& file, pugi::xml_node element, bool)
{
    auto* animation = object.GetComponent<Animation>();
    if (!animation) animation = &object.AddComponent<Animation>();
    const Asset<Clip> clip = Clip::Read(file, element);
    // A clip of the same name is replaced in its place, because the order of the list matters:
    // FindClip falls back to the first clip.
    const auto same =
        std::ranges::find(animation->clips, clip->name, [](const auto& other) { return other ? other->name : ""; });
    same == animation->clips.end() ? animation->clips.push_back(clip) : void(*same = clip);

    file.atEnd.push_back([&file, element, &object, clip] { // when all objects that the clip may change exist
        // These movers are thrown away. They only serve to report bad keys while their XML element
        // is still known; Begin makes the ones that are used.
        for (const Keys& keys : clip->keys)
            if (!MakeMover(object, keys, file.Package()))
                file.Report(element, "the clip {} can't change {} of \"{}\": no such field, or invalid keys",
                            clip->name, keys.of, keys.object);
    });
}

void Animation::OnEnable()
{
    ClipPlayer::OnEnable();
    for (const Asset<Clip>& clip : clips)
        if (clip && clip->starts) Play(clip->name);
}

void Animation::OnDisable()
{
    ClipPlayer::OnDisable();
    Stop();
}

Asset<Clip> Animation::FindClip(std::string_view name) const
{
    const auto wanted = std::ranges::find_if(
        clips, [&](const auto& clip) { return clip && (name.empty() ? clip->starts : clip->name == name); });
    if (wanted != clips.end()) return *wanted;
    return name.empty() && !clips.empty() ? clips[0] : Asset<Clip>();
}

bool Animation::Play(std::string_view name, int times, float delay, std::function<void()> onEnd)
{
    const Asset<Clip> clip = FindClip(name);
    if (!clip) return false;
    // Ends an earlier playback of this clip without calling its onEnd, so that a name has one live
    // playback at most.
    Stop(clip->name);
    // The delay is stored as a negative time: 0.5 seconds start at -0.5. A clip that repeats by
    // itself ignores the requested number of times.
    playing.push_back(std::make_shared<Playback>(
        Playback{clip, {}, std::move(onEnd), clip->repeats ? -1 : times, -std::max(delay, 0.0f)}));
    return true;
}

void Animation::Stop(std::string_view name)
{
    for (const auto& playback : playing)
        if (name.empty() || (playback->clip && playback->clip->name == name)) playback->isOver = true;
}

bool Animation::IsPlaying(std::string_view name) const
{
    return std::ranges::any_of(playing, [&](const auto& playback) {
        return !playback->isOver && playback->clip && (name.empty() || playback->clip->name == name);
    });
}

void Animation::OnPlay()
{
    const engine::Clock& clock = GetEngine().clock;
    Advance(clock.FrameTime(), clock.UnscaledFrameTime());
}

void Animation::Advance(float seconds, float realSeconds)
{
    const size_t count = playing.size(); // clips that follow others start in the next frame
    // The size is checked again in each round because a callback may call Advance itself, which
    // erases entries. The copied pointer keeps the playback alive in that case, and also when Play
    // makes the vector reallocate.
    for (size_t i = 0; i < std::min(count, playing.size()); ++i) {
        const auto playback = playing[i];
        if (!playback->clip) playback->isOver = true;
        if (!playback->isOver) Advance(*playback, (playback->clip->isRealTime ? realSeconds : seconds) * speed);
    }
    std::erase_if(playing, [](const auto& playback) { return playback->isOver; });
}

void Animation::Begin(Playback& playback)
{
    playback.hasBegun = true;
    const auto movesSame = [&](const Keys& a) {
        return std::ranges::any_of(playback.clip->keys,
                                   [&](const Keys& b) { return a.of == b.of && a.object == b.object; });
    };
    // Clips that are still in their delay are spared. They end this one when they begin
    // themselves.
    for (const auto& other : playing)
        if (other.get() != &playback && other->hasBegun && other->clip &&
            std::ranges::any_of(other->clip->keys, movesSame))
            other->isOver = true;
    for (const Keys& keys : playback.clip->keys) {
        playback.movers.push_back(MakeMover(Object(), keys, playback.clip->package.Get()));
        if (!playback.movers.back())
            engine::Log::Error("{}: the clip {} can't change {} of \"{}\"", Object().name, playback.clip->name, keys.of,
                               keys.object);
    }
    // Keys that found no field are dropped, so that the rest of the clip plays and Advance can
    // call each mover without a test.
    std::erase_if(playback.movers, [](const Mover& mover) { return !mover; });
}

void Animation::Advance(Playback& playback, float seconds)
{
    // In the frame in which the clip begins, -1 lies before a mark at 0, so that this mark is
    // reported too.
    const float before = playback.hasBegun ? playback.time : -1;
    if (!std::exchange(playback.isNew, false)) playback.time += seconds; // in its first frame a clip shows its start
    if (playback.time + engine::Clock::kRounding < 0) return;
    if (!playback.hasBegun) Begin(playback);

    const Clip& clip = *playback.clip;
    // The rounding lets a clip end in the frame that misses its length by a tiny error. A clip of
    // 1 second at time 1.2 shows 0.2 if another round follows, but exactly 1 in its last round, so
    // that it rests on its final keys.
    const bool isAtEnd = playback.time + engine::Clock::kRounding >= clip.length;
    const bool isLast = isAtEnd && playback.times >= 0 && playback.times <= 1;
    const float shown = isLast                       ? clip.length
                        : isAtEnd && clip.length > 0 ? std::fmod(playback.time, clip.length)
                                                     : playback.time;
    for (const Mover& mover : playback.movers)
        mover(shown);

    // Going from 0.9 to 1.2 in a repeating clip of 1 second passes the marks after 0.9 and, from
    // the new round, those up to 0.2. The names are copied for the same reason as those below.
    std::vector<std::string> passed;
    for (const Clip::Mark& mark : clip.marks)
        if ((mark.at > before && mark.at <= playback.time) || (isAtEnd && !isLast && mark.at <= shown))
            passed.push_back(mark.name);
    if (isAtEnd) {
        playback.time = shown;
        if (playback.times > 0) --playback.times;
    }
    // Set before the callbacks, so that IsPlaying no longer counts this playback when they ask.
    playback.isOver |= isLast;
    if (!isLast && passed.empty()) return;

    const std::string name = clip.name, next = clip.next; // the callbacks may unload the clip
    for (const std::string& mark : passed)
        if (onMark) onMark(name, mark);
    if (!isLast) return;
    if (playback.onEnd) playback.onEnd();
    if (!next.empty()) Play(next);
}

} // namespace drevan::stage
