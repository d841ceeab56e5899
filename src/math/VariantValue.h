#pragma once

#include <fmt/core.h>

#include <bit>
#include <cstdint>
#include <string>

namespace drevan {

enum class VariantKind { NoValue = 0, IntValue = 1, DoubleValue = 2 };

/// Four bytes that can be written as an integer or a float and read as either.
class VariantValue {
public:
    void SetInt(uint32_t value)
    {
        bits = value;
        kind = VariantKind::IntValue;
    }
    void SetFloat(float value)
    {
        bits = std::bit_cast<uint32_t>(value);
        kind = VariantKind::DoubleValue;
    }
    uint32_t IntValue() const { return bits; }
    float FloatValue() const { return std::bit_cast<float>(bits); }
    /// Returns the type that was written last.
    VariantKind Kind() const { return kind; }

    std::string ToString() const
    {
        switch (kind) {
        case VariantKind::IntValue: return fmt::format("{}", IntValue());
        case VariantKind::DoubleValue: return fmt::format("{}", FloatValue());
        case VariantKind::NoValue: break;
        }
        return "NoValue";
    }

private:
    uint32_t bits = 0;
    VariantKind kind = VariantKind::NoValue;
};

} // namespace drevan
