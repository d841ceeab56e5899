#pragma once

#include "stage/motion/Director.h"
#include "stage/screen/Touching.h"

namespace drevan {

/// A tap on its object lets a timeline go on from a later moment.
class ClickToSkip : public engine::Component, public stage::TouchHandler {
public:
    int skipTo = 0; ///< in sixtieths of a second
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
    void OnClick(stage::Touching& touching) override
    {
        touching.handler = &Object();
        OnClickToSkip();
    }
};

} // namespace drevan
