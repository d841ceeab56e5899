/*
 * Turns a line of text into rectangles on shared textures. Typeset splits the text into runs of
 * one typeface, AddRun lets HarfBuzz place the glyphs of a run, and Paint has FreeType render
 * those that the typeface hasn't cached yet onto the last page. The letters of a TextRow point to
 * the materials of these pages, so OnInput drops pages only between frames and raises `edition` to
 * make users typeset again.
 */
#include "stage/Lettering.h"

#include "engine/Engine.h"
#include "engine/Log.h"

#include <cmath>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H
#include <hb-ft.h>
#include <hb.h>
#include <tuple>

namespace drevan::stage {

namespace {

constexpr int kPageSize = 1024;
// Not a hard limit: Paint adds pages as needed, and OnInput drops them all once there are more
// than this.
constexpr size_t kMaxPages = 4;

/// The typefaces of each font, in order of preference. The Korean typeface comes last because it also has Chinese
/// characters, but not all of them.
const std::map<std::string, std::vector<std::string>, std::less<>> kFonts = {
    {"Regular", {"Lato-Regular", "DroidSansFallback", "NanumGothic"}},
    {"UiRegular", {"Lato-Regular", "DroidSansFallback", "NanumGothic"}},
    {"Bold", {"Lato-Bold", "DroidSansFallback", "NanumGothicBold"}},
    {"Black", {"Lato-Black", "DroidSansFallback", "NanumGothicBold"}},
    // For Korean texts with a few Chinese characters
    {"KoreanRegular", {"Lato-Regular", "NanumGothic", "DroidSansFallback"}},
    {"KoreanBold", {"Lato-Bold", "NanumGothicBold", "DroidSansFallback"}},
};

bool IsBold(std::string_view font) { return font.ends_with("Bold") || font == "Black"; }

/// Removes the first character from a UTF-8 text and returns it. Each invalid byte counts as U+FFFD.
uint32_t TakeCharacter(std::string_view& text)
{
    // A byte past the end reads as 0, which can't continue a character, so a text that is cut off
    // counts as invalid.
    const auto byte = [&](size_t i) { return i < text.size() ? uint8_t(text[i]) : uint8_t(0); };
    const uint8_t first = byte(0);
    const size_t length = first < 0x80 ? 1 : first >> 5 == 6 ? 2 : first >> 4 == 14 ? 3 : first >> 3 == 30 ? 4 : 0;
    // The mask removes the length bits. For the bytes C3 A9 the length is 2, the first byte leaves
    // 3, and 3 << 6 | 0x29 is U+00E9.
    uint32_t character = length < 2 ? first : first & (0x7f >> length);
    bool isGood = length > 0;
    for (size_t i = 1; i < length; ++i) {
        isGood &= byte(i) >> 6 == 2;
        character = character << 6 | (byte(i) & 0x3f);
    }
    // After an invalid start only one byte goes, so that a good character right behind it is still
    // found. The text must not be empty, as at least one byte is removed.
    text.remove_prefix(isGood ? length : 1);
    return isGood ? character : 0xfffd;
}

} // namespace

/// The place on a page where a letter was painted. Without a page the letter is invisible, like a space.
struct Lettering::Glyph {
    Page* page = nullptr;
    int x = 0, y = 0, width = 0, height = 0;
    int left = 0, top = 0; ///< offset from the pen position on the baseline
};

/// A loaded font file.
class Lettering::Typeface {
public:
    Typeface(FT_Library library, std::string file, bool hasOneWeight)
        : hasOneWeight(hasOneWeight), file(std::move(file))
    {
        // FreeType reads from these bytes for as long as the face exists and doesn't copy them,
        // which is why the member is used and not the parameter, which has been moved from.
        const auto* bytes = reinterpret_cast<const FT_Byte*>(this->file.data());
        if (FT_New_Memory_Face(library, bytes, FT_Long(this->file.size()), 0, &face) != 0) face = nullptr;
        if (face) shaper = hb_ft_font_create(face, nullptr);
    }
    ~Typeface()
    {
        // The shaper uses the face without owning it, so it has to go first.
        if (shaper) hb_font_destroy(shaper);
        if (face) FT_Done_Face(face);
    }
    Typeface(const Typeface&) = delete;

    bool IsGood() const { return face != nullptr; }
    // Index 0 is the glyph for missing characters. The face must be good, which MakeFace checks
    // before it hands one out.
    bool Has(uint32_t character) const { return FT_Get_Char_Index(face, character) != 0; }
    void SetSize(int pixels)
    {
        if (pixels == size) return;
        size = pixels;
        FT_Set_Pixel_Sizes(face, 0, FT_UInt(size));
        // HarfBuzz keeps sizes of its own and would go on placing letters for the old size.
        hb_ft_font_changed(shaper);
    }

