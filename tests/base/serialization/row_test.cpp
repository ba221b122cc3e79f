/*
 * Checks a record holder that may be empty, a list of such records and a map of them, with a
 * record type that contains a list of its own kind. The first test follows sharing and equality
 * through copies. The second looks for what is not there: Find answers null where the index
 * operator throws.
 */
#include "base/serialization/row.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <string>

#include "engine/core/error.h"

namespace tolvi {
namespace {

struct Skill {
    std::string name;
    // Names Skill while it is still incomplete, so Rows has to accept an incomplete type.
    Rows<Skill> upgrades;
    bool operator==(const Skill&) const = default;
};

TEST(Row, CopiesShareTheRecordAndCompareByValue) {
    Row<Skill> fire;
    EXPECT_FALSE(fire);
    EXPECT_EQ(fire.Get(), nullptr);
    EXPECT_THROW(fire->name.size(), engine::Error);

    fire.Create().name = "fire";
    const Row<Skill> same = fire;
    EXPECT_EQ(same.Get(), fire.Get());

    Row<Skill> twin;
    EXPECT_FALSE(twin == fire);
    twin.Create().name = "fire";
    EXPECT_EQ(twin, fire);

    // The old record lives on in its other owner.
    fire.Create().upgrades.Add().name = "blaze";
    EXPECT_EQ(same->name, "fire");
    EXPECT_EQ(fire->upgrades[0].name, "blaze");
    EXPECT_FALSE(fire == same);
}

TEST(Row, ListsAndMapsAnswerNullForWhatIsNotThere) {
    Rows<Skill> skills;
    skills.Add().name = "fire";
    skills.AddAbsent();
    // The absent row counts and takes index 1, yet a lookup there answers like index 2, which is
    // past the end.
    EXPECT_EQ(skills.Count(), 2u);
    EXPECT_EQ(skills.Find(0)->name, "fire");
    EXPECT_EQ(skills.Find(1), nullptr);
    EXPECT_EQ(skills.Find(2), nullptr);
    EXPECT_THROW(skills[1], engine::Error);
    EXPECT_THROW(skills[2], engine::Error);
    skills.Add().name = "frost";
    std::string present;
    for (const Skill& skill : skills) present += skill.name + " ";
    EXPECT_EQ(present, "fire frost ") << "whoever leaves out a row doesn't end the list";

    RowMap<std::string, Skill> by_key;
    by_key.Add("f").name = "fire";
    by_key.Add("b").name = "blaze";
    // Adding f again leaves one entry with the new name in its old place. The walk below gives f
    // before b, so it follows insertion and not the order of keys.
    by_key.Add("f").name = "frost";
    EXPECT_EQ(by_key.Find("x"), nullptr);
    EXPECT_THROW(by_key["x"], engine::Error);
    std::string names;
    for (const auto& [key, skill] : by_key) names += key + "=" + skill.name + " ";
    EXPECT_EQ(names, "f=frost b=blaze ");
}

}  // namespace
}  // namespace tolvi
