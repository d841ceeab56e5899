/*
 * Registers a few C++ types with script::Class and script::Enum and uses them from short scripts.
 * The fixture binds everything in its constructor and hands the script a global "team", which C++
 * goes on owning. Eval turns both results and errors into text, so correct use and misuse are
 * checked with the same kind of table. The later tests deal with identity, lifetime and callbacks,
 * where the script and C++ hold the same objects and either side may let go first.
 */
#include "script/Class.h"
#include "engine/Log.h"
#include "script/State.h"

#include <gtest/gtest.h>

#include <numeric>

using namespace drevan;

namespace {

/// A small value type: every script value contains its own copy.
struct Point {
    int x = 0, y = 0;
    bool operator==(const Point&) const = default;
    // Scripts get this text from tostring, which is how Eval can report a point as "7,10".
    std::string ToString() const { return std::to_string(x) + "," + std::to_string(y); }
};

/// Objects of this class are created by scripts and kept by C++.
struct Player {
    explicit Player(int id = 0, std::string name = "nobody") : id(id), name(std::move(name)) { ++living; }
    // Copies have to be counted too, because the destructor counts down for every object. As this
    // constructor is declared, there is no implicit move constructor, and moves come through here
    // as well.
    Player(const Player& other) : id(other.id), name(other.name), place(other.place) { ++living; }
    Player& operator=(const Player&) = default;
    ~Player() { --living; }
    int id;
    std::string name;
    Point place;
    // The count is shared by all tests and includes the captain of each team, so a test compares
    // it with an earlier value.
    static inline int living = 0;
};

struct Base {
    // The virtual destructor makes the type polymorphic, so that the dynamic type behind a Base
    // pointer can be found.
    virtual ~Base() = default;
    int Kind() const { return 1; }
    int GetRank() const { return rank; }
    void SetRank(int newRank) { rank = newRank; }
    int rank = 0;
};

/// Objects of this class are owned by C++. Their part of type Base isn't at their start.
struct Team : engine::Tracked, Base {
    std::vector<std::shared_ptr<Player>> players;
    std::map<std::string, int> goals;
    std::function<int(int)> score;
    std::shared_ptr<Point> mark;
    // The captain is a part of the team, not a shared object, and so ends with it even while a
    // script still refers to him.
    Player captain{7, "captain"};

    void Add(std::shared_ptr<Player> player) { players.push_back(std::move(player)); }
    // Returns null for an unknown id, which a script sees as nil.
    std::shared_ptr<Player> Find(int id) const
    {
        for (const auto& player : players)
            if (player->id == id) return player;
        return nullptr;
    }
    std::string Find(const std::string& name) const { return "by name " + name; }
    static int Size() { return size; }
    static void SetSize(int newSize) { size = newSize; }
    static inline int size = 11;
};

enum class Role { Keeper = 1, Striker = 13 };

class ClassTest : public testing::Test {
protected:
    ClassTest()
    {
        // Both constructors become Math.Point.New, and the arguments decide which one runs. The
        // functions __add and __mul give scripts the operators + and *.
        script::Class<Point>(state, "Math.Point")
            .Constructor<>()
            .Constructor<int, int>()
            .Field("x", &Point::x)
            .Field("y", &Point::y)
            .Static("__add",
                    [](Point a, Point b) {
                        return Point{a.x + b.x, a.y + b.y};
                    })
            .Static("__mul",
                    [](Point a, int n) {
                        return Point{a.x * n, a.y * n};
                    })
            .Static("Sum", [](const Point& a, const std::shared_ptr<Point>& b) { return a.x + b->x; });
        script::Class<Player>(state, "Player")
            .Constructor<>()
            .Constructor<int, std::string>()
            .Field("id", &Player::id)
            .Field("name", &Player::name)
            .Field("place", &Player::place);
        // Rank has a getter and a setter. Half has just a getter, so assigning to it raises an
        // error.
        script::Class<Base>(state, "Game.Base")
            .Function("Kind", &Base::Kind)
            .Property("Rank", &Base::GetRank, &Base::SetRank)
            .Property("Half", [](const Base& base) { return base.rank * 0.5; });
        // Without a constructor here, scripts can't create a team. Find is bound twice under one
        // name, and the type of the argument picks the function. The lambdas are needed because
        // &Team::Find alone would be ambiguous.
        script::Class<Team>(state, "Game.Team")
            .Base<Base>()
            .Function("Add", &Team::Add)
            .Function("Find", [](const Team& team, int id) { return team.Find(id); })
            .Function("Find", [](const Team& team, const std::string& name) { return team.Find(name); })
            .Function("Sum",
                      [](Team&, std::vector<int> numbers, std::optional<int> start) {
                          // A missing start counts as 0, so {1, 2} gives 3, and 13 with a start of
                          // 10.
                          return std::accumulate(numbers.begin(), numbers.end(), start.value_or(0));
                      })
            .Function("Ids", [](Team&) { return std::tuple(int64_t(1) << 53, int64_t(1) << 62, uint64_t(5)); })
            .Function("Same", [](Team&, int64_t id) { return id == int64_t(1) << 62; })
            .Function("Fail", [](Team&) { throw script::Error("no such thing"); })
            .Function("Count", [](Team&, const std::vector<script::Value>& all) { return all.size(); })
            .Function("SetScore", [](Team& team, std::function<int(int)> score) { team.score = std::move(score); })
            .Field("players", &Team::players)
            .Field("goals", &Team::goals)
            .Field("captain", &Team::captain)
            .Field("mark", &Team::mark)
            .StaticProperty("Size", &Team::Size, &Team::SetSize)
            .StaticProperty("Least", [] { return 7; })
            .Constant("kMax", 11)
            .Constant("kOrigin", Point{1, 2});
        script::Enum(state, "Role").Value("Keeper", Role::Keeper).Value("Striker", Role::Striker);
        // A plain pointer leaves the team with the fixture, so the script can't keep it alive.
        state.Globals().Set("team", team.get());
    }

