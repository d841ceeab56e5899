#include "app/BattleScene.h"

#include "app/MainManager.h"
#include "app/MatchDataManager.h"
#include "app/Util.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "match/MatchContent.h"

#include <utility>

namespace drevan {

engine::Routine BattleScene::Load()
{
    MatchSetting& setting = MatchSetting::Instance();
    setting.SetMatchTag(MatchTag::Gameing);
    Util::CallMethod("Game", "InitMatchTeamData");
    co_await engine::NextFrame(); // so that the window shows something before the long part
    auto& manager = *MatchDataManager();
    const MatchContent* content = manager.Content();
    if (!content || !manager.MatchData()) {
        engine::Log::Error("There is nothing to play a match with");
        GetEngine().Quit();
        co_return;
    }
    for (const int32_t side : {0, 1})
        if (const int32_t shirt = setting.GetTeamShirtID(side)) manager.GetTeamData(side)->SetTeamShirtData(shirt);

    launch = &Object().AddComponent<Launch>();
    launch->InitGame({*manager.MatchData(), content->animations, content->rig}, options);
    co_await engine::NextFrame();
    Util::CallMethod("Game", "EnterSceneBattle");
}

void BattleScene::OnFrame()
{
    if (!launch || !launch->IsOver() || std::exchange(hasEnded, true)) return;
    if (const auto& tell = MainManager::Instance()->whenMatchIsOver) tell();
}

} // namespace drevan
