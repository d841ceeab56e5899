#include "driver/RivalConnection.h"

#include "driver/Lockstep.h"
#include "driver/NetEvents.h"
#include "engine/Engine.h"
#include "engine/Facade.h"
#include "match/Match.h"

namespace drevan {

RivalConnection::RivalConnection(engine::Engine& engine, const MatchConnection& connection, Match& match,
                                 Lockstep& lockstep)
    : engine(engine), connection(connection), match(match), lockstep(lockstep),
      lastReceived(engine.clock.UnscaledTime())
{
}

void RivalConnection::Send(const InputFrame& frame)
{
    PooledByteBuffer message = PooledByteBuffer::Allocate(16, true);
    message.WriteUShort(Protocal::PlayerInput);
    message.WriteInt(static_cast<int32_t>(match.PlayingTime() / GameDefines::kLogicFrameTime));
    message.WriteUInt(frame.ToFlags());
    const bool beginsTimeout = frame.request == InputFrame::Request::None && std::exchange(hasTimeout, false);
    message.WriteShort(static_cast<int16_t>(beginsTimeout ? InputFrame::Request::Timeout : frame.request));
    if (const std::optional<uint8_t> value = lockstep.TakeCheckValue()) message.WriteByte(*value);
    if (connection.send) connection.send(std::move(message));
}

void RivalConnection::OnPlayerInput(ByteBuffer message)
{
    Lockstep::Inputs inputs;
    for (InputFrame& frame : inputs) {
        frame = InputFrame::FromFlags(message.ReadUInt());
        frame.request = static_cast<InputFrame::Request>(message.ReadShort());
    }
    if (message.HasReadPastEnd()) return;
    if (!match.IsPaused()) lastReceived = engine.clock.UnscaledTime(); // in a pause only delayed messages arrive
    hasJoined = true;
    lockstep.Add(inputs);
}

bool RivalConnection::CheckConnection()
{
    constexpr double kLongWait = 0.5, kGone = 10;
    constexpr double kGoneInPause = GameDefines::kPauseTime + 5; // the relay itself waits until a time-out is over
    const double now = engine.clock.UnscaledTime();
    if (match.IsPaused() && !hasLeftPause) lastReceived = now;
    // The user may wait for as long as they like for a rival who hasn't joined yet.
    if (hasJoined && now - lastReceived >= (match.IsPaused() ? kGoneInPause : kGone)) return false;
    ShowWaitRival((!match.IsPaused() || isRivalInReplay) && now - lastReceived >= kLongWait);
    return true;
}

void RivalConnection::ShowWaitRival(bool isWaiting)
{
    constexpr int kSeconds = 10; // the countdown starts again if the rival still hasn't come
    const double now = engine.clock.UnscaledTime();
    if (isWaiting ? now < countdownEnd : countdownEnd == 0) return;
    countdownEnd = isWaiting ? now + kSeconds : 0;
    engine.facade->controller.ExecuteCommand({"ShowWaitRival", isWaiting ? kSeconds : 0});
}

void RivalConnection::CollectTimeouts()
{
    for (const int32_t side : {0, 1}) // the rival's time-out is sent by the rival's client
        hasTimeout |= match.TeamAt(side).GetTeamData().TakeGrantedTimeout() && side == match.UserSide();
}

void RivalConnection::Continue()
{
    hasLeftPause = isRivalInReplay = false;
    lastReceived = engine.clock.UnscaledTime(); // nothing was sent during the pause
}

} // namespace drevan
