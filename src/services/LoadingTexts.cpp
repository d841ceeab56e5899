/*
 * Serves texts from two layers: English defaults compiled in, and a map filled from one language
 * column of a text resource. Init chooses the column, stores its number in the settings, fills the
 * map and then overwrites the three lists in place. Get looks in the map before the defaults, so a
 * key that the resource lacks still yields English. All state belongs to the file rather than to
 * an object, so each caller sees the result of the last Init.
 */
#include "services/LoadingTexts.h"

#include "data/AppConst.h"
#include "data/ConfigMgr.h"
#include "engine/Engine.h"
#include "engine/Text.h"
#include "math/GameLog.h"

#include <map>

namespace drevan {

namespace {

constexpr const char* kBootTexts = "LoadingChinese";

using Texts = std::map<std::string, std::string>;

// Placeholders such as {0} in Tips5 are returned by Get as they stand; filling them in is up to
// the caller.
const Texts kDefaults = {
    {"Initializing", "Initializing..."},
    {"GameFirstLoad", "Load the game for the first time (This load does not consume data)"},
    {"LatestVersion", "Latest version, "},
    {"DownloadingAPK", "Downloading: 0MB/0MB "},
    {"LatestVersionAPK", "Latest version, Downloading, "},
    {"DownloadSpeedUnit1", "MB"},
    {"DownloadSpeedUnit2", "MB, "},
    {"DownloadSpeedUnit3", "MB/s"},
    {"DownloadSpeedUnit4", "KB/s"},
    {"Speed1", "Speed: "},
    {"Speed2", "Speed: 0KB/s"},
    {"FailedToCheck", "Failed to check for version update"},
    {"CheckAutomaticVersion", "Check for latest components via Automatic Version Synchronization"},
    {"Download1", "Download, "},
    {"Download2", "Downloading: 0M/0M "},
    {"Download3", "Downloading: "},
    {"PreMatchWarmup", "Pre-match warmup"},
    {"TermsOfService", "Terms of service"},
    {"PrivacyPolicy", "Privacy policy"},
    {"chinese", "简体中文"},
    {"English", "English"},
    {"Tips1", "The current network is unavailable, please check"},
    {"Tips2",
     "A version update has been detected. Please visit the official website to download the latest version APK"},
    {"Tips3", "A version update has been detected. Please go to the app store to download the latest version"},
    {"Tips4", "A version update has been detected. Please go to the app store to download the latest version"},
    {"Tips5", "Client requires a Content update for {0} MB, press Confirm Download to continue. "},
    {"Tips6", "A major version update is detected, and you are currently on Non-Wifi network\r\n Update anyway?"},
    {"Tips7", "To install the app, you need to turn on the permission of unknown sources, please go to the settings to "
              "turn on the permission"},
    {"Tips8", "Failed to download the remote version file, Please check the network"},
    {"Tips9", "Hot-Fix in progress, please try again later"},
    {"ConfirmText", "Confirm"},
};

/// A list of texts. The keys of their translations are `key` followed by 1, 2 and so on.
struct TextList {
    const char* key;
    std::vector<std::string> texts;
};
TextList trainingNames = {"loadResTxt_",
                          {"Running Training", "First Touch Training", "Dribbling Training", "Shooting Training",
                           "Offense Training", "Defense Training", "Dummy Training", "Psychological Training",
                           "Scout Player", "Preparation"}};
TextList preMatchSteps = {
    "loadStageTxt_",
    {"Pre-match warmup", "Submit starting lineup", "Tactical arrangement", "Formation adjustment", "Kick off......"}};
TextList extractionTips = {"LoadResTips_",
                           {"Assembly", "Training Start", "1v2 Defend", "Ball Control", "4v4 Frank Attack",
                            "1v1 Shot On Goal", "Receive-Pass-Turn", "Training Over"}};

// Filled by ReadBootLine during Init. It stays empty, and Get uses the defaults, as long as the
// resource hasn't been found.
Texts localized;

/// Reads a line with a key and its text in each language, in which "^" stands for a line break and "*" for a comma.
/// Returns false if the line is invalid.
bool ReadBootLine(std::string_view line, int column)
{
    // The key is column 0, so for column 2 the loop reads two more fields and `text` ends up with
    // the third. A line with too few fields is invalid.
    engine::TextFields columns(line);
    std::string_view key, text;
    columns.Next(key);
    for (int i = 0; i < column; ++i)
        if (!columns.Next(text)) return false;
    // try_emplace doesn't overwrite, so a repeated key makes the line invalid and the first text
    // stays.
    return localized.try_emplace(std::string(key), ConfigMgr::NewLineHandle(std::string(text))).second;
}

} // namespace

void LoadingTexts::Init(const std::string& deviceLanguage)
{
    engine::Engine& engine = engine::Engine::Current();
    const int column = ColumnOf(engine.settings.GetString(AppConst::SettingKey("SystemLanguage"), deviceLanguage));
    // Written before the resource is looked up, so the setting changes even if the resource is
    // missing and the texts stay as they were.
    engine.settings.SetInt(AppConst::SettingKey("LoadingSystemLanguage"), column);

    const std::optional<std::string> resource = engine.resources.Find(kBootTexts);
    if (!resource) return;
    localized.clear();
    engine::TextFields lines(*resource, '\n');
    std::string_view line;
    lines.Next(line); // the heading, with the languages
    for (int number = 2; lines.Next(line); ++number) {
        // With "\r\n" line ends the split leaves a '\r' behind, which would get into the last
        // column and keep blank lines from counting as empty.
        if (line.ends_with('\r')) line.remove_suffix(1);
        // ReadBootLine stores the line as part of this condition; only a line that it rejects gets
        // past the `continue`.
        if (line.empty() || line == " " || ReadBootLine(line, column)) continue;
        GameLog::Error("多语言表{}第{}行报错!", kBootTexts, number);
        // Texts read before the bad line stay in use, while keys after it fall back to the
        // defaults.
        break;
    }
    // The keys count from 1, so texts[0] of the first list comes from "loadResTxt_1". An entry
    // without a translation keeps its present text, which may stem from an earlier Init.
    for (TextList* list : {&trainingNames, &preMatchSteps, &extractionTips})
        for (size_t i = 0; i < list->texts.size(); ++i)
            if (const auto text = localized.find(list->key + std::to_string(i + 1)); text != localized.end())
                list->texts[i] = text->second;
}

std::string LoadingTexts::Get(const std::string& key)
{
    // as_const gives both pointers the same type, without which the braced list wouldn't compile.
    for (const Texts* texts : {&std::as_const(localized), &kDefaults})
        if (const auto text = texts->find(key); text != texts->end()) return text->second;
    return {};
}

int LoadingTexts::ColumnOf(std::string_view language)
{
    const std::string texts = engine::Engine::Current().resources.Find(kBootTexts).value_or("");
    // Only the heading is split. `texts` has to stay a named variable, since the views in
    // `languages` and `name` point into it.
    engine::TextFields languages(std::string_view(texts).substr(0, texts.find_first_of("\r\n")));
    int english = 2;
    std::string_view name;
    for (int column = 0; languages.Next(name); ++column) {
        // A match ends the search, but "en" is only remembered, as the wanted language may still
        // follow. With the fields key, zh-CN, en and the language "fr", the result is 2.
        if (name == language) return column;
        if (name == "en") english = column;
    }
    return english;
}

const std::vector<std::string>& LoadingTexts::TrainingNames() { return trainingNames.texts; }
const std::vector<std::string>& LoadingTexts::PreMatchSteps() { return preMatchSteps.texts; }
const std::vector<std::string>& LoadingTexts::ExtractionTips() { return extractionTips.texts; }

} // namespace drevan
