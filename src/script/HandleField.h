#pragma once

#include "engine/Handle.h"
#include "script/Class.h"

namespace drevan::script {

/// Shows a field that follows an object as that object, or nil.
template <class Owner, class T>
void AddHandle(Class<Owner>& shown, std::string_view name, engine::Handle<T> Owner::*field)
{
    shown.Property(
        name, [field](const Owner& owner) { return (owner.*field).Get(); },
        [field](Owner& owner, T* target) { owner.*field = target; });
}

} // namespace drevan::script
