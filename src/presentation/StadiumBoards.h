#pragma once

#include "engine/Handle.h"
#include "engine/Routine.h"
#include "engine/Vector2.h"
#include "stage/MeshRenderer.h"

#include <array>

namespace drevan {

/// A banner whose picture has four parts, one below the other. Each stays for a while, then the next one rolls in.
class BannerControl : public engine::Component {
public:
    float stayTime = 10;  ///< in seconds
    float waitPeriod = 0; ///< seconds before it begins

    static void Describe(auto& fields)
    {
        fields.Field("stayTime", &BannerControl::stayTime).Field("waitPeriod", &BannerControl::waitPeriod);
    }

protected:
    void OnStart() override;

private:
    engine::Routine Run();
};

/// The advertising boards at the four sides of the pitch, called "ad1_1" to "ad1_4" below this object. They change
/// their advertisements at the same time.
class BillBoardMgr : public engine::Component {
public:
    static void Describe(auto&) {}

protected:
    void OnStart() override;

private:
    engine::Routine Run();
    void Show(float offset);

    std::array<engine::Handle<stage::MeshRenderer>, 4> boards;
};

} // namespace drevan