    const bool hasOneWeight; ///< there is no bold typeface to match, so bold letters are thickened ones
    FT_Face face = nullptr;
    hb_font_t* shaper = nullptr;
    int size = 0;
    std::map<std::tuple<int, int, bool, uint32_t>, Glyph> glyphs; ///< by size, outline, boldness and glyph index

private:
    const std::string file;
};

/// A texture that letters are painted on, row by row.
class Lettering::Page {
public:
    Page() : material("Flat", {}, engine::Asset<Texture>::Make(engine::Picture(kPageSize, kPageSize)))
    {
        material.texture->hasMipmaps = false;
    }

    /// Returns false if the page is full.
    bool Paint(const FT_Bitmap& letter, Glyph& glyph)
    {
        const int width = int(letter.width), height = int(letter.rows);
        // Starts a new row below the tallest letter of this one. At x = 1000, a letter 30 wide
        // would need 1031 pixels.
        if (x + width + 1 > kPageSize) {
            x = 0;
            y += rowHeight;
            rowHeight = 0;
        }
        if (x + width + 1 > kPageSize || y + height + 1 > kPageSize) return false;
        engine::Picture& picture = material.texture->Edit();
        for (int row = 0; row < height; ++row)
            for (int column = 0; column < width; ++column) {
                uint8_t* pixel = picture.Pixel(x + column, y + row);
                // White with the coverage as alpha lets one painted letter serve texts of
                // different colours, so the colour isn't part of the key in `glyphs`.
                pixel[0] = pixel[1] = pixel[2] = 255;
                pixel[3] = letter.buffer[row * letter.pitch + column];
            }
        glyph.page = this;
        glyph.x = x;
        glyph.y = y;
        // The free pixel keeps a neighbour from showing at the edge of a letter.
        x += width + 1;
        rowHeight = std::max(rowHeight, height + 1);
        return true;
    }

