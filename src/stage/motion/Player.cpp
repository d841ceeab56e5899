/*
 * Keeps enabled players in a list that OnPlay walks, where an exception from one is logged and
 * doesn't stop the others.
 */
#include "stage/motion/Player.h"

#include "engine/Engine.h"
#include "engine/Log.h"

#include <algorithm>

namespace drevan::stage {

void Player::OnEnable() { GetEngine().Get<Players>().all.push_back(this); }
// Leaves null in its place, because erasing could shift the list while OnPlay walks it.
void Player::OnDisable() { std::ranges::replace(GetEngine().Get<Players>().all, this, nullptr); }

void Players::OnPlay()
{
    for (size_t i = 0; i < all.size(); ++i) { // players may add others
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
