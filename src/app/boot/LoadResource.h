#pragma once

#include "engine/Routine.h"
#include "services/Base.h"
#include "services/Util.h"

#include <array>
#include <memory>
#include <string>

namespace drevan {

/// What the bar of the boot screen goes through, one after the other.
enum class LoadStage { CheckVersion, Download, Init, None };

/// The boot screen: asks for consent, shows a film or a picture, and how far the start is. The start waits for its
/// answers. It tells the back key which window it has closed.
class LoadResource : public Base {
public:
    /// Null where the program goes straight to what it was asked for.
    static LoadResource* Instance() { return instance; }
    /// Tells the boot screen, if there is one.
    template <class... Parameters, class... Arguments>
    static void Tell(void (LoadResource::*what)(Parameters...), Arguments&&... arguments)
    {
        if (instance) (instance->*what)(std::forward<Arguments>(arguments)...);
    }

    // What the start waits for
    bool acceptAgreement = false;
    bool acceptPermission = false;
    bool resStarted = false;           ///< the logo is over
    bool ExtractResourceFinish = true; ///< the bar of the first copy is full
    bool InitResFinished = false;      ///< the bar is full

    // Its windows
    void CheckPrivateShow();
    void CheckPermissionShow() { acceptPermission = true; }
    void ShowLanguageWindow();
    /// Closes the window on top, as the back key does. 1 when there was one, else -1.
    int TryCloseWindow();

    void ShowLogo();
    void StartInitRes();
    void Show(bool visible);
    void Hide() { Show(false); }

    // How far the start is. What it has reached stays, in percent.
    void SetResLoadPercent(LoadStage stage, float percent);
    void SetLoadStageSkip(LoadStage stage);
    void OnUpdateResourcesInfo(float percent);
    void UpdateResource(float loadedKB, float totalKB, double speedKBps);
    void InitResProgress(float percent);
    void OnUpdateFailed(const std::string& message);
    /// The server is asked for its version.
    void StartVersionCheck();
    // The first copy of the game's files
    void StartExtractResource();
    void ExtractResource(float percent);
    // The download of an app package
    void StartDownAPK();
    void DownLoadAPK(float loadedKB, float totalKB, double speedKBps);

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    struct Parts;
    /// One of the two texts that the user agrees to.
    struct Document {
        const char *title, *resource, *problem;
        std::string text = {};
    };

    void Accept();
    void Leave();
    void OpenDocument(size_t index);
    engine::Routine ReadDocument(size_t index);
    void ShowDocument(const Document& document);
    void SelectLanguage(size_t index);
    void ConfirmLanguage();

    void PlayGCVideo();
    void ShowLoading(bool isShown);
    void ShowFilm(bool isFilm);

    void Raise(LoadStage stage, float percent, const char* below, const char* full);
    void MoveBar();
    void EnterStage(LoadStage stage);
    std::string DownloadLine() const;
    static std::string SpeedText(double speedKBps);

    static inline LoadResource* instance = nullptr;

    std::shared_ptr<Parts> parts;
    std::array<Document, 2> documents{
        {{"TermsOfService", "Terms", "Read Agreement Error"}, {"PrivacyPolicy", "Privacy", "Read Privacy Error"}}};
    bool logoStarted = false, bootVideoStarted = false;
    size_t selectedLanguage = 0;

    LoadStage currentStage = LoadStage::None;
    std::array<float, 3> stagePercent{};
    std::array<bool, 3> stageSkipped{};
    float targetPercent = 0;
    LoadTiming progressTiming;
    float totalKB = 0;
    double speedKBps = 0;
    float lineAge = 0; ///< seconds since the download's line was written
    int apkTextCall = 0;
    std::string apkSpeed;
    float extractPercent = 0;
};

} // namespace drevan
