/*
 * Gives components derived from Base short ways to the managers that the facade holds, and to the
 * controller's message commands. The facade is asked by a text key at each call, so a manager that
 * is replaced during the start-up is found without further steps. A key here has to equal the one
 * passed to AddManager, as in MainManager::SetUpMgrs. Inside Base, a name such as AtlasManager
 * means the method, so the type needs drevan:: in front.
 */
#include "app/Base.h"

#include "app/AtlasManager.h"
#include "app/ConfigManager.h"
#include "app/GameManager.h"
#include "app/LuaManager.h"
#include "app/MatchDataManager.h"
#include "app/ResourceManager.h"
#include "app/ThreadManager.h"
#include "driver/NetworkManager.h"
#include "engine/Engine.h"
#include "presentation/ObjectPoolManager.h"

namespace drevan {

engine::Facade& Base::facade() const { return *GetEngine().facade; }
// The key is spelled the same way in SetUpMgrs and in the script getters, so it can't be changed
// here alone.
AtlasManager* Base::AtlasManager() const { return facade().GetManager<drevan::AtlasManager>("AtalsManager"); }
ConfigManager* Base::ConfigManager() const { return facade().GetManager<drevan::ConfigManager>("ConfigManager"); }
GameManager* Base::GameManager() const { return facade().GetManager<drevan::GameManager>("GameManager"); }
LuaManager* Base::LuaManager() const { return facade().GetManager<drevan::LuaManager>("LuaManager"); }
MatchDataManager* Base::MatchDataManager() const
{
    return facade().GetManager<drevan::MatchDataManager>("MatchDataManager");
}
NetworkManager* Base::NetManager() const { return facade().GetManager<NetworkManager>("NetworkManager"); }
ObjectPoolManager* Base::ObjPoolManager() const { return facade().GetManager<ObjectPoolManager>("ObjectPoolManager"); }
ResourceManager* Base::ResManager() const { return facade().GetManager<ResourceManager>("ResourceManager"); }
ThreadManager* Base::ThreadManager() const { return facade().GetManager<drevan::ThreadManager>("ThreadManager"); }
// Comes back as a plain component, and under a key that differs from the method's name.
engine::Component* Base::TimerManager() const { return facade().GetManager<engine::Component>("TimeManager"); }

void Base::RegisterMessage(engine::MessageView& view, const std::vector<std::string>& names)
{
    if (!names.empty()) engine::Controller::Instance().RegisterViewCommand(view, names);
}

void Base::RemoveMessage(engine::MessageView& view, const std::vector<std::string>& names)
{
    if (!names.empty()) engine::Controller::Instance().RemoveViewCommand(view, names);
}

} // namespace drevan
