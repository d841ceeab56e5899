/*
 * Paints the kits of both sides into PNG files in a cache folder and loads them as textures that
 * are fetched by file name. Prepare starts a routine that lists and paints, waits until it reports
 * its end, and then reads the files back, so a texture exists only if its file could be read. The
 * parallel lists ShirtPath and ShirtName carry the result from the listing to the purge and the
 * reading. The instance sits in the scene under a fixed name, by which Find and Drop reach it.
 */
#include "presentation/CombineShirtAndLogo.h"

#include "data/MatchSetting.h"
#include "data/TeamData.h"
#include "engine/Engine.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include "presentation/PlayerModelManager.h"
#include "services/MatchDataManager.h"
#include "services/Util.h"
#include "stage/Lettering.h"

#include <algorithm>
#include <filesystem>
#include <fmt/format.h>

namespace drevan {

namespace fs = std::filesystem;
using engine::Picture;
using engine::SceneObject;
using stage::Texture;

namespace {

constexpr const char* kObject = "CombineShirtAndLogo";

std::string CacheRoot() { return Util::DataPath() + "combinebuffer/"; }

/// True if a file can have that name. Kits and numbers of a rival come from elsewhere, so they may contain anything.
bool IsFileName(const std::string& name)
{
    constexpr size_t kLongest = 100;
    // The cast matters where char is signed: the bytes of a Chinese character would be negative
    // there and count as control characters.
    const auto isBad = [](char c) { return static_cast<unsigned char>(c) < ' ' || c == 127 || c == '/' || c == '\\'; };
    return name.size() <= kLongest && name.find("..") == std::string::npos && std::ranges::none_of(name, isBad);
}

/// Deletes all painted kits if the package with the kits has changed since.
void ForgetOldKits()
{
    // With an error code these calls don't throw. If the package can't be read, size and time take
    // fixed error values, and the comparison below still works.
    std::error_code error;
    const std::string package = Util::DataPath() + engine::AssetPackage::FileName(
                                                       engine::ToLower(PlayerModelManager::TeamLogoAndShirtMatchPath));
    const auto time = fs::last_write_time(package, error).time_since_epoch().count();
    const std::string state = fmt::format("{} {}", fs::file_size(package, error), time), file = CacheRoot() + "kits";
    if (engine::ReadFile(file) == state) return;
    // The note about the package lies inside this folder and is deleted with it, so it has to be
    // written afterwards.
    fs::remove_all(CacheRoot(), error);
    engine::WriteFile(file, state);
}

/// Deletes all files of a folder except those named.
void Purge(const std::string& folder, const std::vector<std::string>& names)
{
    // If the folder doesn't exist yet, the iterator is at its end from the start and nothing
    // happens.
    std::error_code error;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder, error))
        if (!std::ranges::count(names, entry.path().filename().string())) fs::remove(entry.path(), error);
}

} // namespace

engine::Routine CombineShirtAndLogo::Prepare(engine::Scene& scene, int32_t mySide)
{
    const auto* models = scene.GetEngine().facade->GetManager<drevan::PlayerModelManager>("PlayerModelManager");
    // Leaving here puts no object into the scene, so Find then returns empty assets.
    if (!MatchSetting::Instance().UesShirtCombine || !models || !models->MatchPackage()) co_return;
    auto& shirts = scene.Create(kObject).AddComponent<CombineShirtAndLogo>();
    shirts.Do(mySide);
    co_await engine::Until([&] { return shirts.Finished(); });
    shirts.ReadShirts();
}

void CombineShirtAndLogo::Drop(engine::Scene& scene)
{
    if (SceneObject* shirts = scene.Find(kObject)) shirts->Destroy();
}

engine::Asset<Texture> CombineShirtAndLogo::Find(const engine::Scene& scene, const std::string& name)
{
    const SceneObject* object = scene.Find(kObject);
    const auto* shirts = object ? object->GetComponent<CombineShirtAndLogo>() : nullptr;
    if (!shirts) return {};
    const auto found = shirts->shirtTexture.find(name);
    return found == shirts->shirtTexture.end() ? engine::Asset<Texture>() : found->second;
}

void CombineShirtAndLogo::Do(int32_t mySide)
{
    // Both resets come before the routine starts: Prepare waits for `finished`, and the routine
    // appends to the lists.
    finished = false;
    Clear();
    StartRoutine(CombineTeams(mySide));
}

