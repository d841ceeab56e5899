/*
 * Keeps a list of the enabled clip players and calls them in every frame. Disabling one only nulls
 * its entry, so that the indices stay valid during the loop; OnPlay erases the nulls afterwards.
 */
#include "stage/motion/ClipPlayer.h"

#include "engine/Engine.h"
#include "engine/Log.h"

#include <algorithm>

namespace drevan::stage {

void ClipPlayer::OnEnable() { GetEngine().Get<ClipPlayers>().all.push_back(this); }
void ClipPlayer::OnDisable() { std::ranges::replace(GetEngine().Get<ClipPlayers>().all, this, nullptr); }

void ClipPlayers::OnPlay()
{
    for (size_t i = 0; i < all.size(); ++i) { // clip players may add others
        if (!all[i]) continue;
        try {
            all[i]->OnPlay();
        } catch (...) {
            engine::Log::Exception("Playing a clip");
        }
    }
    std::erase(all, nullptr);
}

} // namespace drevan::stage
