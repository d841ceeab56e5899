#pragma once

#include "app/scripts/LuaLoader.h"
#include "script/ScriptHost.h"
#include "services/Base.h"

namespace drevan {

/// Hosts the game's scripts.
class LuaManager : public Manager, public script::ScriptHost {
public:
    /// Opens the script packages, runs "Main.lua" and calls its function "Main". From then on the scripts are updated
    /// in every frame. Returns false if that fails; the log has the reason.
    bool InitStart();
    void DoFile(const std::string& filename);
    void LuaGC();
    /// Collects garbage in the next frame, once for all calls until then.
    void RequestGarbageCollection(bool ofAssets) override
    {
        isCollectionDue = true;
        isUnloadingDue |= ofAssets;
    }
    /// Ends the scripts for good.
    void Close();
    script::State* GetState() override { return lua.get(); }

protected:
    void OnCreate() override;
    void OnFixedStep() override;
    void OnFrame() override;
    void OnLateFrame() override;

private:
    std::shared_ptr<script::State> lua; ///< null once closed; scripts may close it in the middle of a call
    LuaLoader loader;
    bool loop = false; ///< the scripts are updated in every frame
    bool isCollectionDue = false, isUnloadingDue = false;
};

} // namespace drevan
