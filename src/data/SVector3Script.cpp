/*
 * Makes the fixed-point vector SVector3 available to scripts, with its coordinates, operators and
 * geometric functions. Scripts can build one from three SFix values or from an engine::Vector3. In
 * the products and quotients registered here the vector is the left operand and the scalar is an
 * SFix.
 */
#include "math/SVector3.h"
#include "script/Class.h"

namespace drevan {

void RegisterSVector3(script::State& state)
{
    // Some methods are wrapped in lambdas that call them without arguments. GetNormalized, for
    // one, can also take a vector in C++, and a pointer to a member function wouldn't carry a
    // default argument along.
    script::Class<SVector3>(state, "SVector3")
        .Constructor<>()
        .Constructor<SFix, SFix, SFix>()
        .Constructor<engine::Vector3>()
        .Field("x", &SVector3::x)
        .Field("y", &SVector3::y)
        .Field("z", &SVector3::z)
        .Static("__add", [](SVector3 a, SVector3 b) { return a + b; })
        .Static("__sub", [](SVector3 a, SVector3 b) { return a - b; })
        .Static("__mul", [](SVector3 a, SFix s) { return a * s; })
        .Static("__div", [](SVector3 a, SFix s) { return a / s; })
        .Static("__unm", [](SVector3 a) { return -a; })
        .Function("Dot", &SVector3::Dot)
        .Function("Cross", &SVector3::Cross)
        .Function("GetLength", &SVector3::GetLength)
        .Function("GetDistance", &SVector3::GetDistance)
        .Function("GetDistanceSquare", &SVector3::GetDistanceSquare)
        .Function("Normalize", [](SVector3& v) { v.Normalize(); })
        .Function("GetNormalized", [](const SVector3& v) { return v.GetNormalized(); })
        .Function("GetAngle2D", [](const SVector3& v) { return v.GetAngle2D(); })
        .Function("Rotate2D", &SVector3::Rotate2D)
        .Function("GetRotated2D", &SVector3::GetRotated2D)
        .Function("Get2D", &SVector3::Get2D)
        .Function("RevertToVec3", &SVector3::RevertToVec3)
        .Function("ToVec3", &SVector3::ToVec3)
        .Function("ToString", &SVector3::ToString)
        .Constant("zero", SVector3::zero);
}

} // namespace drevan
