#pragma once

#include "engine/AssetCache.h"
#include "engine/Handle.h"

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace drevan {

/// The lines that the characters of a story say, and where the user's answers lead:
///
///     <Conversation title="Arrival">
///       <Line id="1" actor="Coach" text="Arrival_1" do="SwitchLight(Coach, true); OnEnd(Shake(1))"/>
///       <Line id="2" actor="Coach" text="Arrival_2">
///         <Answer text="Arrival_Yes" to="3"/> <Answer text="Arrival_No" to="4" when="shy=yes"/>
///       </Line>
///     </Conversation>
class Conversation : public engine::Tracked {
public:
    static constexpr std::string_view kExtension = ".xml"; ///< for conversations in UI packages

    static std::unique_ptr<Conversation> Read(const engine::AssetFile& file);

    /// Whether there is a button to continue. Without one, each line stays for a few seconds.
    enum class Continue { Never, Always };
    friend constexpr auto NamesOf(Continue) { return std::array<std::string_view, 2>{"never", "always"}; }

    // Special values of `to`, which is otherwise the id of a line
    static constexpr int kNext = -1; ///< the following line
    static constexpr int kEnd = 0;

    struct Answer {
        std::string text; ///< a text key
        int to = kNext;
        std::string when; ///< offered only if a variable has this value, as in "shy=yes"

        static void Describe(auto& fields)
        {
            fields.Field("text", &Answer::text).Field("to", &Answer::to).Field("when", &Answer::when);
        }
    };
    struct Line {
        int id = 0;
        std::string actor;    ///< name of the speaking actor; with "Actor_" in front, his text key
        std::string text;     ///< a text key
        std::string sequence; ///< commands that run when the line begins
        int to = kNext;
        std::vector<Answer> answers;

        static void Describe(auto& fields)
        {
            fields.Field("id", &Line::id)
                .Field("actor", &Line::actor)
                .Field("text", &Line::text)
                .Field("do", &Line::sequence)
                .Field("to", &Line::to)
                .Field("Answer", &Line::answers);
        }
    };

    std::string title;
    Continue continues = Continue::Always;
    std::vector<Line> lines;

    /// Returns the index of the line with that id, or lines.size() if there is none.
    size_t Find(int id) const;

    static void Describe(auto& fields)
    {
        fields.Field("title", &Conversation::title)
            .Field("continue", &Conversation::continues)
            .Field("Line", &Conversation::lines);
    }
};

} // namespace drevan
