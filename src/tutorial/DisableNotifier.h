#pragma once

#include "engine/Component.h"

#include <functional>
#include <mutex>
#include <utility>
#include <vector>

namespace drevan {

/// Tells others when its object is switched off.
class DisableNotifier : public engine::Component {
public:
    /// From any thread, as the end of it. Gives the number by which it ends.
    int32_t Subscribe(std::function<void()> disabled);
    void Unsubscribe(int32_t number);

protected:
    void OnDisable() override;

private:
    std::mutex mutex; ///< for what follows
    std::vector<std::pair<int32_t, std::function<void()>>> subscribers;
    int32_t lastNumber = 0;
};

} // namespace drevan
