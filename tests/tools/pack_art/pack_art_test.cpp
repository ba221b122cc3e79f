#include "tools/pack_art/pack_art.h"

#include <gmock/gmock.h>

#include "base/storage/json_manager.h"
#include "engine/bundles/bundle.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "tests/support/temporary_folder.h"
#include "tools/pack_content/asset_bundle.h"

namespace game {
namespace {

using engine::Image;
using engine::Pixel;
using testing::ElementsAre;
using testing::HasSubstr;

constexpr Pixel red = {255, 0, 0, 255};
constexpr Pixel blue = {0, 0, 255, 255};
constexpr Pixel nothing = {0, 0, 0, 0};

// From the upper left corner, as in the table.
void Fill(Image& image, const ArtSquare& square, Pixel color) {
    for (int y = 0; y < square.size; ++y) {
        for (int x = 0; x < square.size; ++x) {
            image.At(square.x + x, image.height - 1 - square.y - y) = color;
        }
    }
}

TEST(CutOut, AveragesWhatIsSeen) {
    Image picture(12, 10, blue);
    Fill(picture, {2, 1, 4}, red);
    Fill(picture, {2, 1, 1}, nothing);
    const Image cut = CutOut(picture, {2, 1, 8}, 4);
    EXPECT_EQ(cut.At(1, 3), red) << "the upper edge";
    EXPECT_EQ(cut.At(2, 3), blue);
    EXPECT_EQ(cut.At(0, 3), (Pixel{255, 0, 0, 191})) << "transparent pixels don't darken it";
    EXPECT_EQ(CutOut(Image(3, 3, red), {0, 0, 3}, 8).At(7, 7), red) << "larger than it was";
}

struct PackArtTest : testing::Test {
    PackedArt Pack(const std::string& rows) {
        engine::WriteTextFile(folder / "art.tsv",
                              "kind\tkey\tfile\tx\ty\tsize\tquality\tname\tnote\n" + rows);
        PackedArt art = PackArt(folder.Path(), folder / "package");
        const auto catalogue = tolvi::JsonManager::StringToVO<AssetCatalogueVO>(
            engine::AsText(art.files.at(std::string(art_catalogue))));
        for (const AssetBundleVO& bundle : catalogue->bundles) {
            const std::string place = folder / bundle.name;
            engine::WriteFile(place, art.files.at(bundle.name));
            EXPECT_EQ(engine::FileSize(place), bundle.size);
            for (const std::string& address : bundle.assets) {
                assets[address] = engine::ReadFromBundle(place, address).value_or(engine::Bytes());
            }
        }
        return art;
    }

    const test::TemporaryFolder folder;
    std::map<std::string, engine::Bytes> assets;
};

TEST_F(PackArtTest, MakesAssetsOfFiles) {
    Image portrait(200, 220, blue);
    Fill(portrait, {30, 0, 150}, red);
    Image icon(60, 60, blue);
    Fill(icon, {4, 4, 52}, red);
    const engine::Bytes file = EncodePng(portrait);
    engine::WriteFile(folder / "package/a/knight.png", file);
    engine::WriteFile(folder / "package/sword.png", EncodePng(icon));
    engine::WriteTextFile(folder / "package/ring.ogg", "music");
    const PackedArt art = Pack(
        "hero\t600100\ta/knight.png\t30\t0\t150\t2\tname\ttitle\n"
        "equipment\tsword\tsword.png\t\t\t\t0\t\t\n"
        "sound\tbell\tring.ogg\t\t\t\t\t\t\n");
    EXPECT_THAT(art.skipped, testing::IsEmpty());
    EXPECT_THAT(assets, testing::SizeIs(5));
    EXPECT_EQ(assets["hero/600100/portrait.png"], file);
    EXPECT_EQ(engine::AsText(assets["sound/bell.ogg"]), "music");
    const std::pair<const char*, int> cut[] = {
        {"hero/600100/icon.png", 128}, {"hero/600100/card.png", 128}, {"equipment/sword.png", 52}};
    for (const auto& [address, size] : cut) {
        const std::optional<Image> picture = engine::DecodeImage(assets[address]);
        ASSERT_TRUE(picture) << address;
        EXPECT_EQ(picture->width, size) << address;
        EXPECT_THAT(picture->pixels, testing::Each(red)) << address;
    }
}

TEST_F(PackArtTest, TellsOfWhatItSkips) {
    engine::WriteFile(folder / "package/small.png", EncodePng(Image(100, 100, red)));
    engine::WriteTextFile(folder / "package/broken.png", "no picture");
    const PackedArt art = Pack(
        "hero\t1\tabsent.png\t0\t0\t50\t0\t\t\n"
        "hero\t2\tsmall.png\t60\t0\t50\t0\t\t\n"
        "backdrop\thall\tbroken.png\t\t\t\t\t\t\n"
        "skill\ts1\tsmall.png\t\t\t\t\t\t\n");
    EXPECT_THAT(art.skipped,
                ElementsAre(HasSubstr("art.tsv:2: absent.png"), HasSubstr("art.tsv:3: small.png"),
                            HasSubstr("art.tsv:4: broken.png")));
    EXPECT_TRUE(assets.contains("skill/s1.png"));
    EXPECT_TRUE(assets.contains("hero/2/portrait.png")) << "only its head is missing";
    EXPECT_FALSE(assets.contains("backdrop/hall.png"));
}

TEST_F(PackArtTest, NamesRubbishByLine) {
    const std::string rubbish[] = {
        "hero\t1\tx.png",
        "castle\tx\tx.png\t\t\t\t\t\t",
        "hero\tx/y\tx.png\t0\t0\t9\t\t\t",
        "backdrop\tx\t../x.png\t\t\t\t\t\t",
        "backdrop\tx\t/x.png\t\t\t\t\t\t",
        "hero\t1\tx.png\t0\t0\t\t\t\t",
        "hero\t1\tx.png\t-5\t0\t9\t\t\t",
        "hero\t1\tx.png\t0\t0\tnine\t\t\t",
    };
    for (const std::string& row : rubbish) {
        EXPECT_THAT(Pack(row).skipped, ElementsAre(HasSubstr("art.tsv:2: "))) << row;
    }
    EXPECT_THAT(Pack("sound\tx\tx.ogg\t\t\t\t\t\t\nsound\tx\tx.ogg\t\t\t\t\t\t").skipped,
                testing::Contains(HasSubstr("art.tsv:3: is there already")));
    engine::WriteTextFile(folder / "art.hall.tsv",
                          "kind\tkey\tfile\tx\ty\tsize\tquality\tname\tnote\nsound\tx\tx.ogg\t\t\t\t\t\t");
    EXPECT_THAT(Pack("sound\tx\tx.ogg\t\t\t\t\t\t").skipped,
                testing::Contains(HasSubstr("art.tsv:2: is there already")))
        << "in another part";
}

}  // namespace
}  // namespace game
