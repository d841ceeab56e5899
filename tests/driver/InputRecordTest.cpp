/*
 * Writes a recorded situation with its input steps to bytes and reads it back, then checks that
 * damaged bytes are refused with a message that tells where they go wrong.
 */
#include "driver/InputRecord.h"
#include "driver/Lockstep.h"
#include "engine/Log.h"
#include "match/PosedMatch.h"

using namespace drevan;

namespace {

using InputRecordTest = PosedMatch;

// The second step is empty, so the records also cover a step without any input.
InputRecord MakeRecord(uint64_t time)
{
    InputRecord record;
    record.seed = 9;
    record.time = time;
    record.owner = 1010;
    record.ball = {100000, -20000, 0};
    record.steps = {{.buttons = 1u << e_ButtonFunction_ShortPass | 1u << e_ButtonFunction_Sprint,
                     .direction = {10000, 0, 0},
                     .swipe = SwipeDirection::Up},
                    {}};
    return record;
}

/// A record has a header, which includes the places of all players unless it begins with the kick-off, and 13 bytes for
/// each step: buttons, direction and swipe.
TEST_F(InputRecordTest, KeepsASituationAndItsSteps)
{
    for (const auto& [time, headerSize] : {std::pair(0u, 44u), {75000u, 576u}}) {
        const std::string bytes = MakeRecord(time).Write();
        ASSERT_EQ(bytes.size(), headerSize + 2 * 13);
        // The four bytes of the buttons come first, then x as 10000, which is 0x2710 with its
        // lowest byte first, then y and the swipe. The length is given because the text contains
        // zeros.
        EXPECT_EQ(bytes.substr(headerSize, 13), std::string("\x80\x80\0\0\x10\x27\0\0\0\0\0\0\x03", 13));
        const std::optional<InputRecord> read = InputRecord::Read(bytes, "pass.txt");
        ASSERT_TRUE(read);
        EXPECT_EQ(read->Write(), bytes);
        EXPECT_EQ(read->steps[0], MakeRecord(time).steps[0]);
    }
}

TEST_F(InputRecordTest, ReportsWhereAFileIsWrong)
{
    const std::string bytes = MakeRecord(75000).Write();
    engine::LogCapture log;
    for (size_t size = 0; size < bytes.size(); ++size) {
        // A file cut between two steps is still a whole record, even with no steps left: 576 and
        // 589 bytes are accepted.
        const bool isWhole = size >= 576 && (size - 576) % 13 == 0;
        EXPECT_EQ(InputRecord::Read(bytes.substr(0, size), "cut.txt").has_value(), isWhole) << size;
    }
    EXPECT_TRUE(log.Contains("cut.txt, byte 28: the file ends before its side"));
    // The length stays right, so only the changed value can be the reason for the refusal.
    std::string changed = bytes;
    changed[44] = 99; // an unknown set piece
    EXPECT_FALSE(InputRecord::Read(changed, "changed.txt"));
}

} // namespace
