/*
 * Checks that Add sets the item's owner, the latest call winning, and that one Remove takes out
 * the three entries of a and leaves b.
 */
#include "math/RegisteredList.h"
#include "math/NamedInstance.h"

#include <gtest/gtest.h>

using namespace drevan;

namespace {
struct Item {
    const char* owner = nullptr;
};
} // namespace

TEST(RegisteredList, RemovesEveryOccurrence)
{
    NamedInstance<RegisteredList<Item>> team("home");
    RegisteredList<Item>& list = team.Instance();
    Item a, b;
    list.Add(a, "first");
    list.Add(a, "second");
    list.Add(b, "third");
    list.Add(a, team.Name().c_str());
    EXPECT_STREQ(a.owner, "home");
    list.Remove(a);
    EXPECT_EQ(list.Items(), std::vector<Item*>{&b});
}
