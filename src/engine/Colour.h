#pragma once

namespace drevan::engine {

struct Colour {
    float red = 1;
    float green = 1;
    float blue = 1;
};

} // namespace drevan::engine
