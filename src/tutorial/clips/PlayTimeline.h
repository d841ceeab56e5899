#pragma once

#include "stage/motion/Director.h"
#include "stage/screen/TouchEvent.h"

namespace drevan {

/// Plays its object's timeline when the object is clicked.
class PlayTimeline : public engine::Component, public stage::TouchHandler {
public:
    void Play()
    {
        if (auto* director = Object().GetComponent<stage::Director>()) director->Play();
    }

    static void Describe(auto& /*fields*/) {}

protected:
    void OnClick(stage::TouchEvent& event) override
    {
        event.handler = &Object();
        Play();
    }
};

/// Stops a timeline whenever its object is activated.
class PauseTimeline : public engine::Component {
public:
    engine::Handle<stage::Director> pd;

    static void Describe(auto& fields) { fields.Field("pd", &PauseTimeline::pd); }

protected:
    void OnEnable() override
    {
        if (pd) pd->speed = 0;
    }
};

} // namespace drevan
