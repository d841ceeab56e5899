#pragma once

#include "driver/InputRecord.h"

#include <memory>

namespace drevan {

/// Feeds the recorded inputs into a match, on the simulation thread.
class RecordPlayback {
public:
    /// The input device that gets the recorded inputs.
    static constexpr int32_t kDevice = 1;

    explicit RecordPlayback(std::shared_ptr<const InputRecord> record) : record(std::move(record)) {}

    /// Has to be called before each tick. After the last step, all buttons are released.
    void Play(Match& match);
    /// True once the last step has been played to its end.
    bool HasEnded(const Match& match) const;

private:
    const std::shared_ptr<const InputRecord> record;
    size_t next = 0;
    uint64_t nextTime = 0; ///< when the next step is due, in ms of SimTime
};

} // namespace drevan
