#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace drevan {

/// What is told before the game's own texts are there: English, until the built-in resource "LoadingChinese" gives it
/// in the user's language.
struct LoadingTexts {
    /// In the stored language, or that of the device.
    static void Init(const std::string& deviceLanguage);
    /// Empty when there is no such text.
    static std::string Get(const std::string& key);
    /// The column of the resource that holds a language such as "zh-CN", or else English.
    static int ColumnOf(std::string_view language);

    // Lists that a loading bar walks through
    static const std::vector<std::string>& TrainingNames();
    static const std::vector<std::string>& PreMatchSteps();
    static const std::vector<std::string>& ExtractionTips();
};

} // namespace drevan
