#pragma once

#include "engine/Component.h"
#include "engine/Vector3.h"

#include <algorithm>
#include <optional>

namespace drevan {

/// A part of the screen that slides in from the left, stays for a while and fades out.
class Notice : public engine::Component {
public:
    /// Shows the notice for the given time; restarts the notice if it is already visible.
    void Show(double seconds);
    /// Fades the notice out now, unless it is fading already.
    void Hide() { secondsLeft = std::min(secondsLeft, 0.0); }

protected:
    void OnFrame() override;

private:
    void Place();

    static constexpr double kMove = 0.2; ///< seconds to slide in, and to fade out

    std::optional<engine::Vector3> home; ///< final position; set by the first Show
    double age = 0;                      ///< seconds since Show
    double secondsLeft = 0;              ///< seconds until the notice fades
};

} // namespace drevan
