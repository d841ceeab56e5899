/*
 * Checks the rules of the scene by running an Engine frame by frame: the order of the components'
 * calls, the life of objects and handles, searches, templates, loading and the arithmetic of
 * transforms. Reporter components append their name and the call to one global string, and
 * TakeCalls returns and empties it, so that a comparison sees only what happened since the last
 * one. Destroy and Load do their work in the next Frame, so tests call Frame(0), which lets no
 * time pass, before they look at the result.
 */
#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/Routine.h"
#include "engine/SceneObject.h"

#include <gtest/gtest.h>

#include <stdexcept>

using namespace drevan::engine;

namespace {

std::string calls; // of the components below, since the last TakeCalls

std::string TakeCalls() { return std::exchange(calls, {}); }

struct Reporter : Component {
    Reporter() = default;
    explicit Reporter(std::string name, LateTurn turn = LateTurn::Things) : Component(turn), name(std::move(name)) {}
    // Lists what a copy of the component takes over from its original. The handles are included so
    // that CopiesTemplatesWithTheirComponents can check where those of a copy lead.
    static void Describe(auto& fields) { fields.Field("name", &Reporter::name).Field("friends", &Reporter::friends); }

    void OnCreate() override { Report("create"); }
    void OnEnable() override { Report("enable"); }
    void OnStart() override { Report("start"); }
    void OnFixedStep() override { Report("fixed"); }
    void OnFrame() override { Report("frame"); }
    void OnLateFrame() override { Report("late"); }
    void OnDisable() override { Report("disable"); }
    void OnDestroy() override { Report("destroy"); }

    void Report(const char* hook) { calls += name + "." + hook + " "; }
    std::string name;
    std::vector<Handle<Reporter>> friends;
};

class SceneTest : public testing::Test {
protected:
    // The string is shared, and the engine of the test before may have added calls while it was
    // destroyed.
    SceneTest() { calls.clear(); }
};

} // namespace

TEST_F(SceneTest, CallsComponentsInOrder)
{
    {
        Engine engine;
        SceneObject& object = engine.scene.Create("Ball");
        object.AddComponent<Reporter>("a");
        Reporter& b = object.AddComponent<Reporter>("b");
        // Both calls happen within AddComponent, so "a" is enabled before "b" exists. OnStart
        // waits for the first frame.
        EXPECT_EQ(TakeCalls(), "a.create a.enable b.create b.enable ");

        engine.Frame(0.01);
        // Each kind of call goes to both components before the next kind begins. 0.01 s is too
        // short for a fixed step.
        EXPECT_EQ(TakeCalls(), "a.start b.start a.frame b.frame a.late b.late ");
        b.SetEnabled(false);
        engine.Frame(0.03); // 0.04 s in all: two steps of 0.02
        EXPECT_EQ(TakeCalls(), "b.disable a.fixed a.fixed a.frame a.late ");

        object.SetActive(false);
        // Has no effect yet: "b" is called only when its object is active too.
        b.SetEnabled(true);
        engine.Frame(0);
        // "b" was disabled before, so the object's deactivation is reported to "a" alone, and the
        // frame calls neither.
        EXPECT_EQ(TakeCalls(), "a.disable ");
        object.SetActive(true);
        EXPECT_EQ(TakeCalls(), "a.enable b.enable ");

        b.Destroy();
        EXPECT_EQ(object.GetComponents<Reporter>().size(), 2u);
        engine.Frame(0);
        // Destroy only marks the component. It takes part in one more frame and is disabled and
        // destroyed at the end of it.
        EXPECT_EQ(TakeCalls(), "a.frame b.frame a.late b.late b.disable b.destroy ");
        EXPECT_EQ(object.GetComponents<Reporter>().size(), 1u);
    }
    // Destroying the engine also disables and destroys what is left in the scene.
    EXPECT_EQ(TakeCalls(), "a.disable a.destroy ");
}

