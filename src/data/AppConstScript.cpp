/*
 * Registers AppConst with the scripts as "Quorvel.AppConst". Variables are bound through pointers
 * to the static members, so that a read by a script goes to the variable itself, and those bound
 * with ReadWrite also get a setter. Other values are registered as constants. The functions at the
 * end of the chain let scripts change the screen values that they can't assign as properties.
 */
#include "data/AppConst.h"
#include "script/Class.h"

namespace drevan {

namespace {

/// Shows the static variables of AppConst.
struct Members : script::Class<AppConst> {
    using Class::Class;

    // For values that scripts may read but not assign: no setter is passed on. The pointer to
    // const accepts constant and changeable variables alike.
    template <class T>
    Members& ReadOnly(const char* name, const T* variable)
    {
        // The lambda copies the pointer, not the value, so each call returns the present content.
        // After SetScreenParam with a width of 1920, screenWidth reads as 1920. The pointer can't
        // dangle, because the variables bound here are static.
        StaticProperty(name, [variable] { return *variable; });
        // Returns Members and not the base class, so that further calls of ReadOnly and ReadWrite
        // can be chained.
        return *this;
    }
    // The type comes from the variable, so binding a constant here fails to compile at the
    // assignment in the setter.
    template <class T>
    Members& ReadWrite(const char* name, T* variable)
    {
        // The setter stores whatever the script passes, with no check of its range. It takes no
        // lock either, so scripts that assign these must run on the main thread, like all other
        // users of AppConst.
        StaticProperty(
            name, [variable] { return *variable; }, [variable](T value) { *variable = std::move(value); });
        return *this;
    }
};

} // namespace

// Registers the class for the given state only. The variables belong to the process, however, so
// if several states are registered, each sees what the others assign.
void RegisterAppConst(script::State& state)
{
    // The texts are the names that scripts use. They are independent of the C++ names, so renaming
    // a member in C++ doesn't affect scripts as long as its text stays.
    Members(state, "Quorvel.AppConst")
        .ReadWrite("DebugMode", &AppConst::DebugMode)
        .ReadWrite("PracticeOn", &AppConst::PracticeOn)
        .ReadWrite("IsEditModel", &AppConst::IsEditModel)
        .ReadWrite("Is_CHANNEL_SDK_Module", &AppConst::Is_CHANNEL_SDK_Module)
        .ReadWrite("GCVideoName", &AppConst::GCVideoName)
        .ReadWrite("ShirtSize_Match", &AppConst::ShirtSize_Match)
        .ReadWrite("NumberSize_Match", &AppConst::NumberSize_Match)
        .ReadWrite("UserAgreementUrl", &AppConst::UserAgreementUrl)
        .ReadWrite("systemLanguage", &AppConst::systemLanguage)
        .ReadWrite("systemLanguageIndex", &AppConst::systemLanguageIndex)
        .ReadWrite("isKR", &AppConst::isKR)
        .ReadWrite("ShowLanguageKey", &AppConst::ShowLanguageKey)
        .ReadWrite("ShowKOText", &AppConst::ShowKOText)
        .ReadWrite("UserId", &AppConst::UserId)
        .ReadWrite("IsScreenTouchBottom", &AppConst::IsScreenTouchBottom)
        .ReadWrite("TestIP", &AppConst::TestIP)
        .ReadWrite("ServerIP2", &AppConst::ServerIP2)
        .ReadWrite("ServerIP3", &AppConst::ServerIP3)
        .ReadOnly("IsNotchInScreen", &AppConst::IsNotchInScreen)
        .ReadOnly("screenWidth", &AppConst::screenWidth)
        .ReadOnly("screenHeight", &AppConst::screenHeight)
        .ReadOnly("screenFullWidth", &AppConst::screenFullWidth)
        .ReadOnly("screenFullHeight", &AppConst::screenFullHeight)
        .ReadOnly("screenScale", &AppConst::screenScale)
        .ReadOnly("NotchScreenScaleX", &AppConst::NotchScreenScaleX)
        .ReadOnly("FullScreenScale", &AppConst::FullScreenScale)
        .ReadOnly("ScreenToDesignScale", &AppConst::ScreenToDesignScale)
        .ReadOnly("IsPhone", &AppConst::IsPhone)
        .Constant("ExampleMode", AppConst::ExampleMode)
        .Constant("TimerInterval", AppConst::TimerInterval)
        .Constant("GameFrameRate", AppConst::GameFrameRate)
        .Constant("UpdateMode", AppConst::UpdateMode)
        .Constant("LuaByteMode", AppConst::LuaByteMode)
        .Constant("LuaBundleMode", AppConst::LuaBundleMode)
        .Constant("IsFlightTest", AppConst::IsFlightTest)
        .Constant("DesignResolutionX", AppConst::DesignResolutionX)
        .Constant("DesignResolutionY", AppConst::DesignResolutionY)
        .Constant("AppName", AppConst::AppName)
        .Constant("AppPrefix", AppConst::AppPrefix)
        .Constant("ExtName", AppConst::ExtName)
        .Constant("AssetDir", AppConst::AssetDir)
        .Constant("LuaTempDir", AppConst::LuaTempDir)
        .Constant("FrameworkRoot", AppConst::FrameworkRoot)
        .Constant("APKNameFormat", AppConst::APKNameFormat)
        .Constant("zipFileName", AppConst::zipFileName)
        .Constant("zipFilePW", AppConst::zipFilePW)
        .Constant("WebUrl", AppConst::WebUrl)
        .Constant("LoginServerIP", AppConst::LoginServerIP)
        .Constant("LoginServerPort", AppConst::LoginServerPort)
        .Constant("Settings_AITeamID", AppConst::Settings_AITeamID)
        .Constant("Settings_Graphics", AppConst::Settings_Graphics)
        .Constant("Settings_FrameRate", AppConst::Settings_FrameRate)
        .Constant("Settings_DeviceID", AppConst::Settings_DeviceID)
        .Constant("Settings_Logined", AppConst::Settings_Logined)
        .Constant("Settings_UserName", AppConst::Settings_UserName)
        .Constant("Settings_UserPassWord", AppConst::Settings_UserPassWord)
        .Static("InitConfig", &AppConst::InitConfig)
        .Static("SetScreenParam", &AppConst::SetScreenParam)
        .Static("SetFullScreenParam", &AppConst::SetFullScreenParam)
        .Static("NeedLoadServerList", &AppConst::NeedLoadServerList);
}

} // namespace drevan
