#pragma once

#include "engine/Component.h"

namespace drevan::stage {

/// Plays a sprite sheet: shows the cells of its renderer's texture one after the other, row by row from the top left.
class AnimatedTextureUV : public engine::Component {
public:
    int colCount = 4, rowCount = 4;
    int totalCells = 4; ///< number of cells to play
    int fps = 10;
    bool loop = false;
    bool playOnAwake = false;
    bool setAtEnd = false; ///< keeps the current cell when it stops, instead of going back to the first

    void Play();
    void Stop();
    void SetFrame(int frame);
    bool IsPlaying() const { return isPlaying; }

    static void Describe(auto& fields)
    {
        using T = AnimatedTextureUV;
        fields.Field("colCount", &T::colCount)
            .Field("rowCount", &T::rowCount)
            .Field("totalCells", &T::totalCells)
            .Field("fps", &T::fps)
            .Field("loop", &T::loop)
            .Field("playOnAwake", &T::playOnAwake)
            .Field("setAtEnd", &T::setAtEnd);
    }

protected:
    void OnEnable() override;
    void OnFrame() override;

private:
    int index = 0;
    float frameTime = 0; ///< elapsed share of the current cell's time
    bool isPlaying = false;
};

} // namespace drevan::stage
