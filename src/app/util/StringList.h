#pragma once

#include "math/RecyclePool.h"

#include <string>
#include <vector>

namespace drevan {

/// A list of texts for a RecyclePool.
class StringList : public IsDirtyClass {
public:
    void Reset() override
    {
        IsDirtyClass::Reset();
        list.clear();
    }

    std::vector<std::string> list;
};

} // namespace drevan
