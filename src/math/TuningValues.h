#pragma once

#include "math/AnimationValueParser.h"
#include "math/NamedValues.h"

namespace drevan {

/// Named values that are stored as text and converted to the type that the caller wants.
class TuningValues {
public:
    bool Contains(std::string_view key) const { return values.Find(key); }

    std::string GetText(std::string_view key, std::string_view fallback) const
    {
        const std::string* text = values.Find(key);
        return text ? *text : std::string(fallback);
    }
    void SetText(std::string_view key, std::string text) { values.Set(key, std::move(text)); }

    /// Returns 0 if the text isn't a number.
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

    /// Adds the values of the other table whose names this table lacks.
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
