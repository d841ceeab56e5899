#pragma once

#include "tutorial/films/FilmFrame.h"

namespace drevan {

/// Plays films in the background of the login.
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

/// Plays an advertisement as soon as its object is in the scene.
class AdVideo : public FilmFrame {
public:
    std::string videoName; ///< nothing is played if it is empty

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
