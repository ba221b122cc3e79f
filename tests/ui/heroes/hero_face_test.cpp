#include "ui/heroes/hero_face.h"

#include <gmock/gmock.h>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "tests/ui/lists/fresh_rows.h"
#include "ui/heroes/bond_row.h"
#include "ui/heroes/hero_events.h"

namespace game {
namespace {

class HeroFaceTest : public RowTest {
  protected:
    HeroFaceTest() {
        // Wears what is the look of another hero here.
        Own(600100, {.level = 57, .count = -1, .quality = 12, .wear_skin_id = 600200});
        Own(600400, {.level = 4, .count = -1, .quality = 3, .wear_skin_id = 600400});
    }
    void Own(int32_t id, const S2C_GveHeroInfo& hero) {
        package.gve_card_package[id] = hero;
        Store<HeroCollection>().UpdateGvePackageHero(package);
    }
    template <class View>
    View& Make() {
        SceneObject& object = SceneObject::Make("view", root);
        engine::MakeView(object, engine::WidgetClass::Of<View>());
        object.SetActive(true);
        return *object.Get<View>();
    }

    S2C_GveHeroesPackage package;
};

TEST_F(HeroFaceTest, ShowsTheHeroAsThePlayerHasIt) {
    HeroFace& face = Make<HeroFace>();
    face.Show(600100);
    EXPECT_EQ(face.Skin(), 600200);
    EXPECT_EQ(face.hero_name->Value(), "苏萤");
    EXPECT_EQ(face.hero_level->Value(), "58 级");
    EXPECT_TRUE(face.hero_quality_item->purple_gob.Active() || face.hero_quality_item->orange_gob.Active());

    FetterNameItem& small = Make<FetterNameItem>();
    small.SetData(600100, true);
    EXPECT_EQ(small.hero_name->Value(), "苏萤") << "he looks the same among others";

    face.ShowSkin(600100);
    EXPECT_EQ(face.hero_name->Value(), "岳铮");

    // Another skin is chosen elsewhere; growth that was told is of somebody else.
    face.Show(600400);
    face.SetGrowth({.level = 9, .quality = 1});
    Own(600400, {.level = 5, .count = -1, .wear_skin_id = 600300});
    EVENT_DEFINE::UPDATE_HERO_SHOW_ICON.Raise(600100);
    EXPECT_EQ(face.Skin(), 600400) << "not this one";
    EVENT_DEFINE::UPDATE_HERO_SHOW_ICON.Raise(600400);
    EXPECT_EQ(face.hero_name->Value(), "凌霄");
    EXPECT_EQ(face.hero_level->Value(), "10 级");
}

TEST_F(HeroFaceTest, AFaceKeepsNothingOfTheHeroBefore) {
    struct Case {
        int32_t hero;
        HeroMarks marks = {};
        bool with_skin = false;
    };
    const std::vector<Case> cases = {{600100, {.chosen = true}},
                                     {600400, {.banned = true}, true},
                                     {602800, {.owned = false}},
                                     {999900}};  // unknown to this client
    ExpectNothingLeft<HeroFace, Case>(cases, [](HeroFace& face, const Case& c) {
        face.shows_skin_name = c.with_skin;
        face.Show(c.hero);
        face.Mark(c.marks);
    });
}

TEST_F(HeroFaceTest, ArtOfTheDeviceComesFirst) {
    const test::TemporaryFolder folder;
    const std::string path = folder.Path() + "/head.png";
    engine::WriteFile(path, engine::EncodePng(engine::Image(3, 3)));
    engine::Catalogue& files = engine::Assets::Current().Files();
    files.UseDownloads({{"hero/600400/icon.png", {.path = path}}});
    HeroFace& face = Make<HeroFace>();
    const auto is_painted = [&] {
        const engine::Ref<engine::Texture> texture = face.hero_icon->CurrentSprite().texture;
        return texture && texture->Width() == 3;
    };
    face.Show(600400);
    EXPECT_TRUE(Wait(is_painted));
    face.Show(600100);
    EXPECT_TRUE(Wait([&] { return !is_painted(); })) << "this one has none";
    files.UseDownloads({});
}

TEST_F(HeroFaceTest, AnAbsentWidgetIsForgiven) {
    HeroFace& face = SceneObject::Make("bare", root).Add<HeroFace>();
    face.Show(600100);
    face.Mark({.owned = false, .banned = true, .chosen = true});
    EXPECT_EQ(face.Skin(), 600200);
}

TEST_F(HeroFaceTest, FiveStarsMakeATier) {
    const struct {
        int32_t quality, colour;
        const char* frame;
        int32_t lit;
    } cases[] = {{5, 2, "blue", 5}, {6, 2, "purple", 1}, {12, 1, "orange", 2}, {4, 3, "red", 4},
                 {0, 0, "", 0},     {16, 2, "", 0},      {-1, 1, "", 0},       {9, 3, "red", 5}};
    HeroQualityItem& item = Make<HeroQualityItem>();
    const std::pair<const char*, std::pair<Widget<SceneObject>, HeroQualityItem::Stars*>> frames[] = {
        {"blue", {item.blue_gob, &item.blue_stars}},
        {"purple", {item.purple_gob, &item.purple_stars}},
        {"orange", {item.orange_gob, &item.orange_stars}},
        {"red", {item.red_gob, &item.red_stars}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << "quality " << c.quality << " of colour " << c.colour);
        item.SetQuality(c.quality, c.colour);
        std::string seen;
        int32_t lit = 0;
        for (const auto& [name, frame] : frames) {
            if (!frame.first.Active()) continue;
            seen += name;
            for (const auto& star : *frame.second) lit += star.Active();
        }
        EXPECT_EQ(seen, c.frame);
        EXPECT_EQ(lit, c.lit);
    }
    EXPECT_EQ(item.GetLastLitStar(7, 0), item.purple_stars[1]);
    EXPECT_FALSE(item.GetLastLitStar(9, 3)) << "there are fewer";
    EXPECT_FALSE(item.GetLastLitStar(0, 3));
}

}  // namespace
}  // namespace game
