#include "tests/ui/lists/fresh_rows.h"

#include "engine/ui/look.h"

namespace game {
namespace {

struct Hero {
    std::string name;
    int stars = 0;
    std::string face = {};
};

struct HeroRow : engine::Component {
    void OnCreate() override {
        name = engine::AddWidget<Text>(Object(), "name", engine::AreaLayout::At(0, 0, 200, 40));
        stars = engine::AddWidget<ProgressBar>(Object(), "stars", engine::AreaLayout::At(0, 40, 200, 20));
        face = engine::AddWidget<Picture>(Object(), "face", engine::AreaLayout::At(0, 60, 64, 64));
    }
    void SetData(const Hero& hero) {
        name->SetValue(hero.name);
        stars->SetValue(static_cast<float>(hero.stars) / 5);
        DownloadSyncKeeper::SetAddressableRawImage(face, hero.face);
    }
    Widget<Text> name;
    Widget<ProgressBar> stars;
    Widget<Picture> face;
};

// Three rows as people write them in a hurry.
void ForgetsStars(HeroRow& row, const Hero& hero) {
    row.name->SetValue(hero.name);
    if (hero.stars > 0) row.stars->SetValue(static_cast<float>(hero.stars) / 5);
}
void KeepsTheColour(HeroRow& row, const Hero& hero) {
    row.SetData(hero);
    if (hero.stars == 5) row.name->SetColor(engine::look::gold);
}
void NeverShowsAgain(HeroRow& row, const Hero& hero) {
    row.SetData(hero);
    if (hero.stars == 0) row.stars.SetActive(false);
}

TEST_F(RowTest, FindsWhatIsLeftOfAnotherItem) {
    const std::vector<Hero> heroes = {{"晨星", 5, "hero/600100/icon"}, {"霜语", 0, "hero/600200/icon"}};
    ExpectNothingLeft<HeroRow>(heroes);
    for (const auto draw : {ForgetsStars, KeepsTheColour, NeverShowsAgain}) {
        EXPECT_NE((Leftovers<HeroRow, Hero>(heroes, draw, 0.1)), "");
    }
}

}  // namespace
}  // namespace game
