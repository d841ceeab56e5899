/*
 * Paints crests, numbers, names and armbands straight into the pixels of a kit. Areas are measured
 * on a kit of full size and scaled to the one at hand. Text is typeset, copied into a stamp that
 * holds nothing but opacity, and then coloured by StampImage, which also places the crests. Areas
 * count from the lower left corner while pixel rows count from the top, so StampImage and
 * PaintArmband each turn the height around.
 */
#include "presentation/ShirtPrint.h"

#include "data/ConfigMgr.h"
#include "engine/Log.h"
#include "presentation/PersonModel.h"
#include "presentation/PlayerModelManager.h"
#include "stage/Lettering.h"

#include <algorithm>
#include <cmath>

namespace drevan {

using engine::Colour;
using engine::Picture;

namespace {

constexpr int kFullSize = 2048; ///< width in pixels of the kit on which the areas are measured

/// A part of a kit. Its place counts from the kit's lower left corner.
struct Area {
    int left, bottom, width, height;

    Area On(const Picture& kit) const
    {
        // Heights are scaled by the kit's width as well, which keeps the proportions. Fractions
        // are cut off: on a kit 1024 pixels wide, 458 becomes 229 and 215 becomes 107.
        const auto scaled = [&](int value) { return value * kit.Width() / kFullSize; };
        return {scaled(left), scaled(bottom), scaled(width), scaled(height)};
    }
};
constexpr Area kBreastCrest{458, 1261, 128, 128}, kThighCrest{476, 210, 128, 128};
constexpr Area kBackNumber{877, 924, 512, 512}, kShortsNumber{943, 238, 170, 170}, kBreastNumber{215, 1245, 170, 170};
constexpr Area kSurname{903, 1330, 460, 130};
constexpr Area kLeftSleeve[] = {{369, 1679, 348, 348}, {1126, 1679, 348, 348}}; ///< front and back

/// Returns the picture in another size, smoothed if that is smaller.
Picture Fitted(const Picture& picture, int width, int height)
{
    Picture fitted(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            // Each new pixel averages a box of old ones. From 256 to 128 pixels, x = 3 covers
            // columns 6 and 7. When the picture grows, the box could be empty, so it is kept at
            // least one pixel wide and high.
            const int left = x * picture.Width() / width, top = y * picture.Height() / height;
            const int right = std::max(left + 1, (x + 1) * picture.Width() / width);
            const int bottom = std::max(top + 1, (y + 1) * picture.Height() / height);
            int64_t sums[4] = {};
            for (int row = top; row < bottom; ++row)
                for (int column = left; column < right; ++column) {
                    const uint8_t* from = picture.Pixel(column, row);
                    // Colours are weighted by opacity, so that transparent pixels don't darken the
                    // edges. An opaque 200 beside a transparent 0 gives 200 with opacity 127, not
                    // 100.
                    for (int part = 0; part < 3; ++part)
                        sums[part] += from[part] * from[3];
                    sums[3] += from[3];
                }
            uint8_t* to = fitted.Pixel(x, y);
            for (int part = 0; part < 3; ++part)
                to[part] = uint8_t(sums[3] > 0 ? sums[part] / sums[3] : 0);
            to[3] = uint8_t(sums[3] / ((right - left) * (bottom - top)));
        }
    return fitted;
}

/// Returns a row of letters as a stamp, centred in its area.
Picture Letters(const stage::TextRow& row, int size, int width, int height)
{
    constexpr float kCapitals = 0.72f; // height of capitals, as a share of the font size
    Picture stamp(width, height);
    // The base line is a row counted from the top. With height 100 and size 50 the capitals are 36
    // high and the base is at 68, which leaves 32 rows above and below them.
    const float left = (float(width) - row.width) / 2, base = (float(height) + kCapitals * float(size)) / 2;
    for (const stage::TextRow::Letter& letter : row.letters) {
        const Picture& page = letter.page->texture->Pixels();
        const auto pixelOf = [](float place) { return int(std::lround(place)); };
        const int u = pixelOf(letter.u * float(page.Width())), v = pixelOf(letter.v * float(page.Height()));
        const int x0 = pixelOf(left + letter.x), y0 = pixelOf(base - letter.y - letter.height);
        // The loops start and end where the letter enters and leaves the stamp, so a letter that
        // is too large is cut off instead of written outside.
        for (int y = std::max(0, -y0); y < std::min(int(letter.height), height - y0); ++y)
            for (int x = std::max(0, -x0); x < std::min(int(letter.width), width - x0); ++x) {
                // Nothing but opacity is filled in; the colour comes from the tint given to
                // StampImage. Taking the larger value keeps a letter's empty margin from erasing
                // its neighbour.
                uint8_t& cover = stamp.Pixel(x0 + x, y0 + y)[3];
                cover = std::max(cover, page.Pixel(u + x, v + y)[3]);
            }
    }
    return stamp;
}

/// Prints a text that stands out from any pattern: dark letters get a light rim, light letters a dark one.
void Print(Picture& kit, const Area& on, const std::string& text, Colour colour, stage::Lettering& lettering)
{
    constexpr float kHighest = 0.76f, kWidest = 0.86f;
    const Area area = on.On(kit);
    // The height sets the size first, and a text that is too wide then shrinks in proportion. On a
    // full-size kit the surname starts at size 98 and may be 395.6 wide; a name 500 wide ends up
    // at size 77.
    int size = int(float(area.height) * kHighest);
    const auto set = [&](int outline) { return lettering.Typeset(text, {"Black", size, outline}); };
    if (const float width = set(0).width, widest = float(area.width) * kWidest; width > widest)
        size = int(float(size) * widest / width);
    // On a very small kit nothing legible would remain, and no font of size 0 is asked for.
    if (size < 1) return;
    const float rim = colour.red + colour.green + colour.blue > 1.5f ? 0.1f : 0.96f;
    // The outlined letters must go first, because the plain ones then cover their middle and leave
    // just the rim.
    StampImage(kit, area.left, area.bottom, Letters(set(std::max(1, size / 16)), size, area.width, area.height),
               Colour{rim, rim, rim});
    StampImage(kit, area.left, area.bottom, Letters(set(0), size, area.width, area.height), colour);
}

void PaintArmband(Picture& kit, bool isKeeper)
{
    constexpr Colour kBand{1, 0.82f, 0.25f}, kEdge{0.04f, 0.11f, 0.14f};
    // From the shoulder down, as shares of the sleeve. Outfield players have shorter sleeves.
    const float from = isKeeper ? 0.25f : 0.52f, length = isKeeper ? 0.11f : 0.24f;
    for (const Area& sleeve : kLeftSleeve) {
        const Area area = sleeve.On(kit);
        const int height = int(float(area.height) * length), edge = std::max(1, height / 7);
        // For an outfield player on a kit 2048 pixels square, the sleeve begins at row 21 and the
        // band at row 201. The band is 83 rows high, 11 of them edge on each side.
        const int top = kit.Height() - area.bottom - area.height + int(float(area.height) * from);
        for (int y = 0; y < height; ++y)
            for (int x = area.left; x < area.left + area.width; ++x) {
                const Colour colour = y < edge || y >= height - edge ? kEdge : kBand;
                uint8_t* pixel = kit.Pixel(x, top + y);
                pixel[0] = uint8_t(colour.red * 255);
                pixel[1] = uint8_t(colour.green * 255);
                pixel[2] = uint8_t(colour.blue * 255);
            }
    }
}

} // namespace

ShirtMarks ShirtMarks::Of(engine::Engine& engine, const TeamKit& kit, std::string number)
{
    const auto tables = ConfigMgr::Instance().Table();
    const auto* row = tables->GetUserPicByID(kit.icon);
    if (!row) engine::Log::Error("UserPic 不包含队徽id = {}", kit.icon);
    // An unknown crest falls back to the default picture. If the picture can't be loaded either,
    // the crest stays empty and BakeShirt leaves it out.
    const std::string picture = row ? row->Pic : "default";
    auto crest = PlayerModelManager::LoadLook<stage::Texture>(engine, "PlayerModel/LogoMini/" + picture);
    if (!crest) engine::Log::Error("加载队徽失败 {}", picture);
    return {.crest = std::move(crest),
            .number = std::move(number),
            .numberColour = kit.number,
            .shortsNumberColour = kit.shortsNumber};
}

void BakeShirt(Picture& kit, const ShirtMarks& marks, stage::Lettering& lettering)
{
    if (marks.crest)
        for (const Area& place : {kBreastCrest, kThighCrest}) {
            const Area area = place.On(kit);
            StampImage(kit, area.left, area.bottom, Fitted(marks.crest->Pixels(), area.width, area.height));
        }
    Print(kit, kBackNumber, marks.number, marks.numberColour, lettering);
    Print(kit, kBreastNumber, marks.number, marks.numberColour, lettering);
    Print(kit, kShortsNumber, marks.number, marks.shortsNumberColour, lettering);
}

void PrintOwner(Picture& kit, const PersonLook& owner, stage::Lettering& lettering)
{
    Print(kit, kSurname, owner.surname, owner.kit.number, lettering);
    if (owner.isCaptain) PaintArmband(kit, owner.isKeeper);
}

void StampImage(Picture& kit, int left, int bottom, const Picture& stamp, std::optional<Colour> tint)
{
    const stage::Bytes4 ink = stage::ToBytes(tint.value_or(Colour()));
    const int top = kit.Height() - bottom - stamp.Height();
    // The bounds clip the stamp to the kit: a negative `top` or `left` skips that many rows or
    // columns of the stamp.
    for (int y = std::max(0, -top); y < std::min(stamp.Height(), kit.Height() - top); ++y)
        for (int x = std::max(0, -left); x < std::min(stamp.Width(), kit.Width() - left); ++x) {
            const uint8_t* from = stamp.Pixel(x, y);
            uint8_t* to = kit.Pixel(left + x, top + y);
            if (from[3] == 0) continue;
            const uint8_t* fresh = tint ? ink.data() : from;
            // A nearly opaque stamp replaces the pixel, and so does one on an empty pixel, whose
            // colour means nothing. Otherwise both are mixed: 200 with opacity 128 over 100 gives
            // 150.
            const float share = from[3] >= 254 || to[3] == 0 ? 1 : float(from[3]) / 255;
            for (int part = 0; part < 4; ++part)
                to[part] = uint8_t(share * float(fresh[part]) + (1 - share) * float(to[part]));
        }
}

} // namespace drevan
