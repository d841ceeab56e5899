#pragma once

#include "tutorial/films/FilmFrame.h"

namespace drevan {

/// Shows films behind the login.
class LoginVideo : public FilmFrame {
public:
    static LoginVideo* Instance() { return instance; }

    void Play(bool muted) { Begin(muted); }
    void NextItem()
    {
        if (mediaPlayer) mediaPlayer->Next();
    }
    void Close()
    {
        instance = nullptr;
        FilmFrame::Close();
    }
    bool playFinished = false;

protected:
    void OnCreate() override { instance = this; }
    void OnStart() override;
    void OnDestroy() override
    {
        if (instance == this) instance = nullptr;
    }

private:
    static inline LoginVideo* instance = nullptr;
};

/// Shows an advertisement as soon as it can.
class AdVideo : public FilmFrame {
public:
    std::string videoName; ///< nothing is shown without one

    static void Describe(auto& fields)
    {
        FilmFrame::Describe(fields);
        fields.Field("videoName", &AdVideo::videoName);
    }

protected:
    void OnStart() override;
};

/// Marks the object of a film.
class MoviePlay : public engine::Component {};

} // namespace drevan
