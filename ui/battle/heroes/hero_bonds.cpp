#include "ui/battle/heroes/hero_bonds.h"

#include <algorithm>
#include <vector>

#include "app/text/game_utils.h"
#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/heroes/bond_row.h"

namespace game {

FIELDS(ShopOperationFetterItem, btn_click, fetter_name, ready_count_text, members_text);
FIELDS(HeroBonds, fetter_template);

void ShopOperationFetterItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_click, Bind<&ShopOperationFetterItem::OpenTips>(this));
}

void ShopOperationFetterItem::SetData(const Bond& bond) {
    fetter_id_ = bond.record->id;
    ShowBondName(bond, fetter_name, ready_count_text);
    std::string names;
    for (const int32_t hero : bond.Members()) {
        const SkinDataVO* skin = HeroConfigManager::Instance().GetSkinData(hero);
        const std::string name = TextOf(FieldOf(skin, &SkinDataVO::name));
        const bool is_there = std::ranges::find(bond.present, hero) != bond.present.end();
        names += names.empty() ? "" : " ";
        names += is_there ? QualityColors::GetColorStr(QualityColors::GetHeroColor(HeroUtils::ColourOf(hero)),
                                                       name)
                          : name;
    }
    members_text->SetValue(names);
    members_text->SetColor(FetterNameItem::name_of_missing);
}

void ShopOperationFetterItem::OpenTips() const {
    if (const BattleHud* hud = BattleHud::Current())
        hud->ExplainBond(fetter_id_, btn_click, PlayerInGameManager::GetPlayer(owner));
}

void HeroBonds::Show(int32_t skin, const PlayerInGameVO& owner) {
    constexpr float gap = 8;  // as in the layout
    std::vector<Bond> bonds;
    for (const std::string& id :
         FieldOf(HeroConfigManager::Instance().GetHeroData(skin), &HeroDataVO::fetters_id)) {
        Bond bond = Bond::Of(id, [&](int32_t hero) { return owner.HasHeroInBattleFiled(hero); });
        if (bond.record && GameUtils::ComposeFetter(id)) bonds.push_back(std::move(bond));
    }
    Object().SetActive(!bonds.empty());
    if (bonds.empty()) return;
    const engine::Vec2 whole = engine::Area::Of(Object())->Size();
    const auto count = static_cast<float>(bonds.size());
    const float width = (whole.x - gap * (count - 1)) / count;
    shopOperationFetterItems_.Show(fetter_template, bonds,
                                   [&](ShopOperationFetterItem& row, const Bond& bond) {
                                       engine::Area::Of(row.Object())->SetSize({width, whole.y});
                                       row.owner = owner.session_id;
                                       row.SetData(bond);
                                   });
}

}  // namespace game
