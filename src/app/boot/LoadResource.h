#pragma once

#include "engine/Routine.h"
#include "services/Base.h"
#include "services/Util.h"

#include <array>
#include <memory>
#include <string>

namespace drevan {

/// The stages of the start-up in the order in which the boot screen shows them. Each fills the loading bar once.
enum class LoadStage { CheckVersion, Download, Init, None };

/// The boot screen: asks the user for consent and shows the progress of the start-up in front of a film or a picture.
class LoadResource : public Base {
public:
    /// The boot screen, or null if there is none, as when the program was started straight into a match.
    static LoadResource* Instance() { return instance; }
    /// Calls a method of the boot screen, if there is one.
    template <class... Parameters, class... Arguments>
    static void TryCall(void (LoadResource::*method)(Parameters...), Arguments&&... arguments)
    {
        if (instance) (instance->*method)(std::forward<Arguments>(arguments)...);
    }

    // Conditions that the start-up waits for
    bool acceptAgreement = false;
    bool acceptPermission = false;
    bool resStarted = false;           ///< the logo has been shown
    bool ExtractResourceFinish = true; ///< the loading bar has shown that all packaged files are copied
    bool InitResFinished = false;      ///< the loading bar has filled up for the last time

    // Windows
    /// Asks the user to accept the terms of service and the privacy policy, unless they have done so before.
    void CheckPrivateShow();
    /// Counts the phone's permissions as granted, without asking.
    void CheckPermissionShow() { acceptPermission = true; }
    void ShowLanguageWindow();
    /// Handles the back key: closes the topmost window, or lets the user refuse to consent. Returns 1 if there was a
    /// window, otherwise -1.
    int TryCloseWindow();

    /// Plays the animation of the logo. StartInitRes follows at its end.
    void ShowLogo();
    /// Shows the loading bar in front of a film or, once the user has seen the film, of a picture.
    void StartInitRes();
    void Show(bool visible);
    void Hide() { Show(false); }

    // Set the progress of a stage, in percent; values lower than before are ignored
    void SetResLoadPercent(LoadStage stage, float percent);
    void SetLoadStageSkip(LoadStage stage);
    void OnUpdateResourcesInfo(float percent);                            ///< of LoadStage::CheckVersion
    void UpdateResource(float loadedKB, float totalKB, double speedKBps); ///< of LoadStage::Download
    void InitResProgress(float percent);                                  ///< of LoadStage::Init
    void OnUpdateFailed(const std::string& message);
    /// Says that the game is checking for a new version.
    void StartVersionCheck();
    // Copying the packaged files
    void StartExtractResource();
    void ExtractResource(float percent);
    // Downloading a newer program
    void StartDownAPK();
    void DownLoadAPK(float loadedKB, float totalKB, double speedKBps);

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    struct Parts;
    /// One of the two documents that the user agrees to.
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

    void PlayGCVideo(); ///< plays the film behind the loading bar
    void ShowLoading(bool isShown);
    void ShowFilm(bool isFilm);

    /// Updates the progress of a stage, and the text that counts the completed stages, such as "2/4".
    void UpdateStage(LoadStage stage, float percent, const char* counter, const char* counterWhenDone);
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
    float lineAge = 0;   ///< seconds since the download's text was updated
    int apkTextCall = 0; ///< number of calls of DownLoadAPK
    std::string apkSpeed;
    float extractPercent = 0;
};

} // namespace drevan
