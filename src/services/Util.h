#pragma once

#include "engine/Clock.h"
#include "engine/Colour.h"
#include "engine/SceneObject.h"

#include <array>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace drevan {

namespace engine {
class Picture;
} // namespace engine
namespace stage {
class Camera;
class Label;
class Slider;
} // namespace stage
namespace script {
class Value;
}

class TeamData;

/// Where a loading bar stands that moves smoothly while the real progress jumps. In percent.
struct LoadTiming {
    float speed = 30; ///< a second, when nothing better is known
    float shownProgress = 0;
    float lastRealProgress = 0;
    float catchUpTime = 700; ///< seconds over which a large gap is closed
    engine::Clock::WallTime startTime;
};

/// What many parts of the application need now and then.
struct Util {
    // Folders, each with a "/" at its end. The first three may be asked for on any thread.
    static std::string DataPath(); ///< all that is downloaded, extracted or packed for the game
    static std::string DataPathMain() { return DataPath() + "main/"; }
    static std::string DataPathPlayerModel() { return DataPath() + "playermodel/"; }
    static std::function<std::string()> AppContentPath; ///< what comes with the program; tests choose another place
    static std::string GetRelativePath() { return "file:///" + DataPath(); }

    // Files
    static std::string GetFileText(const std::string& path);
    /// Of a file, or of all files in a folder; -1 when it is neither.
    static int64_t FileSize(const std::string& path);
    /// Puts a line break behind the text.
    static bool WriteFile(std::string content, const std::string& fileName);
    /// The folder in which that file lies.
    static void CreateDirectory(const std::string& filePath);
    static std::string md5(std::string_view text);
    /// Throws when the file can't be read.
    static std::string md5file(const std::string& path);

    // The machine
    static std::function<bool()> NetAvailable; ///< this and the next are what tests say they are
    static std::function<bool()> IsWifi;       ///< a connection that costs nothing
    static int64_t GetTime();                  ///< in ms since 1970
    static int Random(int min, int max);       ///< below max
    static float Randomf(float min, float max);
    static void ClearMemory();

    /// Calls a function of a script module, such as "Game". Nothing happens as long as no scripts run.
    static std::vector<script::Value> CallMethod(const std::string& module, const std::string& function);
    static std::vector<script::Value> CallMethod(const std::string& module, const std::string& function,
                                                 const std::vector<script::Value>& arguments);

    // Texts
    static std::string Uid(std::string_view text); ///< what follows the last "_"
    static int GetLength(std::string_view text);   ///< on the screen: all but plain letters count twice
    static std::string RemoveNumber(std::string text);
    static std::string GetSize(float kb); ///< "2.00MB"

    // Match time: real ms of a match, and what the clock shows
    static std::string FormatMatchTime(uint64_t ms);
    static int GetShowTimesec(uint64_t ms);
    static int GetShowTimemin(uint64_t ms);
    static uint64_t GetMatchTimeByShowTime(int minutes);

    // Scene objects
    static engine::SceneObject* Child(const engine::SceneObject& object, std::string_view path);
    static engine::SceneObject* Peer(const engine::SceneObject& object, std::string_view path);
    static void ClearChild(const engine::SceneObject& object);
    static void ChangeTransLayer(engine::SceneObject& object, int layer);
    /// Every screen belongs to it, or would cover all panels. Null in a scene without one.
    static stage::Camera* StageCamera(const engine::Scene& scene);
    /// A new component in place of all of its class. Null without an object.
    template <class T>
    static T* Add(engine::SceneObject* object)
    {
        if (!object) return nullptr;
        const std::vector<T*> old = object->GetComponents<T>();
        T& added = object->AddComponent<T>();
        for (T* component : old)
            component->Destroy();
        return &added;
    }
    template <class T>
    static T* Add(const engine::Transform* place)
    {
        return place ? Add<T>(&place->Object()) : nullptr;
    }
    /// The component of what lies at that path below; null where any of them is missing.
    template <class T>
    static T* Get(const engine::SceneObject* top, std::string_view path)
    {
        return top ? top->FindComponent<T>(path) : nullptr;
    }
    template <class T>
    static T* Get(const engine::Transform* top, std::string_view path)
    {
        return top ? Get<T>(&top->Object(), path) : nullptr;
    }
    template <class T>
    static T* Get(const engine::Component* top, std::string_view path)
    {
        return top ? Get<T>(&top->Object(), path) : nullptr;
    }

    // Loading bars
    static inline std::array<int, 6> StageValue = {0, 30, 60, 80, 99, 100};
    static int GetStage(float value);
    /// The value to show for the real progress.
    static float SetValue(LoadTiming& info, float realProgress);
    /// Moves a bar there.
    static void SetProgressValue(stage::Slider& bar, LoadTiming& info, float realProgress);
    /// Names the step of a loading stage that has come so far: 0 checks the version, 1 downloads, 2 prepares. The first
    /// call decides which steps are named from then on: those before a match or, on panels of the scripts, those of a
    /// training.
    static void SetProgressText(stage::Label& text, int stage, float value, bool isOnPanel = false);

    /// The picture of a shirt with its crest and number.
    static std::string GetCombineShirtName(const TeamData& team, const std::string& number, bool isKeeper);
    /// For each group of attributes: their numbers, and the ids of the configuration behind them.
    using SixDimensions = std::map<int, std::map<int, int>>;
    static const SixDimensions& GetSixDimensionDic();
    /// Three values from 0 to 255; anything else gives red.
    static engine::Colour ReverToColor(const std::vector<int>& values);
    /// A copy in another size, each pixel taken from the nearest one.
    static engine::Picture Resize(const engine::Picture& picture, int width, int height);
};

} // namespace drevan
