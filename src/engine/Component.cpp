/*
 * Passes a component's requests on to its object's scene, which holds the routines and the list of
 * doomed components. Everything here goes through the object pointer, so nothing may be called
 * before that is set. The requests that change something first call the object's CheckThread.
 */
#include "engine/Component.h"

#include "engine/Log.h"
#include "engine/Routines.h"
#include "engine/Scene.h"
#include "engine/SceneObject.h"

#include <algorithm>

namespace drevan::engine {

Engine& Component::GetEngine() const { return object->scene.GetEngine(); }

void Component::SetEnabled(bool on)
{
    object->CheckThread();
    enabled = on;
    object->scene.ApplyActivity(*this);
}

void Component::Destroy()
{
    object->CheckThread();
    // Moves the component to the end, so that GetComponent finds others of its class first.
    auto& all = object->components;
    const auto own = std::ranges::find(all, this, &std::unique_ptr<Component>::get);
    // Shifts the later components forward by one and keeps their order: destroying B in A, B, C
    // leaves A, C, B.
    std::rotate(own, own + 1, all.end());
    // Only a plain pointer is queued; the object's list still owns the component.
    object->scene.doomedComponents.push_back(this);
}

uint64_t Component::StartRoutine(Routine routine)
{
    object->CheckThread();
    if (!object->IsActive() || stage == Stage::Ended) {
        Log::Error("{}: can't start a routine on an inactive object or a destroyed component", object->name);
        return 0;
    }
    return object->scene.routines->Start(*this, std::move(routine));
}

void Component::StopRoutine(uint64_t id)
{
    object->CheckThread();
    object->scene.routines->Stop(id);
}

void Component::StopRoutines()
{
    object->CheckThread();
    object->scene.routines->StopAll(*this);
}

} // namespace drevan::engine