    /// Returns the value of a script expression as text, or the error that it raises.
    std::string Eval(const std::string& expression)
    {
        // pcall returns the result or the error message as its second value, so tostring handles
        // both alike. A script without "return" gives "nil". Everything stands on one line, which
        // is why expected errors begin with "test:1:".
        state.Run("local good, value = pcall(function() " + expression + " end) result = tostring(value)", "test");
        return state.Globals().Get<std::string>("result");
    }

    script::State state;
    std::unique_ptr<Team> team = std::make_unique<Team>();
};

} // namespace

TEST_F(ClassTest, ExposesAllKindsOfMembers)
{
    // The product comes before the sum: (1, 2) + (3, 4) * 2 is (7, 10). A rank of 5 and its half
    // give 7.5. Count shows that nils are counted as arguments, even the last one. Of the numbers
    // from Ids, 2^53 arrives as an ordinary number and is printed in shortened form, whereas 2^62
    // keeps all its digits and comes back to C++ unchanged.
    const std::pair<const char*, const char*> cases[] = {
        {"return Math.Point.New(1, 2)", "1,2"},
        {"return Math.Point.New(1, 2) + Math.Point.New(3, 4) * 2", "7,10"},
        {"return Math.Point.New() == Math.Point.New(0, 0)", "true"},
        {"return Math.Point.New(2.5, 3.5)", "2,4"}, // halves are rounded to the even number
        {"local p = Math.Point.New() p.x = 5 return p", "5,0"},
        {"local p = Math.Point.New(2, 3) return Math.Point.Sum(p, p)", "4"},
        {"return Player.New(3, 'Ann').name", "Ann"},
        {"local p = Player.New() p.place = Math.Point.New(4, 4) return p.place", "4,4"},
        {"return team:Kind()", "1"},
        {"team.Rank = 5 return team.Rank + team.Half", "7.5"},
        {"return team.kMax + Game.Team.kMax", "22"},
        {"return Game.Team.kOrigin", "1,2"},
        {"Game.Team.Size = 5 return Game.Team.Size", "5"},
        {"return Role.Striker", "13"},
        {"team.goals = {Ann = 2} return team.goals.Ann", "2"},
        {"return team:Find('Ann')", "by name Ann"},
        {"return team:Find(99)", "nil"},
        {"return team:Sum({1, 2})", "3"},
        {"return team:Sum({1, 2}, 10)", "13"},
        {"return team:Count(1, nil, 'a', nil)", "4"},
        {"local exact, long, small = team:Ids() return exact .. ' ' .. long .. ' ' .. small",
         "9.007199254741e+15 4611686018427387904 5"},
        {"local _, long = team:Ids() return team:Same(long)", "true"},
        {"team.captain.id = 8 return team.captain.id", "8"},
        {"return team.captain == team.captain", "true"},
    };
    for (const auto& [expression, expected] : cases)
        EXPECT_EQ(Eval(expression), expected) << expression;
}

