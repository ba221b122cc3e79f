#include "ui/battle/equipment/equipment_drop.h"

#include "app/services/sound_play_manager.h"
#include "app/tutorials/tutorial_gates.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/command_tables.h"
#include "battle/commands/equipment/alchemy_commands.h"
#include "battle/commands/equipment/equipment_commands.h"
#include "battle/commands/equipment/equipment_merge_commands.h"
#include "battle/loop/mode_family.h"
#include "battle/modes/angels/angels_data.h"
#include "battle/modes/wave_core.h"
#include "battle/players/player_in_game_vo.h"
#include "config/constants/sound_define.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/bench/sell_bin.h"
#include "ui/battle/equipment/equip_share_ui.h"
#include "ui/battle/equipment/gve_hero_model_equip_ui.h"
#include "ui/battle/equipment/hero_big_back_pack_ui.h"
#include "ui/battle/equipment/mates.h"
#include "ui/battle/equipment/operation_equip_item.h"
#include "ui/battle/heroes/hero_operation_ui.h"
#include "ui/battle/hud/battle_board.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/skills/hand_skills_ui.h"

namespace game {

using engine::Shared;

namespace {

constexpr int32_t worn_sound = SOUND_DEFINE::function_chuanzhuangbei;

struct Dropped {
    engine::Vec2 pixel;
    BoardPoint board;
    const Equipment& item;
    int32_t wearer;
};

D2D_CommondVO OffHero(int32_t hero_smid, const PlayerInBattleEquipmentVO& item) {
    const auto unload = item.IsAlchemyEquip() ? command::unload_alchemy_equipment : command::unload_equipment;
    return unload(hero_smid, item.smid);
}

// Without the panel that tells what this very drop would do: it may lie over the place of the hero.
BoardPoint Under(engine::Vec2 pixel) {
    const Widget<GveHeroModelEquipUI>& advice = BattleHud::Current()->gveHeroModelEquipUI;
    for (engine::SceneObject* hit : BattleBoard::WidgetsAt(pixel)) {
        const BoardPoint point{.widget = hit};
        if (!advice || !point.IsOn(advice->Object())) return point;
    }
    return BattleBoard::At(pixel);
}

// ---- where it may be; the first place that takes it counts

std::optional<EquipmentDrop> Sell(const Dropped& dropped) {
    if (dropped.item->IsAlchemyEquip() || !SellBin::IsCanSell(dropped.board)) return {};
    const std::optional<D2D_CommondVO> sale = EquipmentDrop::SaleOf({dropped.item});
    if (!sale) return {};
    return EquipmentDrop{.target = EquipmentDrop::Target::Bin,
                         .advice = {},
                         .commands = {*sale},
                         .sound = EquipmentDrop::sold_sound};
}

// The player's own skill may turn one item into another; not the best ones.
std::optional<EquipmentDrop> Recast(const Dropped& dropped) {
    constexpr int32_t best = 4;  // level
    const PlayerSkillSlot& skill = *BattleHud::Current()->heroSkillUseUI->player_skill_item;
    if (dropped.wearer != -1 || dropped.item->IsAlchemyEquip() ||
        !skill.Takes(dropped.board, PlayerSkillVO::SKILL_TYPE::ZHUANG_BEI_CHONG_ZHU))
        return {};
    if (dropped.item->level > best) return EquipmentDrop();
    EquipmentDrop drop{.target = EquipmentDrop::Target::Skill, .advice = {}, .commands = {}};
    if (!PlayerSkillSlot::Rests()) drop.commands = {PlayerSkillSlot::CommandFor(dropped.item->smid)};
    return drop;
}

std::optional<EquipmentDrop> Share(const Dropped& dropped) {
    const Widget<ShareButton>& mates = BattleHud::Current()->shareButton;
    if (dropped.wearer != -1 || !mates || !dropped.board.IsOn(mates->Object())) return {};
    return EquipmentDrop{.target = EquipmentDrop::Target::Mates, .advice = {}, .shared = dropped.item};
}

// The place of a hero that lies under the item, in his panel or in a list of what all wear. Null elsewhere.
const OperationEquipItem* PlaceUnder(const Dropped& dropped) {
    return dropped.board.widget ? dropped.board.widget->GetAbove<OperationEquipItem>() : nullptr;
}

bool IsOwn(const BasicHero& hero) {
    return hero.player_session_id == OwnPlayer::Vo()->session_id;
}

// The dropped item replaces the one that the hero wears at this place.
std::optional<EquipmentDrop> WearInPlace(const Dropped& dropped) {
    const OperationEquipItem* place = PlaceUnder(dropped);
    const Equipment replaced = place ? place->Item() : nullptr;
    const bool is_alike = replaced && replaced->IsAlchemyEquip() == dropped.item->IsAlchemyEquip();
    if (!is_alike) return {};
    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(place->HeroSmid());
    if (!hero || !IsOwn(*hero)) return {};
    return PutOn(dropped.item, EquipmentAdvice::InPlaceOf(*OwnPlayer::Vo(), *hero, *dropped.item, replaced));
}

// While the panel of an own hero is open, items go to him alone, and there: not to those on the field.
int32_t HeroUnder(const Dropped& dropped) {
    if (const OperationEquipItem* place = PlaceUnder(dropped)) return place->HeroSmid();
    const int32_t hero = BattleHud::Current()->HeroUnder(dropped.board);
    return hero != -1 || HeroBigBackPackUI::HeroSmid() != -1 ? hero : BattleBoard::HeroOn(dropped.pixel);
}

std::optional<EquipmentDrop> Wear(const Dropped& dropped) {
    const int32_t smid = HeroUnder(dropped);
    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
    if (!hero) return {};
    if (!IsOwn(*hero)) return EquipmentDrop();
    return PutOn(dropped.item, EquipmentAdvice::InPlaceOf(*OwnPlayer::Vo(), *hero, *dropped.item, nullptr));
}

// A worn item comes into the backpack, unless it's dropped where it was.
std::optional<EquipmentDrop> LeaveHero(const Dropped& dropped) {
    if (dropped.wearer == -1) return {};
    const Widget<HeroOperationUI>& panel = BattleHud::Current()->operationUI;
    const OperationEquipItem* place = PlaceUnder(dropped);
    const bool stays =
        (panel && dropped.board.IsOn(panel->Object())) || (place && place->HeroSmid() == dropped.wearer);
    return stays ? EquipmentDrop() : TakeOff(dropped.item, dropped.wearer);
}

constexpr std::optional<EquipmentDrop> (*places[])(const Dropped& dropped) = {Sell,      Recast,      Share,
                                                                              LeaveHero, WearInPlace, Wear};

}  // namespace

std::optional<D2D_CommondVO> EquipmentDrop::SaleOf(const std::vector<Equipment>& items) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me || items.empty()) return {};
    const CommandTable& commands = CommandsOf(me->game_mode);
    if (items.size() == 1 && commands.Find(command::sell_equipment))
        return command::sell_equipment(items[0]->smid);
    if (!commands.Find(command::batch_sell_equipment)) return {};
    std::vector<int32_t> smids;
    for (const Equipment& item : items) smids.push_back(item->smid);
    return command::batch_sell_equipment(smids);
}

