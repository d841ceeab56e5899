#pragma once

#include "ui/Base.h"

namespace drevan {

/// Lets the scripts take their leave when the application ends, then closes them.
class GameManager : public Manager {
protected:
    void OnDestroy() override;
};

} // namespace drevan
