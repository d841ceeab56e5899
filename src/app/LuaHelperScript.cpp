/*
 * Registers LuaHelper, a class without data whose static functions give scripts the managers,
 * settings, resources, scene objects and messages. Managers and types are looked up at the time of
 * the call, not at registration. The getters for managers come from a table, so a further one
 * needs a single new row.
 */
#include "app/MainManager.h"
#include "data/MatchSetting.h"
#include "driver/ByteBuffer.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include "script/Class.h"
#include "script/State.h"

namespace drevan {

namespace {

using engine::Engine;
using script::Function;

/// What scripts get from the application.
struct LuaHelper {};

/// The functions that get a manager, with the keys of the managers. Nil as long as there is none.
constexpr std::pair<const char*, const char*> kManagers[] = {
    {"GetPanelManager", "PanelManager"},         {"GetAtalsManager", "AtalsManager"},
    {"GetResManager", "ResourceManager"},        {"GetNetManager", "NetworkManager"},
    {"GetSoundManager", "SoundManager"},         {"GetObjectPoolManager", "ObjectPoolManager"},
    {"GetConfigManager", "ConfigManager"},       {"GetGuideManager", "GuideManager"},
    {"GetGameSDKManager", "GameSDKManager"},     {"GetPlayerModelManager", "PlayerModelManager"},
    {"GetMatchDataManager", "MatchDataManager"}, {"GetLevelManager", "LevelManager"},
};

// Instantiated for int and for script tables. With the version that has no body, scripts get three
// forms under one name.
template <class Body>
void SendMessageCommand(const std::string& name, Body body)
{
    Engine::Current().facade->SendMessageCommand(name, std::move(body));
}

/// Whether the text has a single Korean letter; whole syllables don't count.
bool CheckKoreanChar(std::string_view text)
{
    // Tries each byte as a start, which is harmless in UTF-8: the inner bytes of a character are
    // 80 to BF and lie below both ranges, which begin with E1 and E3. Comparing bytes gives the
    // order of the code points. U+3131 is E3 84 B1 and matches, while the syllable U+AC00 is EA B0
    // 80 and lies above both ranges.
    for (size_t i = 0; i < text.size(); ++i) {
        const std::string_view character = text.substr(i, 3); // these letters have three bytes
        if (character >= "\u1100" && character <= "\u11FF") return true;
        if (character >= "\u3131" && character <= "\u318E") return true;
    }
    return false;
}

/// The class that the scripts know by that name, or nil.
script::Value GetType(const script::Table& globals, std::string_view name)
{
    // Starts at the globals and goes one table deeper with each part: "Quorvel.Base" reads Quorvel
    // from the globals, then Base from that table.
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
    // Copies the pointer to the key, which is a literal and outlives the loop.
    for (const auto& [getter, key] : kManagers)
        helper.Static(getter, [key = key] { return Engine::Current().facade->GetManager<engine::Component>(key); });
    // Keeps a reference to the state and reads the globals at each call, so classes registered
    // after this one are found too.
    helper.Static("GetType", [&state](const std::string& name) { return GetType(state.Globals(), name); })
        .Static("GetMainManager", &MainManager::Instance)
        .Static("GetMatchSetting", &MatchSetting::Instance)
        .Static("ResourcesLoad", [](const std::string& path) { return Engine::Current().resources.Find(path); })
        .Static("Instantiate",
                [](const engine::SceneObject& original) { return &Engine::Current().scene.Instantiate(original); })
        .Static("SendMessageCommand",
                [](const std::string& name) { Engine::Current().facade->SendMessageCommand(name); })
        .Static("SendMessageCommand", &SendMessageCommand<int>)
        .Static("SendMessageCommand", &SendMessageCommand<script::Table>)
        .Static("OnCallLuaFunc",
                [](const std::shared_ptr<ByteBuffer>& data, const Function& function) {
                    // The data may be null; the log then shows a length of 0.
                    function.Call(data);
                    engine::Log::Warning("OnCallLuaFunc length:>>{}", data ? data->ToBytes().size() : 0);
                })
        .Static("OnJsonCallFunc",
                [](const std::string& data, const Function& function) {
                    engine::Log::Warning("OnJsonCallback data:>>{} lenght:>>{}", data, data.size());
                    function.Call(data);
                })
        .Static("CheckKoreanChar", &CheckKoreanChar);
}

} // namespace drevan
