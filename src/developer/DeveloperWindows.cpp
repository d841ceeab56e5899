#include "developer/DeveloperWindows.h"

#include "engine/Engine.h"
#include "script/ScriptHost.h"
#include "script/Value.h"
#include "stage/Graphics.h"
#include "stage/screen/DebugScreen.h"
#include "stage/screen/Pointer.h"

#include <fmt/core.h>
#include <malloc.h>

#include <array>

namespace drevan {

namespace {

/// Shows a dark window at the left edge of the screen. Window 0 is in the top corner, window 1 below it.
void ShowWindow(engine::Engine& engine, int index, const std::array<std::string, 6>& lines)
{
    std::string text;
    for (const std::string& line : lines)
        text += line + "\n";
    text.pop_back();
    constexpr float kRow = 20, kWidth = 260;
    const float width = std::max(kWidth, float(engine.Get<stage::Graphics>().ScreenWidth()) / 6);
    const float height = kRow * (float(lines.size()) + 1), top = height * float(index);
    engine.Get<stage::DebugScreen>().Button({{0, top}, {width, top + height}}, text);
}

/// Returns the memory that the script interpreter uses, in bytes.
size_t ScriptMemory()
{
    const std::vector<script::Value> kilobytes = script::ScriptHost::Call("collectgarbage", {std::string("count")});
    return kilobytes.empty() ? 0 : size_t(kilobytes[0].As<double>() * 1024);
}

} // namespace

void MemoryProfile::OnFrame()
{
    CountFrame();
    const struct mallinfo2 memory = mallinfo2();
    const auto megabytes = [](const char* what, size_t bytes) { return fmt::format("{}:{}MB", what, bytes / 1000000); };
    const size_t scripts = ScriptMemory();
    // Memory: total, used, free. Memory of scripts: total, used.
    ShowWindow(GetEngine(), 0,
               {megabytes("总内存", memory.arena + memory.hblkhd),
                megabytes("已占用内存", memory.uordblks + memory.hblkhd), megabytes("空闲中内存", memory.fordblks),
                megabytes("总脚本堆内存", scripts), megabytes("已占用脚本堆内存", scripts),
                fmt::format("FPS:{:.2f}", currentFps)});
}

void MemoryProfile::CountFrame()
{
    const engine::Clock& clock = GetEngine().clock;
    const float seconds = clock.FrameTime();
    if (seconds <= 0) return void(currentFps = fpsTimeLeft = 0); // the game's time stands still
    fpsTimeLeft -= seconds;
    fpsAccumulated += clock.timeScale / seconds;
    ++fpsFrames;
    if (fpsTimeLeft >= 0) return;
    currentFps = fpsAccumulated / float(fpsFrames);
    fpsTimeLeft = itsFPSUpdateInterval;
    fpsAccumulated = 0;
    fpsFrames = 0;
}

void UiTouchTarget::OnFrame()
{
    const engine::Input& input = GetEngine().input;
    const engine::Vector2 place = input.touches.empty() ? input.mouse : input.touches.back().position;
    const engine::SceneObject* object = GetEngine().Get<stage::Pointer>().At(place);
    // The first line names the widget, the second its object, which has the same name; then come four parents.
    std::array<std::string, 6> names;
    if (object) names[0] = object->name;
    for (size_t i = 1; i < names.size() && object; ++i, object = object->Parent())
        names[i] = object->name;
    ShowWindow(GetEngine(), 1, names);
}

} // namespace drevan
