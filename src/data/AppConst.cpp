/*
 * Defines the settings whose values come from macros of the build, and the functions that fill in
 * others at run time. InitConfig replaces the defaults that the header gives the mode flags. The
 * two screen functions only store what they are passed.
 */
#include "data/AppConst.h"

#include "Deployment.h"
#include "engine/Engine.h"

namespace drevan {

const char* const AppConst::zipFilePW = DREVAN_ARCHIVE_PASSWORD;
const char* const AppConst::AppVersion = DREVAN_VERSION;
// These strings are variables that can change later. Initialisers of static objects in other
// source files can't rely on them being set yet.
std::string AppConst::WebUrl = DREVAN_UPDATE_SERVER;
std::string AppConst::LoginServerIP = DREVAN_LOGIN_HOST;
std::string AppConst::LogServer = DREVAN_LOG_SERVER;
std::string AppConst::IpLookup = DREVAN_IP_LOOKUP;
std::string AppConst::CountryLookup = DREVAN_COUNTRY_LOOKUP;
std::array<std::string, 2> AppConst::UserAgreementUrl = {DREVAN_USER_AGREEMENT, DREVAN_PRIVACY_POLICY};
std::string AppConst::NoticeUrl = DREVAN_NOTICES;
std::string AppConst::LowModelMaker = DREVAN_WEAK_PHONES;
std::string AppConst::TestIP = DREVAN_TEST_SERVER;
std::string AppConst::ServerIP2 = DREVAN_SECOND_SERVER;
std::string AppConst::ServerIP3 = DREVAN_THIRD_SERVER;

void AppConst::InitConfig()
{
    // Held by reference, so that the assignments reach the engine's settings and not a copy.
    engine::GraphicsQuality& quality = engine::Engine::Current().quality;
    quality.shadows = 0;
    quality.shadowDistance = 20;
    IsPhone = true;
    DebugMode = false;
    IsEditModel = false;
}

void AppConst::SetScreenParam(bool isNotchInScreen, int width, int height, float scale, float notchScaleX,
                              float fullScale)
{
    IsNotchInScreen = isNotchInScreen;
    screenWidth = width;
    screenHeight = height;
    screenScale = scale;
    NotchScreenScaleX = notchScaleX;
    FullScreenScale = fullScale;
}

void AppConst::SetFullScreenParam(int fullWidth, int fullHeight, float toDesignScale)
{
    // The scale isn't derived from the sizes here, so the caller must pass values that fit
    // together.
    screenFullWidth = fullWidth;
    screenFullHeight = fullHeight;
    ScreenToDesignScale = toDesignScale;
}

} // namespace drevan
