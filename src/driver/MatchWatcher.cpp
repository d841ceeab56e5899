#include "driver/MatchWatcher.h"

#include "driver/Launch.h"

#include <algorithm>

namespace drevan {

MatchWatcher::MatchWatcher(Launch& launch) : launch(&launch) {}

MatchWatcher::~MatchWatcher()
{
    if (launch) std::ranges::replace(launch->watchers, this, nullptr);
}

void MatchWatcher::Watch() { launch->Add(*this); }

} // namespace drevan
