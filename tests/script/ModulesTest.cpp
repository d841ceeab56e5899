/*
 * Checks the Lua libraries that scripts can load with require, among them the codecs for
 * encryption, protocol buffers and sproto. Most cases are pairs of a script expression and its
 * expected text: Check passes them to Eval, which turns a result or an error into a string. Bytes
 * are written as hexadecimal digits. Damage then feeds broken input to the decoders. The globals
 * that a test defines are visible to its later expressions, because they share the fixture's
 * state.
 */
#include "engine/Log.h"
#include "script/State.h"

#include <gtest/gtest.h>

using namespace drevan;

namespace {

class ModulesTest : public testing::Test {
protected:
    ModulesTest()
    {
        // The inner parentheses around gsub keep its first result, the text, and drop the second,
        // the number of replacements.
        state.Run(R"(
            crypt, pb, sproto = require "crypt", require "pb", require "sproto.core"
            function bytes(hex) return crypt.hexdecode((hex:gsub(" ", ""))) end
            function hex(bytes) return crypt.hexencode(bytes) end
        )",
                  "test");
    }

    /// Returns the value of a script expression as text, or the error that it raises.
    std::string Eval(const std::string& expression)
    {
        // The parentheses around the expression cut it down to one value, and pcall puts either
        // that value or the error into "value". gsub removes a leading position, so "test:1: oh"
        // becomes "oh". Its second result is dropped, as the assignment has one target.
        state.Run("local good, value = pcall(function() return (" + expression +
                      ") end) result = tostring(value):gsub('^test:%d+: ', '')",
                  "test");
        return state.Globals().Get<std::string>("result");
    }
    void Check(std::initializer_list<std::pair<const char*, const char*>> cases)
    {
        for (const auto& [expression, expected] : cases)
            EXPECT_EQ(Eval(expression), expected) << expression;
    }

    /// Calls the function with the bytes cut off at every position, and with every single bit changed. The function may
    /// fail, but only with a script error.
    void Damage(const std::string& function, const std::string& bytes)
    {
        // The cuts range from no bytes to all but the last. XOR with 2 ^ flip changes one bit, so
        // 10 bytes give 10 cuts and 80 changed copies. pcall absorbs script errors, so Run
        // succeeds unless something worse happens.
        EXPECT_TRUE(state.Run("local f, bytes = " + function + ", " + bytes + R"(
            for i = 1, #bytes do
                pcall(f, bytes:sub(1, i - 1))
                for flip = 0, 7 do
                    local byte = require "bit".bxor(bytes:byte(i), 2 ^ flip)
                    pcall(f, bytes:sub(1, i - 1) .. string.char(byte) .. bytes:sub(i + 1))
                end
            end)",
                              "test"));
    }

    script::State state;
};

} // namespace

TEST_F(ModulesTest, ScriptsCanRequireTheInstalledLibraries)
{
    // lpeg.match returns the position after the match, which is 4 for the three digits. The socket
    // function is only looked up, so the test opens no connection.
    Check({{"require 'cjson'.encode({1, 'a'})", R"([1,"a"])"},
           {"select(2, require 'cjson.safe'.decode('{')) ~= nil", "true"},
           {"require 'lpeg'.match(require 'lpeg'.R('09') ^ 1, '123x')", "4"},
           {"require 'bit'.bxor(5, 1)", "4"},
           {"type(require 'socket.core'.tcp)", "function"},
           {"require 'protobuf.c' == pb", "true"}});
}

TEST_F(ModulesTest, CryptFollowsTheStandards)
{
    // The DES result is compared in its first 16 digits, one block of 8 bytes. The last cases are
    // malformed input: a character that is no digit, an odd number of digits, padding in the
    // middle, a length that is no multiple of four, a short key and data that is no whole block.
    Check({{"crypt.base64encode('Ann?')", "QW5uPw=="},
           {"crypt.base64decode('QW5uPw==')", "Ann?"},
           {"crypt.base64decode(crypt.base64encode('')) == ''", "true"},
           {"hex(crypt.md5('abc'))", "900150983cd24fb0d6963f7d28e17f72"},
           {"hex(crypt.sha1('abc'))", "a9993e364706816aba3e25717850c26c9cd0d89d"},
           {"hex(crypt.hmac_sha1('key', 'The quick brown fox jumps over the lazy dog'))",
            "de7c9b85b8b78aa6bc8a7a36f70a90701c9db4d9"},
           {"hex(crypt.hmac_sha1('', ''))", "fbdb1d1b18aa6c08324b7d64b71fb76370690e1d"},
           {"hex(crypt.desencode(bytes '133457799bbcdff1', bytes '0123456789abcdef')):sub(1, 16)", "85e813540f0ab405"},
           {"crypt.desdecode('12345678', crypt.desencode('12345678', 'Ann'))", "Ann"},
           {"#crypt.randomkey() == 8 and crypt.randomkey() ~= crypt.randomkey()", "true"},
           {"crypt.hexdecode('0g')", "invalid hexadecimal text"},
           {"crypt.hexdecode('123')", "invalid hexadecimal text"},
           {"crypt.base64decode('QW=uPw==')", "invalid base64 text"},
           {"crypt.base64decode('QW5')", "invalid base64 text"},
           {"crypt.desencode('short', 'Ann')", "the key must have 8 bytes"},
           {"crypt.desdecode('12345678', 'Ann')", "the data wasn't encrypted with this key"}});
}

