/*
 * Turns a match's situation and one side's input into bytes, and such bytes back into a situation
 * that a match can start from. Of takes the situation from a running match and Write stores it;
 * Read checks the bytes value by value, and Begin sets up the situation in a new match. The bytes
 * hold no field names and no step count, so Read and Write must agree on the order and width of
 * the values. Of and Begin leave the steps to their callers.
 */
#include "driver/InputRecord.h"

#include "engine/LittleEndian.h"
#include "engine/Log.h"
#include "match/Match.h"

namespace drevan {

namespace {

/// Reads the values of a record. The first one that is missing or out of range is logged and ends the reading.
class RecordReader {
public:
    RecordReader(std::string_view bytes, std::string_view name) : bytes(bytes), name(name) {}

    bool HasMore() const { return isGood && offset < bytes.size(); }
    bool IsGood() const { return isGood; }

    template <class T>
    T Read(const char* what, T min, T max)
    {
        T value{};
        // After the first fault, further reads return zero and leave the bytes alone, so
        // InputRecord::Read needs only one check at its end.
        if (!isGood) return value;
        // The subtraction can't wrap around, since offset only moves past bytes that this check
        // has found.
        if (bytes.size() - offset < sizeof value) {
            Report(fmt::format("the file ends before its {}", what));
            return value;
        }
        value = engine::ReadLittleEndian<T>(bytes.data() + offset);
        if (value < min || value > max) Report(fmt::format("invalid {}: {}", what, value));
        // Comes after the range check, so that the log names the byte where the invalid value
        // begins.
        offset += sizeof value;
        return value;
    }

private:
    void Report(const std::string& fault)
    {
        engine::Log::Error("{}, byte {}: {}", name, offset, fault);
        isGood = false;
    }

    const std::string_view bytes, name;
    size_t offset = 0;
    bool isGood = true;
};

// Limits of a valid record
constexpr int64_t kMaxCoordinate = 1000000; // in 0.1 mm
constexpr uint64_t kMaxTime = 3 * 3600000;  // in ms
constexpr int64_t kMaxDifficulty = 5 * SFix::kOne.rawValue;
constexpr int32_t kMaxStick = 10001; // a direction has length 10000, and rounding may add 1

} // namespace

std::optional<InputRecord> InputRecord::Read(std::string_view bytes, std::string_view name)
{
    RecordReader file(bytes, name);
    const auto place = [&](const char* what) { return file.Read<int64_t>(what, -kMaxCoordinate, kMaxCoordinate); };
    InputRecord record;
    record.seed = file.Read<uint32_t>("seed", 0, UINT32_MAX);
    record.difficulty = SFix::FromRaw(file.Read<int64_t>("difficulty", 0, kMaxDifficulty));
    record.ball.x = place("ball");
    record.ball.y = place("ball");
    record.side = file.Read<int32_t>("side", 0, 1);
    record.owner = file.Read<int32_t>("owner of the ball", INT32_MIN, INT32_MAX);
    record.time = file.Read<uint64_t>("time", 0, kMaxTime);
    if (record.time != 0) {
        record.restart =
            static_cast<SetPieceType>(file.Read<int32_t>("restart", 0, static_cast<int32_t>(SetPieceType::Penalty)));
        // Values in braces are evaluated from left to right, which keeps x, y and z in file order.
        for (IntVector3& position : record.places)
            position = {place("players"), place("players"), place("players")};
    }
    // Steps of 13 bytes run to the end of the file. With 20 bytes left, one step is read, then the
    // buttons of a second; its stick finds only 3 bytes, and the whole record is rejected.
    while (file.HasMore()) {
        InputFrame& step = record.steps.emplace_back();
        step.buttons = file.Read<uint32_t>("buttons", 0, (1u << e_ButtonFunction_Size) - 1);
        step.direction.x = file.Read<int32_t>("stick", -kMaxStick, kMaxStick);
        step.direction.y = file.Read<int32_t>("stick", -kMaxStick, kMaxStick);
        step.swipe =
            static_cast<SwipeDirection>(file.Read<uint8_t>("swipe", 0, static_cast<uint8_t>(SwipeDirection::All)));
    }
    if (!file.IsGood()) return std::nullopt;
    return record;
}

std::string InputRecord::Write() const
{
    std::string bytes;
    // The width comes from the argument's type. The casts below therefore fix the widths that Read
    // expects.
    const auto add = [&]<class T>(T value) { engine::AppendLittleEndian(bytes, value); };
    add(seed);
    add(difficulty.rawValue);
    add(ball.x);
    add(ball.y);
    add(side);
    add(owner);
    add(time);
    if (time != 0) {
        add(static_cast<int32_t>(restart));
        for (const IntVector3 position : places) {
            add(position.x);
            add(position.y);
            add(position.z);
        }
    }
    for (const InputFrame& step : steps) {
        add(step.buttons);
        add(static_cast<int32_t>(step.direction.x));
        add(static_cast<int32_t>(step.direction.y));
        add(static_cast<uint8_t>(step.swipe));
    }
    return bytes;
}

InputRecord InputRecord::Of(const Match& match)
{
    constexpr SFix kReach = SFix::FromRatio(4, 10); // m
    InputRecord record;
    // Some player must have the ball when this is called.
    const MatchPlayer& owner = *match.BallOwner();
    record.seed = match.State().randomState;
    record.ball = match.ball.CurrentPos().Flat();
    record.side = match.UserSide();
    record.owner = owner.GetPlayerData().DatabaseID;
    record.time = match.ShownClock();
    if (record.time == 0) return record;
    if (match.IsSetPieceRunning()) record.restart = match.GetSetPieceType();
    const PlayerList players = match.CollectActivePlayers();
    for (size_t i = 0; i < std::min(players.size(), record.places.size()); ++i) {
        const IntVector3 place = players[i]->Position();
        // The owner keeps their direction from the ball but stands 0.4 m away: from 3 m along x,
        // they move to 4000 units along x. An owner exactly on the ball stays there.
        const IntVector3 besideBall = record.ball + (place - record.ball).Flat().NormalizedOr({}) * kReach;
        record.places[i] = players[i] == &owner ? besideBall : place;
    }
    return record;
}

void InputRecord::Begin(Match& match, int32_t device, bool isCoached) const
{
    if (time == 0) {
        for (const int32_t each : {0, 1})
            match.TeamAt(each).ReleaseUserControl(true);
        match.AttachInputDevice(side, device);
        return;
    }
    const PlayerList players = match.CollectActivePlayers();
    // Places are matched by index, so the players must be collected in the same order as in Of.
    for (size_t i = 0; i < std::min(players.size(), places.size()); ++i)
        players[i]->PlaceAt(places[i], ball);
    match.referee.StartRecordedSituation({
        .ball = ball,
        .time = time,
        .owner = owner,
        .restart = restart,
        .userSide = side,
        .device = device,
        .isCoached = isCoached,
    });
}

InputFrame InputRecord::AsPlayed(InputFrame step)
{
    const bool isHigh = step.buttons >> e_ButtonFunction_HighPass & 1;
    // A high pass overrides whatever swipe the step had. Applying this twice changes nothing more,
    // as Up stays Up.
    if (isHigh || step.swipe == SwipeDirection::Down) step.swipe = SwipeDirection::Up;
    return step;
}

} // namespace drevan
