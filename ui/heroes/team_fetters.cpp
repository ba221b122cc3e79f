#include "ui/heroes/team_fetters.h"

#include <algorithm>
#include <utility>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "engine/core/text.h"
#include "ui/canvases/hall_screens.h"

namespace game {

FIELDS(TeamFetterItem, fetter_index_txt, title_desc_txt, desc, member_template);
FIELDS(TeamRightDownInfo, heroFetterItems);
FIELDS(BanPoolHeroInfoUI, name_text, bondListAdapter, btn_close);

void TeamFetterItem::SetData(const Bond& bond, int32_t number, const std::vector<int32_t>& team) {
    fetter_index_txt->SetValue(engine::Concat(TextOf("SYSTEM_TIPS_250"), GameUtils::GetChineseNum(number)));
    title_desc_txt->SetValue(TextOf(bond.record->name));
    title_desc_txt->SetColor(QualityColors::GetHeroColorByIndex(bond.record->fetters_colour));
    desc->SetValue(
        bond.Description([](int32_t hero) { return Store<HeroCollection>().GetHeroCardQuality(hero); }));
    members_.Show(member_template, bond.Members(), [&](FetterNameItem& item, int32_t member) {
        const bool is_there = Has(bond.present, member);
        item.touched = is_there ? hero_touched : Callback<void(int32_t)>();
        item.SetData(member, is_there,
                     {.chosen = Has(team, member) || Has(team, HeroUtils::GetHeroConfigId(member))});
    });
}

void TeamRightDownInfo::Refresh(int32_t hero, const std::vector<int32_t>& team) {
    std::vector<Bond> bonds;
    if (hero != nobody) {
        const HeroCollection& own = Store<HeroCollection>();
        const int32_t skin = skin_of ? skin_of(hero) : own.WornSkin(hero);
        const HeroDataVO* data = HeroConfigManager::Instance().GetHeroData(skin);
        for (const std::string& id : FieldOf(data, &HeroDataVO::fetters_id)) {
            Bond bond = Bond::Of(
                id, [&](int32_t member) { return is_there ? is_there(member) : own.HasGveHero(member); });
            if (bond.IsOfSeason()) bonds.push_back(std::move(bond));
        }
    }
    for (size_t i = 0; i < heroFetterItems.size(); ++i) {
        const Widget<TeamFetterItem>& item = heroFetterItems[i];
        item.SetActive(i < bonds.size());
        if (i >= bonds.size() || !item) continue;
        item->hero_touched = hero_touched;
        item->SetData(bonds[i], static_cast<int32_t>(i) + 1, team);
    }
}

void BanPoolHeroInfoUI::BondListAdapter::Draw(FetterItem& entry, const Bond& bond, int) {
    entry.hero_touched = hero_touched;
    entry.SetData(bond);
}

void BanPoolHeroInfoUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&BanPoolHeroInfoUI::Close>(this));
    if (bondListAdapter) bondListAdapter->hero_touched = Bind<&BanPoolHeroInfoUI::Open>(this);
}

void BanPoolHeroInfoUI::Tell(int32_t skin_id) {
    HallScreens::Open<BanPoolHeroInfoUI>([skin_id](BanPoolHeroInfoUI& pop) { pop.Open(skin_id); });
}

void BanPoolHeroInfoUI::Open(int32_t skin_id) {
    Object().SetActive(true);
    const HeroConfigManager& config = HeroConfigManager::Instance();
    const SkinDataVO* look = config.GetSkinData(skin_id);
    name_text->SetValue(look ? TextOf(look->name) : "");
    std::vector<Bond> bonds;
    for (const std::string& id : FieldOf(config.GetHeroData(skin_id), &HeroDataVO::fetters_id))
        bonds.push_back(Bond::Of(id, [](int32_t hero) { return Store<HeroCollection>().HasGveHero(hero); }));
    FillLater(
        bondListAdapter, [this, bonds] { bondListAdapter->SetItems(bonds); }, Then::ToStart);
}

}  // namespace game