// The script builds the descriptor by hand. A field begins with its number times 8, plus 2 if a
// length and bytes follow, so field(1, "Test") starts with 10 and 4. The length takes a single
// byte, so contents must stay below 128 bytes: the message has 111 now, and a plain member adds
// 11. Only the file's length is written in two bytes: 119 becomes 247 and 0.
TEST_F(ModulesTest, TablesBecomeProtocolBuffersAndBack)
{
    // message Test { int32 a = 1; string b = 2; Test c = 3; repeated int32 d = 4 [packed = true]; repeated sint64 e =
    // 5; double f = 6; repeated Test g = 7; } in the package "demo"
    state.Run(R"(
        local function field(number, content)
            if type(content) == "number" then return string.char(number * 8, content) end
            return string.char(number * 8 + 2, #content) .. content
        end
        local function member(name, number, label, type, rest)
            return field(2, field(1, name) .. field(3, number) .. field(4, label) .. field(5, type) .. (rest or ""))
        end
        local message = field(1, "Test") .. member("a", 1, 1, 5) .. member("b", 2, 1, 9)
            .. member("c", 3, 1, 11, field(6, ".demo.Test")) .. member("d", 4, 3, 5, field(8, field(2, 1)))
            .. member("e", 5, 3, 18) .. member("f", 6, 1, 1) .. member("g", 7, 3, 11, field(6, ".demo.Test"))
        local file = field(2, "demo") .. field(4, message)
        descriptors = string.char(10, #file % 128 + 128, math.floor(#file / 128)) .. file
        pb.load(descriptors)
        function encode(t) return hex(pb.encode("demo.Test", t)) end
        function decode(text) return pb.decode("demo.Test", bytes(text)) end
    )",
              "test");
    // In "089601", 08 is field 1 as a number, and 96 01 is 22 + 1 * 128 = 150. A negative int32 is
    // extended to 64 bits and takes ten bytes, while sint64 maps -1 to 1 and 1 to 2. Lists are
    // read both packed and unpacked, whatever the descriptor says. The lengths in the incomplete
    // cases exceed the data, one of them by nearly 2 ^ 64.
    Check({{"encode {a = 150}", "089601"},
           {"encode {b = 'testing'}", "120774657374696e67"},
           {"encode {c = {a = 150}}", "1a03089601"},
           {"encode {d = {3, 270, 86942}}", "2206038e029ea705"},
           {"encode {a = -1}", "08ffffffffffffffffff01"},
           {"encode {e = {-1, 1}}", "28012802"},
           {"decode('08ffffffffffffffffff01').a", "-1"},
           {"decode('2206038e029ea705').d[3]", "86942"},
           {"decode('20032004').d[2]", "4"},           // an unpacked list
           {"decode('2a020102').e[1]", "-1"},          // a packed list
           {"decode('7a0101 1a03089601').c.a", "150"}, // after an unknown field
           {"decode(encode {f = 0.5, g = {{a = 1}, {a = 2}}}).f", "0.5"},
           {"decode(encode {f = 0.5, g = {{a = 1}, {a = 2}}}).g[2].a", "2"},
           {"encode {a = 'x'}", "'a' isn't a 32-bit number"},
           {"encode {c = 1}", "'c' isn't a table"},
           {"pb.encode('demo.None', {})", "there is no message type demo.None"},
           {"decode('1a030896')", "the data is incomplete"},
           {"decode('1affffffffffffffffff01')", "the data is incomplete"},
           {"decode('08ffffffffffffffffffff01')", "a number has too many bytes"},
           {"decode('0a0101')", "the data of 'a' doesn't match its type"},
           {"pb.load('\\255')", "the data is incomplete"}});
    // The table contains itself, so only a limit on the depth ends the encoding.
    EXPECT_EQ(Eval("(function() local t = {} t.c = t return pb.encode('demo.Test', t) end)()"),
              "the message is nested too deeply");
    // The message sets all fields from a to g, so that the damage reaches every type of the
    // descriptor.
    Damage("function(text) pb.decode('demo.Test', text) end",
           "pb.encode('demo.Test', {a = 1, b = 'x', c = {a = 2}, d = {3}, e = {4}, f = 5, g = {{}, {b = 'y'}}})");
    Damage("pb.load", "descriptors");
}

/// Each field of a type has a tag and a type of its own, where "*" means a list.
TEST_F(ModulesTest, TablesBecomeSprotoStructsAndBack)
{
    // In bob, 0400 counts the header's entries. An entry of 0 means that the value follows in the
    // data part, and an even one holds a small number: 0x52 is 82, and 82 / 2 - 1 = 40, the age.
    // The odd entry 0100 skips the missing tag 2.
    state.Run(R"(
        schema = sproto.newproto {
            Person = {name = {0, "string"}, age = {1, "integer"}, marital = {2, "boolean"}, children = {3, "*Person"}},
            Data = {numbers = {0, "*integer"}, bools = {1, "*boolean"}, number = {2, "integer"}, big = {3, "integer"}},
        }
        function encode(type, t) return hex(schema:encode(type, t)) end
        function decode(type, text) return schema:decode(type, bytes(text)) end
        function pack(text) return hex(sproto.pack(bytes(text))) end
        function unpack(text) return hex(sproto.unpack(bytes(text))) end
        bob = "0400 0000 5200 0100 0000 03000000 426f62 26000000 0f000000 0200 0000 1c00 05000000 416c696365 "
            .. "0f000000 0200 0000 0c00 05000000 4361726f6c"
    )",
              "test");
    // A list of integers starts with the size of its numbers, 4 or 8 bytes, so 9 is refused.
    // Packing puts a byte before each group of eight whose bits mark the bytes that aren't zero:
    // 0x51 has bits 0, 4 and 6 for 08, 03 and 02. Groups without zeros follow "ff" and their count
    // less one: 30 bytes are filled up to 32, four groups, hence "ff03", and unpacking keeps the
    // two added zeros.
    Check({{"encode('Person', {name = 'Alice', age = 13, marital = false})", "030000001c00020005000000416c696365"},
           {"encode('Person', {name = 'Bob', age = 40, children = {{name = 'Alice', age = 13}, {name = 'Carol', age = "
            "5}}}) == bob:gsub(' ', '')",
            "true"},
           {"decode('Person', bob).children[2].name", "Carol"},
           {"encode('Data', {numbers = {1, 2}})", "010000000900000004"
                                                  "0100000002000000"},
           {"encode('Data', {numbers = {2 ^ 32}})", "010000000900000008"
                                                    "0000000001000000"},
           {"encode('Data', {bools = {false, true}})", "0200010000000200000000"
                                                       "01"},
           {"encode('Data', {number = 100000, big = -10000000000})", "0300030000000000"
                                                                     "04000000a0860100"
                                                                     "08000000001cf4abfdffffff"},
           {"decode('Data', encode('Data', {number = 100000, big = -10000000000})).big", "-10000000000"},
           {"decode('Data', encode('Data', {number = -1})).number", "-1"},
           {"decode('Data', encode('Data', {bools = {false, true}})).bools[2]", "true"},
           {"pack '08000000 03000200 19000000 aa010000'", "510803023119aa01"},
           {"unpack '510803023119aa01'", "080000000300020019000000aa010000"},
           {"pack(('8a'):rep(30)) == 'ff03' .. ('8a'):rep(30) .. '0000'", "true"},
           {"unpack('ff03' .. ('8a'):rep(30) .. '0000') == ('8a'):rep(30) .. '0000'", "true"},
           {"encode('Person', {name = {}})", "'name' isn't a string"},
           {"encode('None', {})", "there is no type None"},
           {"decode('Person', '0100 0000 05000000 41')", "the data is incomplete"},
           {"decode('Person', 'ffff')", "the data is incomplete"},
           {"unpack 'ff'", "the data is incomplete"},
           {"decode('Data', '0100 0000 02000000 0901')", "'numbers' has numbers of the wrong size"},
           {"sproto.newproto {A = {x = {0, 'B'}}}", "there is no type B"},
           {"sproto.newproto {A = {x = {0, 'string'}, y = {0, 'string'}}}", "A.y uses the tag of another field"}});
    // Here bytes still means the global helper, because the local of that name in Damage begins
    // after its own statement.
    Damage("function(text) schema:decode('Person', text) end", "bytes(bob)");
    Damage("sproto.unpack", "sproto.pack(bytes(bob))");
}
