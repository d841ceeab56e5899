#pragma once

#include "app/Base.h"

namespace drevan {

/// Keeps the game's files up to date, and closes the scripts at the end.
class GameManager : public Manager {
protected:
    void OnDestroy() override;
};

} // namespace drevan
