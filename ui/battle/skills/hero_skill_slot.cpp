#include "ui/battle/skills/hero_skill_slot.h"

#include <algorithm>
#include <optional>
#include <string>

#include "app/text/game_utils.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/triggers/trigger_game_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/templates/picture_loader.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/hud/battle_board.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/notices/battle_all_tips_ui.h"
#include "ui/battle/skills/hand_skills_ui.h"
#include "ui/battle/skills/hero_tutorial_events.h"
#include "ui/battle/skills/skill_aim.h"

namespace game {

using engine::Fixed;
using engine::Shared;

void HeroSkillSlot::ListFields(engine::FieldList& list) {
    SkillSlot::ListFields(list);
    list.Add(NAMED_FIELDS(heroSkillUseUI, Hidden(silence_gob), Hidden(freeze_gob), state_text,
                          Hidden(In(to_hero_gob, to_hero_icon))));
}

namespace {

// The kind of a skill that the hero aims if the player doesn't. He can be told a place at any time: he keeps
// it until his skill is ready.
constexpr int32_t semi_automatic = 2;

Shared<BasicHero> FindHero(int32_t smid) {
    return BasicHeroManager::Instance().GetHero(smid);
}

bool IsHindered(const BasicHero& hero) {
    return hero.silence_finish_time > 0 || hero.IsStunned();
}

// The frame until which the skill of this hero rests.
int32_t RestsUntil(const BasicHero& hero) {
    const bool rests =
        hero.first_skill_type != semi_automatic && FieldOf(hero.heroConfigData, &HeroDataVO::is_spell) > 0;
    return rests ? hero.last_skill_index_time + hero.skill_speed : 0;
}

std::string IconOf(int32_t skin) {
    return FieldOf(HeroConfigManager::Instance().GetSkinData(skin), &SkinDataVO::icon);
}

// A number that a hero's trigger has written into its memory for screens.
std::optional<int32_t> NoteOf(const BasicHero& hero, const TriggerPipelineEdge& pipeline, int32_t key) {
    Fixed value;
    if (!TriggerGameManager::TryGetMemoryStorage(hero.player_session_id, pipeline.trigger_smid, key, value))
        return {};
    return value.ToInt();
}

template <class Handler>
void ForEachDescribed(const BasicHero& hero, const Handler& handler) {
    TriggerGameManager::Pipelines pipelines;
    if (!TriggerGameManager::Instance().GetPipelines(hero.SMID(), pipelines)) return;
    for (const auto& pipeline : pipelines) {
        if (pipeline->desc_key != "empty") handler(*pipeline);
    }
}

// For a hero with several skills, which of them comes next, from 1.
int32_t NextSkill(const BasicHero& hero) {
    int32_t next = 0;
    ForEachDescribed(hero, [&](const TriggerPipelineEdge& pipeline) {
        if (next == 0)
            next = NoteOf(hero, pipeline, TriggerGameManager::HERO_CWJ_SKILL_STATE_KEY).value_or(0);
    });
    return std::max(next, 1);
}

// What a hero counts, either before he can use his skill or while it works.
struct Count {
    bool works_on = false;  // the skill works, so he can't begin it again
    int32_t whole = 1, left = 0;

    static Count Of(const BasicHero& hero) {
        Count count;
        ForEachDescribed(hero, [&](const TriggerPipelineEdge& pipeline) {
            if (const auto state = NoteOf(hero, pipeline, TriggerGameManager::HERO_DW_SKILL_STATE_KEY)) {
                count.works_on = *state != 0;
                return;
            }
            const auto target = GameUtils::GetSpecialBuffDesc("103", pipeline.desc_key);
            const auto counted = NoteOf(hero, pipeline, TriggerGameManager::BUFF_SPECIAL_DESC_KEY);
            if (!target || !counted) return;
            count.whole = target->target_value;
            count.left = std::max(target->target_value - *counted, 0);
        });
        return count;
    }
};

}  // namespace

void HeroSkillSlot::OnShow() {
    SkillSlot::OnShow();
    Listen(EVENT_DEFINE::HERO_SPELLKILL_UPDATE(BattleUserDBManager::Instance().current_session_id),
           Bind<&HeroSkillSlot::RefreshState>(this));
}

void HeroSkillSlot::InitData(int32_t hero_smid) {
    if (hero_smid_ != hero_smid) CancelDrag();  // somebody else would be aimed
    hero_smid_ = hero_smid;
    is_counting_ = false;
    const Shared<BasicHero> hero = FindHero(hero_smid);
    Object().SetActive(hero != nullptr);
    if (!hero) return;
    engine::ShowAsset(icon, IconOf(hero->skin_id));
    ShowHelped(*hero);
    ShowState(*hero);
}

void HeroSkillSlot::ShowHelped(const BasicHero& hero) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    Shared<BasicHero> helped;
    if (me) {
        if (const auto* aim = me->hero_spell_skill_to_ground.TryGetRefValue(hero.SMID()))
            helped = FindHero(aim->Get());
        if (const auto* pad = me->hero_spell_skill_to_ditai_ground.TryGetRefValue(hero.SMID())) {
            const auto* standing = me->heroInBattleDitaiIndex.TryGetRefValue(pad->Get());
            if (standing) helped = FindHero(standing->Get());
        }
    }
    to_hero_gob.SetActive(helped != nullptr);
    if (helped) engine::ShowAsset(to_hero_icon, IconOf(helped->skin_id));
}

