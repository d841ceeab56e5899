#pragma once

#include "app/scripts/LuaLoader.h"
#include "script/ScriptHost.h"
#include "services/Base.h"

namespace drevan {

/// Hosts the game's scripts.
class LuaManager : public Manager, public script::ScriptHost {
public:
    /// Opens the script packages, runs "Main.lua" and its function "Main". From then on the scripts live with the
    /// frames. False, with an error line, when that fails.
    bool InitStart();
    void DoFile(const std::string& filename);
    void LuaGC();
    /// The same in the next frame, once for all who ask for it until then.
    void CollectSoon() override { garbageWaits = true; }
    /// Ends the scripts for good.
    void Close();
    script::State* GetState() override { return lua.get(); }

protected:
    void OnCreate() override;
    void OnFixedStep() override;
    void OnFrame() override;
    void OnLateFrame() override;

private:
    std::shared_ptr<script::State> lua; ///< null once closed, which may happen in the middle of a call
    LuaLoader loader;
    bool loop = false; ///< the scripts take part in the frames
    bool garbageWaits = false;
};

} // namespace drevan
