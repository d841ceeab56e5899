/*
 * Keeps the tree of objects and leads their components through creation, start, frames and end.
 * Objects enter through Add, where ApplyActivity creates and enables what is active; `order` then
 * lists the created components, and the frame calls walk it. Removal is put off: doomed objects
 * and components wait for RemoveDoomed, and a scene asked for with Load waits for EndFrame. Hooks
 * may change the tree at any point, so the loops that call them go by index or over copies, and
 * the state is set before the hook is called.
 */
#include "engine/Scene.h"

#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/Routines.h"
#include "engine/SceneObject.h"

#include <algorithm>
#include <cassert>

namespace drevan::engine {

namespace {

// Threads are told apart by the address of this variable. Without the alignment, mold 1.10 sometimes links programs
// that can't start.
alignas(16) thread_local const char thisThread = 0;

/// Calls `match` for the active objects below a parent, parents before children, and returns its first result that
/// isn't null.
template <class Match>
SceneObject* FindActive(const SceneObject& parent, const Match& match)
{
    for (const auto& child : parent.Children()) {
        if (!child->IsActiveSelf()) continue;
        if (SceneObject* found = match(*child)) return found;
        if (SceneObject* found = FindActive(*child, match)) return found;
    }
    return nullptr;
}

} // namespace

Scene::Scene(Engine& engine)
    : engine(engine), thread(&thisThread), root(new SceneObject(*this, "")), templates(new SceneObject(*this, "")),
      routines(std::make_unique<Routines>(engine.clock))
{
    // Whatever hangs below this object counts as inactive, so the components of templates stay New
    // and get no hooks. Find and FindByTag search only below `root` and don't meet them.
    templates->activeSelf = false;
}

Scene::~Scene() = default;

void Scene::CheckThread() const { assert(thread == &thisThread && "the scene belongs to another thread"); }

SceneObject& Scene::Create(std::string name, SceneObject* parent)
{
    return Add(std::unique_ptr<SceneObject>(new SceneObject(*this, std::move(name))), parent ? *parent : *root);
}

SceneObject& Scene::CreateTemplate(std::string name) { return Create(std::move(name), templates.get()); }

SceneObject& Scene::Add(std::unique_ptr<SceneObject> object, SceneObject& parent)
{
    CheckThread();
    SceneObject& added = *object;
    // The object has to hang in the tree before its activity is applied, since that depends on its
    // parents, and OnCreate may look around.
    added.parent = &parent;
    parent.children.push_back(std::move(object));
    ApplyActivity(added);
    return added;
}

SceneObject* Scene::Find(std::string_view path) const
{
    CheckThread();
    // The first part of the path may match at any depth. For "Goal/Net", each active Goal is tried
    // in turn until one leads to an active Net.
    const size_t slash = path.find('/');
    return FindActive(*root, [&](SceneObject& object) -> SceneObject* {
        if (object.name != path.substr(0, slash)) return nullptr;
        if (slash == path.npos) return &object;
        SceneObject* end = object.Find(path.substr(slash + 1));
        return end && end->IsActive() ? end : nullptr;
    });
}

SceneObject* Scene::FindByTag(std::string_view tag) const
{
    CheckThread();
    return FindActive(*root, [&](SceneObject& object) { return object.tag == tag ? &object : nullptr; });
}

SceneObject& Scene::Instantiate(const SceneObject& original, SceneObject* parent)
{
    CopyMap copies;
    std::unique_ptr<SceneObject> copy = CopyOf(original, copies);
    // Fields are copied only when the whole tree exists, so copyFields can find in `copies` the
    // counterpart of an object or component that a field refers to. Add comes last, so OnCreate
    // sees the fields filled.
    for (const auto& [from, to] : copies.components)
        from->type->copyFields(*from, *to, copies);
    copy->name += "(Clone)";
    return Add(std::move(copy), parent ? *parent : *root);
}

// Links children and components directly instead of through Add, so no hook runs on a half-made
// copy.
std::unique_ptr<SceneObject> Scene::CopyOf(const SceneObject& original, CopyMap& copies)
{
    std::unique_ptr<SceneObject> copy(new SceneObject(*this, original.name));
    copy->tag = original.tag;
    copy->layer = original.layer;
    copy->transform.SetLocalPosition(original.transform.LocalPosition());
    copy->transform.SetLocalRotation(original.transform.LocalRotation());
    copy->transform.SetLocalScale(original.transform.LocalScale());
    copy->activeSelf = original.activeSelf;
    copies.objects[&original] = copy.get();
    for (const auto& component : original.components) {
        if (!component->type->make) {
            Log::Error("{}: its component {} can't be copied", original.name, TypeName(typeid(*component)));
            continue;
        }
        Component& added = *copy->components.emplace_back(component->type->make());
        added.type = component->type;
        added.object = copy.get();
        added.enabled = component->enabled;
        copies.components[component.get()] = &added;
    }
    for (const auto& child : original.children) {
        copy->children.push_back(CopyOf(*child, copies));
        copy->children.back()->parent = copy.get();
    }
    return copy;
}

void Scene::Define(std::string name, std::function<void(Scene&)> fill)
{
    definitions[std::move(name)] = std::move(fill);
}

void Scene::Load(std::string name)
{
    CheckThread();
    if (!definitions.contains(name)) return Log::Error("There is no scene {}", name);
    // Only notes the name, so the caller's own scene stays up until the frame ends. If Load is
    // called twice in a frame, the later name counts.
    nextName = std::move(name);
}

// An exception from a hook is logged and goes no further, so the other components still get their
// turn.
template <class... Args>
void Scene::Call(Component& component, void (Component::*hook)(Args...), Args... args)
{
    try {
        (component.*hook)(args...);
    } catch (...) {
        Log::Exception(fmt::format("{} of {}", TypeName(typeid(component)), component.object->name));
    }
}

template <class... Args>
void Scene::CallAll(void (Component::*hook)(Args...), Args... args)
{
    for (size_t i = 0; i < order.size(); ++i) // the hooks may add components
        if (order[i]->running && order[i]->stage == Component::Stage::Started) Call(*order[i], hook, args...);
}

void Scene::Frame()
{
    // Components that the hooks add are reached in the same pass. One that isn't running stays
    // Created and starts in the first frame that finds it running.
    for (size_t i = 0; i < order.size(); ++i) {
        if (!order[i]->running || order[i]->stage != Component::Stage::Created) continue;
        order[i]->stage = Component::Stage::Started;
        Call(*order[i], &Component::OnStart);
    }
    // Catches up with the clock by counting steps, so no error builds up from adding times. If a
    // step were 0.02 s, then at 0.13 s with 5 steps done the sixth (0.12) would run and the
    // seventh (0.14) would wait.
    for (; (fixedSteps + 1) * Clock::kFixedStep <= engine.clock.Time() + Clock::kRounding; ++fixedSteps)
        CallAll(&Component::OnFixedStep);
    CallAll(&Component::OnFrame);
}

void Scene::ResumeRoutines() { routines->Resume(); }

void Scene::LateFrame()
{
    // Each turn goes through all components before the next begins, so a later turn sees what the
    // earlier ones did in this frame.
    for (const LateTurn turn : {LateTurn::Bodies, LateTurn::Things, LateTurn::Cameras, LateTurn::Followers})
        for (size_t i = 0; i < order.size(); ++i)
            if (order[i]->lateTurn == turn && order[i]->running && order[i]->stage == Component::Stage::Started)
                Call(*order[i], &Component::OnLateFrame);
}

void Scene::EndFrame()
{
    // Routines come before the removal, so what they doom or load here still takes effect in this
    // frame.
    routines->ResumeAtFrameEnd();
    RemoveDoomed();
    if (!nextName.empty()) FillNext();
}

void Scene::Pause(bool paused) { CallAll(&Component::OnPause, paused); }

void Scene::FillNext()
{
    Clear(false);
    // The name is read after Clear, so a Load from OnDestroy still counts, and it is emptied
    // before the call, so a Load from `fill` holds for the next EndFrame. The function is copied
    // because `fill` may define its own scene anew.
    const auto fill = definitions[std::exchange(nextName, {})];
    try {
        fill(*this);
    } catch (...) {
        Log::Exception("Filling a scene");
    }
}

void Scene::Clear(bool survivorsToo)
{
    // Only the mark on a top object counts; whatever hangs below it stays or goes with it.
    for (const auto& object : root->children)
        if (survivorsToo || !object->survivesLoads) doomedObjects.push_back(object.get());
    RemoveDoomed();
}

void Scene::End()
{
    CallAll(&Component::OnQuit);
    Clear(false); // first, because these objects may still need those that survive loads
    // OnDestroy may create new objects, which have to go as well. The limit is for those that never stop doing so.
    for (int round = 0; round < 10 && !root->children.empty(); ++round)
        Clear(true);
}

void Scene::ApplyActivity(SceneObject& top)
{
    for (Component* component : top.GetComponentsBelow<Component>()) // a copy: the hooks may change the tree
        ApplyActivity(*component);
}

void Scene::ApplyActivity(Component& component)
{
    using Stage = Component::Stage;
    // OnCreate comes once, when the object is first active, even if the component is disabled.
    if (component.stage == Stage::New && component.object->IsActive()) {
        component.stage = Stage::Created;
        order.push_back(&component);
        Call(component, &Component::OnCreate);
    }
    // Read again, because OnCreate may have ended the component or switched its object off.
    const bool alive = component.stage == Stage::Created || component.stage == Stage::Started;
    const bool active = component.object->IsActive();
    if (const bool run = alive && active && component.enabled; run != component.running) {
        // Set before the hook, so that a nested call finds no change and doesn't repeat it.
        component.running = run;
        Call(component, run ? &Component::OnEnable : &Component::OnDisable);
    }
    // Disabling just the component leaves its routines running; only an inactive object stops
    // them.
    if (!active) routines->StopAll(component);
}

void Scene::End(Component& component)
{
    const bool wasCreated = component.stage != Component::Stage::New;
    // With this stage the component no longer counts as alive, so ApplyActivity calls OnDisable if
    // it was running. OnDestroy follows, but only for components that had OnCreate.
    component.stage = Component::Stage::Ended;
    ApplyActivity(component);
    routines->StopAll(component);
    if (wasCreated) Call(component, &Component::OnDestroy);
}

bool Scene::IsEnded(const Component* component) { return component->stage == Component::Stage::Ended; }

bool Scene::End(SceneObject& object)
{
    object.ended = true;
    std::vector<Component*> all = object.GetComponentsBelow<Component>();
    std::erase_if(all, IsEnded);
    for (Component* component : all) // OnDestroy may move others out of this object
        if (!IsEnded(component) && component->object->IsBelow(object)) End(*component);
    // Tells RemoveDoomed to look again: true if there were components still to end in this pass.
    return !all.empty();
}

void Scene::RemoveDoomed()
{
    while (!doomedComponents.empty() || !doomedObjects.empty()) { // OnDestroy may destroy more
        // The lists are emptied first, so whatever the hooks doom meanwhile lands in new ones and
        // gets the next round.
        const auto components = std::exchange(doomedComponents, {});
        const auto objects = std::exchange(doomedObjects, {});
        for (const auto& component : components)
            if (component && !IsEnded(component.Get())) End(*component);
        for (bool more = true; std::exchange(more, false);) // OnDestroy may also add components
            for (const auto& object : objects)
                if (object) more |= End(*object);

        // Removes all of them from the lists at once; one by one, each removal would go through the whole list.
        std::erase_if(order, IsEnded);
        // Only now are the components freed: `order` holds plain pointers, which had to go before.
        for (const auto& component : components)
            if (component) component->object->Release(*component);
        // An object may already have gone with its parent, hence the test.
        for (const auto& object : objects)
            if (object) object->parent->RemoveEnded();
    }
}

} // namespace drevan::engine