engine::Routine CombineShirtAndLogo::CombineTeams(int32_t mySide)
{
    ForgetOldKits();
    for (const int32_t side : {0, 1}) {
        const auto team = MatchDataManager()->GetTeamData(side);
        if (!team) continue;
        // The folder depends on whose side it is, not on its number: with mySide 1, side 0 goes to
        // "oppo/" and side 1 to "my/".
        const std::string folder = CacheRoot() + (side == mySide ? "my/" : "oppo/");
        const std::vector<Shirt> missing = ListMissing(*team, folder);
        // ShirtName already holds this side's names, including those still to be painted. If
        // nothing is missing, older files stay.
        if (!missing.empty()) Purge(folder, ShirtName);
        for (const Shirt& shirt : missing) {
            CombinePlayerShirt(shirt);
            co_await engine::NextFrame();
        }
    }
    // Also reached if a team is absent or a kit couldn't be painted, so that Prepare doesn't wait
    // forever. ReadShirts skips files that don't exist.
    finished = true;
}

std::vector<CombineShirtAndLogo::Shirt> CombineShirtAndLogo::ListMissing(const TeamData& team,
                                                                         const std::string& folder)
{
    std::vector<Shirt> missing;
    for (int32_t i = 0; i < team.GetPlayerNum(); ++i) {
        const auto& slot = team.GetFormationEntry(i);
        const bool isKeeper = slot && slot->roleDefine == PlayerRoleDefine::GK;
        const std::string& number = team.GetPlayerData(i)->Number;
        const std::string name = Util::GetCombineShirtName(team, number, isKeeper), path = folder + name;
        // Skipped before either list grows, so the two keep the same length and order.
        if (!IsFileName(name)) {
            engine::Log::Error("The kit of player {} has a name that no file can have",
                               team.GetPlayerData(i)->DatabaseID);
            continue;
        }
        // Checked before the path is added. If two players share a path, both are listed, but only
        // the first can cause the kit to be painted.
        const bool isListed = std::ranges::count(ShirtPath, path) > 0;
        ShirtName.push_back(name);
        ShirtPath.push_back(path);
        std::error_code error;
        if (!isListed && !fs::exists(path, error)) missing.push_back({TeamKit::Of(team, isKeeper), number, path});
    }
    return missing;
}

void CombineShirtAndLogo::CombinePlayerShirt(const Shirt& shirt) const
{
    const auto kit = LoadKit(GetEngine(), "Low_n", shirt.kit.shirt);
    if (!kit) return;
    const ShirtMarks marks = ShirtMarks::Of(GetEngine(), shirt.kit, shirt.number);
    // Without a crest no file is written, so the kit still counts as missing the next time.
    if (!marks.crest) return;
    Picture picture = kit->Pixels();
    BakeShirt(picture, marks, GetEngine().Get<stage::Lettering>());
    std::error_code error;
    fs::create_directories(fs::path(shirt.path).parent_path(), error);
    const std::string part = shirt.path + ".part"; // renamed when complete, so that no partial file is ever read
    if (picture.SavePng(part)) fs::rename(part, shirt.path, error);
}

void CombineShirtAndLogo::ReadShirts()
{
    for (size_t i = 0; i < ShirtPath.size(); ++i) {
        const auto bytes = engine::ReadFile(ShirtPath[i]);
        // Both sides may use the same name in different folders; the first one listed that loads
        // is kept.
        if (!bytes || shirtTexture.contains(ShirtName[i])) continue;
        auto picture = Picture::FromPng(*bytes, "读取球衣错误 " + ShirtPath[i]);
        std::error_code error;
        // A picture that can't be decoded or isn't square is deleted, so that the next listing
        // finds it missing and has it painted again.
        if (picture && picture->Width() == picture->Height())
            shirtTexture[ShirtName[i]] = engine::Asset<Texture>::Make(std::move(*picture));
        else
            fs::remove(ShirtPath[i], error);
    }
}

void CombineShirtAndLogo::Clear()
{
    // The lists are emptied together because ReadShirts uses one index for both. The files stay on
    // disk.
    ShirtPath.clear();
    ShirtName.clear();
    shirtTexture.clear();
}

} // namespace drevan
