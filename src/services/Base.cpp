/*
 * Finds the managers by name in the facade at each call and keeps no pointers, so a manager that
 * is created later is found as well. Views are subscribed to messages through the controller.
 */
#include "services/Base.h"

#include "driver/NetworkManager.h"
#include "engine/Engine.h"
#include "services/AtlasManager.h"
#include "services/MatchDataManager.h"
#include "services/ResourceManager.h"

namespace drevan {

engine::Facade& Base::facade() const { return *GetEngine().facade; }
// The name is spelled "AtalsManager", unlike the class, and must match the one it is registered
// under. `drevan::` is needed because the method hides the class name.
AtlasManager* Base::AtlasManager() const { return facade().GetManager<drevan::AtlasManager>("AtalsManager"); }
MatchDataManager* Base::MatchDataManager() const
{
    return facade().GetManager<drevan::MatchDataManager>("MatchDataManager");
}
NetworkManager* Base::NetManager() const { return facade().GetManager<NetworkManager>("NetworkManager"); }
ResourceManager* Base::ResManager() const { return facade().GetManager<ResourceManager>("ResourceManager"); }
engine::Component* Base::TimerManager() const { return facade().GetManager<engine::Component>("TimeManager"); }

void Base::RegisterMessage(engine::MessageView& view, const std::vector<std::string>& names)
{
    // An empty list never reaches the controller.
    if (!names.empty()) engine::Controller::Instance().RegisterViewCommand(view, names);
}

void Base::RemoveMessage(engine::MessageView& view, const std::vector<std::string>& names)
{
    if (!names.empty()) engine::Controller::Instance().RemoveViewCommand(view, names);
}

} // namespace drevan
