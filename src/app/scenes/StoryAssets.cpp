#include "app/scenes/StoryAssets.h"

#include "script/Value.h"
#include "services/ResourceManager.h"
#include "services/Util.h"

#include <algorithm>
#include <memory>
#include <utility>

namespace drevan {

engine::Routine StoryAssets::Load(ResourceManager& resources, int start, int end, std::function<void(float)> report)
{
    constexpr int kLast = 5; ///< percent reserved for the last report
    const std::vector<script::Value> answer = Util::CallMethod("Game", "GetStoryAssetList");
    storyAssetList = answer.empty() ? std::vector<std::string>() : answer[0].As<std::vector<std::string>>();
    const std::vector<std::string> names = storyAssetList; // a copy, as Unload may be called in the meantime
    const int each = names.empty() ? 0 : (end - start - kLast) / static_cast<int>(names.size());
    int progress = start;
    for (const std::string& name : names) {
        const auto isLoaded = std::make_shared<bool>(false); // the package may arrive after this routine was stopped
        resources.LoadAssetBundleASync(
            name, [isLoaded](float) { *isLoaded = true; }, true, true);
        while (!*isLoaded)
            co_await engine::EndOfFrame();
        progress = std::min(progress + each, end - kLast);
        report(float(progress));
    }
    co_await engine::EndOfFrame();
    report(float(end));
}

void StoryAssets::Unload(ResourceManager& resources)
{
    for (const std::string& name : std::exchange(storyAssetList, {}))
        resources.UnloadAssetBundle(name);
}

} // namespace drevan