TEST_F(SceneTest, RunsLateFramesInGroups)
{
    Engine engine;
    SceneObject& object = engine.scene.Create("Ball");
    object.AddComponent<Reporter>("plate", LateTurn::Followers);
    object.AddComponent<Reporter>("camera", LateTurn::Cameras);
    object.AddComponent<Reporter>("thing");
    object.AddComponent<Reporter>("body", LateTurn::Bodies);
    engine.Frame(0);
    TakeCalls();
    engine.Frame(0);
    // The group decides, not the order of adding: bodies, things, cameras, followers. "thing" has
    // the default group. Only the end is compared, because the OnFrame calls come first.
    EXPECT_TRUE(TakeCalls().ends_with("body.late thing.late camera.late plate.late "));
}

TEST_F(SceneTest, CreatesComponentsWhenFirstActive)
{
    Engine engine;
    SceneObject& parent = engine.scene.Create("Parent");
    parent.SetActive(false);
    SceneObject& child = engine.scene.Create("Child", &parent);
    // The child is active itself, but its parent isn't, so OnCreate has to wait.
    child.AddComponent<Reporter>("a");
    engine.scene.Create("Other").AddComponent<Reporter>("never").Object().Destroy();
    engine.Frame(0);
    TakeCalls();

    // Leaving the inactive parent makes the child active, and the calls that were held back follow
    // at once, without a frame.
    child.SetParent(nullptr);
    EXPECT_EQ(TakeCalls(), "a.create a.enable ");
}

TEST_F(SceneTest, HandlesBecomeNullWithTheirTarget)
{
    Engine engine;
    Handle<SceneObject> parent = &engine.scene.Create("Parent");
    Handle<SceneObject> child = &engine.scene.Create("Child", parent.Get());
    Handle<Reporter> component = &child->AddComponent<Reporter>("a");
    child->Destroy();
    // The child is now destroyed twice, by itself and with its parent, which has to have the
    // effect of one.
    parent->Destroy();
    // The targets exist until the end of the frame, and the handles lead to them until then.
    EXPECT_TRUE(parent && child && component);
    engine.Frame(0);
    EXPECT_FALSE(parent || child || component);
}

TEST_F(SceneTest, FindsActiveObjectsByNamePathAndTag)
{
    Engine engine;
    SceneObject& manager = engine.scene.Create("GameManager");
    SceneObject& pool = engine.scene.Create("ObjectPool", &manager);
    SceneObject& hidden = engine.scene.Create("Hidden", &pool);
    SceneObject& camera = engine.scene.Create("Camera", &pool);
    camera.tag = "GuiCamera";
    hidden.SetActive(false);

    EXPECT_EQ(engine.scene.Find("Camera"), &camera);
    // A path may begin at an object that has a parent, but each further name has to be a direct
    // child. "GameManager/Camera" leaves out the pool and finds nothing.
    EXPECT_EQ(engine.scene.Find("ObjectPool/Camera"), &camera);
    EXPECT_EQ(engine.scene.Find("GameManager/Camera"), nullptr);
    EXPECT_EQ(engine.scene.FindByTag("GuiCamera"), &camera);
    EXPECT_EQ(engine.scene.Find("Hidden"), nullptr);
    EXPECT_EQ(engine.scene.Find("ObjectPool/Hidden"), nullptr);
    // Unlike the scene's Find, that of an object also returns inactive ones.
    EXPECT_EQ(manager.Find("ObjectPool/Hidden"), &hidden);
}

TEST_F(SceneTest, CopiesTemplatesWithTheirComponents)
{
    Engine engine;
    SceneObject& original = engine.scene.CreateTemplate("Effect");
    original.layer = 10;
    Reporter& stranger = engine.scene.Create("Stranger").AddComponent<Reporter>("c");
    Reporter& first = original.AddComponent<Reporter>("a");
    // One friend is part of the template and one is outside it, so the copy has to treat them
    // differently.
    first.friends = {&engine.scene.Create("Spark", &original).AddComponent<Reporter>("b"), &stranger};
    EXPECT_EQ(TakeCalls(), "c.create c.enable ") << "a template's components only wait to be copied";
    EXPECT_EQ(engine.scene.Find("Effect"), nullptr);

    SceneObject& copy = engine.scene.Instantiate(original);
    // Only the copy comes to life, the parent's component before the child's.
    EXPECT_EQ(TakeCalls(), "a.create a.enable b.create b.enable ");
    EXPECT_EQ(copy.name, "Effect(Clone)");
    EXPECT_EQ(copy.layer, 10);
    const auto& friends = copy.GetComponent<Reporter>()->friends;
    // A handle to something within the template leads to its counterpart in the copy; one to
    // something outside stays as it is.
    EXPECT_EQ(friends[0].Get(), copy.Find("Spark")->GetComponent<Reporter>());
    EXPECT_EQ(friends[1].Get(), &stranger);
}

