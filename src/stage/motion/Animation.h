#pragma once

#include "engine/AssetCache.h"
#include "engine/Handle.h"
#include "stage/motion/ClipPlayer.h"
#include "stage/motion/Keys.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace pugi {
class xml_node;
}

namespace drevan::stage {

class XmlFile;

/// A keyframe animation, read from a file of its own or from the prefab whose object it moves.
class Clip : public engine::Tracked {
public:
    static constexpr std::string_view kExtension = ".clip"; ///< file extension in UI packages

    static std::unique_ptr<Clip> Read(const engine::AssetFile& file);
    static std::unique_ptr<Clip> Read(XmlFile& file, pugi::xml_node element);

    /// A named moment that Animation::onMark reports when the clip passes it.
    struct Mark {
        std::string name;
        float at = 0;
        static void Describe(auto& fields) { fields.Field("name", &Mark::name).Field("at", &Mark::at); }
    };

    std::string name;
    float length = 0;        ///< in seconds; up to the last key if not set
    bool repeats = false;    ///< repeats until it's stopped or replaced
    bool starts = false;     ///< plays as soon as the Animation is enabled
    std::string next;        ///< name of the clip that follows this one
    bool isRealTime = false; ///< continues while the game is paused
    std::vector<Keys> keys;
    std::vector<Mark> marks;
    engine::Handle<engine::AssetPackage> package; ///< package with the assets that the keys name

    static void Describe(auto& fields)
    {
        fields.Field("name", &Clip::name)
            .Field("length", &Clip::length)
            .Field("repeats", &Clip::repeats)
            .Field("starts", &Clip::starts)
            .Field("next", &Clip::next)
            .Field("realTime", &Clip::isRealTime)
            .Field("Key", &Clip::keys)
            .Field("Mark", &Clip::marks);
    }
};

/// Plays clips that move its object and the objects below it. A clip stops all others that move the same things. So
/// clips can be states that replace each other, or small movements side by side.
class Animation : public ClipPlayer {
public:
    std::vector<engine::Asset<Clip>> clips;
    float speed = 1;
    std::function<void(std::string_view clip, std::string_view mark)> onMark;

    /// Plays a clip from its start, `times` times in a row or, with -1, for ever. An empty name stands for the clip
    /// that starts by itself, or else for the first one. `onEnd` is called at the end of the clip. Returns false if
    /// there is no such clip.
    bool Play(std::string_view clip = {}, int times = 1, float delay = 0, std::function<void()> onEnd = {});
    /// Stops a clip or, with an empty name, all of them. Whatever they moved stays as it is.
    void Stop(std::string_view clip = {});
    bool IsPlaying(std::string_view clip = {}) const;
    /// Advances all clips by `seconds` or, if they have `isRealTime`, by `realSeconds`. With 0, a clip that was just
    /// started shows its first moment at once.
    void Advance(float seconds, float realSeconds);

    /// Reads a clip from an XML element and adds it to the object's Animation, which is created if necessary.
    static void ReadClip(engine::SceneObject& object, XmlFile& file, pugi::xml_node element, bool updatesExisting);

    static void Describe(auto& fields) { fields.Field("clips", &Animation::clips).Field("speed", &Animation::speed); }

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    /// A clip while it is playing.
    struct Playback {
        engine::Asset<Clip> clip;
        std::vector<Mover> movers; ///< empty until the clip begins
        std::function<void()> onEnd;
        int times;
        float time; ///< negative during the delay
        bool isNew = true;
        bool hasBegun = false;
        bool isOver = false;
    };

    void OnPlay() override;
    engine::Asset<Clip> FindClip(std::string_view name) const;
    void Begin(Playback& playback);
    void Advance(Playback& playback, float seconds);

    std::vector<std::shared_ptr<Playback>> playing;
};

} // namespace drevan::stage
