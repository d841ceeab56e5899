#pragma once

#include "engine/Component.h"

#include <functional>
#include <mutex>
#include <utility>
#include <vector>

namespace drevan {

/// Notifies its subscribers when its object is deactivated.
class DisableNotifier : public engine::Component {
public:
    /// Returns the number with which to unsubscribe. Both functions may be called from any thread.
    int32_t Subscribe(std::function<void()> callback);
    void Unsubscribe(int32_t number);

protected:
    void OnDisable() override;

private:
    std::mutex mutex; ///< guards the members below
    std::vector<std::pair<int32_t, std::function<void()>>> subscribers;
    int32_t lastNumber = 0;
};

} // namespace drevan
