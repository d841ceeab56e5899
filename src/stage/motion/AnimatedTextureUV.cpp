/*
 * Shows one cell of a texture grid at a time by changing the scale and offset of the renderer's
 * own material. While playing, OnFrame adds up time in units of cells and passes the next cell to
 * SetFrame.
 */
#include "stage/motion/AnimatedTextureUV.h"

#include "engine/Engine.h"
#include "stage/MeshRenderer.h"

#include <algorithm>
#include <cmath>

namespace drevan::stage {

void AnimatedTextureUV::OnEnable()
{
    SetFrame(0);
    if (playOnAwake) Play();
}

void AnimatedTextureUV::Play()
{
    if (isPlaying) return;
    isPlaying = true;
    frameTime = 0;
    SetFrame(0);
}

void AnimatedTextureUV::Stop()
{
    isPlaying = false;
    if (!setAtEnd) SetFrame(0);
}

void AnimatedTextureUV::SetFrame(int frame)
{
    index = frame;
    auto* renderer = Object().GetComponent<MeshRenderer>();
    if (!renderer || renderer->materials.empty()) return;
    const int columns = std::max(colCount, 1), rows = std::max(rowCount, 1);
    Material& sheet = renderer->Own();
    sheet.textureScale = {1 / float(columns), 1 / float(rows)};
    // With 4 columns and 4 rows, cell 6 gets the offset (0.5, 0.25).
    sheet.textureOffset = {float(index % columns) / float(columns), float(index / columns) / float(rows)};
}

void AnimatedTextureUV::OnFrame()
{
    if (!isPlaying) return;
    frameTime += float(GetEngine().clock.FrameTime() * fps);
    const float cells = std::floor(frameTime);
    if (cells < 1) return;
    // Keeps the fraction for the next frame: at 10 fps, 0.25 seconds make 2.5 cells, of which two
    // are advanced and 0.5 remains.
    frameTime -= cells;
    const int next = index + int(cells);
    if (next < totalCells)
        SetFrame(next);
    else if (loop)
        SetFrame(0);
    else
        Stop();
}

} // namespace drevan::stage
