#pragma once

#include "animation/AnimationDatabase.h"
#include "animation/HumanoidRig.h"
#include "engine/Component.h"
#include "presentation/SHumanoidInfo.h"

#include <optional>

namespace drevan {

/// Plays one clip of the match's animation database in a loop. The database also contains mirrored clips and
/// transitions, which are computed when it is loaded and can't be viewed as files.
class AnimatorStart : public engine::Component {
public:
    int32_t number = 914; ///< index of the clip in the database

    static void Describe(auto& fields) { fields.Field("number", &AnimatorStart::number); }

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    std::optional<HumanoidRig> rig;
    AnimationDatabase database;
    const HumanoidAnimation* animation = nullptr;
    SHumanoidInfo* hi = nullptr; ///< the model that plays the clip
    int32_t frame = 0;
};

} // namespace drevan
