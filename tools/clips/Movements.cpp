/*
 * Turns a text of gaits, gestures and clips into Movements, and blends gait styles by speed.
 * ReadBlocks cuts the text into blocks of words, and Read handles them in order, so a clip can use
 * just the gaits and gestures that stand above it. A ClipParser runs a clip's words like a small
 * program: each word takes its arguments from those after it and changes the plan, and a gesture
 * runs like a subroutine on the same state. Errors are logged and remembered, and a single one
 * makes Read return nothing.
 */
#include "clips/Movements.h"

#include "engine/Log.h"

#include <charconv>
#include <sstream>
#include <utility>

namespace drevan::clips {

namespace {

struct Word {
    std::string text;
    int line;
};

using Words = std::vector<Word>;

/// The words from one "gait", "gesture" or "clip" to the next.
struct Block {
    // The first two words of the block's opening line. They aren't repeated in `words`.
    std::string kind;
    std::string name;
    int line;
    Words words;
};

/// Reads the words of a clip's block into a plan.
class ClipParser {
public:
    ClipParser(const std::map<std::string, float>& speeds, const std::map<std::string, Words>& gestures)
        : speeds(speeds), gestures(gestures)
    {
    }

    // Call this once per parser, since it moves the plan out. A plan comes back even after an
    // error, so the caller has to ask Failed().
    ClipPlan Parse(const Block& block)
    {
        plan.name = block.name;
        Interpret(block.words);
        const Word clip{block.name, block.line};
        if (plan.steps.empty())
            Fail(clip, "no steps");
        else if (plan.ball && (plan.ball->frame < 1 || plan.ball->frame >= plan.LastFrame()))
            Fail(clip, "the ball is played before the clip begins or after it ends");
        return std::move(plan);
    }
    bool Failed() const { return failed; }

private:
    void Fail(const Word& word, std::string_view why)
    {
        engine::Log::Error("Movements, line {}: {}: {}", word.line, word.text, why);
        failed = true;
    }

    bool HasNext() const { return next < words->size(); }
    // Takes from the current block or gesture only, so a word at the end of a gesture can't get
    // its arguments from the clip that runs it.
    const Word& Take()
    {
        static const Word kNone{"end", 0};
        if (HasNext()) return (*words)[next++];
        Fail(words->empty() ? kNone : words->back(), "a word is missing after this one");
        return kNone;
    }

    /// Looks up a factor: a number, a $value, K for the frame in which the ball is played or E for the last frame.
    bool LookUp(std::string_view factor, float& value) const
    {
        // K and E are known once the ball or the steps have been read. Before that they fall
        // through to the number parser and fail, so the order of words in a clip matters.
        if (factor == "K" && plan.ball) {
            value = float(plan.ball->frame);
            return true;
        }
        if (factor == "E" && !plan.steps.empty()) {
            value = float(plan.LastFrame());
            return true;
        }
        if (factor.starts_with('$')) {
            const auto found = values.find(std::string(factor.substr(1)));
            if (found != values.end()) value = found->second;
            return found != values.end();
        }
        const auto [end, error] = std::from_chars(factor.data(), factor.data() + factor.size(), value);
        return error == std::errc{} && end == factor.data() + factor.size();
    }

    /// Works out a sum of products, such as K+6 or -0.5*$reach.
    bool Evaluate(std::string_view text, float& sum) const
    {
        sum = 0;
        while (!text.empty()) {
            // The search starts at 1 so that a leading sign stays with its term. With K at 40,
            // "K+6" splits into "K" and "+6" and gives 46; with reach at 0.8, "-0.5*$reach" is one
            // term and gives -0.4. Signs split terms everywhere, so "1e-3" and "K+-6" are
            // rejected, and a value's name can't contain + or -.
            const size_t termEnd = std::min(text.find_first_of("+-", 1), text.size());
            std::string_view term = text.substr(0, termEnd);
            text.remove_prefix(termEnd);
            float product = term[0] == '-' ? -1.0f : 1.0f;
            if (term[0] == '-' || term[0] == '+') term.remove_prefix(1);
            for (bool more = true; more;) {
                const size_t end = term.find('*');
                more = end != std::string_view::npos;
                float value = 0;
                if (!LookUp(term.substr(0, end), value)) return false;
                product *= value;
                if (more) term.remove_prefix(end + 1);
            }
            sum += product;
        }
        return true;
    }

