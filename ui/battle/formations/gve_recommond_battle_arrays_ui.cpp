#include "ui/battle/formations/gve_recommond_battle_arrays_ui.h"

#include <algorithm>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "app/text/quality_colors.h"
#include "battle/players/player_in_game_vo.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/animation/tween.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/battle/bans/battle_ban_pool_ui.h"
#include "ui/battle/bench/bench_pads.h"
#include "ui/battle/bonds/gve_fetter_ui.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/canvases/hall_screens.h"

namespace game {

FIELDS(GveRecommondBattleArraysItem,
       In(hero_gob, bg_icon, icon, Hidden(no_has_gob), Hidden(ban_gob), click_button));
FIELDS(GveRecommondBattleArraysUI, map_image, item_template);
FIELDS(GveRecommondBattleArraysMainUI, btn_close, ban_pool_button, txt_pop, gveRecommondBattleArraysUI,
       battleArrayFetterUI);

// ---- a pad

void GveRecommondBattleArraysItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(click_button, Bind<&GveRecommondBattleArraysItem::OnClick>(this));
    Listen(EVENT_DEFINE::BATTLE_ARRAY_REMOVE_HERO, Bind<&GveRecommondBattleArraysItem::Remove>(this));
}

void GveRecommondBattleArraysItem::SetData(const BattleArrayHero& hero, bool is_can_touch, float delay) {
    const bool is_there = tmp_hero_config_id_ == hero.hero_id;
    tmp_hero_config_id_ = hero.hero_id;
    is_can_touch_ = is_can_touch;
    const HeroConfigManager& table = HeroConfigManager::Instance();
    const SkinDataVO* skin = table.GetSkinData(Store<HeroCollection>().WornSkin(hero.hero_id));
    if (skin) SetAddressableRawImage(icon, skin->icon);
    bg_icon->SetTint(
        QualityColors::GetHeroColorByIndex(FieldOf(table.GetHeroData(hero.hero_id), &HeroDataVO::colour)));
    no_has_gob.SetActive(hero.state == BattleArrayState::NOT_OWNED);
    ban_gob.SetActive(hero.state == BattleArrayState::BAN);
    if (!is_there) ShowAnimation(delay);
}

void GveRecommondBattleArraysItem::ShowAnimation(float delay) {
    if (!hero_gob) return;
    constexpr float landing = 0.25f;
    constexpr float above = 1.8f;  // times as large
    engine::StopTweensOf(*hero_gob);
    hero_gob.SetActive(false);
    engine::PlayTween(engine::Tween(*hero_gob, landing,
                                    [this] {
                                        hero_gob.SetActive(true);
                                        EVENT_DEFINE::BATTLE_ARRAY_IN_BATTLE_EFFECT.Raise(ditai_index);
                                        return [this](float progress) {
                                            const float size = above + (1 - above) * progress;
                                            hero_gob->SetLocalScale({size, size, 1});
                                        };
                                    })
                          .Ease(engine::easing::InQuad)
                          .After(delay));
}

void GveRecommondBattleArraysItem::Clear() {
    tmp_hero_config_id_ = -1;
    if (hero_gob) engine::StopTweensOf(*hero_gob);
    hero_gob.SetActive(false);
}

void GveRecommondBattleArraysItem::Remove(int32_t hero_id) {
    if (hero_id == tmp_hero_config_id_) Clear();
}

void GveRecommondBattleArraysItem::OnClick() {
    if (is_can_touch_) EVENT_DEFINE::BATTLE_ARRAY_OPEN_HERO_OPERATION.Raise(tmp_hero_config_id_);
}

// ---- all of them

void GveRecommondBattleArraysUI::Init(std::span<const BattleField::Pad> pads,
                                      std::span<const BattleField::Way> ways) {
    map_image->Show({pads.begin(), pads.end()}, {ways.begin(), ways.end()});
    battle_arrays_.Show(
        item_template, pads, [&](GveRecommondBattleArraysItem& item, const BattleField::Pad& pad) {
            engine::Area& area = *engine::Area::Of(item.Object());
            const engine::Vec2 size = area.Size(), middle = map_image->PlaceOf(pad.place);
            area.SetLayout(
                engine::AreaLayout::At(middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y));
            item.ditai_index = pad.index;
            item.Clear();
        });
}

void GveRecommondBattleArraysUI::SetData(const std::vector<BattleArrayHero>& heroes, bool is_can_touch) {
    constexpr float between = 0.2f;  // seconds
    int32_t new_ones = 0;
    for (int i = 0; i < battle_arrays_.Count(); ++i) {
        GveRecommondBattleArraysItem& item = *battle_arrays_[i];
        const bool is_free = std::none_of(heroes.begin(), heroes.end(), [&](const BattleArrayHero& hero) {
            return hero.position == item.ditai_index;
        });
        if (is_free) item.Clear();
    }
    for (const BattleArrayHero& hero : heroes) {
        for (int i = 0; i < battle_arrays_.Count(); ++i) {
            GveRecommondBattleArraysItem& item = *battle_arrays_[i];
            if (item.ditai_index != hero.position) continue;
            const bool was_free = item.hero_config_id() == -1;
            item.SetData(hero, is_can_touch, between * static_cast<float>(new_ones));
            if (was_free) ++new_ones;
        }
    }
}

void GveRecommondBattleArraysUI::Clear() {
    SetData({});
}

// ---- in a battle

void GveRecommondBattleArraysMainUI::Open() {
    if (BattleHud* hud = BattleHud::Current()) hud->OpenLeftPanel(*this, Bind<&HykesUI::OpenFetter>());
}

void GveRecommondBattleArraysMainUI::Close() {
    if (BattleHud* hud = BattleHud::Current()) hud->GoBack();
}

void GveRecommondBattleArraysMainUI::OnShow() {
    const BattleField& field = BattleField::Instance();
    gveRecommondBattleArraysUI->Init(field.Pads(), field.Ways());
    OwnPlayerView::OnShow();
    Listen(btn_close, Bind<&GveRecommondBattleArraysMainUI::Close>(this));
    ban_pool_button.SetActive(!BattleBanPoolUI::Banned().empty());
    Listen(ban_pool_button, [] {
        HallScreens::OpenAnywhere<BattleBanPoolUI>([](BattleBanPoolUI& screen) { screen.Open(); });
    });
}

void GveRecommondBattleArraysMainUI::Refresh(const PlayerInGameVO& me) {
    int32_t population = 0;
    std::vector<int32_t> team;
    for (const auto& [hero, place] : me.lineup_hero_info_map) {
        team.push_back(hero);
        population += FieldOf(HeroConfigManager::Instance().GetHeroData(hero), &HeroDataVO::population);
    }
    txt_pop->SetValue(engine::Concat(population));
    std::vector<BattleArrayHero> heroes = GveRecommondBattleArraysUI::HeroesOf(me.lineup_hero_info_map);
    std::erase_if(heroes, [](const BattleArrayHero& hero) { return hero.position < 0; });  // without a pad
    for (BattleArrayHero& hero : heroes) hero.position += BenchPads::First();
    gveRecommondBattleArraysUI->SetData(heroes, false);
    const std::vector<Bond> bonds = TeamInfoPop::BondsOf(team, &Bond::IsOfSeason);
    FillLater(battleArrayFetterUI, [this, bonds] { battleArrayFetterUI->SetData(bonds); });
}

}  // namespace game
