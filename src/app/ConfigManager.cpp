/*
 * Has the worker thread read the configuration file and hands the table to ConfigMgr, which keeps
 * it. LoadAsset returns before the file is read, so callers wait for ConfigMgr to report success
 * or failure before they use GetTable.
 */
#include "app/ConfigManager.h"

#include "app/worker/ThreadManager.h"
#include "data/AppConst.h"
#include "data/ConfigMgr.h"
#include "services/Util.h"

namespace drevan {

ConfigManager* Base::ConfigManager() const { return facade().GetManager<drevan::ConfigManager>("ConfigManager"); }

void ConfigManager::LoadAsset()
{
    path = AppConst::DebugMode ? std::string(AppConst::FrameworkRoot) + "/Config/BIN/ConfigData.bin"
                               : Util::DataPath() + "config/configdata.bin";
    BeginReadBin();
}

void ConfigManager::BeginReadBin()
{
    ThreadManager()->AddEvent({.key = NotiConst::READ_CONFIG_BIN, .url = path}, OnThreadCompleted);
}

void ConfigManager::OnThreadCompleted(const NotiData& report)
{
    // Other reports are ignored. Being static, the callback uses no member of the manager.
    if (report.key == NotiConst::READ_CONFIG_BIN) ConfigMgr::Instance().ReadBinDone(report.table);
}

std::shared_ptr<Config::Table> ConfigManager::GetTable() const { return ConfigMgr::Instance().Table(); }

} // namespace drevan
