#pragma once

#include "stage/motion/Director.h"
#include "stage/screen/TouchEvent.h"

namespace drevan {

/// Lets a timeline continue from a later moment when its object is tapped.
class ClickToSkip : public engine::Component, public stage::TouchHandler {
public:
    int skipTo = 0; ///< frame of the timeline, at 60 frames per second
    bool clickToSkip = false;
    engine::Handle<stage::Director> pd;

    void OnClickToSkip()
    {
        if (!clickToSkip || !pd) return;
        pd->SetTime(skipTo / 60.0);
        pd->speed = 1;
    }

    static void Describe(auto& fields)
    {
        fields.Field("skipTo", &ClickToSkip::skipTo)
            .Field("clickToSkip", &ClickToSkip::clickToSkip)
            .Field("pd", &ClickToSkip::pd);
    }

protected:
    void OnClick(stage::TouchEvent& event) override
    {
        event.handler = &Object();
        OnClickToSkip();
    }
};

} // namespace drevan
