#pragma once

#include "engine/Component.h"
#include "engine/Vector3.h"

#include <algorithm>
#include <optional>

namespace drevan {

/// A part of the screen that comes in from the left, stays for a while and fades out.
class Notice : public engine::Component {
public:
    /// Again from the start if it is there already.
    void Show(double seconds);
    /// It fades now, if it hasn't begun to.
    void Hide() { left = std::min(left, 0.0); }

protected:
    void OnFrame() override;

private:
    void Place();

    static constexpr double kMove = 0.2; ///< seconds for either way

    std::optional<engine::Vector3> home; ///< where it belongs, once it has been shown
    double age = 0;                      ///< seconds since it came
    double left = 0;                     ///< until it fades
};

} // namespace drevan
