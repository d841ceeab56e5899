#pragma once

#include "driver/InputRecord.h"

#include <memory>

namespace drevan {

/// Gives a match the steps of a record, on the thread of its ticks.
class RecordPlayback {
public:
    /// The device of the one whose hands were recorded.
    static constexpr int32_t kDevice = 1;

    explicit RecordPlayback(std::shared_ptr<const InputRecord> record) : record(std::move(record)) {}

    /// To be called before each tick. After the last step nothing is pressed.
    void Play(Match& match);
    /// Whether the last step has been played to its end.
    bool HasEnded(const Match& match) const;

private:
    const std::shared_ptr<const InputRecord> record;
    size_t next = 0;
    uint64_t nextTime = 0; ///< in ms of SimTime
};

} // namespace drevan
