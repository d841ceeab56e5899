#include "stage/Label.h"

#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "stage/DrawList.h"
#include "stage/Lettering.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace drevan::stage {

using engine::Vector3;

namespace {

// Of the letters' size.
constexpr float kRowHeight = 1.2f;
constexpr float kBelowBaseLine = 0.21f;

/// In the world letters are painted in a few sizes only, or they would change with every step of the camera.
float SizeInWorld(float pixels)
{
    float size = 12;
    while (size < pixels && size < 192)
        size *= std::numbers::sqrt2_v<float>;
    return size;
}

/// The nearest place where a pixel begins, so that letters are sharp.
float OnPixel(float place, float half, float pixel) { return std::round((place + half) / pixel) * pixel - half; }

} // namespace

void Label::Draw(DrawList& list)
{
    const View& view = list.view;
    if (view.isScreen != onScreen.has_value()) return;
    Vector3 place = Object().transform.Position();
    const float distance = (view.fromWorld * place).z;
    if (distance < view.near) return;

    const float scale = view.PixelsPerMetre(distance);
    const int pixelSize = int(std::round(view.isScreen ? size * scale : SizeInWorld(size * scale)));
    if (pixelSize < 1) return;
    const float pixel = view.isScreen ? 1 / scale : size / float(pixelSize);

    std::vector<TextRow> rows;
    float width = 0;
    engine::TextFields lines(text, '\n');
    for (std::string_view line; lines.Next(line);) {
        rows.push_back(GetEngine().Get<Lettering>().Set(line, font, pixelSize));
        width = std::max(width, rows.back().width * pixel);
    }

    const float height = float(rows.size()) * size * kRowHeight;
    const engine::Vector2 anchor = onScreen.value_or(engine::Vector2{0.5f, 0});
    if (view.isScreen) {
        place.x = OnPixel(place.x + (2 * anchor.x - 1) * view.halfWidth, view.halfWidth, pixel);
        place.y = OnPixel(place.y + (2 * anchor.y - 1) * view.halfHeight, view.halfHeight, pixel);
    }
    const engine::Matrix toWorld = view.fromWorld.Inverse();
    for (size_t i = 0; i < rows.size(); ++i) {
        const float x = -anchor.x * rows[i].width * pixel;
        const float y = height * (1 - anchor.y) - (float(i + 1) * kRowHeight - kBelowBaseLine) * size;
        const Vector3 start = place + toWorld.x * OnPixel(x, 0, pixel) + toWorld.y * OnPixel(y, 0, pixel);
        AddRow(list, rows[i], start, toWorld.x * pixel, toWorld.y * pixel);
    }
}

void Label::AddRow(DrawList& list, const TextRow& row, Vector3 start, Vector3 right, Vector3 up) const
{
    const Bytes4 tint = ToBytes(colour);
    std::vector<Corner> corners;
    std::vector<uint32_t> triangles;
    for (size_t i = 0; i < row.letters.size(); ++i) {
        const TextRow::Letter& letter = row.letters[i];
        const auto first = uint32_t(corners.size());
        for (const auto& [x, y] : {std::pair(0, 0), {1, 0}, {1, 1}, {0, 1}})
            corners.push_back(
                {start + right * (letter.x + letter.width * float(x)) + up * (letter.y + letter.height * float(y)),
                 {},
                 letter.u + letter.uWidth * float(x),
                 letter.v + letter.vHeight * float(1 - y),
                 tint});
        triangles.insert(triangles.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
        if (i + 1 < row.letters.size() && row.letters[i + 1].page == letter.page) continue;
        list.Add(*letter.page, corners, triangles, start);
        corners.clear();
        triangles.clear();
    }
}

} // namespace drevan::stage