    float Number()
    {
        const Word& word = Take();
        float value = 0;
        if (!Evaluate(word.text, value)) Fail(word, "not a number, or not known yet");
        return value;
    }
    // Drops the fraction: 12.7 becomes frame 12.
    int Frame() { return int(Number()); }
    float Gait()
    {
        const Word& word = Take();
        const auto found = speeds.find(word.text);
        if (found != speeds.end()) return found->second;
        Fail(word, "no such gait");
        return 0;
    }
    Side ReadSide()
    {
        const Word& word = Take();
        if (word.text != "left" && word.text != "right") Fail(word, "neither left nor right");
        return word.text == "left" ? Left : Right;
    }

    // Puts the reading position aside while another list of words runs, then restores it. The
    // plan, the values and the current frame are shared, so an "at" or "let" inside a gesture
    // still holds after it.
    void Interpret(const Words& block)
    {
        const Words* outerWords = std::exchange(words, &block);
        const size_t outerNext = std::exchange(next, 0);
        while (HasNext() && !failed)
            InterpretWord(Take());
        words = outerWords;
        next = outerNext;
    }

    void InterpretWord(const Word& word)
    {
        using Action = void (*)(ClipParser&);
        // The lambdas capture nothing, which lets them become plain function pointers; the parser
        // comes in as the argument. Some words depend on earlier ones: "face" also sets the end,
        // so "faceend" has to follow it, and "lift" and the limb keys use the playing side as it
        // is when they are read, so "with" has to come first.
        static const std::map<std::string_view, Action> kActions{
            {"is", [](ClipParser& p) { p.plan.type = p.Take().text; }},
            {"set", [](ClipParser& p) { p.Set(); }},
            {"let", [](ClipParser& p) { p.Let(); }},
            {"do", [](ClipParser& p) { p.Do(p.Take()); }},
            {"from", [](ClipParser& p) { p.plan.fromSpeed = p.Gait(); }},
            {"to", [](ClipParser& p) { p.plan.toSpeed = p.Gait(); }},
            {"turn", [](ClipParser& p) { p.plan.turn = p.Number(); }},
            {"turnby", [](ClipParser& p) { p.plan.turnEnd = p.Frame(); }},
            {"face", [](ClipParser& p) { p.plan.face = p.plan.faceEnd = p.Number(); }},
            {"faceend", [](ClipParser& p) { p.plan.faceEnd = p.Number(); }},
            {"pace", [](ClipParser& p) { p.Pace(); }},
            {"steps", [](ClipParser& p) { p.Steps(); }},
            {"swing", [](ClipParser& p) { p.plan.firstSwing = p.ReadSide(); }},
            {"with", [](ClipParser& p) { p.plan.playing = p.ReadSide(); }},
            {"lift", [](ClipParser& p) { p.Lift(p.plan.playing); }},
            {"lift2", [](ClipParser& p) { p.Lift(p.plan.playing == Left ? Right : Left); }},
            {"lifts", [](ClipParser& p) { p.LiftBoth(); }},
            {"ball", [](ClipParser& p) { p.MeetBall(); }},
            {"ballat", [](ClipParser& p) { p.MeetBallAt(); }},
            {"ballreach", [](ClipParser& p) { p.Ball().reach = p.Number(); }},
            {"ballheight", [](ClipParser& p) { p.Ball().height = p.Number(); }},
            {"at", [](ClipParser& p) { p.frame = p.Frame(); }},
        };
        if (const auto found = kActions.find(word.text); found != kActions.end())
            found->second(*this);
        else if (!AddKeys(word.text))
            Fail(word, "unknown word");
    }

