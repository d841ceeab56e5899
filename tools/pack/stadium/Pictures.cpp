/*
 * Paints the textures of the stadium pixel by pixel, with randomness taken from Chance and Noise,
 * so that a rebuild gives the same pictures. The crowd pictures create a Person for a number,
 * which fixes the looks, and Paint samples Person::At and blends the result into the picture.
 * Grass, trees and net compute their pixels directly. Colours are fractions of 1 until Byte turns
 * them into channel values, and pictures meant to repeat use noise whose period fits their size.
 */
#include "Pictures.h"

#include "Facets.h"

#include <algorithm>
#include <cmath>

namespace drevan::stadium {

namespace {

using engine::Picture;

// The clamp has to come before the cast, because converting a float outside the range of the type
// is undefined.
uint8_t Byte(float value) { return uint8_t(std::clamp(value, 0.0f, 255.0f)); }

/// Writes the values into a channel, scaled so that their mean is medium grey and their contrast is always the same.
void Balance(Picture& picture, const std::vector<float>& values, int channel)
{
    // The values must be in the order of the pixels, row by row, since the index of a value is
    // also that of its pixel.
    float mean = 0, spread = 0;
    for (const float value : values)
        mean += value / float(values.size());
    for (const float value : values)
        spread += (value - mean) * (value - mean) / float(values.size());
    // `spread` is the variance, so a value one standard deviation above the mean becomes 177 and
    // one below it 77. Byte cuts off outliers.
    for (size_t i = 0; i < values.size(); ++i)
        picture.Pixel(0, 0)[i * 4 + size_t(channel)] = Byte(127.5f + 50 * (values[i] - mean) / std::sqrt(spread));
}

// Paint takes alpha 0 as a miss, so a colour worn by a person must have another alpha.
constexpr Colour kPlain[] = {{0.16f, 0.17f, 0.22f}, {0.30f, 0.31f, 0.35f}, {0.55f, 0.56f, 0.58f},
                             {0.75f, 0.74f, 0.70f}, {0.22f, 0.28f, 0.42f}, {0.40f, 0.28f, 0.20f},
                             {0.12f, 0.12f, 0.13f}, {0.38f, 0.42f, 0.34f}};
constexpr Colour kSkin[] = {{0.89f, 0.69f, 0.56f}, {0.80f, 0.60f, 0.47f}, {0.55f, 0.37f, 0.26f}, {0.90f, 0.72f, 0.60f}};
constexpr Colour kHair[] = {{0.16f, 0.11f, 0.08f}, {0.08f, 0.07f, 0.07f}, {0.42f, 0.29f, 0.16f}, {0.55f, 0.53f, 0.50f}};
constexpr Colour kTrousers{0.17f, 0.19f, 0.26f};

/// A spectator from the knees to the head, as seen from the pitch. Positions are in metres from the seat.
class Person {
public:
    /// `share` of all spectators wear the colours of their side.
    Person(int number, Colour first, Colour second, float share, bool cheers)
        : number(number), first(first), second(second), cheers(cheers)
    {
        // The arguments of Random are only labels that keep the features independent. Reusing one
        // would tie two features together, and changing one gives people a different look.
        const bool isFan = Random(0) < share;
        shirt = !isFan ? Choose(kPlain, 2) : Random(1) < 0.75f ? first : second;
        skin = Choose(kSkin, 3);
        // About 18% wear a hat. Fans get one in the second colour and others one in a plain
        // colour.
        hair = Random(5) >= 0.18f ? Choose(kHair, 4) : isFan ? second : Choose(kPlain, 7); // or the colour of a hat
        hasScarf = isFan && Random(6) < 0.5f;
        top = 0.9f + 0.1f * Random(8);
        lean = 0.05f * (Random(9) - 0.5f);
        width = 0.2f + 0.035f * Random(10);
        light = 0.82f + 0.25f * Random(11);
        hasSleeves = Random(12) < 0.4f;
    }

    /// Paints the person over what is already in a rectangle of the picture. Scales are in pixels per metre; the seat
    /// is `x` metres from the left edge and `y` metres above the lower one.
    void Paint(Picture& picture, int left, int upper, int pixelWidth, int pixelHeight, float scaleX, float scaleY,
               float x, float y) const;

private:
    /// Returns a random number from 0 to 1 for one of the person's features, always the same one.
    float Random(int feature) const { return Chance(number, feature, 77); }
    template <size_t N>
    Colour Choose(const Colour (&colours)[N], int feature) const
    {
        // Random can return exactly 1. Without the 0.01 that would index one past the end; with
        // four colours, 3.99 gives the last index, 3.
        return colours[size_t(Random(feature) * (float(N) - 0.01f))];
    }
    /// Returns the person's colour at a position, or transparent black beside the person.
    Colour At(float x, float y) const;

