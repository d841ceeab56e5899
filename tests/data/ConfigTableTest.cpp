/*
 * Tests the binary table format from both sides: tables written by WriteConfigFile are read back
 * and compared as text, and files put together byte by byte are checked for their contents or for
 * the exact error. FillField and Show visit all fields through Config::Schema, so they need no
 * change when a table gains a field. Int, Text and File build the raw bytes, and Read runs the
 * header check and Deserialize in the order a file needs. The last test covers lookups that find
 * nothing.
 */
#include "data/ConfigTable.h"
#include "data/ConfigMgr.h"

#include "data/ConfigBinaryReader.h"
#include "data/ConfigBinaryWriter.h"
#include "data/ConfigSchema.h"
#include "engine/Digest.h"

#include <gtest/gtest.h>

using namespace drevan;
using namespace std::string_literals;

namespace {

/// Gives every field a different value, and lists one to three of them.
struct FillField {
    // A reference, since a new FillField is made for each field and the count has to go on from
    // one to the next.
    int& next;

    void operator()(int32_t& value) { value = ++next * 7919; }
    // Eighths are exact in binary, so no rounding blurs the comparison.
    void operator()(float& value) { value = ++next / 8.0f; }
    void operator()(bool& value) { value = ++next % 2; }
    // Letters beyond ASCII and a line break show that texts come back byte for byte.
    void operator()(std::string& value) { value = "Ünï\n" + std::to_string(++next); }
    template <class T>
    void operator()(std::vector<T>& list)
    {
        // The length is fixed before the elements advance the counter: with next at 4, the list
        // gets 4 % 3 + 1 = 2 elements.
        for (int count = next % 3 + 1; count > 0; --count)
            (*this)(list.emplace_back());
    }
};

/// Returns all rows as text.
std::string Show(const Config::Table& table)
{
    std::string text;
    for (const auto& schema : Config::Schema()) {
        // rowAt returns null past the last row, which ends the loop.
        for (size_t i = 0; const void* row = schema.rowAt(table, i); ++i) {
            for (const auto& field : schema.fields) {
                text += fmt::format("{}[{}].{} = ", schema.name, i, field.name);
                field.Visit(row, [&](const auto& value) { text += testing::PrintToString(value) + "\n"; });
            }
        }
    }
    return text;
}

// Copies the number as it lies in memory. The format has the lowest byte first, so this relies on
// a little-endian machine.
std::string Int(int32_t value) { return {reinterpret_cast<const char*>(&value), sizeof value}; }
std::string Text(const std::string& text) { return Int(static_cast<int32_t>(text.size())) + text; }
std::string File(const std::string& body)
{
    // The digest covers the body alone. Bodies passed through here therefore get past the header
    // check, and any error comes from the records.
    return Text("TT") + Int(4) + Text(Config::Table::GetBuildID()) + Text(engine::Md5(body)) + body;
}

/// Reads a file into the table and returns the error, if any.
std::string Read(std::string_view file, Config::Table& table)
{
    Config::ConfigBinaryReader reader(file);
    const auto header = reader.ReadHeader(&Config::Table::GetBuildID());
    // An error of the reader itself takes precedence; only without one is a refused header
    // reported by its number.
    if (reader.Error().empty() && header != Config::ConfigHeaderResult::OK)
        return "Header " + std::to_string(static_cast<int>(header));
    table.Deserialize(reader);
    return reader.Error();
}
std::string Read(std::string_view file)
{
    Config::Table table;
    return Read(file, table);
}

// In front of each value is a tag, with its type in the upper half (1 for numbers, 6 for texts) and the position of its
// field in the lower half. Records have tags, too; these are the ones for tables C and Certificate.
constexpr int32_t kC = 0x000A0001;
constexpr int32_t kCertificate = 0x000A0002;

} // namespace

TEST(ConfigTable, ReadsWhatWasWritten)
{
    Config::Table written;
    // Never reset, so the filled rows get IDs that differ from each other and from the 0 of the
    // default row. Otherwise reading would fail on a shared ID.
    int next = 0;
    for (const auto& schema : Config::Schema()) {
        for (int i = 0; i < 3; ++i) {
            void* row = schema.addRow(written);
            if (i == 0) continue; // a row of defaults
            for (const auto& field : schema.fields)
                field.Visit(row, FillField{next});
        }
    }

    Config::Table read;
    EXPECT_EQ(Read(WriteConfigFile(written), read), "");
    EXPECT_EQ(Show(read), Show(written));
    // A default other than zero must also survive the round trip.
    EXPECT_EQ(read.QualifyMatchStage[0].EndTime, -1);
}

