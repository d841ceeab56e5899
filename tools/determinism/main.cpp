#include "match/Drill.h"

using namespace drevan;

/// Prints one number for a minute in which everybody runs about wildly, and one for a minute of a match.
int main()
{
    constexpr int kMinute = 6000;
    Drill drill;
    Drill::MakeWild(*drill.match);
    drill.Run(kMinute);
    const auto match = drill.MakeMatch();
    Drill::Run(*match, kMinute);
    fmt::print("{:016x} {:016x}\n", drill.match->CheckValue(), match->CheckValue());
}