    const int number;
    const Colour first, second;
    const bool cheers;
    Colour shirt, skin, hair;
    bool hasScarf, hasSleeves;
    float top, lean, width, light;
};

/// Returns the distance of a point from a line segment.
float DistanceToSegment(float x, float y, float fromX, float fromY, float toX, float toY)
{
    const float dx = toX - fromX, dy = toY - fromY;
    // `part` is how far along the segment the nearest point lies, from 0 at its start to 1 at its
    // end. The clamp gives the segment round ends. The two ends must differ, as the squared length
    // is the divisor.
    const float part = std::clamp(((x - fromX) * dx + (y - fromY) * dy) / (dx * dx + dy * dy), 0.0f, 1.0f);
    return std::hypot(x - fromX - dx * part, y - fromY - dy * part);
}

// The parts are tested from front to back and the first hit wins, so the order of the tests
// decides what covers what: arms lie over the head, and the scarf over the neck and shirt.
Colour Person::At(float x, float y) const
{
    // Using the distance from the middle lets one test serve both sides of the body. The head is
    // measured from its own centre, which `lean` moves sideways.
    const float aside = std::abs(x), headX = x - lean, headY = y - top;
    if (cheers) { // with raised arms
        const float elbow = top + 0.02f, hand = top + 0.26f;
        // The forearm comes before the upper arm, so that a bare one isn't covered by the sleeve
        // at the elbow.
        if (DistanceToSegment(aside, y, width + 0.09f, elbow, width - 0.02f, hand) < 0.042f)
            return hasSleeves ? shirt : skin;
        if (DistanceToSegment(aside, y, width, top - 0.26f, width + 0.09f, elbow) < 0.055f) return shirt;
    }
    if (std::hypot(headX / 0.088f, headY / 0.115f) < 1) {
        // Hair starts 3.5 to 5.5 cm above the centre of the head, depending on the person, and
        // reaches further down at the sides.
        const bool isHair = headY > 0.035f + 0.02f * Random(13) || (std::abs(headX) > 0.07f && headY > -0.03f);
        return Shaded(isHair ? hair : skin, 1 - (headX > 0.03f ? 0.25f : 0) - (headY < -0.06f ? 0.15f : 0));
    }
    // Stripes are 1/22 m wide. Adding 1 keeps the value positive, because the cast rounds towards
    // zero and would make the stripe in the middle twice as wide.
    if (hasScarf && y > top - 0.2f && y < top - 0.11f && aside < 0.12f) return int((x + 1) * 22) % 2 ? first : second;
    if (std::abs(headX) < 0.05f && headY < 0 && headY > -0.16f) return Shaded(skin, 0.75f);

    // The shoulders are level up to 10 cm from the middle and then slope down: at 20 cm they are
    // 2.5 cm lower.
    const float shoulder = top - 0.16f - 0.25f * std::max(0.0f, aside - 0.1f);
    const float side = width + 0.03f * std::clamp((shoulder - y) * 3, 0.0f, 1.0f);
    if (y < shoulder && aside < side && y > 0.22f) {
        if (!cheers && std::abs(y - 0.34f) < 0.035f && aside < 0.09f) return Shaded(skin, 0.9f); // hands
        const bool isSeam = std::abs(aside - width + 0.065f) < 0.012f && y < shoulder - 0.12f;
        // The shirt darkens from 1.08 at the shoulder to 0.8 half a metre below, with further cuts
        // for the seam between arm and body and for the side turned from the light.
        return Shaded(shirt, 1.08f - 0.28f * std::clamp((shoulder - y) / 0.5f, 0.0f, 1.0f) - (isSeam ? 0.25f : 0) -
                                 (x > 0.06f ? 0.12f : 0));
    }
    if (y <= 0.26f && aside < 0.19f && aside > 0.02f) return Shaded(kTrousers, 0.9f);
    // Alpha 0 tells Paint that the sample missed.
    return {0, 0, 0, 0};
}

void Person::Paint(Picture& picture, int left, int upper, int pixelWidth, int pixelHeight, float scaleX, float scaleY,
                   float x, float y) const
{
    constexpr int kFine = 3; // samples across a pixel
    // Only columns within 0.42 m of the seat are sampled. The widest reach is a raised elbow, at
    // 0.235 + 0.09 + 0.055 = 0.38 m, so wider people or arms would need a larger limit here.
    const int from = std::max(0, int((x - 0.42f) * scaleX)), to = std::min(pixelWidth, int((x + 0.42f) * scaleX) + 1);
    for (int row = 0; row < pixelHeight; ++row)
        for (int column = from; column < to; ++column) {
            float red = 0, green = 0, blue = 0, hits = 0;
            for (int i = 0; i < kFine * kFine; ++i) {
                // Samples sit at 1/6, 1/2 and 5/6 of a pixel in both directions. Rows count down
                // while heights count up, hence the subtraction from `pixelHeight` below.
                const float px = (float(column) + (float(i % kFine) + 0.5f) / kFine) / scaleX - x;
                const float py = (float(pixelHeight - row) - (float(i / kFine) + 0.5f) / kFine) / scaleY - y;
                const Colour seen = At(px, py);
                if (seen.alpha == 0) continue;
                red += seen.red * light;
                green += seen.green * light;
                blue += seen.blue * light;
                ++hits;
            }
            if (hits == 0) continue;
            uint8_t* pixel = picture.Pixel(left + column, upper + row);
            // With 3 of 9 samples hit, `cover` is 1/3.
            const float cover = hits / (kFine * kFine), old = float(pixel[3]) / 255;
            const float sums[] = {red, green, blue};
            for (int i = 0; i < 3; ++i) {
                // The sums are divided by the hits, not by all nine samples, so misses don't
                // darken the outline; `cover` alone accounts for them. An empty pixel takes the
                // colour unmixed, as its old colour means nothing.
                const float fresh = 255 * sums[i] / hits;
                pixel[i] = Byte(old > 0 ? std::lerp(float(pixel[i]), fresh, cover) : fresh);
            }
            // This is the usual rule for laying one layer over another: a cover of 1/3 over an old
            // alpha of 1/2 gives 2/3.
            pixel[3] = Byte(255 * (cover + old * (1 - cover)));
        }
}

} // namespace

Picture PaintGrass()
{
    constexpr int kSize = 256;
    std::vector<float> patches, blades;
    for (int y = 0; y < kSize; ++y)
        for (int x = 0; x < kSize; ++x) {
            float sum = 0, share = 0.5f;
            // Five layers with 4, 8, 16, 32 and 64 cells across the picture are added, each half
            // as strong as the one before. The period equals the number of cells, so opposite
            // edges fit together.
            for (int octave = 0, cells = 4; octave < 5; ++octave, cells *= 2, share /= 2)
                sum += share * Noise(float(x * cells) / kSize, float(y * cells) / kSize, cells, octave);
            patches.push_back(sum);
            // Blades are longer than wide, and grow in tufts.
            blades.push_back(0.45f * Noise(float(x) / 2, float(y) / 4, 64, 7) +
                             0.3f * Noise(float(x) / 8, float(y) / 8, 32, 8) + 0.25f * Chance(x, y, 9));
        }
    Picture picture(kSize, kSize);
    Balance(picture, patches, 0);
    Balance(picture, blades, 1);
    for (int i = 0; i < kSize * kSize; ++i)
        picture.Pixel(0, 0)[i * 4 + 3] = 255;
    return picture;
}

Picture PaintCrowd(int kind, Colour first, Colour second, float share)
{
    constexpr int kWidth = 256, kHeight = 64, kGroups = 4, kPeople = 6;
    Picture picture(kWidth, kHeight * kGroups * 2);
    for (int group = 0; group < kGroups; ++group)
        for (int i = 0; i < kPeople; ++i)
            for (const bool cheers : {false, true}) {
                // Numbers don't overlap between kinds: kind 1, group 2, person 3 gives (1 * 4 + 2)
                // * 6 + 3 = 39. Both poses use the same number, so a person keeps clothes and face
                // when starting to cheer.
                const int number = (kind * kGroups + group) * kPeople + i;
                const bool isCalm = cheers && Chance(number, 5) < 0.3f; // not everybody cheers
                // Seats are about 2.95 / 6 m apart, and people sit up to 4 cm off their place.
                const float x = 0.246f + 0.49f * float(i) + 0.08f * (Chance(number, 3) - 0.5f);
                Person(number, first, second, share, cheers && !isCalm)
                    .Paint(picture, 0, (group * 2 + cheers) * kHeight, kWidth, kHeight, kWidth / 2.95f,
                           kHeight / 1.475f, x, 0);
            }
    // Transparent pixels get the colour of the dark gaps between people, or texture filtering would give people pale
    // edges.
    for (int i = 0; i < picture.Width() * picture.Height(); ++i) {
        uint8_t* pixel = picture.Pixel(0, 0) + i * 4;
        if (pixel[3] == 0) std::copy_n(std::array<uint8_t, 3>{40, 42, 50}.begin(), 3, pixel);
    }
    return picture;
}

Picture PaintFarCrowd(Colour first, Colour second)
{
    constexpr int kWidth = 512, kHeight = 256, kRows = 8, kRowHeight = 96;
    Picture picture(kWidth, kHeight);
    // An opaque background shows through as the dark gaps between people.
    for (int i = 0; i < kWidth * kHeight; ++i)
        std::copy_n(std::array<uint8_t, 4>{42, 44, 54, 255}.begin(), 4, picture.Pixel(0, 0) + i * 4);
    for (int row = 0; row <= kRows; ++row) { // the first row is also the last, so that the picture repeats
        // A row is painted on a strip of its own first, so that it can be darkened as a whole
        // before it covers the row behind.
        Picture people(kWidth, kRowHeight);
        for (int i = 0; i < 24; ++i) {
            const int seat = row % kRows;
            if (Chance(seat, i, 11) <= 0.04f) continue;
            // Multiplying by 31, which is more than the 24 seats, keeps the numbers of different
            // rows apart.
            const Person person(seat * 31 + i + 500, first, second, 0.5f, false);
            const float x = 0.246f + 0.4917f * float(i) + 0.09f * (Chance(seat, i, 3) - 0.5f);
            person.Paint(people, 0, 0, kWidth, kRowHeight, kWidth / 11.8f, 52, x, 0.1f);
        }
        for (int y = 0; y < kRowHeight; ++y) {
            const int targetY = row * 32 + y - 62;
            if (targetY < 0 || targetY >= kHeight) continue;
            // People are darker where the next row hides them.
            const float light = 1.1f - 0.75f * std::clamp(float(y - 50) / 20, 0.0f, 1.0f);
            for (int x = 0; x < kWidth; ++x) {
                const uint8_t* from = people.Pixel(x, y);
                uint8_t* to = picture.Pixel(x, targetY);
                for (int i = 0; i < 3; ++i)
                    to[i] = Byte(std::lerp(float(to[i]), float(from[i]) * light, float(from[3]) / 255));
            }
        }
    }
    return picture;
}

Picture PaintTrees()
{
    constexpr int kWidth = 512, kHeight = 64, kCrowns = 26;
    Picture picture(kWidth, kHeight);
    for (int y = 0; y < kHeight; ++y)
        for (int x = 0; x < kWidth; ++x) {
            const float height = float(kHeight - y) / kHeight;
            // -1 means that no crown has been found here yet.
            float front = -1, light = 0.45f;
            for (int i = 0; i < kCrowns; ++i) { // overlapping discs with frayed edges
                const float middle = (float(i) + 0.7f * Chance(i, 1)) * kWidth / kCrowns,
                            radius = 20 + 14 * Chance(i, 2);
                // The remainder measures the shorter way round: from a crown at 4 to pixel 510 it
                // is -6, not 506. Crowns therefore continue across the left and right edges.
                const float aside = std::remainder(float(x) - middle, float(kWidth)) / radius;
                const float above = (height - 0.3f - 0.32f * Chance(i, 3)) * kHeight / radius;
                const float frayed = 0.35f * (Noise(float(x) / 4, float(y) / 4, 128, 20) - 0.5f);
                const float inside = 1 - std::hypot(aside, above) - frayed;
                // `i % 5` is the layer of a crown. The depth inside the disc adds less than 1, so
                // it only decides between crowns of the same layer.
                if (inside <= 0 || float(i % 5) + inside * 0.2f <= front) continue;
                front = float(i % 5) + inside * 0.2f;
                light = 0.62f + 0.3f * above - 0.14f * aside;
            }
            // The lowest 30% are filled, so no sky shows between the crowns there.
            const bool isTree = front >= 0 || height < 0.3f;
            light *= 0.72f + 0.55f * Noise(float(x) / 4 + 0.5f, float(y) / 3, 128, 21);
            // Transparent pixels still get a medium green, which texture filtering mixes into the
            // edges of the leaves.
            const float shade = isTree ? light + 0.1f : 0.6f;
            const uint8_t colour[] = {Byte(92 * shade), Byte(120 * shade), Byte(69 * shade), uint8_t(isTree ? 255 : 0)};
            std::copy_n(colour, 4, picture.Pixel(x, y));
        }
    return picture;
}

Picture PaintNet()
{
    constexpr int kSize = 32, kCord = 4;
    Picture picture(kSize, kSize);
    for (int y = 0; y < kSize; ++y)
        for (int x = 0; x < kSize; ++x) {
            // Cords run along the left and upper edges only; the next copies of the picture close
            // the mesh. The holes keep the cord's colour, so filtering doesn't tint its edges.
            const uint8_t colour[] = {240, 240, 240, uint8_t(x < kCord || y < kCord ? 235 : 0)};
            std::copy_n(colour, 4, picture.Pixel(x, y));
        }
    return picture;
}

} // namespace drevan::stadium
