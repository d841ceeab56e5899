/*
 * Collects helpers for files, the network, time, random numbers, script calls, texts, scene
 * objects and the progress shown while loading. A few keep state between calls: the random source,
 * the list of loading texts and the table of properties are created once and kept. SetValue()
 * instead keeps its state in the caller's LoadTiming, which has to be the same object from frame
 * to frame. Failures show in different ways: GetFileText() logs and returns an empty text,
 * FileSize() returns -1 and md5file() throws.
 */
#include "services/Util.h"

#include "data/AppConst.h"
#include "data/ConfigMgr.h"
#include "data/GameDefines.h"
#include "data/GameplayUtil.h"
#include "data/TeamData.h"
#include "engine/Digest.h"
#include "engine/Engine.h"
#include "engine/Facade.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/PackageManifest.h"
#include "engine/Picture.h"
#include "engine/Text.h"
#include "script/ScriptHost.h"
#include "script/State.h"
#include "script/Value.h"
#include "services/LoadingTexts.h"
#include "stage/Camera.h"
#include "stage/Label.h"
#include "stage/screen/Slider.h"

#include <fmt/format.h>

#include <ifaddrs.h>
#include <net/if.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <random>
#include <stdexcept>

namespace drevan {

namespace fs = std::filesystem;
using engine::Engine;

namespace {

// Seeded once, on first use, and shared by Random() and Randomf(), so calls to one also change
// what the other returns next.
std::minstd_rand& RandomSource()
{
    static std::minstd_rand source{std::random_device()()};
    return source;
}

/// Returns whether a network interface other than loopback is up. Interfaces with any of the `excluded` flags don't
/// count; those of mobile networks have IFF_POINTOPOINT.
bool HasNetwork(unsigned excluded)
{
    ifaddrs* first = nullptr;
    if (getifaddrs(&first) != 0) return false;
    // Frees the list on every way out, including the return from within the loop.
    const std::unique_ptr<ifaddrs, decltype(&freeifaddrs)> all(first, &freeifaddrs);
    for (const ifaddrs* entry = first; entry; entry = entry->ifa_next)
        if (entry->ifa_addr && entry->ifa_flags & IFF_RUNNING && !(entry->ifa_flags & (IFF_LOOPBACK | excluded)))
            return true;
    return false;
}

} // namespace

std::string Util::DataPath()
{
    // The empty last part adds a closing slash, so callers can append a file name: "/data" and
    // "Abc" give "/data/abc/".
    return (fs::path(Engine::Current().persistentFolder) / engine::ToLower(AppConst::AppName) / "").string();
}

// A variable rather than a function, so it can be replaced at run time. If the link can't be read,
// its path is empty and the result is relative to the working folder.
std::function<std::string()> Util::AppContentPath = [] {
    std::error_code error;
    return (fs::read_symlink("/proc/self/exe", error).parent_path() / engine::PackageManifest::kPackageName / "")
        .string();
};

std::string Util::GetFileText(const std::string& path)
{
    std::optional<std::string> text = engine::ReadFile(path);
    if (!text) engine::Log::Error("{} can't be read", path);
    return std::move(text).value_or("");
}

int64_t Util::FileSize(const std::string& path)
{
    std::error_code error;
    if (!fs::is_directory(path, error)) {
        // A path that doesn't exist isn't a folder either, so it gets here, and the error turns
        // into -1.
        const uintmax_t size = fs::file_size(path, error);
        return error ? -1 : static_cast<int64_t>(size);
    }
    int64_t sum = 0;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(path, error))
        if (entry.is_regular_file(error)) sum += static_cast<int64_t>(entry.file_size(error));
    return sum;
}

bool Util::WriteFile(std::string content, const std::string& fileName)
{
    // The file ends with a line break that `content` lacks, so its md5file() differs from the
    // md5() of `content`.
    return engine::WriteFile(fileName, std::move(content) + "\n");
}

void Util::CreateDirectory(const std::string& filePath)
{
    std::error_code error;
    // The last part of the path counts as a file: "a/b/c.txt" creates "a/b", and "a/b" only "a".
    // To create "a/b" itself, pass "a/b/".
    const fs::path folder = fs::path(filePath).parent_path();
    if (!folder.empty()) fs::create_directories(folder, error);
    if (error) engine::Log::Error("The folder {} can't be created: {}", folder.string(), error.message());
}

std::string Util::md5(std::string_view text) { return engine::Md5(text); }