// Where a battle has rounds, heroes are dressed between them.
bool EquipmentDrop::MayTake(int32_t wearer_smid) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const bool fights = me && IsMode(me->game_mode, ModeFamily::angels) &&
                        !AngleAndDemonGameDataInBattleManager::Instance().IsReadyState();
    return !fights && MaySell(wearer_smid);
}

// Once the fight against a world boss has begun, heroes keep what they wear.
bool EquipmentDrop::MaySell(int32_t wearer_smid) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me || (IsMode(me->game_mode, ModeFamily::pve) && PveMakeEnemyManager::Instance().IsStartBattle()))
        return false;
    if (wearer_smid == -1) return true;
    if (!CommandsOf(me->game_mode).Find(command::unload_equipment)) return false;
    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(wearer_smid);
    if (!hero || hero->player_session_id != me->session_id) return false;
    if (IsMode(me->game_mode, ModeFamily::angels))
        return AngleAndDemonGameDataInBattleManager::Instance().IsReadyState();
    return !IsMode(me->game_mode, ModeFamily::story) || !StoryMakeEnemyManager::Instance().IsStartBattle();
}

EquipmentDrop EquipmentDrop::At(engine::Vec2 pixel, const Equipment& item, int32_t wearer_smid) {
    if (!item || !OwnPlayer::Vo() || !BattleHud::Current()) return {};
    const Dropped dropped{pixel, Under(pixel), item, wearer_smid};
    for (const auto& place : places) {
        if (const std::optional<EquipmentDrop> drop = place(dropped)) return *drop;
    }
    return {};
}

void EquipmentDrop::Do() const {
    if (!advice.IsPossible()) return UIUtils::ShowTip(advice.why_not);
    if (shared) {
        Mates::Share({shared});
        return;
    }
    // The tutorial's limit is for items that fill a free place; replacing one is always allowed.
    const bool is_step = target == Target::Hero && !advice.replaced;
    if (is_step && !TutorialGates::Instance().MayWear(advice.hero_smid)) return;
    for (const D2D_CommondVO& command : commands) {
        if (!SendCommand(command)) return;
    }
    if (sound != -1) SoundPlayManager::Instance().PlayFunctionSound(sound);
}

EquipmentDrop PutOn(const Equipment& item, const EquipmentAdvice& advice) {
    EquipmentDrop drop{.target = EquipmentDrop::Target::Hero, .advice = advice, .commands = {}};
    if (!EquipmentDrop::MayTake(-1)) drop.advice.why_not = "EQUIPMENT_KEPT";
    if (!drop.advice.IsPossible()) return drop;
    const auto load = item->IsAlchemyEquip() ? command::load_alchemy_equipment : command::equipment_load;
    const int32_t replaced =
        advice.replaced ? OwnPlayer::Current().ReplacedBy(item->smid, advice.replaced->smid, advice.hero_smid)
                        : -1;
    drop.commands = {load(advice.hero_smid, item->smid, replaced)};
    drop.sound = worn_sound;
    return drop;
}

EquipmentDrop TakeOff(const Equipment& item, int32_t hero_smid) {
    return {.target = EquipmentDrop::Target::OffHero, .advice = {}, .commands = {OffHero(hero_smid, *item)}};
}

}  // namespace game
