#pragma once

#include <algorithm>
#include <functional>
#include <limits>
#include <list>
#include <set>
#include <string>

namespace drevan {

/// The reasons why something is shown or blocked, oldest first. A closed reason is only removed once it is the oldest.
class Reasons {
public:
    struct Reason {
        std::string name;
        double until = std::numeric_limits<double>::infinity(); ///< the time at which the reason expires
        int block = 0;                                          ///< the `state` given to CmWaitView::AddShowBlock
    };

    void Add(Reason reason) { reasons.push_back(std::move(reason)); }
    /// Closes a reason. If it was added twice, it has to be closed twice. It may also be closed before it is added:
    /// that is remembered until an Update finds no reasons left.
    void Close(const std::string& name)
    {
        const auto given = std::ranges::count(reasons, name, &Reason::name);
        if (closed.count(name) < size_t(std::max<ptrdiff_t>(given, 1))) closed.insert(name);
    }
    /// Removes reasons that are closed or have expired. Calls `expired` for the latter.
    void Update(double now, const std::function<void(const Reason&)>& expired = {})
    {
        while (!reasons.empty()) {
            const Reason first = reasons.front();
            const auto mark = closed.find(first.name);
            const bool isClosed = mark != closed.end();
            if (!isClosed && first.until > now) return;
            reasons.pop_front();
            if (isClosed) closed.erase(mark);
            if (!isClosed && expired) expired(first);
        }
        closed.clear();
    }
    bool IsEmpty() const { return reasons.empty(); }
    const Reason& First() const { return reasons.front(); }

private:
    std::list<Reason> reasons;
    std::multiset<std::string> closed;
};

} // namespace drevan
