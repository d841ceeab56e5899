/*
 * Builds a temporary game folder in its constructor: the resources are linked, while the scripts
 * are copied so that the match table in them can be replaced.
 */
#pragma once

#include "app/GoodData.h"
#include "data/ConfigBinaryWriter.h"
#include "data/ConfigTable.h"
#include "data/DemoTables.h"
#include "engine/Files.h"
#include "engine/TestFolder.h"
#include "Folders.h"

#include <filesystem>

namespace drevan {

/// A folder like that of the real program, but with matches that take only a few seconds.
struct ShortGame {
    ShortGame()
    {
        namespace fs = std::filesystem;
        fs::create_symlink(DREVAN_BUILD_DIR "/game/resources", folder.path / "resources");
        const fs::path packaged = DREVAN_BUILD_DIR "/PackagedAssets", data = folder.path / "scripts/quorvel";
        fs::create_directories(data);
        fs::copy(packaged, data, fs::copy_options::recursive);
        const auto tables = DemoTables();
        // Extra time and shoot-outs are switched off too, as a draw would otherwise prolong the
        // match.
        for (Config::MatchDefineDefine& match : tables->MatchDefine) {
            match.MatchTime = match.MatchTimeNormal = 6;
            match.Overtime = match.Shoot_out = false;
        }
        // Written after the copying, which would otherwise put the packaged table back. The folder
        // is marked complete last, once its contents are final.
        engine::WriteFile(data / "config/configdata.bin", Config::WriteConfigFile(*tables));
        MarkComplete(data);
    }
    const TestFolder folder;
};

} // namespace drevan
