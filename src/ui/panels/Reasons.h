#pragma once

#include <algorithm>
#include <functional>
#include <limits>
#include <list>
#include <set>
#include <string>

namespace drevan {

/// Why something lasts, the oldest reason first. One that is closed goes as soon as it is the oldest.
class Reasons {
public:
    struct Reason {
        std::string name;
        double until = std::numeric_limits<double>::infinity(); ///< it goes by itself then
        int block = 0;                                          ///< what it does to the screen
    };

    void Add(Reason reason) { reasons.push_back(std::move(reason)); }
    /// It may also come later. Who gave it twice closes it twice.
    void Close(const std::string& name)
    {
        const auto given = std::ranges::count(reasons, name, &Reason::name);
        if (closed.count(name) < size_t(std::max<ptrdiff_t>(given, 1))) closed.insert(name);
    }
    /// Lets go of all that are over. `expired` hears of those that went by themselves.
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