TEST_F(SceneTest, LoadKeepsOnlySurvivingObjects)
{
    Engine engine;
    engine.scene.Define("Main", [](Scene& scene) { scene.Create("Menu"); });
    Handle<SceneObject> root = &engine.scene.Create("Root");
    Handle<SceneObject> child = &engine.scene.Create("Child", root.Get());
    Handle<SceneObject> other = &engine.scene.Create("Other");
    // Keeps the root as well, since the child depends on its parent.
    child->SurviveLoads();

    engine.scene.Load("Main");
    // Load only makes a request; the old objects stay until the next frame carries it out.
    EXPECT_TRUE(engine.scene.IsLoading() && other);
    engine.Frame(0);
    EXPECT_FALSE(engine.scene.IsLoading());
    EXPECT_TRUE(root && child);
    EXPECT_FALSE(other);
    EXPECT_NE(engine.scene.Find("Menu"), nullptr);
}

TEST_F(SceneTest, OnDestroyCanUseSurvivorsAndMoveChildren)
{
    struct Owner : Component {
        Routine Wait() { co_await NextFrame(); }
        void OnDestroy() override
        {
            // Takes the effect out of the object that is being destroyed, so that it isn't
            // destroyed along with it.
            child->SetParent(GetEngine().scene.Find("Pool"));
            StartRoutine(Wait()); // never runs, because the component is being destroyed
        }
        Handle<SceneObject> child;
    };
    LogCapture log;
    {
        Engine engine;
        engine.scene.Create("Pool").SurviveLoads();
        for (const char* name : {"a", "b"}) {
            SceneObject& object = engine.scene.Create("Player");
            Owner& owner = object.AddComponent<Owner>();
            owner.child = &engine.scene.Create("Effect", &object);
            owner.child->AddComponent<Reporter>(name);
        }
        engine.scene.Find("Player")->Destroy();
        engine.Frame(0);
        TakeCalls();
        engine.Frame(0);
        // One player is gone, but its effect lives on under "Pool", so both effects still get
        // their calls.
        EXPECT_EQ(TakeCalls(), "a.frame b.frame a.late b.late ");
    }
    // One error for each of the two owners, whose StartRoutine was refused in OnDestroy.
    EXPECT_EQ(log.Count(LogLevel::Error), 2u);
    // The second player goes with the engine and moves its effect too. Both effects then end with
    // "Pool", in the order in which they were moved there.
    EXPECT_EQ(TakeCalls(), "a.disable a.destroy b.disable b.destroy ");
}

TEST_F(SceneTest, OnDestroyCanChangeOtherDestroyedObjects)
{
    struct ChangesOther : Component {
        void OnDestroy() override
        {
            // The other object is already waiting for its destruction. A component that it gets
            // now is still created, and then destroyed in the same frame.
            other->AddComponent<Reporter>("a").Destroy();
            other->Destroy();
        }
        Handle<SceneObject> other;
    };
    Engine engine;
    SceneObject& other = engine.scene.Create("Other");
    other.Destroy();
    SceneObject& object = engine.scene.Create("Ball");
    object.AddComponent<ChangesOther>().other = &other;
    object.Destroy();
    engine.Frame(0);
    EXPECT_EQ(TakeCalls(), "a.create a.enable a.disable a.destroy ");
    // A second frame shows that nothing was left behind that would be destroyed again.
    engine.Frame(0);
    EXPECT_EQ(TakeCalls(), "");
}

