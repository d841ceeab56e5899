#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <unordered_map>

namespace drevan {

/// The texts of the screens in the user's language, by key. Any thread may ask for them: a match does when an own goal
/// is scored.
class LTLocalization {
public:
    static constexpr const char* FILE_Path = "Assets/Localization"; ///< on a developer's machine
    static constexpr const char* FILE_Name = "Localization";
    static constexpr const char* FILE_NameLower = "localization";

    static inline std::string languageName = "chinese";
    static inline std::string UiFileName = "uichinese.xml"; ///< file with the texts of UI packages

    /// Chooses the language and reads its texts. Returns false if there are none. With AppConst::DebugMode it reads no
    /// texts and returns true.
    static bool Init();
    static void SetLanguageNameByAppConst();
    /// Returns the text for a key, or "[NoDefine]" and the key if there is none. Reads the texts if that hasn't been
    /// done yet.
    static std::string GetText(const std::string& key);
    static void Clear();

private:
    bool ReadPackage();
    void ReadTexts(std::string_view texts);
    /// Returns what is wrong with the line; empty if it is valid.
    std::string ReadLine(std::string_view line);

    static std::recursive_mutex mutex;
    static std::unique_ptr<LTLocalization> mInstance;
    std::unordered_map<std::string, std::string> textData;
};

} // namespace drevan