void HeroSkillSlot::ShowState(const BasicHero& hero) {
    std::string state;
    if (hero.hero_original_id == who_counts) {
        const int32_t left = Count::Of(hero).left;
        if (left > 0) state = engine::Concat(left, 's');
    } else if (SkillAim::TargetOf(hero) == SkillAim::Target::None) {
        state = std::to_string(NextSkill(hero));
    }
    state_text->SetValue(state);
}

void HeroSkillSlot::RefreshState() {
    if (const Shared<BasicHero> hero = FindHero(hero_smid_)) ShowState(*hero);
}

bool HeroSkillSlot::IsAimed() const {
    const Shared<BasicHero> hero = FindHero(hero_smid_);
    return hero && SkillAim::IsAimed(*hero);
}

bool HeroSkillSlot::MayCast(const BasicHero& hero) const {
    if (is_counting_ || hero.is_auto_use_skill) return false;
    // Who is aimed keeps the place until his skill is ready. Others would cast once more than the player
    // wants.
    return SkillAim::IsAimed(hero) ||
           (!IsHindered(hero) && RestsUntil(hero) <= TimeUtils::GetCurrentTimeIndex());
}

void HeroSkillSlot::OnStep() {
    SkillSlot::OnStep();
    const Shared<BasicHero> hero = FindHero(hero_smid_);
    if (!hero) return;
    silence_gob.SetActive(hero->silence_finish_time > 0);
    freeze_gob.SetActive(hero->IsStunned());
    if (hero->hero_original_id == who_counts) {
        const Count count = Count::Of(*hero);
        is_counting_ = count.works_on || count.left > 0;
        ShowState(*hero);
        if (count.works_on) return ShowWorking();
        if (is_counting_) return ShowCount(count.left, count.whole);
    }
    if (hero->first_skill_type == semi_automatic) return ShowShare(1);
    const int32_t rested = RestsUntil(*hero), now = TimeUtils::GetCurrentTimeIndex();
    if (rested > now) {
        constexpr int32_t second = 30;  // that long nobody may have counted yet
        const bool has_just_begun = now - hero->last_skill_index_time <= second;
        if (hero->hero_original_id == who_counts && has_just_begun) return ShowWorking();
        return ShowRest(rested, hero->skill_speed);
    }
    const float cost = static_cast<float>(hero->skill_cost_mp);
    ShowShare(cost <= 0 ? 1 : std::min(hero->current_mp().ToFloat() / cost, 1.0f));
    if (!SkillAim::IsAimed(*hero) && IsHindered(*hero)) ring->SetReady(false);
}

void HeroSkillSlot::Use() {
    const Shared<BasicHero> hero = FindHero(hero_smid_);
    if (!hero) return;
    if (hero->is_auto_use_skill && !is_counting_) return UIUtils::ShowTip("SKILL_GOES_BY_ITSELF");
    if (!MayCast(*hero)) return;
    if (hero->first_skill_type != semi_automatic && hero->current_mp() < hero->skill_cost_mp) {
        static constexpr std::string_view lacks[] = {"SYSTEM_TIPS_1639", "SYSTEM_TIPS_1641",
                                                     "SYSTEM_TIPS_1640"};
        const auto mana = static_cast<size_t>(FieldOf(hero->heroConfigData, &HeroDataVO::mp_type));
        return UIUtils::ShowTip(mana < std::size(lacks) ? lacks[mana] : "SYSTEM_TIPS_65");
    }
    const SkillAim::Target target = SkillAim::TargetOf(*hero);
    if (target == SkillAim::Target::Hero || target == SkillAim::Target::FreePad) {
        heroSkillUseUI->Choose(hero_smid_);
        UIUtils::ShowTip(target == SkillAim::Target::Hero ? "TEACH_SKILL" : "SKILL_NEEDS_PAD");
    } else if (const std::optional<D2D_CommondVO> command = SkillAim::ByItself(*hero)) {
        SendCommand(*command);
    } else {
        UIUtils::ShowTip("SKILL_HAS_NO_TARGET");
    }
}

void HeroSkillSlot::Explain() {
    const Shared<BasicHero> hero = FindHero(hero_smid_);
    const BattleHud* hud = BattleHud::Current();
    if (hero && hud) hud->battleAllTipsUI->ShowSkillTips(*hero, hero->GetSkillID(), skill_button);
}

// Enemies may stand behind buttons: only the one that cancels is in the way, and the aim is seen behind it.
BoardPoint HeroSkillSlot::AimedAt(engine::Vec2 point) const {
    BoardPoint board = BattleBoard::OnField(point);
    if (engine::Area::Of(cancel_button->Object())->ContainsScreenPoint(point))
        board.widget = &cancel_button->Object();
    return board;
}

void HeroSkillSlot::Over(const BoardPoint& board) {
    const Shared<BasicHero> hero = FindHero(hero_smid_);
    if (!hero) return CancelDrag();
    SkillAim::Show(*hero, board);
}

void HeroSkillSlot::Drop(const BoardPoint& board) {
    const Shared<BasicHero> hero = FindHero(hero_smid_);
    if (hero && MayCast(*hero) && SkillAim::Cast(*hero, board)) EVENT_DEFINE::HERO_TUTORIAL_SKILLUSE.Raise();
}

void HeroSkillSlot::EndDrag() {
    SkillAim::Hide();
}

}  // namespace game
