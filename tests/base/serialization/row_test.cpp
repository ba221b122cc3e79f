#include "base/serialization/row.h"

#include <gtest/gtest.h>
#include <string>
#include <vector>

#include "engine/core/error.h"

namespace tolvi {
namespace {

struct Skill {
    std::string name;
    std::vector<Row<Skill>> upgrades;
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
    fire.Create().upgrades.push_back(same);
    EXPECT_EQ(fire->upgrades[0]->name, "fire");
    EXPECT_FALSE(fire == same);
}

}  // namespace
}  // namespace tolvi
