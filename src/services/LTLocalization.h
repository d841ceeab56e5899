#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

namespace drevan {

/// The texts of the screens in the language of the player, by their keys.
class LTLocalization {
public:
    static constexpr const char* FILE_Path = "Assets/Localization"; ///< on a developer's machine
    static constexpr const char* FILE_Name = "Localization";
    static constexpr const char* FILE_NameLower = "localization";

    static inline std::string languageName = "chinese";
    static inline std::string UiFileName = "uichinese.xml"; ///< the texts inside UI packages

    /// Chooses the language and reads its texts anew. False, with an error line, when there are none.
    static bool Init();
    static void SetLanguageNameByAppConst();
    /// "[NoDefine]" and the key for a text that there isn't. Reads the texts when that wasn't done yet.
    static std::string GetText(const std::string& key);
    static void Clear();

private:
    bool ReadPackage();
    void ReadTexts(std::string_view texts);
    /// Returns what is wrong with it.
    std::string ReadLine(std::string_view line);

    static std::unique_ptr<LTLocalization> mInstance;
    std::unordered_map<std::string, std::string> textData;
};

} // namespace drevan