std::string Util::md5file(const std::string& path)
{
    const std::optional<std::string> bytes = engine::ReadFile(path);
    // Throws rather than returning the digest of an empty text, which would look like a valid
    // result.
    if (!bytes) throw std::runtime_error("md5file() fail, error:" + path + " can't be read");
    return engine::Md5(*bytes);
}

std::function<bool()> Util::NetAvailable = [] { return HasNetwork(0); };
std::function<bool()> Util::IsWifi = [] { return HasNetwork(IFF_POINTOPOINT); };

int64_t Util::GetTime()
{
    return std::chrono::floor<std::chrono::milliseconds>(Engine::Current().clock.Now().time_since_epoch()).count();
}

int Util::Random(int min, int max)
{
    // `max` itself is never returned: Random(0, 3) gives 0, 1 or 2. The distribution requires a
    // range that isn't empty, so Random(5, 5) returns 5 without using it.
    return min < max ? std::uniform_int_distribution(min, max - 1)(RandomSource()) : min;
}

float Util::Randomf(float min, float max)
{
    return min < max ? std::uniform_real_distribution(min, max)(RandomSource()) : min;
}

void Util::ClearMemory()
{
    auto* host = script::ScriptHost::Current();
    // Does nothing while there is no script host or it has no state.
    if (auto* scripts = host ? host->GetState() : nullptr) scripts->CollectGarbage();
}

std::vector<script::Value> Util::CallMethod(const std::string& module, const std::string& function)
{
    return CallMethod(module, function, {});
}

std::vector<script::Value> Util::CallMethod(const std::string& module, const std::string& function,
                                            const std::vector<script::Value>& arguments)
{
    return script::ScriptHost::Call(module + "." + function, arguments);
}

// Returns what follows the last underscore: "a_b_12" gives "12". Without an underscore, rfind()
// returns npos, and adding 1 wraps it to 0, so the whole text is returned.
std::string Util::Uid(std::string_view text) { return std::string(text.substr(text.rfind('_') + 1)); }

// Measures width rather than characters: ASCII counts 1, except for "?", which counts 2 like any
// character of several bytes. "aé?" is 1 + 2 + 2 = 5.
int Util::GetLength(std::string_view text)
{
    const auto width = [](char c) {
        const bool isContinuation = (c & 0xC0) == 0x80; // any byte of a UTF-8 character but the first
        return isContinuation ? 0 : static_cast<unsigned char>(c) < 128 && c != '?' ? 1 : 2;
    };
    int length = 0;
    for (const char c : text)
        length += width(c);
    return length;
}

std::string Util::RemoveNumber(std::string text)
{
    std::erase_if(text, [](char c) { return c >= '0' && c <= '9'; });
    return text;
}

std::string Util::GetSize(float kb)
{
    constexpr float kMB = 1024;
    constexpr float kGB = kMB * 1024;
    // 1536 gives "1.50MB" and 2097152 gives "2.00GB". There is no smaller unit, so 512 gives
    // "0.50MB".
    return kb < kGB ? fmt::format("{:.2f}MB", kb / kMB) : fmt::format("{:.2f}GB", kb / kGB);
}

std::string Util::FormatMatchTime(uint64_t ms)
{
    // GetShowTimesec() returns all the seconds, not those within the minute, hence the remainder:
    // 754 shown seconds give "12:34".
    return fmt::format("{:02}:{:02}", GetShowTimemin(ms), GetShowTimesec(ms) % 60);
}

int Util::GetShowTimesec(uint64_t ms) { return GameDefines::ShownSeconds(ms); }
int Util::GetShowTimemin(uint64_t ms) { return GameDefines::ShownSeconds(ms) / 60; }
uint64_t Util::GetMatchTimeByShowTime(int minutes) { return GameDefines::GetMatchTimeByShowTime(minutes); }

engine::SceneObject* Util::Child(const engine::SceneObject& object, std::string_view path) { return object.Find(path); }

engine::SceneObject* Util::Peer(const engine::SceneObject& object, std::string_view path)
{
    return object.Parent() ? object.Parent()->Find(path) : nullptr;
}

void Util::ClearChild(const engine::SceneObject& object)
{
    for (auto child = object.Children().rbegin(); child != object.Children().rend(); ++child)
        (*child)->Destroy();
}

void Util::ChangeTransLayer(engine::SceneObject& object, int layer)
{
    object.layer = layer;
    for (const auto& child : object.Children())
        ChangeTransLayer(*child, layer);
}

int Util::GetStage(float value)
{
    // The lower bound belongs to a stage and the upper one to the next. A value outside all five
    // ranges gives 0, the same as the first stage.
    for (int i = 0; i < 5; ++i)
        if (StageValue[i] <= value && value < StageValue[i + 1]) return i;
    return 0;
}

