// Plays a small sound many times over: a crowd from single voices, a rhythm from one clap, a tune from one note. Writes
// raw 32-bit stereo at 44.1 kHz to the standard output. The top of content/sounds/sounds.txt explains the arguments.
#include <algorithm>
#include <cmath>
#include <csignal>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <random>
#include <sstream>
#include <string>
#include <vector>

using Samples = std::vector<float>;

constexpr double kRate = 44100;

// Reads raw 32-bit floats without any header. A missing file and an empty one both end the
// program, so callers get at least one sample.
static Samples ReadGrain(const std::string& path)
{
    Samples samples;
    if (FILE* file = std::fopen(path.c_str(), "rb")) {
        float block[4096];
        while (size_t count = std::fread(block, sizeof(float), 4096, file))
            samples.insert(samples.end(), block, block + count);
        std::fclose(file);
    }
    if (samples.empty()) {
        std::fprintf(stderr, "chorus: can't read the grain %s\n", path.c_str());
        std::exit(1);
    }
    return samples;
}

/// Returns how many semitones a note is above A3, the pitch of every grain. "x" plays the grain unchanged.
static double Semitones(const std::string& note)
{
    if (note == "x") return 0;
    static const std::map<char, int> steps{{'C', -9}, {'D', -7}, {'E', -5}, {'F', -4}, {'G', -2}, {'A', 0}, {'B', 2}};
    // For an empty note this looks up the terminating zero, which isn't in the map, so it is
    // reported as unknown too.
    const auto step = steps.find(note[0]);
    if (step == steps.end() || note.size() < 2) {
        std::fprintf(stderr, "chorus: unknown note %s\n", note.c_str());
        std::exit(1);
    }
    const int sharp = note[1] == '#' ? 1 : note[1] == 'b' ? -1 : 0;
    // The octave is the last character, a single digit. C4 gives -9 + 12 = 3, and Bb2 gives 2 - 1
    // - 12 = -11.
    return step->second + sharp + 12 * (note.back() - '3');
}

class Mix {
public:
    // Left and right samples alternate, hence two values for each moment.
    explicit Mix(double seconds) : out(2 * static_cast<size_t>(seconds * kRate)) {}

    /// `pan` goes from 0 (left) to 1 (right). After `length` seconds the grain dies away within `release`.
    void Add(const Samples& grain, double start, double semitones, double decibels, double pan, double length,
             double release)
    {
        // Pitch is changed by reading the grain faster or slower, so 12 semitones up also halves
        // its duration.
        const double speed = std::exp2(semitones / 12);
        const double gain = std::pow(10, decibels / 20);
        // Cosine and sine keep the total power the same wherever the sound is placed; in the
        // middle both sides get about 0.71.
        const float left = static_cast<float>(gain * std::cos(pan * M_PI / 2));
        const float right = static_cast<float>(gain * std::sin(pan * M_PI / 2));
        // A start before 0, which a negative jitter can cause, is moved to the beginning.
        const auto first = static_cast<int64_t>(std::max(start, 0.0) * kRate);
        const double end = (length + release) * kRate;
        double place = 0;
        // `i` counts samples of the mix and `place` those of the grain. The second condition keeps
        // index + 1 inside the grain for the interpolation below.
        for (int64_t i = 0; i < end && place + 1 < grain.size(); ++i, place += speed) {
            const size_t at = 2 * static_cast<size_t>(first + i);
            if (at >= out.size()) break;
            const auto index = static_cast<size_t>(place);
            const auto part = static_cast<float>(place - index);
            // Stays at 1 until the release begins, then falls in a straight line. A length of 0.5
            // and a release of 0.05 fade from sample 22050 to 24255. A release of 0 divides by
            // zero, which gives infinity and thus 1: the sound stops without a fade.
            const auto fade = static_cast<float>(std::min(1.0, (end - i) / (release * kRate)));
            const float value = fade * (grain[index] + part * (grain[index + 1] - grain[index]));
            out[at] += left * value;
            out[at + 1] += right * value;
        }
    }

    /// Writes the mix with its highest peak at -6 dB, which leaves room for filters.
    void Write()
    {
        // Not 0, so that a silent mix isn't divided by zero.
        float peak = 1e-9f;
        for (float value : out)
            peak = std::max(peak, std::fabs(value));
        for (float& value : out)
            value *= 0.5f / peak;
        std::fwrite(out.data(), sizeof(float), out.size(), stdout);
    }

private:
    Samples out;
};