    void Set()
    {
        const std::string name = Take().text;
        // The name is taken in a statement of its own because the order in which a call's
        // arguments are evaluated isn't fixed. Pace and Lift do the same.
        plan.properties.emplace_back(name, Take().text);
    }
    void Let()
    {
        const std::string name = Take().text;
        // The right side is evaluated first, so a value can be redefined from its old self, while
        // the first use of an unknown name still fails.
        values[name] = Number();
    }
    void Pace()
    {
        const int at = Frame();
        plan.paces.emplace_back(at, Number());
    }
    void Lift(Side foot)
    {
        const int from = Frame();
        plan.lifted[foot].emplace_back(from, Frame());
    }
    void LiftBoth()
    {
        // Reads the two frames once and copies them for the right foot; a second Lift would take
        // two more words.
        Lift(Left);
        plan.lifted[Right].push_back(plan.lifted[Left].back());
    }
    // Creates the ball on first use, so "ballreach" may stand before "ball". K counts as known
    // from then on, though its frame is set by "ball" or "ballat".
    BallPlan& Ball() { return plan.ball ? *plan.ball : plan.ball.emplace(); }
    void MeetBall()
    {
        Ball().frame = Frame();
        plan.ball->angle = Number();
    }
    void MeetBallAt()
    {
        Ball().frame = Frame();
        plan.ball->fixed = Triple();
    }

    void Do(const Word& word)
    {
        const auto found = gestures.find(word.text);
        if (found == gestures.end()) return Fail(word, "no such gesture");
        // Ends a gesture that runs itself, directly or through others. The depth isn't lowered on
        // failure, as the parser stops then anyway.
        if (++depth > 8) return Fail(word, "gestures are nested too deeply");
        Interpret(found->second);
        --depth;
    }

    void Steps()
    {
        // A second "steps" replaces the first, for example one from a gesture.
        plan.steps.clear();
        float value = 0;
        // The list has no end mark: it stops at the first word that can't be evaluated, which is
        // left for InterpretWord. A misspelt $value therefore shows up as an unknown word.
        while (HasNext() && Evaluate((*words)[next].text, value)) {
            // Compares whole frames, so 12 followed by 12.5 fails, and so does a first step at 0.
            if (int(value) <= (plan.steps.empty() ? 0 : plan.steps.back()))
                Fail((*words)[next], "the frames of steps have to rise");
            plan.steps.push_back(int(value));
            ++next;
        }
    }

    Vec Triple()
    {
        const float x = Number();
        const float y = Number();
        return {x, y, Number()};
    }

    /// Adds a key. "arm" is the arm on the playing side, "arm2" the other one, and "arms" means both.
    bool AddKeys(std::string text)
    {
        static const std::map<std::string, Part> kTrunk{
            {"shift", Part::Shift}, {"hips", Part::Hips}, {"chest", Part::Chest}, {"head", Part::Head}};
        static const std::map<std::string, Part> kLimbs{{"arm", Part::LeftArm},
                                                        {"hand", Part::LeftHand},
                                                        {"hold", Part::LeftHold},
                                                        {"foot", Part::LeftFoot},
                                                        {"toe", Part::LeftToe}};
        // Has to come before the check for plurals, since "hips" ends in s too.
        if (const auto found = kTrunk.find(text); found != kTrunk.end()) {
            SetKey(found->second, {float(frame), Triple()});
            return true;
        }
        if (text == "feet") text = "foots"; // plurals end in s below
        const bool both = text.ends_with('s');
        const bool other = text.ends_with('2');
        if (both || other) text.pop_back();
        const auto found = kLimbs.find(text);
        if (found == kLimbs.end()) return false;
        Key key{float(frame), {}};
        if (HasNext() && (*words)[next].text == "ball") {
            key.fromBall = true;
            ++next;
        }
        key.value = Triple();
        // With the left side playing, "arm" picks the left and "arm2" the right. Adding the side
        // to the left part relies on each right part following its left one in Part.
        for (const Side side : {Left, Right})
            if (both || (side == plan.playing) != other) SetKey(Part(size_t(found->second) + side), key);
        return true;
    }

    /// Adds a key in the order of frames. It replaces an earlier key for the same frame.
    void SetKey(Part part, const Key& key)
    {
        // The keys stay sorted with one per frame, which the binary search needs. Because the
        // later key wins, a clip can run a gesture and then overwrite single keys of it. Frames
        // come from whole numbers, so comparing them exactly works.
        std::vector<Key>& keys = plan.keys[size_t(part)];
        const auto at = std::ranges::lower_bound(keys, key.frame, {}, &Key::frame);
        if (at != keys.end() && at->frame == key.frame)
            *at = key;
        else
            keys.insert(at, key);
    }