TEST_F(SceneTest, AnExceptionAffectsNoOtherComponent)
{
    struct Broken : Component {
        void OnFrame() override { throw std::runtime_error("out of order"); }
    };
    Engine engine;
    SceneObject& object = engine.scene.Create("Ball");
    object.AddComponent<Broken>();
    // Added after the broken one, so that its calls come later in the same frame and would be lost
    // if the exception ended the frame.
    object.AddComponent<Reporter>("a");
    TakeCalls();
    LogCapture log;
    engine.Frame(0);
    EXPECT_TRUE(log.Contains("Ball: out of order"));
    EXPECT_EQ(TakeCalls(), "a.start a.frame a.late ");
}

TEST(SceneDeathTest, BelongsToOneThread) // suites called "...DeathTest" run first, while there is one thread
{
    Engine engine;
    // EXPECT_DEATH runs the statement in a child process, so the test program survives, and looks
    // for the text in what the child writes to stderr.
    EXPECT_DEATH(std::thread([&] { engine.scene.Create("Ball"); }).join(), "belongs to another thread");
}

TEST(Transform, KeepsItsPlaceInTheWorldUnderAnotherParent)
{
    Engine engine;
    SceneObject& parent = engine.scene.Create("Parent");
    parent.transform.SetLocalPosition({1, 2, 3});
    parent.transform.SetLocalRotation(Quaternion::FromEuler({0, 90, 0}));
    parent.transform.SetLocalScale({2, 2, 2});
    SceneObject& child = engine.scene.Create("Child");
    child.transform.SetLocalPosition({1, 2, 5});

    // Keeps the place in the world, so the local position, rotation and scale have to be
    // calculated anew.
    child.SetParent(&parent);
    // Compares the squared distance, so the points may be about 0.00003 apart.
    const auto expectNear = [](Vector3 a, Vector3 b) { EXPECT_LT(Dot(a - b, a - b), 1e-9f); };
    expectNear(child.transform.Position(), {1, 2, 5});
    // In the world the child is (0, 0, 2) away from the parent. That is -2 along the parent's x
    // axis, and its scale of 2 makes it -1.
    expectNear(child.transform.LocalPosition(), {-1, 0, 0}); // the parent's x axis points along -z
    expectNear(child.transform.LocalScale(), {0.5f, 0.5f, 0.5f});
    expectNear(child.transform.Rotation() * Vector3{0, 0, 1}, {0, 0, 1});
    expectNear(child.transform.ToLocal(child.transform.ToWorld({4, 5, 6})), {4, 5, 6});

    parent.transform.SetLocalPosition({1, 2, 4});
    // The local position stays, so the child follows the parent's step of 1 along z.
    expectNear(child.transform.Position(), {1, 2, 6});

    child.SetParent(nullptr, false);
    // With false the local values are kept instead, and without a parent they are the place in the
    // world.
    expectNear(child.transform.Position(), {-1, 0, 0});
}

TEST(Quaternion, TurnsIntoAnglesAndBack)
{
    for (const Vector3 degrees : {Vector3{30, 40, 50}, {-170, 80, 100}, {20, 90, 0}, {0, -90, 30}}) {
        const Quaternion rotation = Quaternion::FromEuler(degrees);
        // Different angles can describe the same rotation, so the rotations are compared, not the
        // angles. A quaternion and its negative turn alike, hence the absolute value.
        EXPECT_NEAR(std::abs(Dot(rotation, Quaternion::FromEuler(rotation.ToEuler()))), 1, 1e-5);
        // The forward vector has length 2 and the upward one isn't at right angles to it;
        // LookRotation has to correct both.
        const Quaternion looking = Quaternion::LookRotation(rotation * Vector3{0, 0, 2}, rotation * Vector3{0, 1, 1});
        EXPECT_NEAR(std::abs(Dot(rotation, looking)), 1, 1e-5);
    }
    // About x first: the y axis turns to z, which the turn about y brings to x.
    const Vector3 turned = Quaternion::FromEuler({90, 90, 0}) * Vector3{0, 1, 0};
    // In the opposite order the y axis would stay in place at first and then turn to z, which
    // gives an x of 0.
    EXPECT_NEAR(turned.x, 1, 1e-6);
}
