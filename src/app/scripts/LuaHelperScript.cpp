#include "app/MainManager.h"
#include "data/MatchSetting.h"
#include "driver/ByteBuffer.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "engine/Text.h"
#include "script/Class.h"
#include "script/State.h"
#include "services/AnyAsset.h"
#include "stage/motion/Director.h"
#include "stage/motion/Tween.h"
#include "stage/screen/Canvas.h"
#include "stage/screen/DragDrop.h"
#include "stage/screen/Shape.h"
#include "stage/screen/Widget.h"
#include "ui/widgets/CardDragDropManager.h"

#include <algorithm>
#include <cmath>

namespace drevan {

namespace {

using engine::Engine;
using engine::Vector2;
using script::Function;

/// Functions of the application for scripts.
struct LuaHelper {};

/// The functions that return a manager, with the managers' keys. Scripts get nil if a manager doesn't exist.
constexpr std::pair<const char*, const char*> kManagers[] = {
    {"GetPanelManager", "PanelManager"},         {"GetAtalsManager", "AtalsManager"},
    {"GetResManager", "ResourceManager"},        {"GetNetManager", "NetworkManager"},
    {"GetSoundManager", "SoundManager"},         {"GetObjectPoolManager", "ObjectPoolManager"},
    {"GetConfigManager", "ConfigManager"},       {"GetGuideManager", "GuideManager"},
    {"GetGameSDKManager", "GameSDKManager"},     {"GetPlayerModelManager", "PlayerModelManager"},
    {"GetMatchDataManager", "MatchDataManager"}, {"GetLevelManager", "LevelManager"},
};

template <class Body>
void SendMessageCommand(const std::string& name, Body body)
{
    Engine::Current().facade->SendMessageCommand(name, std::move(body));
}

engine::SceneObject* CopyPrefab(const engine::Asset<stage::Prefab>& prefab)
{
    return prefab ? &prefab->Instantiate() : nullptr;
}

using ChartValues = std::array<float, 6>; ///< the values of a chart's axes
ChartValues ReadChartValues(const script::Table& table)
{
    const auto values = script::Value(table).As<std::vector<float>>();
    if (values.size() < 6) throw script::Error("a chart needs six values");
    ChartValues chart;
    std::copy_n(values.begin(), chart.size(), chart.begin());
    return chart;
}

/// Draws a radar chart of six triangles, the shapes "n1" to "n6" of the parent. The first axis points upward, the
/// others follow clockwise.
void DrawRadarChart(const engine::SceneObject& parent, const script::Table& table, float size, engine::Colour start,
                    engine::Colour end)
{
    constexpr float kSin60 = 0.8660254f;
    constexpr Vector2 kAxes[] = {{0, -1}, {kSin60, -0.5f}, {kSin60, 0.5f}, {0, 1}, {-kSin60, 0.5f}, {-kSin60, -0.5f}};
    const ChartValues values = ReadChartValues(table);
    for (size_t i = 0; i < 6; ++i) {
        auto* shape = parent.FindComponent<stage::Shape>("n" + std::to_string(i + 1));
        if (!shape) continue;
        const size_t next = (i + 1) % 6;
        shape->points = {{}, kAxes[i] * (values[i] * size), kAxes[next] * (values[next] * size)};
        shape->colours = {start, end, end};
    }
}

/// Draws a polygon within its widget. Each value is the distance of a corner from the centre, where 1 reaches the
/// widget's edge; corners after the sixth always reach it. The outline is drawn by the child object "line".
void DrawRegularPolygon(stage::Shape& shape, int sides, const script::Table& table, float lineSize,
                        engine::Colour middle, engine::Colour line, engine::Colour fill, float rotation)
{
    const ChartValues values = ReadChartValues(table);
    sides = std::clamp(sides, 3, 360);
    engine::SceneObject& object = shape.Object();
    const auto* widget = object.GetComponent<stage::Widget>();
    const stage::Rect area = widget ? widget->Area() : stage::Rect{{-50, -50}, {50, 50}};
    const Vector2 centre = area.At({0.5f, 0.5f});
    const float radius = std::min(area.Size().x, area.Size().y) / 2;
    std::vector<Vector2> corners;
    for (int i = 0; i <= sides; ++i) { // ends with the first corner again
        const float angle = (rotation + 360.0f * float(i) / float(sides)) / engine::kDegrees;
        const float distance = radius * (i % sides < 6 ? values[size_t(i % sides)] : 1);
        corners.push_back(centre + Vector2{std::cos(angle), std::sin(angle)} * distance);
    }
    engine::SceneObject* lineObject = object.Find("line");
    if (!lineObject) lineObject = &object.GetScene().Create("line", &object);
    auto* outline = lineObject->GetComponent<stage::Shape>();
    if (!outline) outline = &lineObject->AddComponent<stage::Shape>();
    outline->points = lineSize > 0 ? corners : std::vector<Vector2>();
    outline->colours = {line};
    outline->line = lineSize;
    corners.insert(corners.begin(), centre);
    shape.points = std::move(corners);
    shape.colours = {middle, fill};
}

void DrawLine(stage::Shape& shape, Vector2 from, Vector2 to, float width)
{
    shape.points = {from, to};
    shape.line = width;
    shape.hasRoundEnds = true;
}

/// Scrolls a name back and forth if it is wider than its place, and centres it otherwise.
void CheckPlayerNameCanTween(float placeWidth, float nameWidth, engine::SceneObject* group)
{
    constexpr float kGap = 5, kSeconds = 3;
    if (!group) return;
    auto& tweens = Engine::Current().Get<stage::Tweens>();
    tweens.EndAll(*group);
    const auto* widget = group->GetComponent<stage::Widget>();
    engine::Vector3 start = group->transform.LocalPosition();
    start.x = placeWidth < nameWidth ? kGap : (placeWidth - (widget ? widget->Area().Size().x : nameWidth)) / 2;
    group->transform.SetLocalPosition(start);
    if (placeWidth >= nameWidth) return;
    stage::Tween& tween = tweens.Move(*group, {-(nameWidth - placeWidth + kGap), start.y, start.z}, kSeconds);
    tween.ease = stage::Ease::Linear;
    tween.loops = -1;
    tween.loop = stage::Loop::BackAndForth;
}

/// Binds the given object to the second track of a timeline, which moves a player.
void ChangePlayerShowHead(stage::Director& director, engine::SceneObject* player)
{
    if (director.timeline && director.timeline->tracks.size() > 1) director.Bind(*director.timeline->tracks[1], player);
}

/// Returns true if the text contains a single Korean letter; complete syllables don't count.
bool CheckKoreanChar(std::string_view text)
{
    for (size_t i = 0; i < text.size(); ++i) {
        const std::string_view character = text.substr(i, 3); // these letters have three bytes in UTF-8
        if (character >= "\u1100" && character <= "\u11FF") return true;
        if (character >= "\u3131" && character <= "\u318E") return true;
    }
    return false;
}

/// Returns the class with the given name in scripts, such as "Quorvel.View", or nil if there is none.
script::Value GetType(const script::Table& globals, std::string_view name)
{
    script::Value type = globals;
    engine::TextFields parts(name, '.');
    for (std::string_view part; parts.Next(part);)
        type = type.As<script::Table>().Get<script::Value>(part);
    return type;
}

} // namespace

void RegisterLuaHelper(script::State& state)
{
    script::Class<LuaHelper> helper(state, "LuaHelper");
    for (const auto& [getter, key] : kManagers)
        helper.Static(getter, [key = key] { return Engine::Current().facade->GetManager<engine::Component>(key); });
    helper.Static("GetType", [&state](const std::string& name) { return GetType(state.Globals(), name); })
        .Static("GetMainManager", &MainManager::Instance)
        .Static("GetMatchSetting", &MatchSetting::Instance)
        .Static("GetGRootInst",
                [] {
                    const engine::SceneObject* root = Engine::Current().scene.FindByTag("GuiCamera");
                    return root ? root->GetComponent<stage::Canvas>() : nullptr;
                })
        .Static("GetDragDropManagerInst", [] { return &Engine::Current().Get<stage::DragDrop>(); })
        .Static("GetCardDragDropManagerInst", &CardDragDropManager::inst)
        .Static("ResourcesLoad",
                [](const std::string& path) { return LoadAnyAsset(Engine::Current().resources, path); })
        .Static("Instantiate", &CopyPrefab)
        .Static("Instantiate",
                [](const engine::SceneObject& original) { return &Engine::Current().scene.Instantiate(original); })
        .Static("SendMessageCommand",
                [](const std::string& name) { Engine::Current().facade->SendMessageCommand(name); })
        .Static("SendMessageCommand", &SendMessageCommand<int>)
        .Static("SendMessageCommand", &SendMessageCommand<script::Table>)
        .Static("OnCallLuaFunc",
                [](const std::shared_ptr<ByteBuffer>& data, const Function& function) {
                    function.Call(data);
                    engine::Log::Warning("OnCallLuaFunc length:>>{}", data ? data->ToBytes().size() : 0);
                })
        .Static("OnJsonCallFunc",
                [](const std::string& data, const Function& function) {
                    engine::Log::Warning("OnJsonCallback data:>>{} lenght:>>{}", data, data.size());
                    function.Call(data);
                })
        .Static("DrawRadarChart", &DrawRadarChart)
        .Static("DrawRegularPolygon", &DrawRegularPolygon)
        .Static("DrawLine", &DrawLine)
        .Static("ChangePlayerShowHead", &ChangePlayerShowHead)
        .Static("CheckPlayerNameCanTween", &CheckPlayerNameCanTween)
        .Static("CheckKoreanChar", &CheckKoreanChar);
}

} // namespace drevan
