#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace drevan {

/// The texts that are needed before the game's other texts are loaded. They are English until Init has read them in the
/// user's language from the built-in resource "LoadingChinese".
struct LoadingTexts {
    /// Reads the texts in the stored language or, if there is none, in the device's language.
    static void Init(const std::string& deviceLanguage);
    /// Returns the text for a key, or an empty one if there is none.
    static std::string Get(const std::string& key);
    /// Returns the resource's column for a language such as "zh-CN", or the one for English if it is missing.
    static int ColumnOf(std::string_view language);

    // Lists whose texts a loading bar shows one after the other
    static const std::vector<std::string>& TrainingNames();
    static const std::vector<std::string>& PreMatchSteps();
    static const std::vector<std::string>& ExtractionTips();
};

} // namespace drevan
