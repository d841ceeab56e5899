/*
 * Publishes the loaded configuration and gives access to the package of XML files. The table is
 * replaced as a whole and never emptied in place, so a pointer obtained earlier keeps its rows
 * alive after a reload or Clear.
 */
#include "data/ConfigMgr.h"

#include "engine/AssetPackage.h"
#include "engine/PackageSource.h"
#include "math/GameLog.h"

#include <algorithm>

namespace drevan {

namespace {

const std::string kXMLPackage = engine::AssetPackage::FileName("configxml");

} // namespace

ConfigMgr& ConfigMgr::Instance()
{
    static ConfigMgr instance;
    return instance;
}

void ConfigMgr::ReadBinDone(std::shared_ptr<Config::Table> table)
{
    failed = !table;
    if (!table) {
        GameLog::Error("加载config bin 文件失败！");
        return;
    }
    // Must come before the table is published, since other threads may read it from then on.
    table->Variables = Config::ReadVariables(*table);
    configTable = std::move(table);
    initDone.store(true, std::memory_order_release); // last, so that whoever sees the flag finds the new table
}

std::optional<std::string> ConfigMgr::LoadConfigXML(std::string_view name)
{
    engine::PackageSource* packages = engine::PackageSource::Current();
    const engine::AssetPackage* package = packages ? packages->LoadAssetBundle(kXMLPackage) : nullptr;
    if (!package) return {};
    // Remembered so that UnLoadConfigXML releases the package once, however many files were read.
    hasXMLPackage = true;
    return package->Find(name);
}

void ConfigMgr::UnLoadConfigXML()
{
    if (!hasXMLPackage) return;
    hasXMLPackage = false;
    if (engine::PackageSource* packages = engine::PackageSource::Current()) packages->UnloadAssetBundle(kXMLPackage);
}

void ConfigMgr::Clear()
{
    UnLoadConfigXML();
    initDone = false;
    failed = false;
    // An empty table instead of null, so that callers of Table needn't check the pointer.
    configTable = std::make_shared<Config::Table>();
}

std::string ConfigMgr::NewLineHandle(std::string text)
{
    // For example, "a^1*000" becomes "a", a line feed and "1,000".
    std::replace(text.begin(), text.end(), '^', '\n');
    std::replace(text.begin(), text.end(), '*', ',');
    return text;
}

} // namespace drevan
