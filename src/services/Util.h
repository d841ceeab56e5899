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

/// The state of a loading bar that moves smoothly while the real progress jumps. In percent.
struct LoadTiming {
    float speed = 30; ///< per second, at the start; later the real progress sets the pace
    float shownProgress = 0;
    float lastRealProgress = 0;
    float catchUpTime = 700; ///< seconds over which a large gap is closed
    engine::Clock::WallTime startTime;
};

/// Small functions for many parts of the application.
struct Util {
    // Folders, each with a "/" at its end. The first three functions may be called on any thread.
    static std::string DataPath(); ///< all downloaded and extracted files of the game
    static std::string DataPathMain() { return DataPath() + "main/"; }
    static std::string DataPathPlayerModel() { return DataPath() + "playermodel/"; }
    static std::function<std::string()> AppContentPath; ///< the program's own content; tests set another folder
    static std::string GetRelativePath() { return "file:///" + DataPath(); }

    // Files
    static std::string GetFileText(const std::string& path);
    /// Returns the size of a file, or of all files in a folder; -1 if the path is neither.
    static int64_t FileSize(const std::string& path);
    /// Writes a text and a line break.
    static bool WriteFile(std::string content, const std::string& fileName);
    /// Creates the folder in which a file will be.
    static void CreateDirectory(const std::string& filePath);
    static std::string md5(std::string_view text);
    /// Throws if the file can't be read.
    static std::string md5file(const std::string& path);

    // The machine
    static std::function<bool()> NetAvailable; ///< tests may replace this and the next one
    static std::function<bool()> IsWifi;       ///< whether there is a connection that isn't mobile
    static int64_t GetTime();                  ///< in ms since 1970
    static int Random(int min, int max);       ///< from min to max - 1
    static float Randomf(float min, float max);
    static void ClearMemory(); ///< frees what the scripts no longer use

    /// Calls a function of a script module such as "Game". Does nothing while no scripts are loaded.
    static std::vector<script::Value> CallMethod(const std::string& module, const std::string& function);
    static std::vector<script::Value> CallMethod(const std::string& module, const std::string& function,
                                                 const std::vector<script::Value>& arguments);

    // Texts
    static std::string Uid(std::string_view text); ///< the part after the last "_"
    static int GetLength(std::string_view text);   ///< width on the screen; non-ASCII characters and "?" count twice
    static std::string RemoveNumber(std::string text);
    static std::string GetSize(float kb); ///< such as "2.00MB"

    // Conversions between the time of a match in ms and the time that its clock shows
    static std::string FormatMatchTime(uint64_t ms);
    static int GetShowTimesec(uint64_t ms);
    static int GetShowTimemin(uint64_t ms);
    static uint64_t GetMatchTimeByShowTime(int minutes);

    // Scene objects
    static engine::SceneObject* Child(const engine::SceneObject& object, std::string_view path);
    /// Returns the object at a path that starts at the parent of `object`.
    static engine::SceneObject* Peer(const engine::SceneObject& object, std::string_view path);
    static void ClearChild(const engine::SceneObject& object);
    static void ChangeTransLayer(engine::SceneObject& object, int layer);
    /// Returns the camera that draws all panels, or null if the scene has none. A canvas without it covers them.
    static stage::Camera* StageCamera(const engine::Scene& scene);
    /// Adds a component, which replaces all others of its class. Returns null if there is no object.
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
    /// Returns the component of the descendant at a path. Null if any of them is missing.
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
    static inline std::array<int, 6> StageValue = {0, 30, 60, 80, 99, 100}; ///< limits of the stages, in percent
    /// Returns the stage (0 to 4) to which a progress in percent belongs.
    static int GetStage(float value);
    /// Advances a loading bar by a frame towards the real progress, and returns the value to show.
    static float SetValue(LoadTiming& info, float realProgress);
    /// Advances a loading bar by a frame towards the real progress, and shows it.
    static void SetProgressValue(stage::Slider& bar, LoadTiming& info, float realProgress);
    /// Shows the name of the current loading step. `stage` is 0 for the version check, 1 for downloads and 2 for
    /// preparations, and `value` its progress. The first call decides which names are used from then on: those of the
    /// steps before a match or, with `isOnPanel`, of a training session.
    static void SetProgressText(stage::Label& text, int stage, float value, bool isOnPanel = false);

    /// Returns the file name of a shirt's picture, with crest and number.
    static std::string GetCombineShirtName(const TeamData& team, const std::string& number, bool isKeeper);
    /// The attributes that make up each rating (0 to 5), by PlayerStat, with their shares in percent.
    using SixDimensions = std::map<int, std::map<int, int>>;
    static const SixDimensions& GetSixDimensionDic();
    /// Makes a colour of three values from 0 to 255. Anything else gives red.
    static engine::Colour ReverToColor(const std::vector<int>& values);
    /// Returns a copy in another size, without smoothing.
    static engine::Picture Resize(const engine::Picture& picture, int width, int height);
};

} // namespace drevan
