// Prints a checksum of a million mixed operations on fixed pseudo-random values. compare.sh builds this file with
// several compilers and options. It includes all sources, so that this is quick.

#include "engine/Log.cpp"
#include "math/FixMath.cpp"
#include "math/FixMathTables.cpp"
#include "math/IntQuaternion.cpp"
#include "math/IntVector3.cpp"
#include "math/SFix.cpp"
#include "math/SMatrix3x3.cpp"
#include "math/SMatrix4x4.cpp"
#include "math/SQuaternion.cpp"
#include "math/SVector3.cpp"

using namespace drevan;

namespace {

// Shared by all overloads of Add. Each value goes in by xor and a multiplication by an odd number
// modulo 2^64. That step can be undone, so a single differing value always leaves a different
// checksum. The order of the calls counts, too.
uint64_t checksum = 0;

void Add(int64_t value) { checksum = (checksum ^ static_cast<uint64_t>(value)) * 0x100000001B3; }
void Add(SFix x) { Add(x.rawValue); }
// The comma operators fix the order of the components for every compiler.
void Add(const SVector3& v) { Add(v.x), Add(v.y), Add(v.z); }
void Add(const IntVector3& v) { Add(v.x), Add(v.y), Add(v.z); }
void Add(const SQuaternion& q) { Add(q.x), Add(q.y), Add(q.z), Add(q.w); }
void Add(const IntQuaternion& q) { Add(q.x), Add(q.y), Add(q.z), Add(q.w); }

int64_t Draw()
{
    // Drawn in a statement of its own, because the operands of | may be evaluated in either order
    // and compilers could then swap the two halves.
    const uint64_t high = FixMath::SharedRandom().NextUInt(UINT32_MAX);
    return static_cast<int64_t>(high << 32 | FixMath::SharedRandom().NextUInt(UINT32_MAX));
}

/// Draws a value of any magnitude, so that both small and overflowing values occur.
int64_t DrawValue()
{
    // Kept apart from the next draw for the same reason: the value first, then the shift.
    const int64_t bits = Draw();
    // The shift of 0 to 63 keeps the sign. 0 leaves all bits, while 63 leaves just 0 or -1.
    return bits >> (Draw() & 63);
}

// The remainder has the sign of n, so the raw value runs from -65536 to 65536, which is -1 to 1
// with both ends.
SFix Unit(int64_t n) { return SFix::FromRaw(n % 65537); }
// About -152.6 to 152.6, since 9999999 / 65536 is 152.6.
SFix Small(int64_t n) { return SFix::FromRaw(n % 10000000); }
SVector3 Direction(int64_t a, int64_t b, int64_t c) { return {Unit(a), Unit(b), Unit(c)}; }
// Just under 100 metres each way, at 10000 units per metre.
IntVector3 Position(int64_t a, int64_t b, int64_t c) { return {a % 1000000, b % 1000000, c % 1000000}; }
// Three numbers have to give four components, so the last one mixes the first two. Normalized then
// brings the result to unit length.
SQuaternion Rotation(int64_t a, int64_t b, int64_t c)
{
    return SQuaternion(Unit(a), Unit(b), Unit(c), Unit(a ^ b)).Normalized();
}
IntQuaternion IntRotation(int64_t a, int64_t b, int64_t c) { return IntQuaternion::FromSQuaternion(Rotation(a, b, c)); }

// Takes the full 64-bit range, so that the operations below also meet overflow and zero divisors.
SFix Raw(int64_t n) { return SFix::FromRaw(n); }

// All entries share one signature, so that main can call them by index; some leave arguments
// unused. Where a function has a limited domain, the argument is fitted to it: a & INT64_MAX is
// never negative, and b % 10001 stays within -10000 to 10000, the cosines from -1 to 1. Adding,
// removing or moving an entry changes the checksum, so only runs with the same table can be
// compared.
void (*const kOperations[])(int64_t a, int64_t b, int64_t c) = {
    [](int64_t a, int64_t b, int64_t c) { Add(Raw(a) + Raw(b) - Raw(c)); },
    [](int64_t a, int64_t b, int64_t c) { Add(Raw(a) * Raw(b) * c); },
    [](int64_t a, int64_t b, int64_t c) { Add(Raw(a) / Raw(b) / c); },
    [](int64_t a, int64_t b, int64_t) { Add(Raw(a) % Raw(b)); },
    [](int64_t a, int64_t b, int64_t c) { Add(SFix::Lerp(Raw(a), Raw(b), Raw(c))); },
    [](int64_t a, int64_t b, int64_t) { Add(SFix::Round(Raw(a)) + SFix::FromFloat(SFix::ToFloat(Raw(b)))); },
    [](int64_t a, int64_t b, int64_t) { Add(SFix::Sqrt(Raw(a)) + SFix::Sqrt(Small(b))); },
    [](int64_t a, int64_t b, int64_t) { Add(SFix::Pow(SFix::Abs(Small(a)) + 1, Small(b))); },
    [](int64_t a, int64_t b, int64_t) { Add(SFix::Sin(Raw(a)) - SFix::Cos(Raw(b))); },
    [](int64_t a, int64_t b, int64_t c) { Add(SFix::Atan(Small(a)) + SFix::Atan2(Raw(b), Raw(c))); },
    [](int64_t a, int64_t b, int64_t) { Add(SFix::Acos(Unit(a)) - SFix::Asin(Unit(b))); },
    [](int64_t a, int64_t b, int64_t c) { Add(FixMath::CosL(a) + FixMath::Atan2L(b, c)); },
    [](int64_t a, int64_t b, int64_t) { Add(FixMath::AtanL(a) + FixMath::AcosL(b % 10001)); },
    [](int64_t a, int64_t b, int64_t) { Add(FixMath::ISqrt(a & INT64_MAX) + FixMath::Wrap(-31416, 31416, b)); },
    [](int64_t a, int64_t, int64_t) { Add(FixMath::RandomLong(-5, a & INT32_MAX)); },
    [](int64_t a, int64_t b, int64_t c) { Add(Direction(a, b, c).GetNormalized()); },
    [](int64_t a, int64_t b, int64_t c) { Add(Direction(a, b, c).GetAngle2D(Direction(b, c, a))); },
    [](int64_t a, int64_t b, int64_t c) { Add(Position(a, b, c).Normalized()); },
    [](int64_t a, int64_t b, int64_t c) { Add(IntVector3(a, b, c) * Raw(c) / Raw(b)); },
    [](int64_t a, int64_t b, int64_t c) { Add(IntVector3::Cross(Position(a, b, c), Position(b, c, a))); },
    [](int64_t a, int64_t b, int64_t c) { Add(IntVector3::SignedAngleXY(Position(a, b, c), Position(c, a, b))); },
    [](int64_t a, int64_t b, int64_t c) { Add(Position(a, b, c).RotatedXY(Small(a))); },
    [](int64_t a, int64_t b, int64_t c) { Add(Rotation(a, b, c).Slerp(SFix::kHalf, Rotation(b, c, a))); },
    [](int64_t a, int64_t b, int64_t c) { Add(Rotation(a, b, c).Power(Unit(a ^ c))); },
    [](int64_t a, int64_t b, int64_t c) {
        SMatrix4x4 bone;
        bone.SetTRS(Direction(a, b, c), Direction(b, c, a), Rotation(c, a, b));
        // One result covers building the matrix, multiplying two matrices and transforming a
        // vector.
        Add(SVector3::SVOne * (bone * bone));
    },
    [](int64_t a, int64_t b, int64_t c) { Add(IntRotation(a, b, c) * Position(c, b, a)); },
    [](int64_t a, int64_t b, int64_t c) { Add(IntRotation(a, b, c).ScaleAngle(Unit(a ^ c))); },
    [](int64_t a, int64_t b, int64_t c) { Add(IntRotation(a, b, c).Slerp(IntRotation(c, a, b), SFix::kDotThree)); },
};

} // namespace

int main()
{
    for (int i = 0; i < 1000000; ++i) {
        // Three statements rather than three arguments of the call, since the evaluation order of
        // arguments is up to the compiler.
        const int64_t a = DrawValue();
        const int64_t b = DrawValue();
        const int64_t c = DrawValue();
        // Goes through the table in turn, so each of the 28 operations runs about 35700 times.
        kOperations[i % std::size(kOperations)](a, b, c);
    }
    fmt::print("{:016x}\n", checksum);
}