TEST_F(ClassTest, MisuseRaisesAClearError)
{
    // Arguments are numbered without the object before the colon, so the list given to team:Sum is
    // #1. An error names the class that declares the member, hence Game.Base.Rank for a team. With
    // overloads no single type is expected, so Find gets a general message. The value 1e10 is a
    // number, but larger than the 32-bit maximum of 2147483647.
    const std::pair<const char*, const char*> cases[] = {
        {"team:Sum('x')", "test:1: bad argument #1 to 'Game.Team.Sum' (list<32-bit number> expected, got string)"},
        {"team:Sum({1}, {})", "test:1: bad argument #2 to 'Game.Team.Sum' (32-bit number expected, got table)"},
        {"Math.Point.New(1e10, 1)",
         "test:1: bad argument #1 to 'Math.Point.New' (32-bit number expected, got 10000000000)"},
        {"team:Find({})", "test:1: invalid arguments to method: Game.Team.Find"},
        {"team:Find()", "test:1: invalid arguments to method: Game.Team.Find"},
        {"team:Add(Math.Point.New())", "test:1: bad argument #1 to 'Game.Team.Add' (Player expected, got Math.Point)"},
        {"team.Sum({1})", "test:1: 'Game.Team.Sum' needs a Game.Team, called with ':' (got table)"},
        {"team:Sum(io.stdout)",
         "test:1: bad argument #1 to 'Game.Team.Sum' (list<32-bit number> expected, got userdata)"},
        {"team.Add(io.stdout)", "test:1: 'Game.Team.Add' needs a Game.Team, called with ':' (got userdata)"},
        {"return team.Ranc", "test:1: Game.Team has no member 'Ranc'"},
        {"team.Half = 1", "test:1: member 'Game.Team.Half' can't be changed"},
        {"Game.Team.Least = 1", "test:1: member 'Game.Team.Least' can't be changed"},
        {"team.Rank = 'high'", "test:1: bad argument #1 to 'Game.Base.Rank' (32-bit number expected, got string)"},
        {"Game.Team.New()", "test:1: Game.Team.New: scripts can't create objects of this class"},
        {"team:Fail()", "test:1: no such thing"},
    };
    for (const auto& [expression, expected] : cases)
        EXPECT_EQ(Eval(expression), expected) << expression;
}

TEST_F(ClassTest, OneObjectIsOneScriptValue)
{
    // The player is a table key here, and the entry is found with what team:Find returns. That
    // works only if both are the same script value, not two wrappers of one object.
    EXPECT_EQ(Eval("local ann = Player.New(3, 'Ann') team:Add(ann) marks = {[ann] = 'x'} return marks[team:Find(3)]"),
              "x");
    // The script counts the list from 1 and C++ from 0, so both checks look at the same player.
    EXPECT_EQ(Eval("team:Find(3).name = 'Bea' return team.players[1].name"), "Bea");
    EXPECT_EQ(team->players[0]->name, "Bea");

    // C++ and the script share a value that C++ keeps.
    EXPECT_EQ(Eval("local p = Math.Point.New(1, 1) team.mark = p p.x = 9 return rawequal(team.mark, p)"), "true");
    EXPECT_EQ(team->mark->x, 9);

    // Scripts see an object as its dynamic type, whatever the type of the pointer.
    state.Globals().Set("rival", std::shared_ptr<Base>(std::make_shared<Team>()));
    // Sum is known to Team alone and gives 1, and Kind from Base adds another 1.
    EXPECT_EQ(Eval("return rival:Sum({1}) + rival:Kind()"), "2");
}

TEST_F(ClassTest, AnObjectLivesAsLongAsSomeoneHoldsIt)
{
    const int before = Player::living;
    Eval("team:Add(Player.New(3, 'Ann')) Player.New(4, 'gone')");
    // The second player is held by nobody but still exists until the garbage is collected.
    state.CollectGarbage();
    EXPECT_EQ(Player::living, before + 1);
    EXPECT_EQ(Eval("ann = team:Find(3)"), "nil");
    // Now C++ lets go, and the script's variable "ann" alone keeps the player alive.
    team->players.clear();
    state.CollectGarbage();
    EXPECT_EQ(Eval("return ann.name"), "Ann");

    // The script stores the captain, who lies inside the team. Once the team is deleted, both
    // values must count as null, although the script still has them.
    EXPECT_EQ(Eval("captain = team.captain return IsNull(team)"), "false");
    team.reset();
    EXPECT_EQ(Eval("return IsNull(team) and IsNull(captain) and IsNull(nil)"), "true");
    // Using a value whose object is gone raises an error that names its type, instead of reaching
    // into freed memory.
    EXPECT_EQ(Eval("team:Kind()"),
              "test:1: 'Game.Base.Kind' needs a Game.Base, called with ':' (got Game.Team that no longer exists)");
    EXPECT_EQ(Eval("return captain.id"),
              "test:1: 'Player.id' needs a Player, called with ':' (got Player that no longer exists)");
}

TEST_F(ClassTest, ScriptFunctionsWorkAsCallbacks)
{
    Eval("team:SetScore(function(n) return n * 2 end)");
    EXPECT_EQ(team->score(4), 8);
    Eval("team:SetScore(function(n) error('oh') end)");
    // The capture has to exist before the call that logs.
    engine::LogCapture log;
    // An error in a script callback doesn't reach the C++ caller. It is logged, and the call
    // returns 0.
    EXPECT_EQ(team->score(4), 0);
    EXPECT_TRUE(log.Contains("test:1: oh"));
    Eval("team:SetScore(nil)");
    // Passing nil leaves an empty std::function, so C++ can test whether a callback is set.
    EXPECT_FALSE(team->score);
}