TEST(ConfigTable, ReadsTheFileFormat)
{
    // A row of table C: its tag and size, then ID 1, Variable "A" and Value "2", each after its tag.
    const std::string constant("\x01\x00\x0A\x00\x1A\x00\x00\x00"
                               "\x00\x00\x01\x00\x01\x00\x00\x00"
                               "\x01\x00\x06\x00\x01\x00\x00\x00"
                               "A"
                               "\x02\x00\x06\x00\x01\x00\x00\x00"
                               "2",
                               34);
    // The id twice, a list of three numbers, an unknown tag, and a text in invalid UTF-8.
    const std::string certificate = Int(0x10000) + Int(5) + Int(0x10003) + Int(7) + Int(0x10000) + Int(-6) +
                                    Int(0x20000) + Int(0x10003) + Int(8) + Int(0x10003) + Int(9) + Int(0x60006) +
                                    Text("a\xFF\xE2\x82z\xED\xA0\x80é") + Int(0x60007) + Text("");
    // The size in the constant above is 0x1A = 26: 8 bytes for the ID and 9 for each text, which
    // is a tag, a length and one letter. With the record's own tag and size that makes 34, given
    // explicitly because the literal contains zero bytes.
    Config::Table table;
    // Neither the lone unknown tag between the records nor the three bytes at the end, too few for
    // another tag, count as errors.
    ASSERT_EQ(Read(File(constant + Int(0x000B0000) + Int(kCertificate) + Text(certificate) + "end"), table), "");

    ASSERT_EQ(table.C.size(), 1u);
    EXPECT_EQ(table.GetCByVariable("A"), &table.C[0]);
    EXPECT_EQ(table.C[0].Value, "2");
    // The second ID in the record replaces the first, so the row is found under -6 and not 5.
    const auto* row = table.GetCertificateByID(-6);
    ASSERT_TRUE(row);
    // A list is stored as one tagged number per element, and other fields may lie in between.
    EXPECT_EQ(row->NormalPropType, (std::vector{7, 8, 9}));
    // The stray FF and the unfinished E2 82 give one replacement character each. ED A0 80 would
    // encode a surrogate, which UTF-8 forbids, and gives one for each of its three bytes.
    EXPECT_EQ(row->NormalDesc, "a\uFFFD\uFFFDz\uFFFD\uFFFD\uFFFDé");

    const std::string text = Text("a\\nb\\");
    Config::ConfigBinaryReader reader(text);
    reader.SetUnescapeNewlines(true);
    // A backslash followed by n becomes a line break, while the single one at the end stays.
    EXPECT_EQ(reader.ReadString(), "a\nb\\");
}

TEST(ConfigTable, RefusesDamagedFiles)
{
    const std::string row = Int(0x10000) + Int(1) + Int(0x60001) + Text("Name") + Int(0x60002) + Text("Value");
    const std::string record = Int(kC) + Text(row);
    const std::string file = File(record);
    ASSERT_EQ(Read(file), "");

    // The header cases replace one part and keep the rest: "TT" with its length takes 6 bytes, the
    // number after it ends at 10, and the build ID with its length at 10 + 4 + 32 = 46. The record
    // of size 5 has enough bytes behind it, but its ID would cross the record's end. In the last
    // case substr(8) drops the old ID, so that only the Variable is shared.
    const struct {
        std::string file;
        std::string error;
    } cases[] = {
        {"", "Out of struct bound"},
        {Text("TX") + file.substr(6), "Header 1"},
        {Text("TT") + Int(5) + file.substr(10), "Header 2"},
        {Text("TT") + Int(4) + Text(std::string(32, 'a')) + file.substr(46), "Header 3"},
        {file + "x", "Header 4"},
        {File(Int(kC)), "Out of struct bound"},
        {File(Int(kC) + Int(-4)), "Out of struct bound"},
        {File(Int(kC) + Int(1000) + row), "Out of struct bound"},
        {File(Int(kC) + Int(5) + Int(0x10000) + Int(1)), "Out of struct bound"},
        {File(Int(kC) + Text(Int(0x60001) + Int(-1))), "Out of struct bound"},
        {File(Int(kC) + Text(row + "xyz")), "A record is longer than its fields"},
        {File(record + record), "Two rows share the C ID 1"},
        {File(record + Int(kC) + Text(Int(0x10000) + Int(2) + row.substr(8))), "Two rows share the C Variable Name"},
    };
    for (const auto& [bytes, error] : cases)
        EXPECT_EQ(Read(bytes), error);

    std::string empty;
    for (int i = 0; i < 1000; ++i)
        empty += Int(kC) + Int(0);
    Config::Table table;
    EXPECT_EQ(Read(File(empty), table), "Two rows share the C ID 0");
    // The count includes the first row and the one that clashed with it; the other 998 are not
    // added.
    EXPECT_EQ(table.C.size(), 2u) << "rejected rows take no memory";

    // Any damage is detected. If the digest matches all the same, the damage at least causes no crash.
    for (size_t i = 0; i < file.size(); ++i) {
        EXPECT_NE(Read(file.substr(0, i)), "") << "cut at " << i;
        std::string flipped = file;
        // Inverts all eight bits of one byte, in the header as well as in the body.
        flipped[i] = ~flipped[i];
        EXPECT_NE(Read(flipped), "") << "flipped at " << i;
    }
    for (size_t i = 0; i < record.size(); ++i) {
        std::string flipped = record;
        flipped[i] = ~flipped[i];
        // File computes a new digest for the damaged record, so the damage reaches Deserialize.
        // The result is ignored, since some of these bodies are valid, such as the empty one at i
        // = 0.
        Read(File(flipped));
        Read(File(record.substr(0, i)));
    }
}

TEST(ConfigTable, LogsFailedLookupsWithoutADefault)
{
    struct Output : Config::TableLogOutput {
        std::vector<std::string> lines;
        void Write(Config::TableLogLevel level, std::string_view text) override
        {
            lines.push_back(fmt::format("{} {}", static_cast<int>(level), text));
        }
    };
    const auto output = std::make_shared<Output>();
    Config::Table table;
    table.TableLogger.AddOutput(output);
    table.StartLocalization.emplace_back();
    ASSERT_EQ(table.BuildIndex(), "");

    EXPECT_EQ(table.GetStartLocalizationByID(""), &table.StartLocalization[0]);
    const Config::PlayerBuffDefine fallback;
    EXPECT_EQ(table.GetPlayerBuffByID(17, &fallback), &fallback);
    EXPECT_EQ(table.GetPlayerBuffByID(17), nullptr);
    EXPECT_EQ(table.GetCByVariable("x"), nullptr);
    // Three lookups failed, but the one with a fallback leaves no line. The 3 in front is the
    // number of the log level.
    EXPECT_EQ(output->lines,
              (std::vector{"3 GetPlayerBuffByID failed, ID: 17"s, "3 GetCByVariable failed, Variable: x"s}));
}
