#include "match/Drill.h"

using namespace drevan;

/// Prints a hash of the match after a minute in which everybody runs about wildly, and one after a minute of football.
/// compare.sh checks that they are the same with every compiler and optimisation level.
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
