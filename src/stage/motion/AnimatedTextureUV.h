#pragma once

#include "engine/Component.h"

namespace drevan::stage {

/// Plays the cells of its renderer's texture one after the other, row by row from the top left.
class AnimatedTextureUV : public engine::Component {
public:
    int colCount = 4, rowCount = 4;
    int totalCells = 4; ///< that are played
    int fps = 10;
    bool loop = false;
    bool playOnAwake = false;
    bool setAtEnd = false; ///< when it stops, the cell stays, else the first one comes back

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
    float frameTime = 0; ///< the part of a cell's time that has gone
    bool isPlaying = false;
};

} // namespace drevan::stage