float Util::SetValue(LoadTiming& info, float real)
{
    const engine::Clock& clock = Engine::Current().clock;
    const float frameTime = clock.FrameTime();
    // Without this, a frame that took no time would divide by zero below.
    if (frameTime <= 0) return info.shownProgress;

    // Up to 10, the bar moves at a set speed, whatever the real progress is.
    float rate = info.speed;
    if (info.shownProgress >= 10) {
        // The real progress sets the speed here. If it rises from 50 to 51 in 0.1 seconds, the
        // rate is 10, and half of it moves the bar by 0.5. Above 99, the set speed is used again,
        // so the bar doesn't stall when the real value stops rising.
        if (real <= 99) rate = (real - info.lastRealProgress) / frameTime;
        info.lastRealProgress = real;
        const float gap = real - info.shownProgress;
        if (gap > 5) {
            info.startTime = std::min(info.startTime, clock.Now()); // the machine's clock may have been set back
            const auto elapsed = std::chrono::floor<std::chrono::seconds>(clock.Now() - info.startTime);
            const float share = std::clamp(static_cast<float>(elapsed.count()) / info.catchUpTime, 0.0f, 1.0f);
            // Closes a share of the gap that grows with the whole seconds since startTime. With 40
            // shown, 60 real, 2 seconds elapsed and a catchUpTime of 8, the share is 0.25 and the
            // bar goes to 45.
            return info.shownProgress += gap * share;
        }
        rate *= 0.5f;
    }
    return info.shownProgress += frameTime * rate;
}

void Util::SetProgressValue(stage::Slider& bar, LoadTiming& info, float realProgress)
{
    // Progress runs to 100 but the bar between its own limits: with limits 0 and 1, a shown
    // progress of 45 sets 0.45.
    bar.Set(std::lerp(bar.least, bar.most, SetValue(info, realProgress) / 100));
}

void Util::SetProgressText(stage::Label& text, int stage, float value, bool isOnPanel)
{
    constexpr int kInit = 2;
    static const std::vector<std::string>* loadStageTxt = nullptr;
    if (!loadStageTxt) loadStageTxt = isOnPanel ? &LoadingTexts::TrainingNames() : &LoadingTexts::PreMatchSteps();
    if (!isOnPanel && value > 0.01f && value < 100) value *= 100; // from a share to percent
    // One stage has three texts, chosen by thirds: a share of 0.5 became 50 above and picks entry
    // 3. Other stages are used as the entry directly, and one outside the list leaves the label as
    // it is.
    const int entry = stage != kInit ? stage : value < 33 ? 2 : value < 66 ? 3 : 4;
    if (entry >= 0 && entry < int(loadStageTxt->size())) text.text = (*loadStageTxt)[size_t(entry)];
}

std::string Util::GetCombineShirtName(const TeamData& team, const std::string& number, bool isKeeper)
{
    return fmt::format("{}_{}_{}.png", isKeeper ? team.KeeperShirt : team.Shirt, team.Icon, number);
}

const Util::SixDimensions& Util::GetSixDimensionDic()
{
    static SixDimensions groups;
    const auto table = ConfigMgr::Instance().Table();
    // Before the configuration is loaded, the result is empty and the next call tries again. Once
    // filled, it isn't read again.
    if (!groups.empty() || !table) return groups;
    for (const Config::PropertyListDefine& row : table->PropertyList) {
        if (row.PropertyType != 1 || row.StatType == 0) continue;
        const int stat = static_cast<int>(GameDefines::GetStatFromString(row.PropertyName));
        // Groups count from 0 but StatType from 1. If a property occurs twice in a group, the
        // first value stays.
        if (!groups[row.StatType - 1].try_emplace(stat, row.PropertyValue).second)
            engine::Log::Error("PropertyList names {} twice", row.PropertyName);
    }
    return groups;
}

engine::Colour Util::ReverToColor(const std::vector<int>& values) { return GameplayUtil::ReverToColor(values); }

engine::Picture Util::Resize(const engine::Picture& picture, int width, int height)
{
    engine::Picture resized(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            std::copy_n(picture.Pixel(x * picture.Width() / width, y * picture.Height() / height), 4,
                        resized.Pixel(x, y));
    return resized;
}

stage::Camera* Util::StageCamera(const engine::Scene& scene)
{
    return Get<stage::Camera>(scene.FindByTag("GuiCamera"), "Stage Camera");
}

} // namespace drevan
