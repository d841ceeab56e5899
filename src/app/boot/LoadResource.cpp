/*
 * Runs the boot screen: consent, language choice, logo, film and loading bar. Other code reports
 * progress by stage; OnFrame calls MoveBar, which moves the bar and changes stages, so reports and
 * display are decoupled. Public flags such as acceptAgreement and InitResFinished tell the
 * start-up how far the screen has come. All widgets are reached through Parts, which OnCreate must
 * build before any other method is used.
 */
#include "app/boot/LoadResource.h"

#include "app/account/GameSDKManager.h"
#include "app/boot/LoadTipsView.h"
#include "app/MainManager.h"
#include "app/SystemLanguage.h"
#include "data/AppConst.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include "services/LoadingTexts.h"
#include "services/WebRequest.h"
#include "stage/Label.h"
#include "stage/motion/Animation.h"
#include "stage/motion/FilmPlayer.h"
#include "stage/screen/Button.h"
#include "stage/screen/Canvas.h"
#include "stage/screen/List.h"
#include "stage/screen/ScrollView.h"
#include "stage/screen/Slider.h"
#include "stage/screen/Widget.h"
#include "ui/Layout.h"

#include <algorithm>

namespace drevan {

using engine::SceneObject;
using stage::Button;
using stage::Label;
using stage::Widget;

namespace {

// The limit for a downloaded document, 4 * 1024 * 1024 = 4194304.
constexpr size_t kMaxDocument = 4 << 20; // bytes
constexpr float kLineTime = 2;           // seconds between updates of the download's text, so that it can be read
// The text is a key for LoadingTexts, the code is what gets stored as the chosen language. The
// order of the entries below has to match the toggles in Parts::languages.
struct Language {
    const char *text, *code;
};
constexpr std::array<Language, 2> kLanguages = {{{"English", "en"}, {"chinese", "zh-CN"}}};

std::string Text(const char* key) { return LoadingTexts::Get(key); }
std::string Setting(const char* name) { return AppConst::SettingKey(name); }

/// Replaces the text keys in a prefab with the texts themselves.
void Translate(const SceneObject& top)
{
    const auto translate = [](std::string& text) {
        // A text that isn't a known key stays as it is in the prefab.
        if (std::string known = LoadingTexts::Get(text); !known.empty()) text = std::move(known);
    };
    for (Label* label : top.GetComponentsBelow<Label>())
        translate(label->text);
    for (Button* button : top.GetComponentsBelow<Button>())
        translate(button->title);
}

} // namespace

// Looks up the widgets once and keeps references to them. The base class is constructed first, so
// its lookups already work in the initializers below.
struct LoadResource::Parts : Layout {
    explicit Parts(SceneObject& screen) : Layout(screen, "ui://Boot/LoadResource") {}
    Button& ButtonAt(const char* path) { return Get<Button>(path); }

    SceneObject &agreementRoot = GetObject("Agreement"), &agreementWait = GetObject("Agreement/Wait"),
                &consentWindow = GetObject("Agreement/Win_1"), &refuseWindow = GetObject("Agreement/Win_2"),
                &documentWindow = GetObject("Agreement/Win_3");
    Label& documentTitle = Get<Label>("Agreement/Win_3/Image/title");
    stage::ScrollView& documentScroll = Get<stage::ScrollView>("Agreement/Win_3/Image/Scroll View");
    stage::List& documentText = Get<stage::List>("Agreement/Win_3/Image/Scroll View/content");
    Label& documentSample = Get<Label>("Agreement/Win_3/Image/Sample"); ///< invisible; measures the height of each row

