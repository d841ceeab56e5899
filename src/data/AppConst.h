#pragma once

#include <array>
#include <string>
#include <string_view>

namespace drevan {

/// Constants of the application, and variables that its screens and scripts share. Those that no C++ code reads are
/// kept for scripts. Main thread only.
struct AppConst {
    static constexpr const char* AppName = "Scripts/Quorvel";
    static constexpr const char* AppPrefix = "Scripts/Quorvel_TAVRIN_"; ///< prefix of every stored setting's key
    static constexpr const char* FrameworkRoot = AppName;               ///< where DebugMode reads the configuration
    static constexpr const char* LuaTempDir = "Lua/";
    static constexpr const char* zipFileName = "AssetZip.zip";
    static constexpr const char* APKNameFormat = "Drevan{0}.apk"; ///< {0} is the version
    static constexpr int TimerInterval = 1;
    static constexpr int GameFrameRate = 30;
    static constexpr int DesignResolutionX = 1280;
    static constexpr int DesignResolutionY = 720;
    static constexpr bool ExampleMode = false;
    static constexpr bool UpdateMode = false;
    static constexpr bool LuaByteMode = false;
    static constexpr bool LuaBundleMode = false;
    static constexpr bool IsFlightTest = false;

    // Keys of stored settings
    static constexpr const char* Settings_AITeamID = "Scripts/Quorvel_TAVRIN_AI_TeamID";
    static constexpr const char* Settings_Graphics = "Scripts/Quorvel_TAVRIN_Graphics";
    static constexpr const char* Settings_FrameRate = "Scripts/Quorvel_TAVRIN_FrameRate";
    static constexpr const char* Settings_DeviceID = "Scripts/Quorvel_TAVRIN_Settings_Drevan_DeviceID";
    static constexpr const char* Settings_Logined = "Scripts/Quorvel_TAVRIN_Settings_Drevan_Logined";
    static constexpr const char* Settings_UserName = "Scripts/Quorvel_TAVRIN_Settings_Drevan_UserName";
    static constexpr const char* Settings_UserPassWord = "Scripts/Quorvel_TAVRIN_Settings_Drevan_UserPassWord";

    /// Returns the key of a stored setting.
    static std::string SettingKey(std::string_view name) { return std::string(AppPrefix).append(name); }

    // Set by each build, see cmake/Deployment.cmake. An empty address means that there is no such server.
    static const char* const zipFilePW;
    static const char* const AppVersion;
    static std::string WebUrl; ///< address of the update server, to which the major version is appended
    static std::string LoginServerIP;
    static std::string LogServer;
    static std::string IpLookup;
    static std::string CountryLookup;
    static constexpr int LoginServerPort = 12000;
    static std::array<std::string, 2> UserAgreementUrl; ///< the user agreement and the privacy policy
    static std::string NoticeUrl;                       ///< if empty, the notices in the package are used
    static std::string TestIP;
    static std::string ServerIP2;
    static std::string ServerIP3;

    // Modes
    static inline bool DebugMode = true; ///< turned off when the application starts
    static inline bool IsEditModel = true;
    static inline bool PracticeOn = false;
    static inline bool Is_CHANNEL_SDK_Module = false;

    // Language
    static inline std::string systemLanguage = "en";
    static inline int systemLanguageIndex = 1;  ///< the language's column in the table of texts
    static inline bool isKR = false;            ///< the user is in Korea
    static inline bool ShowLanguageKey = false; ///< show the keys of texts instead of the texts
    static inline bool ShowKOText = false;

    // Display
    static inline std::string GCVideoName = "LoadVideo.mp4"; ///< the film that plays while the game loads
    static inline int ShirtSize_Match = 256;                 ///< width and height of the texture in pixels
    static inline int NumberSize_Match = 64;
    static inline bool IsScreenTouchBottom = false;

    static inline std::string UserId;
    static inline std::string Version; ///< version of the resources in use
    static std::string LowModelMaker;  ///< maker whose phones count as slow, in capitals; may be empty

    /// The screen as the device describes it. Set through the functions below.
    static inline bool IsNotchInScreen = false;
    static inline int screenWidth = 0;
    static inline int screenHeight = 0;
    static inline int screenFullWidth = 0;
    static inline int screenFullHeight = 0;
    static inline float screenScale = 0;
    static inline float NotchScreenScaleX = 0; ///< factor on the width of panels if the screen has a notch
    static inline float FullScreenScale = 0;
    static inline float ScreenToDesignScale = 0;
    static inline bool IsPhone = false;

    /// Turns off the developer modes and the shadows. Called when the application starts.
    static void InitConfig();
    static void SetScreenParam(bool isNotchInScreen, int width, int height, float scale, float notchScaleX,
                               float fullScale);
    static void SetFullScreenParam(int fullWidth, int fullHeight, float toDesignScale);
    static std::string GetVersion() { return Version; }
    static bool NeedLoadServerList() { return true; }
    static bool GetIsPhone() { return true; }
};

} // namespace drevan
