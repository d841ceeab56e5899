/*
 * Registers a list of classes with a script state. The list is a macro that applies another macro,
 * CLASS, to each name. It is expanded twice, first into declarations of the registering functions
 * and then into calls of them, so the two can't disagree. RegisterScriptClasses passes the same
 * state to each function, in the order of the list. Only the names of the classes are needed here,
 * as the functions are defined elsewhere, such as RegisterLuaManager in LuaManagerScript.cpp. To
 * add a class, define its function and put its name on the list.
 */
#include "app/scripts/ScriptClasses.h"

namespace drevan {

// A class has to come after its base class.
#define DREVAN_SCRIPT_CLASSES(CLASS)                                                                                   \
    CLASS(Vector3)                                                                                                     \
    CLASS(Quaternion)                                                                                                  \
    CLASS(Colour)                                                                                                      \
    CLASS(Transform)                                                                                                   \
    CLASS(SceneObject)                                                                                                 \
    CLASS(Component)                                                                                                   \
    CLASS(Input)                                                                                                       \
    CLASS(Widgets)                                                                                                     \
    CLASS(Motion)                                                                                                      \
    CLASS(Tween)                                                                                                       \
    CLASS(SFix)                                                                                                        \
    CLASS(SVector3)                                                                                                    \
    CLASS(IsDirtyClass)                                                                                                \
    CLASS(ConfigTable)                                                                                                 \
    CLASS(PlayerData)                                                                                                  \
    CLASS(FormationEntry)                                                                                              \
    CLASS(CoachTacticRoutineInfo)                                                                                      \
    CLASS(TeamData)                                                                                                    \
    CLASS(MatchData)                                                                                                   \
    CLASS(MatchSetting)                                                                                                \
    CLASS(AppConst)                                                                                                    \
    CLASS(Settings)                                                                                                    \
    CLASS(ColorConst)                                                                                                  \
    CLASS(LTLocalization)                                                                                              \
    CLASS(ByteBuffer)                                                                                                  \
    CLASS(Base)                                                                                                        \
    CLASS(View)                                                                                                        \
    CLASS(PanelManager)                                                                                                \
    CLASS(MapView)                                                                                                     \
    CLASS(LeagueMap)                                                                                                   \
    CLASS(CardDragDropManager)                                                                                         \
    CLASS(CanvasSelector)                                                                                              \
    CLASS(SoundManager)                                                                                                \
    CLASS(NetworkManager)                                                                                              \
    CLASS(ThreadManager)                                                                                               \
    CLASS(ResourceManager)                                                                                             \
    CLASS(AtlasManager)                                                                                                \
    CLASS(ConfigManager)                                                                                               \
    CLASS(GameManager)                                                                                                 \
    CLASS(MatchDataManager)                                                                                            \
    CLASS(GuideManager)                                                                                                \
    CLASS(GuideDataInfo)                                                                                               \
    CLASS(PlayerModelManager)                                                                                          \
    CLASS(LuaManager)                                                                                                  \
    CLASS(GameSDKManager)                                                                                              \
    CLASS(ServerList)                                                                                                  \
    CLASS(MainManager)                                                                                                 \
    CLASS(TeamdataFileMgr)                                                                                             \
    CLASS(LuaBehaviour)                                                                                                \
    CLASS(DialogueHelper)                                                                                              \
    CLASS(Films)                                                                                                       \
    CLASS(CardView)                                                                                                    \
    CLASS(ActorAnimatorController)                                                                                     \
    CLASS(LuaDefine)                                                                                                   \
    CLASS(LuaHelper)                                                                                                   \
    CLASS(Util)

// The ## joins Register and the name into one word: CLASS(LuaManager) becomes the declaration of
// RegisterLuaManager, including its semicolon. The declaration belongs to the namespace drevan, so
// the definition has to be there too, with the same parameter and without static. If the
// definition is missing or takes something else, this file still compiles, but the program can't
// be linked.
#define CLASS(name) void Register##name(script::State& state);
// CLASS is passed without parentheses, so the preprocessor hands over its bare name and expands it
// only where the list applies it to a class. No semicolon follows because each declaration brings
// its own. The #undef afterwards is needed since CLASS gets a different body further down, and a
// macro can't be redefined with another body while the first is in force.
DREVAN_SCRIPT_CLASSES(CLASS)
#undef CLASS

void RegisterScriptClasses(script::State& state)
{
// This time the same names become calls, RegisterVector3(state) being the first. The macro's text
// refers to the parameter of RegisterScriptClasses by name, so renaming that parameter means
// changing this line too. The functions return nothing, so there is no result to check.
#define CLASS(name) Register##name(state);
    // The calls run from the top of the list to its bottom, from RegisterVector3 to RegisterUtil,
    // so moving a name changes when its class is registered. A name listed twice would still
    // compile, since a function may be declared repeatedly, but its class would be registered
    // twice.
    DREVAN_SCRIPT_CLASSES(CLASS)
#undef CLASS
}

} // namespace drevan
