#pragma once

#include "engine/AssetCache.h"
#include "engine/Handle.h"
#include "stage/motion/Keys.h"
#include "stage/motion/Player.h"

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

/// A movement: what changes how at which times. A file holds one, or the prefab whose object it moves.
class Clip : public engine::Tracked {
public:
    static constexpr std::string_view kExtension = ".clip"; ///< of files in UI packages

    static std::unique_ptr<Clip> Read(const engine::AssetFile& file);
    static std::unique_ptr<Clip> Read(XmlFile& file, pugi::xml_node element);

    /// A moment that whoever plays the clip hears of.
    struct Mark {
        std::string name;
        float at = 0;
        static void Describe(auto& fields) { fields.Field("name", &Mark::name).Field("at", &Mark::at); }
    };

    std::string name;
    float length = 0;        ///< in seconds; that of its keys unless it is said
    bool repeats = false;    ///< until something else plays
    bool starts = false;     ///< plays as soon as it can
    std::string next;        ///< the clip that follows it
    bool isRealTime = false; ///< goes on while the game stands still
    std::vector<Keys> keys;
    std::vector<Mark> marks;
    engine::Handle<engine::AssetPackage> package; ///< that its keys name assets of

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

/// Plays clips that move its object and what lies below. A clip ends those that move the same things, so clips can be
/// states that follow each other as well as small movements side by side.
class Animation : public Player {
public:
    std::vector<engine::Asset<Clip>> clips;
    float speed = 1;
    std::function<void(std::string_view clip, std::string_view mark)> onMark;

    /// From its start, so many times in a row, -1 for ever; without a name the clip that starts by itself, or else the
    /// first. False when there is no such clip. `onEnd` is called when it has come to its end.
    bool Play(std::string_view clip = {}, int times = 1, float delay = 0, std::function<void()> onEnd = {});
    /// Without a name all of them. What they moved stays as it is.
    void Stop(std::string_view clip = {});
    bool IsPlaying(std::string_view clip = {}) const;
    /// Moves all on by so many seconds; with 0 what was played just now shows at once.
    void Advance(float seconds, float realSeconds);

    /// Gives the object's animation the clip that the element describes.
    static void ReadClip(engine::SceneObject& object, XmlFile& file, pugi::xml_node element, bool mayChange);

    static void Describe(auto& fields) { fields.Field("clips", &Animation::clips).Field("speed", &Animation::speed); }

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    struct Playing {
        engine::Asset<Clip> clip;
        std::vector<Mover> movers; ///< none until it begins
        std::function<void()> onEnd;
        int times;
        float time; ///< negative as long as it waits
        bool isNew = true;
        bool hasBegun = false;
        bool isOver = false;
    };

    void OnPlay() override;
    engine::Asset<Clip> FindClip(std::string_view name) const;
    void Begin(Playing& one);
    void Advance(Playing& one, float seconds);

    std::vector<std::shared_ptr<Playing>> playing;
};

} // namespace drevan::stage