// chorus crowd|tune FOLDER SECONDS SEED GRAIN,GRAIN.. key=value.. notes..
int main(int count, char** words)
{
    if (count < 6) return 1;
    std::signal(SIGPIPE, SIG_IGN); // the reader may stop early
    const std::string kind = words[1];
    const double seconds = std::atof(words[3]);
    // The same seed gives the same sequence of random numbers, so a sound can be made again.
    std::mt19937 random(static_cast<unsigned>(std::atoi(words[4])));
    // Dividing by 2 to the power of 32 gives a fraction from 0 up to but not including 1. The
    // crowd's logarithm relies on that.
    const auto between = [&](double low, double high) { return low + (high - low) * (random() / 4294967296.0); };

    std::vector<Samples> grains;
    std::istringstream names(words[5]);
    for (std::string name; std::getline(names, name, ',');)
        grains.push_back(ReadGrain(std::string(words[2]) + "/" + name + ".f32"));
    std::map<std::string, double> options{{"per", 50},    {"pitch", 0}, {"level", 0}, {"people", 1},     {"late", 0},
                                          {"at", 0},      {"pan", 0.5}, {"width", 1}, {"release", 0.05}, {"gap", 0},
                                          {"tempo", 120}, {"swell", 0}, {"times", 1}};
    std::vector<std::string> notes;
    for (int i = 6; i < count; ++i) {
        const std::string word = words[i];
        const size_t equals = word.find('=');
        // A value that isn't a number counts as 0.
        if (equals != std::string::npos)
            options[word.substr(0, equals)] = std::atof(word.c_str() + equals + 1);
        else
            notes.push_back(word);
    }
    // With the defaults this covers 0 to 1. Other settings can go beyond, so callers clamp it.
    const auto pan = [&] { return options["pan"] + options["width"] * between(-0.5, 0.5); };

    Mix mix(seconds);
    if (kind == "crowd") {
        // The whole crowd swells together. On top of that, eight groups from left to right swell by themselves.
        struct Wave {
            double speed, phase;
        };
        // Waves 0 to 7 belong to the groups, 8 to the whole crowd.
        Wave waves[9];
        for (Wave& wave : waves)
            wave = {between(0.4, 1.2), between(0, 2 * M_PI)};
        const auto swell = [&](const Wave& wave, double now) { return std::sin(wave.speed * now + wave.phase); };
        // The logarithm makes random gaps, many short and a few long, that average 1 / per
        // seconds: 0.02 for 50 grains a second. It is never positive, so subtracting it moves time
        // forward.
        for (double now = 0; now < seconds; now -= std::log(1 - between(0, 1)) / options["per"]) {
            const double place = std::clamp(pan(), 0.0, 1.0);
            // The factor 7.99 keeps a place of 1 in group 7; with 8 it would pick the wave of the
            // whole crowd. The average stays between -1 and 1, so "swell" is the largest change in
            // decibels.
            const double louder = (swell(waves[8], now) + swell(waves[static_cast<int>(place * 7.99)], now)) / 2;
            // The length of 60 seconds lets shorter grains play to their own end.
            mix.Add(grains[random() % grains.size()], now, between(-options["pitch"], options["pitch"]),
                    options["swell"] * louder - between(0, options["level"]), place, 60, options["release"]);
        }
    } else {
        const double step = 60 / options["tempo"];
        struct Person {
            double late, detune, decibels, pan;
        };
        // Delay, tuning, loudness and place are drawn once per person and kept for all notes, so
        // that each remains a recognisable voice. The grain and a small jitter change from note to
        // note.
        std::vector<Person> people;
        for (int i = 0; i < options["people"]; ++i) {
            people.push_back({between(0, options["late"]), between(-options["pitch"], options["pitch"]),
                              -between(0, options["level"]),
                              options["people"] > 1 ? std::clamp(pan(), 0.0, 1.0) : options["pan"]});
        }
        // "at" counts steps, not seconds: at=4 with a tempo of 120 begins after 2 seconds.
        double now = options["at"] * step;
        // The time isn't set back, so a repetition follows directly on the one before.
        for (int time = 0; time < options["times"]; ++time) {
            // The time advances here so that rests and continued notes, which skip the body, take
            // up their step as well.
            for (size_t i = 0; i < notes.size(); ++i, now += step) {
                if (notes[i] == "." || notes[i] == "-") continue; // a rest, or the last note continues
                double length = step - options["gap"];
                // Each "-" directly after the note adds a step: "A3 - -" at tempo 120 lasts 1.5
                // seconds less the gap. The search ends with the list and doesn't go on into the
                // next repetition.
                for (size_t next = i + 1; next < notes.size() && notes[next] == "-"; ++next)
                    length += step;
                std::istringstream chord(notes[i]);
                // A chord such as A3+C4 is played by all the people on all its notes.
                for (std::string note; std::getline(chord, note, '+');) {
                    for (const Person& person : people) {
                        const double jitter = options["late"] * between(-0.3, 0.3);
                        mix.Add(grains[random() % grains.size()], now + person.late + jitter,
                                Semitones(note) + person.detune, person.decibels, person.pan, length,
                                options["release"]);
                    }
                }
            }
        }
    }
    // Has to come last, as the highest peak isn't known until all grains have been added.
    mix.Write();
}