    SceneObject &logoGroup = GetObject("LogoGroup"), &loadingRoot = GetObject("LoadResource"),
                &videoRoot = GetObject("Video"), &man = GetObject("Video/Man"), &image = GetObject("Video/Image"),
                &video = GetObject("Video/Video"), &flagImage = GetObject("Flag"),
                &languageWindow = GetObject("TipsLanguage");
    stage::Animation& logo = Get<stage::Animation>("LogoGroup");
    stage::FilmPlayer& mediaPlayer = Get<stage::FilmPlayer>("Video/MediaPlayer");
    Label &stageCounterText = Get<Label>("LoadResource/DialogRoot/Symbol"),
          &statusText = Get<Label>("LoadResource/DialogRoot/DownLoadText"),
          &tipsText = Get<Label>("LoadResource/DialogRoot/TipsText");
    stage::Slider& progressBar = Get<stage::Slider>("LoadResource/DialogRoot/Slider");
    std::array<Button*, 2> languages = GetRow<Button, 2>("TipsLanguage/Win/GameObject/Toggle");
};

void LoadResource::OnCreate()
{
    instance = this;
    // The texts have to be loaded before Translate and Text can find anything.
    LoadingTexts::Init(CodeOf(DeviceLanguage()));
    parts = std::make_shared<Parts>(Object());
    Translate(parts->Object());
    // The consent window isn't in this list: it is hidden along with its parent agreementRoot, and
    // appears as soon as the parent does.
    for (SceneObject* hidden :
         {&parts->agreementRoot, &parts->agreementWait, &parts->refuseWindow, &parts->documentWindow, &parts->logoGroup,
          &parts->tipsText.Object(), &parts->languageWindow})
        hidden->SetActive(false);
    ShowLoading(false);
    parts->stageCounterText.text = "0/4";
    parts->statusText.text = Text("Initializing");
    parts->progressBar.Set(0);
}

void LoadResource::OnStart()
{
    const MainManager* root = MainManager::Instance();
    if (root && !root->firstTimeOpen) Hide(); // until an update shows it
}

// From now on TryCall does nothing instead of reaching a destroyed screen.
void LoadResource::OnDestroy() { instance = nullptr; }

void LoadResource::OnFrame()
{
    const engine::Input& input = GetEngine().input;
    // Usually the scripts handle these keys, but they may not be running yet.
    if (input.WasPressed("Escape") || input.WasPressed("Pad b")) TryCloseWindow();
    // Before ShowLogo the animation isn't playing either, hence logoStarted; resStarted keeps this
    // from running again in later frames.
    if (logoStarted && !parts->logo.IsPlaying() && !resStarted) StartInitRes();
    MoveBar();
    // Keeps the parts at the screen's edges clear of the notch.
    const float width = AppConst::IsNotchInScreen ? Object().GetComponent<stage::Canvas>()->Size().x : 0;
    // A scale of 1.25 on a canvas 2000 wide gives 500. Without a notch the width is 0.
    for (const SceneObject* part : {&parts->flagImage, &parts->loadingRoot})
        part->GetComponent<Widget>()->size.x = (AppConst::NotchScreenScaleX - 1) * width;
}

// Consent

void LoadResource::CheckPrivateShow()
{
    // The mere presence of the setting counts as consent, whatever its value, which is why Leave
    // deletes it.
    if (GetEngine().settings.Has(Setting("AgreeAgreement"))) {
        acceptAgreement = true;
        return;
    }
    parts->agreementRoot.SetActive(true);
    ShowLoading(true);
    ShowFilm(false);
    const auto wire = [&](const char* path, std::function<void()> action) {
        parts->ButtonAt(path).onClick = std::move(action);
    };
    // Win_1 asks for consent, Win_2 asks again after a refusal, and Win_3 shows a document. The
    // indexes 0 and 1 select the terms of service and the privacy policy in documents.
    wire("Agreement/Win_1/Image/Button1", [this] { Accept(); });
    wire("Agreement/Win_1/Image/Button2", [this] { parts->refuseWindow.SetActive(true); });
    wire("Agreement/Win_1/Image/Button3", [this] { OpenDocument(0); });
    wire("Agreement/Win_1/Image/Button4", [this] { OpenDocument(1); });
    wire("Agreement/Win_2/Image/Button1", [this] { Leave(); });
    wire("Agreement/Win_2/Image/Button2", [this] { parts->refuseWindow.SetActive(false); });
    wire("Agreement/Win_3/Image/Button1", [this] { parts->documentWindow.SetActive(false); });
}

void LoadResource::Accept()
{
    acceptAgreement = true;
    GetEngine().settings.SetInt(Setting("AgreeAgreement"), 1);
    GetEngine().settings.Save();
    // The parent agreementRoot stays active, so TryCloseWindow can still open the refusal window
    // while the game loads.
    parts->consentWindow.SetActive(false);
}

void LoadResource::Leave()
{
    GetEngine().settings.Delete(Setting("AgreeAgreement")); // the user may have agreed first, and refuse while loading
    GameSDKManager()->ExitGame();
}

// A document is read once and then kept. After a failure its text is still empty, so the next
// press tries again.
void LoadResource::OpenDocument(size_t index)
{
    if (documents[index].text.empty())
        StartRoutine(ReadDocument(index));
    else
        ShowDocument(documents[index]);
}

engine::Routine LoadResource::ReadDocument(size_t index)
{
    Document& document = documents[index];
    const std::string& address = AppConst::UserAgreementUrl[index];
    WebText answer;
    if (address.empty()) { // the document is packaged with the program
        const engine::Resources& resources = GetEngine().resources;
        const std::string name = document.resource + std::string(".");
        // Falls back to the English document if there is none in the chosen language, and to an
        // empty text if that is missing, too.
        answer.text = resources.Find(name + ChosenLanguage()).value_or(resources.Find(name + "en").value_or(""));
    } else {
        parts->agreementWait.SetActive(true);
        co_await FetchText(address, kMaxDocument, answer);
        parts->agreementWait.SetActive(false);
    }
    // An empty text stands for failure in both cases, the packaged document and the downloaded
    // one.
    if (answer.text.empty()) {
        engine::Log::Error("{}: {}", document.problem, answer.problem);
        LoadTipsView::TryShow("Tips1", {});
        co_return;
    }
    document.text = std::move(answer.text);
    ShowDocument(document);
}

/// Shows a document in its window. A row between "[b]" and "[/b]" becomes a heading; elsewhere the tags are dropped.
void LoadResource::ShowDocument(const Document& document)
{
    std::vector<std::string> rows;
    engine::TextFields lines(document.text, '\n');
    // Drops the carriage return that remains when the document has Windows line ends.
    for (std::string_view line; lines.Next(line);)
        rows.emplace_back(line.ends_with('\r') ? line.substr(0, line.size() - 1) : line);

    stage::List& list = parts->documentText;
    // The rows are captured by value because the list calls back after this method has returned.
    const auto fill = [rows](int index, Label& label) {
        std::string text = rows[size_t(index)];
        // The font is set for plain rows, too: the sample label measures one row after another and
        // would otherwise stay bold after a heading.
        label.font = text.starts_with("[b]") && text.ends_with("[/b]") ? "Bold" : "";
        for (const std::string_view mark : {"[b]", "[/b]"})
            for (size_t at = 0; (at = text.find(mark, at)) != text.npos;)
                text.erase(at, mark.size());
        label.text = text;
    };
    list.count = int(rows.size());
    list.onShow = [fill](int index, SceneObject& row) { fill(index, *row.GetComponent<Label>()); };
    list.onMeasure = [fill, this](int index) {
        Label& sample = parts->documentSample;
        fill(index, sample);
        // With a font size of 30, an empty row is 18 high.
        return std::max(sample.TextSize().y, sample.size * 0.6f); // empty rows separate sections
    };
    list.Refresh();
    parts->documentTitle.text = Text(document.title);
    // Otherwise the second document would open where the user had scrolled to in the first.
    parts->documentScroll.position = 0;
    parts->documentWindow.SetActive(true);
}

int LoadResource::TryCloseWindow()
{
    // The document comes first, so that one press closes just one window.
    for (SceneObject* window : {&parts->documentWindow, &parts->refuseWindow}) {
        if (!window->IsActive()) continue;
        window->SetActive(false);
        return 1;
    }
    if (!parts->agreementRoot.IsActive()) return -1;
    // On the consent window, the back key opens the refusal window, and the next press closes it
    // again.
    parts->refuseWindow.SetActive(true);
    return 1;
}

// Language

void LoadResource::ShowLanguageWindow()
{
    for (size_t i = 0; i < kLanguages.size(); ++i) {
        Button& toggle = *parts->languages[i];
        toggle.title = Text(kLanguages[i].text);
        // The new state is ignored: pressing the chosen toggle again selects it again, so one of
        // them stays on.
        toggle.onSwitch = [this, i](bool) { SelectLanguage(i); };
    }
    parts->ButtonAt("TipsLanguage/Win/Btn_1").onClick = [this] { ConfirmLanguage(); };
    SelectLanguage(selectedLanguage);
    parts->languageWindow.SetActive(true);
}

// Changes the display and the index; the language itself takes effect in ConfirmLanguage.
void LoadResource::SelectLanguage(size_t index)
{
    selectedLanguage = index;
    for (size_t i = 0; i < kLanguages.size(); ++i) {
        parts->languages[i]->isOn = i == index;
        // The tick is optional in the prefab.
        if (SceneObject* tick = parts->languages[i]->Object().Find("Tick")) tick->SetActive(i == index);
    }
}

void LoadResource::ConfirmLanguage()
{
    AppConst::systemLanguage = kLanguages[selectedLanguage].code;
    GetEngine().settings.SetString(Setting("SystemLanguage"), AppConst::systemLanguage);
    GetEngine().settings.Save();
    parts->languageWindow.SetActive(false);
}

// Logo, film and picture

void LoadResource::ShowLogo()
{
    ShowLoading(false);
    parts->logoGroup.SetActive(true);
    if (GetEngine().settings.Has(Setting("PlayVideo"))) parts->logo.speed = 2; // the user has seen it before
    parts->logo.Play();
    // From here on, OnFrame waits for the end of the animation.
    logoStarted = true;
}

void LoadResource::StartInitRes()
{
    ShowLoading(true);
    resStarted = true;
    if (GetEngine().settings.Has(Setting("PlayVideo")))
        ShowFilm(false);
    else if (!std::exchange(bootVideoStarted, true))
        PlayGCVideo();
    parts->logoGroup.SetActive(false);
}

void LoadResource::PlayGCVideo()
{
    AppConst::GCVideoName = "LoadVideo_cn.mp4"; // for all languages
    parts->mediaPlayer.films = {Util::AppContentPath() + "Video/" + AppConst::GCVideoName};
    // The player's object is activated here, before it is told to play.
    ShowFilm(true);
    parts->mediaPlayer.Play();
}

/// Shows or hides the loading bar and the film or picture behind it.
void LoadResource::ShowLoading(bool isShown)
{
    parts->loadingRoot.SetActive(isShown);
    parts->videoRoot.SetActive(isShown);
    // The flag lies outside videoRoot and has to be hidden separately. Showing it again is up to
    // ShowFilm, as it belongs to the picture.
    if (!isShown) parts->flagImage.SetActive(false);
}

// The picture's parts and the film's parts are switched in opposite directions, so one set
// replaces the other.
void LoadResource::ShowFilm(bool isFilm)
{
    for (SceneObject* part : {&parts->flagImage, &parts->man, &parts->image})
        part->SetActive(!isFilm);
    for (SceneObject* part : {&parts->video, &parts->mediaPlayer.Object()})
        part->SetActive(isFilm);
}

void LoadResource::Show(bool visible)
{
    if (Object().IsActiveSelf() != visible) Object().SetActive(visible);
}

// Progress

void LoadResource::UpdateStage(LoadStage stage, float percent, const char* counter, const char* counterWhenDone)
{
    // The bar uses the highest value so far, whereas the counter follows the value just reported.
    SetResLoadPercent(stage, percent);
    parts->stageCounterText.text = percent >= 100 ? counterWhenDone : counter;
}

// LoadStage::None isn't allowed here or in SetLoadStageSkip: its index 3 is beyond the arrays'
// three elements.
void LoadResource::SetResLoadPercent(LoadStage stage, float percent)
{
    float& best = stagePercent[size_t(stage)];
    best = std::max(best, percent);
}

void LoadResource::SetLoadStageSkip(LoadStage stage) { stageSkipped[size_t(stage)] = true; }
// The counter starts at "1/4" because copying the packaged files counts as the first step; see
// ExtractResource.
void LoadResource::OnUpdateResourcesInfo(float percent) { UpdateStage(LoadStage::CheckVersion, percent, "1/4", "2/4"); }
void LoadResource::InitResProgress(float percent) { UpdateStage(LoadStage::Init, percent, "3/4", "4/4"); }

void LoadResource::UpdateResource(float loadedKB, float newTotalKB, double newSpeed)
{
    totalKB = newTotalKB;
    speedKBps = newSpeed;
    // 512 of 2048 KB are 25 percent. The comparison also covers a total of 0, which must not be
    // divided by.
    UpdateStage(LoadStage::Download, loadedKB >= totalKB ? 100 : loadedKB * 100 / totalKB, "2/4", "3/4");
}

void LoadResource::OnUpdateFailed(const std::string& message)
{
    parts->statusText.text = Text("FailedToCheck") + " " + message;
}

void LoadResource::StartVersionCheck() { parts->statusText.text = Text("CheckAutomaticVersion"); }

/// Moves the loading bar, and enters the next stage once the current one is complete.
void LoadResource::MoveBar()
{
    const auto percentOf = [&](LoadStage stage) { return stagePercent[size_t(stage)]; };
    const auto isSkipped = [&](LoadStage stage) { return stageSkipped[size_t(stage)]; };
    // Enters the given stage once it has begun, or goes on to Init if the stage is skipped.
    const auto enterNext = [&](LoadStage next) {
        if (isSkipped(next))
            EnterStage(LoadStage::Init);
        else if (percentOf(next) > 0)
            EnterStage(next);
    };
    // No stage has begun yet. If the version check is already marked as skipped, this goes
    // straight to Init and passes over the download.
    if (currentStage == LoadStage::None) return enterNext(LoadStage::CheckVersion);

    // A stage that is skipped while it is current counts as complete.
    targetPercent = isSkipped(currentStage) ? 100 : percentOf(currentStage);
    stage::Slider& bar = parts->progressBar;
    lineAge += float(GetEngine().clock.UnscaledFrameTime());
    if (currentStage == LoadStage::Download && lineAge >= kLineTime) {
        parts->statusText.text = DownloadLine();
        lineAge = 0;
    }
    Util::SetProgressValue(bar, progressTiming, targetPercent);
    if (currentStage == LoadStage::Init) {
        Util::SetProgressText(parts->statusText, int(currentStage), bar.value);
        // The last stage ends when both the work and the visible bar are nearly done, so the user
        // sees it fill up. The bar's value runs to 1, the target to 100.
        if (bar.value < 0.99f || targetPercent < 99) return;
        InitResFinished = true;
        bar.Set(1);
    } else if (targetPercent >= 100) {
        // Earlier stages don't wait for the bar to catch up. It stays full until the next stage
        // has begun, and EnterStage then empties it.
        bar.Set(1);
        if (currentStage == LoadStage::CheckVersion)
            enterNext(LoadStage::Download);
        else
            EnterStage(LoadStage::Init);
    }
}

void LoadResource::EnterStage(LoadStage stage)
{
    constexpr float kCatchUpTime = 7; // seconds
    currentStage = stage;
    parts->progressBar.Set(0);
    progressTiming = {.catchUpTime = kCatchUpTime, .startTime = GetEngine().clock.Now()};
    targetPercent = 0;
    // Makes the download's text due at once, rather than after the first two seconds.
    lineAge = kLineTime;
    parts->statusText.text = stage == LoadStage::CheckVersion ? Text("CheckAutomaticVersion")
                             : stage == LoadStage::Download   ? Text("Download1") + Text("Download2") + Text("Speed2")
                                                              : Text("PreMatchWarmup");
}

// Takes KB per second: 1536 is shown as 1.50 in the larger unit, while exactly 1024 still appears
// in the smaller one.
std::string LoadResource::SpeedText(double speed)
{
    return speed > 1024 ? fmt::format("{:.2f}{}", speed / 1024, Text("DownloadSpeedUnit3"))
                        : fmt::format("{:.2f}{}", speed, Text("DownloadSpeedUnit4"));
}

std::string LoadResource::DownloadLine() const
{
    // Derived from the percentage that the bar aims at, so text and bar agree: 50 percent of
    // 204800 KB are 100 MB.
    const float loadedMB = targetPercent * totalKB / 102400; // 100 percent of 1024 KB
    const std::string unit = Text("DownloadSpeedUnit1");
    return fmt::format("{}{}{:.2f}{}/{:.2f}{}， {}{}", Text("LatestVersion"), Text("Download3"), loadedMB, unit,
                       totalKB / 1024, unit, Text("Speed1"), SpeedText(speedKBps));
}

void LoadResource::StartExtractResource()
{
    // The flag is true by default so that a start without copying needn't wait. Resetting the
    // percentage lets ExtractResource accept low values again.
    ExtractResourceFinish = false;
    extractPercent = 0;
    parts->statusText.text = Text("GameFirstLoad");
    parts->progressBar.Set(0);
    parts->tipsText.text = LoadingTexts::ExtractionTips().front();
    parts->tipsText.Object().SetActive(true);
}

void LoadResource::ExtractResource(float percent)
{
    // Repeated or lower values change neither the bar nor the tip.
    if (percent > extractPercent) {
        const std::vector<std::string>& tips = LoadingTexts::ExtractionTips();
        extractPercent = percent;
        parts->progressBar.Set(percent / 100);
        // 40 percent selects index 3. The remainder wraps around when there are fewer tips than
        // steps; the list must not be empty.
        parts->tipsText.text = tips[size_t(percent / 13) % tips.size()]; // a new one every 13 percent
    }
    // Checks the bar rather than the argument, and releases the start-up that waits for
    // ExtractResourceFinish.
    if (parts->progressBar.value <= 0.99f) return;
    parts->progressBar.Set(1);
    ExtractResourceFinish = true;
    parts->tipsText.Object().SetActive(false);
    parts->stageCounterText.text = "1/4";
}

void LoadResource::StartDownAPK()
{
    parts->statusText.text = Text("LatestVersion") + Text("DownloadingAPK") + Text("Speed2");
    parts->progressBar.Set(0);
}

void LoadResource::DownLoadAPK(float loadedKB, float wholeKB, double speed)
{
    // The comparison avoids a division by 0 while the size is still unknown, and keeps the bar
    // from exceeding 1.
    parts->progressBar.Set(loadedKB >= wholeKB ? 1 : loadedKB / wholeKB);
    // The speed is renewed at the first call, the 31st, the 61st and so on; the amounts change
    // with every call.
    if (apkTextCall++ % 30 == 0) apkSpeed = SpeedText(speed); // updated rarely enough to be readable
    parts->statusText.text =
        fmt::format("{}{:.2f}{}/{:.2f}{}{}{}", Text("LatestVersionAPK"), loadedKB / 1024, Text("DownloadSpeedUnit1"),
                    wholeKB / 1024, Text("DownloadSpeedUnit2"), Text("Speed1"), apkSpeed);
}

} // namespace drevan
