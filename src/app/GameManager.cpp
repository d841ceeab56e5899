#include "app/GameManager.h"

#include "app/LuaManager.h"
#include "driver/NetworkManager.h"
#include "script/Value.h"
#include "ui/Util.h"

namespace drevan {

GameManager* Base::GameManager() const { return facade().GetManager<drevan::GameManager>("GameManager"); }

void GameManager::OnDestroy()
{
    if (auto* network = NetManager()) network->Unload();
    Util::CallMethod("Game", "OnDestroy");
    if (auto* scripts = LuaManager()) scripts->Close();
}

} // namespace drevan
