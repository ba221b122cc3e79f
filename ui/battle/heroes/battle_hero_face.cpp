#include "ui/battle/heroes/battle_hero_face.h"

#include <string>

#include "app/text/text_of.h"
#include "battle/combat/heroes/basic_hero.h"
#include "battle/players/player_in_game_vo.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/templates/fields.h"
#include "ui/base/long_press.h"
#include "ui/battle/hud/own_player.h"

namespace game {

void BattleHeroFace::ListFields(engine::FieldList& list) {
    HeroFace::ListFields(list);
    list.Add(NAMED_FIELDS(population_icon, population_text, level_text, marks));
}

void BattleHeroFace::OnShow() {
    HeroFace::OnShow();
    LongPress::On(hero_item_button)->pressed = Bind<&BattleHeroFace::Press>(this);
}

void BattleHeroFace::Press() {
    LongPress::On(hero_item_button)->held = held ? Bind<&BattleHeroFace::Hold>(this) : Callback<void()>();
    if (const Callback<void()> then = pressed) then();
}

void BattleHeroFace::Hold() {
    if (const Callback<void()> then = held) then();
}

void BattleHeroFace::OnClickAction() {
    if (const Callback<void()> then = tapped) then();
}

namespace {

std::string TextOfLevel(int32_t level) {
    return TextOf("LEVEL_SHORT", {std::to_string(level + 1)});
}

}  // namespace

void BattleHeroFace::ShowCard(int32_t skin) {
    ShowSkin(skin);
    SetGrowth({});
    const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(skin);
    population_text->SetValue(std::to_string(FieldOf(hero, &HeroDataVO::population)));
    const PlayerInGameVO* me = OwnPlayer::Vo();
    level_text->SetValue(me && me->FindGrownHero(skin) ? TextOfLevel(me->GetHeroLevel(skin)) : "");
}

void BattleHeroFace::ShowHero(const BasicHero& hero) {
    if (Skin() != hero.skin_id) ShowCard(hero.skin_id);
    level_text->SetValue(TextOfLevel(hero.level));
}

}  // namespace game
