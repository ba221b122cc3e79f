#include "ui/battle/skills/hand_skills_ui.h"

#include <algorithm>
#include <utility>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/command_tables.h"
#include "battle/commands/hand_cast_commands.h"
#include "battle/players/player_in_game_vo.h"
#include "config/managers/lookup.h"
#include "engine/templates/fields.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/perks/option_vote.h"
#include "ui/battle/skills/hero_tutorial_events.h"

namespace game {

using engine::Shared;

FIELDS(HandSkillsUI, player_skill_item, Hidden(concentrateFireUI), heroSkillUseItems);

namespace {

std::vector<int32_t> HandCast(const PlayerInGameVO& me) {
    std::vector<int32_t> heroes;
    if (!CommandsOf(me.game_mode).Find(command::set_use_skill_type)) return heroes;
    const auto add = [&](int32_t smid) {
        if (!Has(heroes, smid) && BasicHeroManager::Instance().GetHero(smid)) heroes.push_back(smid);
    };
    for (const int32_t smid : me.heroInBattleSMID.GetReadOnlyArray()) {
        const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        if (hero && hero->hero_original_id == HeroSkillSlot::who_counts) add(smid);
    }
    for (const int32_t smid : me.hand_use_spell_skill_hero_list.GetReadOnlyArray()) add(smid);
    for (const int32_t smid : me.hand_use_skill_hero_list.GetReadOnlyArray()) add(smid);
    return heroes;
}

}  // namespace

void HandSkillsUI::Refresh(const PlayerInGameVO& me) {
    player_skill_item->InitData();
    heroes_ = HandCast(me);
    for (size_t i = 0; i < heroSkillUseItems.size(); ++i) {
        heroSkillUseItems[i]->InitData(i < heroes_.size() ? heroes_[i] : -1);
    }
    Arrange();
    if (Has(heroes_, use_skill_hero_smid_)) return;
    Choose(heroes_.empty() ? -1 : heroes_.front());
}

// Places the slots from the lower right corner upwards, and then in further columns to the left. Below the
// window of a vote there's a row.
void HandSkillsUI::Arrange() {
    constexpr float step = 80, size = 68;
    const int32_t in_column = is_below_vote_ ? 1 : 5;
    const engine::Vec2 whole = engine::Area::Of(Object())->Size();
    int32_t place = 0;
    const auto put = [&](const auto& slot) {
        if (!slot || !slot.Active()) return;
        const auto column = static_cast<float>(place / in_column),
                   row = static_cast<float>(place % in_column);
        ++place;
        engine::Area::Of(slot->Object())
            ->SetLayout(engine::AreaLayout::At(whole.x - size - column * step, whole.y - size - row * step,
                                               size, size));
    };
    put(player_skill_item);
    put(concentrateFireUI);
    for (const auto& slot : heroSkillUseItems) put(slot);
}

void HandSkillsUI::Choose(int32_t hero_smid) {
    use_skill_hero_smid_ = hero_smid;
    if (hero_smid != -1) EVENT_DEFINE::HERO_TUTORIAL_SET_USE_SKILL_HERO.Raise(hero_smid);
}

// Panels at the side open in the same place, so the slots become invisible meanwhile.
void HandSkillsUI::OnStep() {
    OwnPlayerView::OnStep();
    const BattleHud* hud = BattleHud::Current();
    engine::Area::Of(Object())->SetOpacity(hud && (hud->HasSidePanel() || hud->LatestVote()) ? 0.0f : 1.0f);
    const bool is_voting = hud && hud->optionVote && hud->optionVote->window_gob.Active();
    if (std::exchange(is_below_vote_, is_voting) != is_voting) Arrange();
}

}  // namespace game