    Material material;

private:
    // The next free place, and the height of the tallest letter in the current row with its gap.
    int x = 0, y = 0, rowHeight = 0;
};

Lettering::Lettering(engine::Engine& engine) : engine(engine)
{
    FT_Library made = nullptr;
    if (FT_Init_FreeType(&made) == 0) library = made;
}

Lettering::~Lettering()
{
    // The faces must be gone before FreeType is, because it frees those that are left and their
    // destructors would then free them again.
    faces.clear();
    addedFaces.clear();
    FT_Done_FreeType(static_cast<FT_Library>(library));
}

void Lettering::OnInput()
{
    const auto isUnloaded = [](const auto& entry) { return !entry.second.font; }; // with its package
    if (std::erase_if(addedFaces, isUnloaded) > 0) ++edition;
    if (pages.size() <= kMaxPages) return;
    pages.clear(); // letters that are still shown get painted again
    ++edition;
    // The cached glyphs point to the pages just dropped.
    for (const auto& [name, face] : faces)
        if (face) face->glyphs.clear();
    for (const auto& [font, added] : addedFaces)
        if (added.face) added.face->glyphs.clear();
}

Lettering::Typeface* Lettering::Load(const std::string& name)
{
    const auto known = faces.find(name);
    if (known != faces.end()) return known->second.get();
    // A failure is stored as null, so that it is logged once and not for every character.
    return (faces[name] = MakeFace(name, engine.resources.Find("Fonts/" + name))).get();
}

std::unique_ptr<Lettering::Typeface> Lettering::MakeFace(const std::string& name, std::optional<std::string> file) const
{
    const bool hasOneWeight = name == "DroidSansFallback";
    if (file) {
        auto face = std::make_unique<Typeface>(static_cast<FT_Library>(library), std::move(*file), hasOneWeight);
        if (face->IsGood()) return face;
    }
    engine::Log::Error("The typeface {} can't be read", name);
    return nullptr;
}

void Lettering::Use(const std::string& font, const engine::Asset<Font>& typeface)
{
    // An empty asset takes the font's added typeface away; OnInput then erases the entry.
    addedFaces[font] = {typeface, typeface ? MakeFace(font, typeface->bytes) : nullptr};
    ++edition;
}

Lettering::Typeface* Lettering::Choose(const std::string& font, uint32_t character)
{
    const auto names = kFonts.find(font);
    const auto own = addedFaces.find(font);
    // A typeface passed to Use goes before the built-in ones and also stands in when none has the
    // character.
    Typeface* first = own == addedFaces.end() ? nullptr : own->second.face.get();
    if (first && first->Has(character)) return first;
    for (const std::string& name : (names == kFonts.end() ? kFonts.begin() : names)->second) {
        Typeface* face = Load(name);
        if (face && face->Has(character)) return face;
        if (!first) first = face;
    }
    return first;
}

TextRow Lettering::Typeset(std::string_view text, const Look& look)
{
    TextRow row;
    Typeface* face = nullptr;
    const char* start = text.data(); // start of the current run of characters in one typeface
    while (!text.empty()) {
        const char* at = text.data();
        const uint32_t character = TakeCharacter(text);
        // A space stays in the current typeface, so that it doesn't split a run. A Latin word, a
        // space and a Chinese word make two runs, the first with the space.
        Typeface* next = character == ' ' && face ? face : Choose(look.font, character);
        if (next == face) continue;
        if (face) AddRun(row, *face, {start, at}, look);
        face = next;
        start = at;
    }
    // The text is used up, so its start is now the end of the last run.
    if (face) AddRun(row, *face, {start, text.data()}, look);
    return row;
}

void Lettering::AddRun(TextRow& row, Typeface& face, std::string_view text, const Look& look)
{
    // Texts of all sizes share the typeface, so its size may be that of another text.
    face.SetSize(look.size);
    hb_buffer_t* buffer = hb_buffer_create();
    hb_buffer_add_utf8(buffer, text.data(), int(text.size()), 0, int(text.size()));
    hb_buffer_guess_segment_properties(buffer);
    hb_shape(face.shaper, buffer, nullptr, 0);

    unsigned count = 0;
    // After shaping, `codepoint` is a glyph index in this typeface and no longer a character, and
    // there may be fewer or more glyphs than characters.
    const hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
    for (unsigned i = 0; i < count; ++i) {
        const bool isBold = face.hasOneWeight && IsBold(look.font);
        const auto [known, isNew] = face.glyphs.try_emplace({look.size, look.outline, isBold, glyphs[i].codepoint});
        Glyph& glyph = known->second;
        // A glyph that can't be painted is cached as well and isn't tried again until the pages
        // are dropped.
        if (isNew) glyph = Paint(face, glyphs[i].codepoint, look);
        // HarfBuzz counts in 64ths of a pixel. Only the place of the letter is rounded, while the
        // row width keeps its fraction, so errors don't add up: width 10.4 and offset 32 give 11.
        const float x = std::round(row.width + float(places[i].x_offset) / 64) + float(glyph.left);
        // The lower edge of the letter: a top of 10 and a height of 14 reach 4 pixels below the
        // baseline.
        const float y = std::round(float(places[i].y_offset) / 64) + float(glyph.top - glyph.height);
        constexpr float kPart = 1.0f / kPageSize;
        if (glyph.page)
            row.letters.push_back({&glyph.page->material, x, y, float(glyph.width), float(glyph.height),
                                   float(glyph.x) * kPart, float(glyph.y) * kPart, float(glyph.width) * kPart,
                                   float(glyph.height) * kPart});
        // The advance ignores the outline, so outlined and plain rows of the same text line up.
        row.width += float(places[i].x_advance) / 64;
    }
    hb_buffer_destroy(buffer);
}

Lettering::Glyph Lettering::Paint(Typeface& face, uint32_t glyphIndex, const Look& look)
{
    Glyph painted;
    // Embolden and the stroker need an outline, so bitmaps embedded in the font are ruled out.
    if (FT_Load_Glyph(face.face, glyphIndex, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT) != 0) return painted;
    // Thickens by a 25th of the font size, in 64ths of a pixel: size 50 gives 128, which is 2
    // pixels.
    if (face.hasOneWeight && IsBold(look.font)) FT_Outline_Embolden(&face.face->glyph->outline, look.size * 64 / 25);
    FT_Glyph glyph = nullptr;
    if (FT_Get_Glyph(face.face->glyph, &glyph) != 0) return painted;
    FT_Stroker stroker = nullptr;
    if (look.outline > 0 && FT_Stroker_New(static_cast<FT_Library>(library), &stroker) == 0) {
        FT_Stroker_Set(stroker, look.outline * 64, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        // Replaces the glyph with its outer border, which is rendered filled, so the plain letter
        // has to be drawn on top.
        FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
        FT_Stroker_Done(stroker);
    }
    if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true) == 0) {
        const auto* picture = reinterpret_cast<FT_BitmapGlyph>(glyph);
        painted.width = int(picture->bitmap.width);
        painted.height = int(picture->bitmap.rows);
        painted.left = picture->left;
        painted.top = picture->top;
        const bool isEmpty = painted.width == 0;
        // Only the last page is tried; space left on earlier ones stays unused. An empty picture,
        // such as that of a space, gets no page.
        if (!isEmpty && (pages.empty() || !pages.back()->Paint(picture->bitmap, painted))) {
            // Pages are held by pointer, so the materials that letters point to don't move when
            // the vector grows.
            pages.push_back(std::make_unique<Page>());
            pages.back()->Paint(picture->bitmap, painted);
        }
    }
    FT_Done_Glyph(glyph);
    return painted;
}

} // namespace drevan::stage
