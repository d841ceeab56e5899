/*
 * Adds a watcher to its Launch, connects message handlers to the Launch's mailbox, and undoes the
 * first on destruction.
 */
#include "driver/MatchWatcher.h"

#include "driver/Launch.h"

#include <algorithm>

namespace drevan {

MatchWatcher::MatchWatcher(Launch& launch) : launch(&launch) {}

MatchWatcher::~MatchWatcher()
{
    // Nulling the slot instead of erasing it leaves the other watchers' positions unchanged.
    if (launch) std::ranges::replace(launch->watchers, this, nullptr);
}

void MatchWatcher::Watch() { launch->Add(*this); }

void MatchWatcher::Listen(std::string message, std::function<void(const std::any& body, Match&)> handle)
{
    launch->mailbox.Register(message);
    listeners.push_back({std::move(message), std::move(handle)});
}

} // namespace drevan
