#pragma once

#include "math/CircularBuffer.h"
#include "math/FixedList.h"
#include "math/IntQuaternion.h"
#include "math/IntVector3.h"
#include "math/SVector3.h"

#include <boost/pfr.hpp>

#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace drevan::walk {

// Compares and hashes plain structs field by field, so that no struct needs code of its own for that. Slow to compile,
// so only MatchCompare.cpp includes it.

namespace pfr = boost::pfr;

template <class T>
concept Number = std::is_arithmetic_v<T> || std::is_enum_v<T>;
template <class T>
concept Ring = requires(const T& t)
{
    t.Capacity(), t.GetValue(0);
};
template <class T>
concept List = requires(const T& t)
{
    t.size(), t[0];
};
template <class T>
concept Record = std::is_aggregate_v<T> && !List<T>;

/// A hash of all values that are added, which depends on their order.
class Digest {
public:
    uint64_t value = 0;

    void Add(uint64_t word)
    {
        value = (value ^ word) * 0x9E3779B97F4A7C15;
        value ^= value >> 32;
    }

    void operator()(const Number auto& n) { Add(static_cast<uint64_t>(n)); }
    void operator()(SFix f) { Add(f.rawValue); }
    void operator()(const IntVector3& v) { Add(v.x), Add(v.y), Add(v.z); }
    void operator()(const IntQuaternion& q) { Add(q.x), Add(q.y), Add(q.z), Add(q.w); }
    void operator()(const SVector3& v) { Add(v.x.rawValue), Add(v.y.rawValue), Add(v.z.rawValue); }
    void operator()(const std::string& text) { Add(std::hash<std::string_view>()(text)); }
    template <class T>
    void operator()(const std::optional<T>& value)
    {
        Add(value.has_value());
        if (value) (*this)(*value);
    }
    void operator()(const Ring auto& ring)
    {
        Add(ring.Count());
        for (int32_t i = 0; i < ring.Count(); ++i)
            (*this)(ring.GetValue(i));
    }
    void operator()(const List auto& list)
    {
        Add(list.size());
        for (const auto& item : list)
            (*this)(item);
    }
    void operator()(const Record auto& record)
    {
        pfr::for_each_field(record, [this](const auto& field) { (*this)(field); });
    }
};

/// Returns the name of the i-th field of a plain struct, or its number if the compiler can't tell.
template <class T, size_t i>
std::string FieldName();

inline std::string Text(const Number auto& n) { return std::to_string(static_cast<int64_t>(n)); }
inline std::string Text(SFix f) { return f.ToString(); }
inline std::string Text(const IntVector3& v) { return v.ToString(); }

/// Describes the first difference between two values; empty if they are equal.
template <class T>
std::string Difference(const T& a, const T& b)
{
    if constexpr (Number<T> || std::is_same_v<T, SFix> || std::is_same_v<T, IntVector3>) {
        return a == b ? "" : ": " + Text(a) + " and " + Text(b);
    } else if constexpr (List<T> && !std::is_same_v<T, std::string>) {
        if (a.size() != b.size()) return ".size(): " + std::to_string(a.size()) + " and " + std::to_string(b.size());
        for (size_t i = 0; i < a.size(); ++i) {
            const std::string difference = Difference(a[i], b[i]);
            if (!difference.empty()) return "[" + std::to_string(i) + "]" + difference;
        }
        return "";
    } else if constexpr (Record<T>) {
        std::string result;
        const auto compare = [&]<size_t... i>(std::index_sequence<i...>)
        {
            const auto field = [&]<size_t n>(std::integral_constant<size_t, n>) {
                result = Difference(pfr::get<n>(a), pfr::get<n>(b));
                if (!result.empty()) result = "." + FieldName<T, n>() + result;
                return result.empty();
            };
            (field(std::integral_constant<size_t, i>()) && ...);
        };
        compare(std::make_index_sequence<pfr::tuple_size_v<T>>());
        return result;
    } else {
        Digest x, y;
        x(a), y(b);
        return x.value == y.value ? "" : ": values differ";
    }
}

// Field names come from __PRETTY_FUNCTION__: the compiler's text for a pointer to a field ends with the field's name.

template <class T>
struct Holder {
    const T value;
};
template <class T>
extern const Holder<T> anObject;
template <auto* field>
constexpr std::string_view PointerText()
{
    return __PRETTY_FUNCTION__;
}

template <class T, size_t i>
std::string FieldName()
{
#ifdef __clang__
    return "#" + std::to_string(i);
#else
    std::string_view text =
        PointerText<&pfr::detail::sequence_tuple::get<i>(pfr::detail::tie_as_tuple(anObject<T>.value))>();
    text = text.substr(0, text.find(')', text.find("value.")));
    return std::string(text.substr(text.rfind(':') + 1));
#endif
}

} // namespace drevan::walk
