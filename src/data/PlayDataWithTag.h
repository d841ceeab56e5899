/*
 * Joins a PlayerData with a set of text tags, so that one Reset prepares both for reuse; adding a
 * tag twice stores it once.
 */
#pragma once

#include "data/PlayerData.h"

#include <set>

namespace drevan {

/// A pooled player record with tags.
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
