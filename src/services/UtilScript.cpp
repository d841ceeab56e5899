/*
 * Makes LoadTiming and Util usable from scripts. RegisterUtil describes both classes to the given
 * script state, and many entries pass straight through to Util. The helpers before it stand
 * between a script's loosely typed values and the C++ functions: ToWhole and ToTruth build on
 * ToNumber, and TryGetIntArrayValue on ToWhole. What they can't read or do becomes a
 * script::Error.
 */
#include "data/TeamData.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "script/Class.h"
#include "services/Util.h"
#include "stage/Label.h"
#include "stage/screen/Slider.h"
#include "stage/screen/Sprite.h"

#include <algorithm>
#include <cmath>

namespace drevan {

namespace {

using engine::SceneObject;
using engine::Transform;
using script::Table;
using script::Value;

/// Reads any value as a number: texts are parsed, true is 1 and nil 0.
double ToNumber(const Value& value)
{
    // The truth value is only the fallback. A text that parses replaces it, so "0.5" gives 0.5,
    // and an empty text leaves it as it is.
    double number = value.As<bool>() ? 1 : 0;
    const std::string text = value.As<std::string>();
    if (!text.empty() && !engine::ParseNumber(text, number)) throw script::Error("'" + text + "' isn't a number");
    return value.As<double>(number); // the text of a number may lack its last digits
}

/// Reads any value as an integer. Halves are rounded to the even neighbour; a number that doesn't fit is an error.
template <class T>
T ToWhole(const Value& value)
{
    // The text is tried as an integer before the double: 9007199254740993 would come out one lower
    // as a double, whereas "2.5" fails the first way and is rounded to 2.
    T whole = 0;
    if (engine::ParseNumber(value.As<std::string>(), whole)) return whole; // a text may have more digits than a double
    if (!script::detail::ToInteger(ToNumber(value), whole)) throw script::Error("the number is out of range");
    return whole;
}

// Reads any value as a truth. The words "true" and "false" have to be settled before ToNumber,
// which throws on a text that isn't a number; "2" is true and "0" false.
bool ToTruth(const Value& value)
{
    const std::string text = value.As<std::string>();
    return text == "true" || (text != "false" && ToNumber(value) != 0);
}

// Turns the -1 of Util::FileSize into an error, so a script never sees a negative size. An empty
// file still gives 0.
int64_t FileSize(const std::string& path)
{
    const int64_t size = Util::FileSize(path);
    if (size < 0) throw script::Error("'" + path + "' is neither a file nor a folder");
    return size;
}

// Makes a new sprite from the part of the texture that the given one shows. That part is cut out
// before scaling, so its neighbours in a shared texture don't get into the result.
engine::Asset<stage::Sprite> Resize(const engine::Asset<stage::Sprite>& sprite, int width, int height)
{
    // A missing sprite ends up as a missing texture, so one check covers both, and the sprite can
    // be dereferenced below it.
    const auto texture = sprite ? sprite->material->texture : engine::Asset<stage::Texture>();
    if (!texture || texture->IsTarget() || width < 1 || height < 1)
        throw script::Error("Resize needs a picture and a size of at least 1 x 1");
    if (std::max(width, height) > engine::Picture::kMaxSize) throw script::Error("the picture would be too large");
    const auto& [from, to] = sprite->part;
    const engine::Picture& whole = texture->Pixels();
    // The corners are shares of the texture's size: with a width of 256, 0.25 and 0.75 become
    // pixels 64 and 192, and the part is 128 wide.
    const auto at = [](float share, int size) { return int(std::lround(share * float(size))); };
    const int left = at(from.x, whole.Width()), top = at(from.y, whole.Height());
    // A part that rounds to nothing still gets one pixel per side.
    engine::Picture part(std::max(1, at(to.x, whole.Width()) - left), std::max(1, at(to.y, whole.Height()) - top));
    part.Paste(whole, -left, -top);
    return engine::Asset<stage::Sprite>::Make(engine::Asset<stage::Texture>::Make(Util::Resize(part, width, height)));
}

// Reads a list of integers from a table. A missing key and an empty list count the same: the
// result is `defaultLength` zeros, so 3 gives 0, 0, 0. A text among the entries that isn't a
// number throws.
std::optional<std::vector<int>> TryGetIntArrayValue(const Table& table, const std::string& key, int defaultLength)
{
    const Value value = table.Get<Value>(key);
    if (!value.IsNil() && !value.As<Table>()) throw script::Error("'" + key + "' isn't a table");
    std::vector<int> numbers;
    for (const Value& number : value.As<std::vector<Value>>())
        numbers.push_back(ToWhole<int>(number));
    if (!numbers.empty()) return numbers;
    // This is an empty optional, not an empty list.
    if (defaultLength < 1) return {};
    return std::vector<int>(defaultLength);
}

} // namespace

void RegisterUtil(script::State& state)
{
    using WallTime = engine::Clock::WallTime;
    using std::chrono::milliseconds;
    script::Class<LoadTiming>(state, "LoadTiming")
        .Constructor<>()
        .Field("speed", &LoadTiming::speed)
        .Field("shownProgress", &LoadTiming::shownProgress)
        .Field("lastRealProgress", &LoadTiming::lastRealProgress)
        .Field("catchUpTime", &LoadTiming::catchUpTime)
        .Property(
            "startTime", // in ms, as Util.GetTime returns it
            [](const LoadTiming& t) {
                // Rounding down drops what is below a millisecond, so writing back a value that
                // was read may move the start by less than 1 ms.
                return int64_t(std::chrono::floor<milliseconds>(t.startTime.time_since_epoch()).count());
            },
            [](LoadTiming& t, int64_t ms) { t.startTime = WallTime(milliseconds(ms)); });
    script::Class<Util> util(state, "Util");
    // AppContentPath, NetAvailable and IsWifi are std::function objects that may be replaced.
    // Their lambdas look them up at each call, so a replacement made after the registration counts
    // too. FileSize is the throwing one from above.
    util.Constructor<>()
        .StaticProperty("DataPath", &Util::DataPath)
        .StaticField("StageValue", &Util::StageValue)
        .Static("DataPathMain", &Util::DataPathMain)
        .Static("DataPathPlayerModel", &Util::DataPathPlayerModel)
        .Static("AppContentPath", [] { return Util::AppContentPath(); })
        .Static("GetRelativePath", &Util::GetRelativePath)
        .Static("GetFileText", &Util::GetFileText)
        .Static("FileSize", &FileSize)
        .Static("WriteFile", &Util::WriteFile)
        .Static("CreateDirectory", &Util::CreateDirectory)
        .Static("md5", &Util::md5)
        .Static("md5file", &Util::md5file)
        .Static("NetAvailable", [] { return Util::NetAvailable(); })
        .Static("IsWifi", [] { return Util::IsWifi(); })
        .Static("GetTime", &Util::GetTime)
        .Static("Random", &Util::Random)
        .Static("Randomf", &Util::Randomf)
        .Static("ClearMemory", &Util::ClearMemory)
        .Static("CheckRuntimeFile", [] { return 0; }) // this and the next only matter in an editor
        .Static("CheckEnvironment", [] { return true; });
    // Int rejects what doesn't fit, such as 3000000000, which Long accepts. Float keeps two
    // decimals: 3.14159 becomes 314.159, then 314, then 3.14.
    util.Static("Int", &ToWhole<int>)
        .Static("Long", &ToWhole<int64_t>)
        .Static("Float", [](const Value& value) { return std::nearbyint(ToNumber(value) * 100) / 100; })
        .Static("Uid", &Util::Uid)
        .Static("GetLength", &Util::GetLength)
        .Static("RemoveNumber", &Util::RemoveNumber)
        .Static("GetSize", &Util::GetSize)
        .Static("LogD", [](const std::string&) {}) // for developers; written nowhere
        .Static("LogWarning", [](const std::string&) {})
        .Static("LogError", [](const std::string& text) { engine::Log::Error("{}", text); });
    // The longer SetProgressText passes true for `isOnPanel`, so if the first call comes from a
    // script, the names of a training session are used from then on.
    util.Static("FormatMatchTime", &Util::FormatMatchTime)
        .Static("GetShowTimesec", &Util::GetShowTimesec)
        .Static("GetShowTimemin", &Util::GetShowTimemin)
        .Static("GetMatchTimeByShowTime", &Util::GetMatchTimeByShowTime)
        .Static("GetStage", &Util::GetStage)
        .Static("SetProgressValue", &Util::SetProgressValue)
        .Static("SetProgressText",
                [](stage::Label& text, int stage, float value) { Util::SetProgressText(text, stage, value, true); })
        .Static("SetProgressText", [](float /*value*/) {}) // shows nothing
        .Static("Resize", &Resize)
        .Static("GetCombineShirtName", &Util::GetCombineShirtName)
        .Static("GetSixDimensionDic", &Util::GetSixDimensionDic)
        .Static("ReverToColor", [](const Value& list) { return Util::ReverToColor(list.As<std::vector<int>>()); });
    // Child and Peer take either a scene object or its transform; both forms end at the same
    // function of Util.
    util.Static("Child", [](const SceneObject& object, const std::string& path) { return Util::Child(object, path); })
        .Static("Child",
                [](const Transform& place, const std::string& path) { return Util::Child(place.Object(), path); })
        .Static("Peer", [](const SceneObject& object, const std::string& path) { return Util::Peer(object, path); })
        .Static("Peer",
                [](const Transform& place, const std::string& path) { return Util::Peer(place.Object(), path); })
        .Static("ClearChild",
                [](const Transform* place) {
                    // The place comes as a pointer, so a null one is passed over.
                    if (place) Util::ClearChild(place->Object());
                })
        .Static("ChangeTransLayer", &Util::ChangeTransLayer);
    // A missing key reads as nil and gives 0 or false, but a text that isn't a number still
    // throws.
    util.Static("TryGetIntValue",
                [](const Table& table, const std::string& key) { return ToWhole<int>(table.Get<Value>(key)); })
        .Static("TryGetBooleanValue",
                [](const Table& table, const std::string& key) { return ToTruth(table.Get<Value>(key)); })
        .Static("TryGetIntArrayValue", &TryGetIntArrayValue)
        .Static("CallMethod",
                [](const std::string& module, const std::string& function, const std::vector<Value>& arguments) {
                    // Util::CallMethod has two overloads, so its bare address would be ambiguous;
                    // this picks the one with arguments.
                    return Util::CallMethod(module, function, arguments);
                });
}

} // namespace drevan
