#include <gmock/gmock.h>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "tests/ui/battle/hud_test.h"
#include "ui/battle/units/hero_mode_manager.h"

namespace game {
namespace {

using engine::Shared;
using engine::Vec2;

// The end of a prologue: fourteen items in the backpack, six heroes who wear one each, and a boss has left
// four more.
class EquipmentTest : public HudTest {
  protected:
    EquipmentTest() : EquipmentTest(Full()) {}

    static BattleHud& Hud() { return *BattleHud::Current(); }
    static Shared<BasicHero> Hero(int32_t place) {
        return BasicHeroManager::Instance().GetHero(Me().heroInBattleSMID[place]);
    }
    template <class Item>
    static void ListBelow(const engine::SceneObject& object, std::vector<Item*>& found) {
        for (const engine::SceneObject* child : object.Children()) {
            Item* item = child->Get<Item>();
            if (item && item->Visible()) found.push_back(item);
            ListBelow(*child, found);
        }
    }
    template <class Item>
    static std::vector<Item*> ItemsIn(const engine::Component& panel) {
        std::vector<Item*> found;
        ListBelow(panel.Object(), found);
        return found;
    }
    static const BigEquipBackPackItem& Cell(const Equipment& item) {
        for (const auto* cell : ItemsIn<BigEquipBackPackItem>(*Hud().equipment_big_bp_ui)) {
            if (cell->Item() == item) return *cell;
        }
        throw std::runtime_error("nothing shows it");
    }
    static Vec2 PixelOfHero(const BasicHero& hero) {
        const HeroModel& model = *HeroModeManager::Instance().GetModel(hero.SMID());
        return engine::Camera::Main()->ToScreen(model.Head() - engine::Vec3(0, 0.5f, 0)).XY();
    }

  private:
    static RecordedBattle Full() {
        const std::string file = ContentFolder() + "/battles/equipment.json";
        return RecordedBattle::Read(engine::ReadTextFile(file).value());
    }
    explicit EquipmentTest(const RecordedBattle& battle) : HudTest(battle, battle.frames - 1) {}
};

TEST_F(EquipmentTest, OfABossesFourItemsThePlayerTakesTheOneHeHasChosen) {
    const PvpDropEquipmentUI& panel = *Hud().pvpDropEquipment;
    ASSERT_TRUE(panel.Object().Active()) << "it opens by itself";
    ASSERT_EQ(Me().equipment_key.Count(), 4);
    EXPECT_FALSE(panel.choose_button->Interactable()) << "nobody takes what he hasn't chosen";
    const int32_t wanted = Me().equipment_key[2];
    const int32_t before = Me().equipment_backpack.Count();

    const auto cells = ItemsIn<PvpDropEquipmentItem>(panel);
    ASSERT_EQ(cells.size(), 4u);
    Tap(PixelOf(*cells[2]));
    GoOn();
    EXPECT_TRUE(panel.equipmentDescUI.Active());
    Press(panel.choose_button);
    GoOn();
    EXPECT_EQ(Me().equipment_backpack.Count(), before + 1);
    EXPECT_EQ(Me().equipment_backpack[before]->smid, wanted);
    EXPECT_FALSE(panel.Object().Active()) << "there is nothing more";
}

TEST_F(EquipmentTest, AHeroHitsHarderWithWhatIsPulledOntoHim) {
    Press(Hud().equipment_button->open_button);
    GoOn();
    for (int32_t place = 0; place < Me().heroInBattleSMID.Count(); ++place) {
        const Shared<BasicHero> hero = Hero(place);
        for (const Equipment& item : Me().equipment_backpack.GetReadOnlyArray()) {
            const EquipmentAdvice advice = EquipmentAdvice::For(Me(), *hero, *item);
            if (!advice.IsPossible() || advice.attack <= 0 || advice.replaced) continue;
            const int64_t attack = hero->attack->ToLong();
            Drag(PixelOf(Cell(item)), PixelOfHero(*hero));
            GoOn(10);
            EXPECT_TRUE(hero->equipment_backpack.Contains(item));
            EXPECT_EQ(hero->attack->ToLong(), attack + advice.attack) << "as it was told";
            return;
        }
    }
    FAIL() << "nobody gains anything";
}

}  // namespace
}  // namespace game
