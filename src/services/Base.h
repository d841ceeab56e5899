#pragma once

#include "engine/Component.h"
#include "engine/Facade.h"

namespace drevan {

class AtlasManager;
class ConfigManager;
class GameManager;
class GameSDKManager;
class GuideManager;
class LevelManager;
class LuaManager;
class MatchDataManager;
class NetworkManager;
class ObjectPoolManager;
class PanelManager;
class PlayerModelManager;
class ResourceManager;
class SceneBattleResManager;
class SoundManager;
class ThreadManager;
class UIManager;
class VersionManager;

/// The base class of all managers and views, through which they reach the application's managers. Each of these is null
/// until it has been created.
class Base : public engine::Component {
public:
    engine::Facade& facade() const;
    drevan::AtlasManager* AtlasManager() const;
    drevan::ConfigManager* ConfigManager() const;
    drevan::GameManager* GameManager() const;
    drevan::GameSDKManager* GameSDKManager() const;
    drevan::GuideManager* GuideManager() const;
    drevan::LevelManager* LevelManager() const;
    drevan::LuaManager* LuaManager() const;
    drevan::MatchDataManager* MatchDataManager() const;
    drevan::NetworkManager* NetManager() const;
    ObjectPoolManager* ObjPoolManager() const;
    drevan::PanelManager* PanelManager() const;
    drevan::PlayerModelManager* PlayerModelManager() const;
    drevan::ResourceManager* ResManager() const;
    drevan::SceneBattleResManager* SceneBattleResManager() const;
    drevan::SoundManager* SoundManager() const;
    drevan::ThreadManager* ThreadManager() const;
    drevan::UIManager* UIManager() const;
    drevan::VersionManager* VersionManager() const;
    engine::Component* TimerManager() const; ///< always null, as there is none; use GetEngine().timers

    // Subscribe a view to the messages with the given names, or unsubscribe it
    static void RegisterMessage(engine::MessageView& view, const std::vector<std::string>& names);
    static void RemoveMessage(engine::MessageView& view, const std::vector<std::string>& names);
};

/// A part of the application that exists as long as the application runs.
class Manager : public Base {};

} // namespace drevan