    const std::map<std::string, float>& speeds;
    const std::map<std::string, Words>& gestures;
    ClipPlan plan;
    std::map<std::string, float> values;
    const Words* words = nullptr;
    size_t next = 0;
    int frame = 0;
    int depth = 0;
    bool failed = false;
};

std::vector<Block> ReadBlocks(const std::string& text)
{
    std::vector<Block> blocks;
    std::istringstream lines(text);
    std::string line;
    for (int number = 1; std::getline(lines, line); ++number) {
        std::istringstream words(line.substr(0, line.find('#')));
        std::string word;
        // A line that starts with anything but a space opens a block, even one that starts with a
        // tab. Whatever follows the name on that line already belongs to the block's words.
        bool first = !line.empty() && line[0] != ' ';
        while (words >> word) {
            if (first) {
                blocks.push_back({word, "", number, {}});
                words >> blocks.back().name;
            } else if (!blocks.empty()) {
                // Indented words before the first block are dropped.
                blocks.back().words.push_back({word, number});
            }
            first = false;
        }
    }
    return blocks;
}

bool ReadGait(const Block& block, GaitStyle& gait)
{
    // Treats the style as a row of floats, so GaitStyle may hold nothing else, speed has to be its
    // first field, and the text lists the values in the order of the fields.
    constexpr size_t kFields = sizeof(GaitStyle) / sizeof(float);
    float* const fields = &gait.speed;
    if (block.words.size() != kFields) return false;
    for (size_t i = 0; i < kFields; ++i)
        fields[i] = std::strtof(block.words[i].text.c_str(), nullptr);
    return true;
}

} // namespace

// Needs at least two gaits, in order of rising speed and without equal neighbours, as their
// difference is the divisor. With gaits at 0, 2 and 5, a speed of 3 lies a third of the way from
// the second to the third. Speeds outside the range get the slowest or the fastest style.
GaitStyle Movements::StyleAt(float speed) const
{
    size_t i = 1;
    while (i + 1 < gaits.size() && gaits[i].speed < speed)
        ++i;
    const GaitStyle& slower = gaits[i - 1];
    const GaitStyle& faster = gaits[i];
    const float part = std::clamp((speed - slower.speed) / (faster.speed - slower.speed), 0.0f, 1.0f);
    GaitStyle style;
    for (size_t field = 0; field < sizeof(GaitStyle) / sizeof(float); ++field)
        (&style.speed)[field] = Mix((&slower.speed)[field], (&faster.speed)[field], part);
    return style;
}

std::optional<Movements> Movements::Read(const std::string& text)
{
    Movements movements;
    std::map<std::string, float> speeds;
    std::map<std::string, Words> gestures;
    bool isGood = true;
    // Goes on after a bad block so that one run reports the errors of the others too.
    for (const Block& block : ReadBlocks(text)) {
        if (block.kind == "gait") {
            GaitStyle gait;
            if (!ReadGait(block, gait)) {
                engine::Log::Error("Movements: gait {} has the wrong number of values", block.name);
                isGood = false;
            }
            speeds[block.name] = gait.speed;
            movements.gaits.push_back(gait);
        } else if (block.kind == "gesture") {
            // A later gesture of the same name replaces this one for the clips below it.
            gestures[block.name] = block.words;
        } else if (block.kind == "clip") {
            ClipParser parser(speeds, gestures);
            movements.clips.push_back(parser.Parse(block));
            isGood &= !parser.Failed();
        } else {
            engine::Log::Error("Movements: unknown kind of block {}", block.kind);
            isGood = false;
        }
    }
    // StyleAt reads two neighbouring gaits without checking that they exist.
    if (movements.gaits.size() < 2) {
        engine::Log::Error("Movements: fewer than two gaits");
        isGood = false;
    }
    if (!isGood) return std::nullopt;
    return movements;
}

} // namespace drevan::clips
