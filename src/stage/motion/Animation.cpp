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
    const auto same =
        std::ranges::find(animation->clips, clip->name, [](const auto& other) { return other ? other->name : ""; });
    same == animation->clips.end() ? animation->clips.push_back(clip) : void(*same = clip);

    file.atEnd.push_back([&file, element, &object, clip] { // when all objects that the clip may change exist
        for (const Keys& keys : clip->keys)
            if (!MakeMover(object, keys, file.Package()))
                file.Report(element, "the clip {} can't change {} of \"{}\": no such field, or invalid keys",
                            clip->name, keys.of, keys.object);
    });
}

void Animation::OnEnable()
{
    Player::OnEnable();
    for (const Asset<Clip>& clip : clips)
        if (clip && clip->starts) Play(clip->name);
}

void Animation::OnDisable()
{
    Player::OnDisable();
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
    Stop(clip->name);
    playing.push_back(std::make_shared<Playing>(
        Playing{clip, {}, std::move(onEnd), clip->repeats ? -1 : times, -std::max(delay, 0.0f)}));
    return true;
}

void Animation::Stop(std::string_view name)
{
    for (const auto& one : playing)
        if (name.empty() || (one->clip && one->clip->name == name)) one->isOver = true;
}

bool Animation::IsPlaying(std::string_view name) const
{
    return std::ranges::any_of(playing, [&](const auto& one) {
        return !one->isOver && one->clip && (name.empty() || one->clip->name == name);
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
    for (size_t i = 0; i < std::min(count, playing.size()); ++i) {
        const auto one = playing[i];
        if (!one->clip) one->isOver = true;
        if (!one->isOver) Advance(*one, (one->clip->isRealTime ? realSeconds : seconds) * speed);
    }
    std::erase_if(playing, [](const auto& one) { return one->isOver; });
}

void Animation::Begin(Playing& one)
{
    one.hasBegun = true;
    const auto movesSame = [&](const Keys& a) {
        return std::ranges::any_of(one.clip->keys, [&](const Keys& b) { return a.of == b.of && a.object == b.object; });
    };
    for (const auto& other : playing)
        if (other.get() != &one && other->hasBegun && other->clip && std::ranges::any_of(other->clip->keys, movesSame))
            other->isOver = true;
    for (const Keys& keys : one.clip->keys) {
        one.movers.push_back(MakeMover(Object(), keys, one.clip->package.Get()));
        if (!one.movers.back())
            engine::Log::Error("{}: the clip {} can't change {} of \"{}\"", Object().name, one.clip->name, keys.of,
                               keys.object);
    }
    std::erase_if(one.movers, [](const Mover& mover) { return !mover; });
}

void Animation::Advance(Playing& one, float seconds)
{
    const float before = one.hasBegun ? one.time : -1;
    if (!std::exchange(one.isNew, false)) one.time += seconds; // in its first frame a clip shows its start
    if (one.time + engine::Clock::kRounding < 0) return;
    if (!one.hasBegun) Begin(one);

    const Clip& clip = *one.clip;
    const bool isAtEnd = one.time + engine::Clock::kRounding >= clip.length;
    const bool isLast = isAtEnd && one.times >= 0 && one.times <= 1;
    const float shown = isLast ? clip.length : isAtEnd && clip.length > 0 ? std::fmod(one.time, clip.length) : one.time;
    for (const Mover& mover : one.movers)
        mover(shown);

    std::vector<std::string> passed;
    for (const Clip::Mark& mark : clip.marks)
        if ((mark.at > before && mark.at <= one.time) || (isAtEnd && !isLast && mark.at <= shown))
            passed.push_back(mark.name);
    if (isAtEnd) {
        one.time = shown;
        if (one.times > 0) --one.times;
    }
    one.isOver |= isLast;
    if (!isLast && passed.empty()) return;

    const std::string name = clip.name, next = clip.next; // the callbacks may unload the clip
    for (const std::string& mark : passed)
        if (onMark) onMark(name, mark);
    if (!isLast) return;
    if (one.onEnd) one.onEnd();
    if (!next.empty()) Play(next);
}

} // namespace drevan::stage
