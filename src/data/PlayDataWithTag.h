#pragma once

#include "data/PlayerData.h"

#include <set>

namespace drevan {

/// A player from a pool, with marks on him.
class PlayDataWithTag : public IsDirtyClass {
public:
    PlayerData playerData;
    std::set<std::string> tag;

    void AddTag(const std::string& name) { tag.insert(name); }
    void RemoveTag(const std::string& name) { tag.erase(name); }
    void Reset() override
    {
        playerData.Reset();
        tag.clear();
        IsDirtyClass::Reset();
    }
};

} // namespace drevan
