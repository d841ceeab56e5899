/*
 * Chooses the language, reads its texts from the localization package into a map and answers
 * lookups from it. Init runs through ReadPackage, ReadTexts and ReadLine, and GetText calls Init
 * itself if nobody has done so. Init, GetText and Clear share one lock, which guards the instance
 * and its map.
 */
#include "services/LTLocalization.h"

#include "data/AppConst.h"
#include "data/ConfigMgr.h"
#include "engine/AssetPackage.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/PackageSource.h"
#include "engine/Text.h"
#include "math/GameLog.h"
#include "stage/screen/UiPackages.h"

#include <algorithm>

namespace drevan {

// Recursive because GetText calls Init while it holds the lock.
std::recursive_mutex LTLocalization::mutex;
std::unique_ptr<LTLocalization> LTLocalization::mInstance;

void LTLocalization::SetLanguageNameByAppConst()
{
    // Without a table or a matching row, languageName keeps its previous value.
    if (const auto table = ConfigMgr::Instance().Table()) {
        const auto& rows = table->StartLocalization;
        const auto row =
            std::ranges::find(rows, AppConst::systemLanguage, &Config::StartLocalizationDefine::LanguageCode);
        if (row != rows.end()) languageName = row->LocalizationKey;
    }
    const std::string key = AppConst::SettingKey("LocalizationKey");
    engine::Settings& settings = engine::Engine::Current().settings;
    if (settings.GetString(key) != languageName) settings.SetString(key, languageName);
}

bool LTLocalization::Init()
{
    SetLanguageNameByAppConst();
    const std::lock_guard lock(mutex);
    // The new instance stays even if reading fails, so mInstance is never null after Init. GetText
    // relies on this.
    mInstance = std::make_unique<LTLocalization>();
    return AppConst::DebugMode || mInstance->ReadPackage();
}

std::string LTLocalization::GetText(const std::string& key)
{
    const std::lock_guard lock(mutex);
    // After a failure the map is empty and the lookup below still works. Later calls neither try
    // again nor repeat this message.
    if (!mInstance && !Init()) engine::Log::Error("Error 多语言表尚未初始化 key = {}", key);
    const auto text = mInstance->textData.find(key);
    return text != mInstance->textData.end() ? text->second : "[NoDefine]" + key;
}

void LTLocalization::Clear()
{
    const std::lock_guard lock(mutex);
    // The instance remains, so GetText finds no texts from now on until Init is called again.
    if (mInstance) mInstance->textData.clear();
}

bool LTLocalization::ReadPackage()
{
    auto* packages = engine::PackageSource::Current();
    if (!packages || !packages->Initialized()) return false;

    const std::string name = engine::AssetPackage::FileName(FILE_NameLower);
    const engine::AssetPackage* package = packages->LoadAssetBundle(name);
    if (!package) return false; // an error has been logged

    std::optional<std::string> texts;
    for (const std::string& asset : package->Names()) {
        if (asset.find("chinese.csv") != std::string::npos) // has the texts of all languages
            texts = package->Find(asset);
        else if (asset.find(UiFileName) != std::string::npos)
            engine::Engine::Current().Get<stage::UiPackages>().ReadTexts({asset, package->Find(asset).value_or("")});
    }
    // `texts` holds its own copy, so the package can be closed before the texts are read, and it
    // is closed even if there are none.
    packages->UnloadAssetBundle(name);
    if (!texts) {
        engine::Log::Error("{} holds no texts", name);
        return false;
    }
    ReadTexts(*texts);
    return true;
}

/// Each line holds a key and then a column for each language; the first line names the columns. "@" ends a line, too.
/// In a text, "^" stands for a line break and "*" for a comma.
void LTLocalization::ReadTexts(std::string_view texts)
{
    // A single "\r\n" anywhere decides for the whole text; a lone "\n" then doesn't end a line.
    const std::string_view lineEnd = texts.find("\r\n") != std::string_view::npos ? "\r\n" : "\n";
    int number = 0;
    while (!texts.empty()) {
        const size_t end = std::min(texts.find(lineEnd), texts.size());
        engine::TextFields lines(texts.substr(0, end), '@');
        for (std::string_view line; lines.Next(line);) {
            // Parts split off by "@" and empty lines are counted, too, so the number in the
            // message may be higher than the line in the file.
            if (++number == 1 || line.empty() || line == " ") continue;
            // Reading stops at the first bad line. The texts before it stay usable, and
            // ReadPackage still returns true.
            if (const std::string problem = ReadLine(line); !problem.empty())
                return GameLog::Error("多语言表{}第{}行报错!{}", languageName, number, problem);
        }
        // The last line may lack a line end; the limit keeps the cut within the text.
        texts.remove_prefix(std::min(end + lineEnd.size(), texts.size()));
    }
}

std::string LTLocalization::ReadLine(std::string_view line)
{
    engine::TextFields columns(line);
    std::string_view key, text;
    columns.Next(key);
    // The key is column 0. With index 2, two more columns are read and `text` ends up as the
    // second of them.
    for (int i = 0; i < AppConst::systemLanguageIndex; ++i)
        if (!columns.Next(text)) return "the line has too few columns";
    // For a repeated key, the first text is kept.
    const bool added = textData.try_emplace(std::string(key), ConfigMgr::NewLineHandle(std::string(text))).second;
    return added ? "" : fmt::format("the key {} occurs twice", key);
}

} // namespace drevan
