/*
 * Keeps numbered callbacks behind a mutex and runs them when the component is disabled.
 */
#include "tutorial/DisableNotifier.h"

namespace drevan {

int32_t DisableNotifier::Subscribe(std::function<void()> callback)
{
    const std::lock_guard lock(mutex);
    subscribers.emplace_back(++lastNumber, std::move(callback));
    return lastNumber;
}

void DisableNotifier::Unsubscribe(int32_t number)
{
    const std::lock_guard lock(mutex);
    std::erase_if(subscribers, [&](const auto& subscriber) { return subscriber.first == number; });
}

void DisableNotifier::OnDisable()
{
    // Subscribers may subscribe and unsubscribe while they are being notified.
    const auto current = [this] {
        const std::lock_guard lock(mutex);
        return subscribers;
    }();
    // The lock is already released here, because a callback that subscribes would otherwise wait
    // for it forever. Changes made meanwhile don't affect this round.
    for (const auto& [number, callback] : current)
        callback();
}

} // namespace drevan
