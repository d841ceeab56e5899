#pragma once

#include "math/AnimationValueParser.h"
#include "math/NamedValues.h"

namespace drevan {

/// Named values that are kept as text and read as what the caller expects.
class TuningValues {
public:
    bool Contains(std::string_view key) const { return values.Find(key); }

    std::string GetText(std::string_view key, std::string_view fallback) const
    {
        const std::string* text = values.Find(key);
        return text ? *text : std::string(fallback);
    }
    void SetText(std::string_view key, std::string text) { values.Set(key, std::move(text)); }

    /// 0 when the text is no number.
    SFix GetSFix(std::string_view key, SFix fallback = 0) const
    {
        const std::string* text = values.Find(key);
        return text ? SFix::Parse(*text) : fallback;
    }
    void SetSFix(std::string_view key, SFix value) { SetText(key, value.ToString()); }

    SVector3 GetVector(std::string_view key, SVector3 fallback) const
    {
        const std::string* text = values.Find(key);
        return text ? AnimationValueParser::VectorFromString(*text) : fallback;
    }

    /// Adds what the other table has and this one hasn't.
    void MergeMissing(const TuningValues& other)
    {
        for (const auto& [key, text] : other.values) {
            if (!Contains(key)) SetText(key, text);
        }
    }

    const NamedValues<std::string>& Values() const { return values; }

private:
    NamedValues<std::string> values;
};

} // namespace drevan
