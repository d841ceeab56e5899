#include "app/GameManager.h"

#include "app/LuaManager.h"
#include "app/Util.h"
#include "driver/NetworkManager.h"
#include "script/Value.h"

namespace drevan {

void GameManager::OnDestroy()
{
    if (auto* network = NetManager()) network->Unload();
    Util::CallMethod("Game", "OnDestroy");
    if (auto* scripts = LuaManager()) scripts->Close();
}

} // namespace drevan
