#include "ui/battle_pass/reward_row.h"

#include <utility>

#include "app/stores/progress/progress_events.h"
#include "app/stores/server.h"
#include "app/text/game_utils.h"
#include "config/managers/lobby/pass_rules.h"
#include "config/records/shared.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "net/messages/recharge.h"
#include "ui/base/number_text.h"
#include "ui/battle_pass/battle_pass_events.h"
#include "ui/battle_pass/passes.h"
#include "ui/tips/item_info_tips_ui.h"

namespace game {

FIELDS(PassReward, waiting, reward, taken_icon, lock, take_button);
FIELDS(BattlePassRewardItem, jinduBar, battle_pass_level, free, senior, btn_addhero, lock_senior,
       In(CurGoldCrownObj, CurGoldNum));

namespace look = engine::look;

// ---- painted

void WaitingFrame::Paint(const engine::Sheet& sheet) {
    const float radius = sheet.Size(12);
    sheet.list.Shadow(sheet.area, radius,
                      {.offset = {}, .blur = sheet.Size(14), .color = look::gold.WithAlpha(0.55f)});
    sheet.list.Box(sheet.area, {.top = engine::Hex(0x6b4d17),
                                .bottom = engine::Hex(0x3a2a10),
                                .radius = radius,
                                .border = look::gold,
                                .border_width = sheet.Size(2)});
}

void PassWay::Show(float fill, bool is_reached) {
    if (std::exchange(fill_, fill) != fill) Repaint();
    if (std::exchange(is_reached_, is_reached) != is_reached) Repaint();
}

void PassWay::Paint(const engine::Sheet& sheet) {
    const auto [x, y, width, height] = sheet.area;
    const float bar = sheet.Size(12), pill = sheet.Size(62);
    const float bottom = y + (height - bar) / 2;
    const float seam = sheet.Line(1);  // reaches below the next one
    sheet.list.Box({x, bottom, width + seam, bar}, {.top = look::field, .bottom = look::field});
    sheet.list.Box({x, bottom, width * fill_ + (fill_ < 1 ? 0 : seam), bar},
                   {.top = look::gold, .bottom = look::dark_gold});
    const engine::Rect level = {x + (width - pill) / 2, y, pill, height};
    if (is_reached_) {
        sheet.list.Box(level, {.top = look::gold,
                               .bottom = look::dark_gold,
                               .radius = height / 2,
                               .border = engine::Hex(0xffe9b8),
                               .border_width = sheet.Line(2)});
    } else {
        sheet.list.Box(level, {.top = engine::Hex(0x1b2c45),
                               .bottom = engine::Hex(0x14213a),
                               .radius = height / 2,
                               .border = engine::Hex(0x3a5880),
                               .border_width = sheet.Line(2)});
    }
}

// ---- a reward

namespace {

// Map skins have a second, smaller item for such lists.
ItemAnyInfo AsListed(const ItemAnyInfo& info) {
    constexpr int32_t small = 700'000, kind = 100'000;
    if (info.item_type != ITEM_TYPE::map_skin) return info;
    return ItemAnyInfo::OfItem(small + info.item_id % kind, info.item_count);
}

}  // namespace

void PassReward::SetData(const ItemAnyInfo& info) {
    reward->SetData(info);
    if (info.item_count > 0) reward->num_text->SetValue("x" + reward->num_text->Value());
}

void PassReward::SetState(const Shown& shown) {
    waiting.SetActive(shown.can_take);
    taken_icon.SetActive(shown.is_taken);
    lock.SetActive(shown.is_locked);
    take_button->SetInteractable(!shown.is_taken);
    if (reward) engine::Area::Of(reward->Object())->SetOpacity(shown.is_taken ? 0.4f : 1);
}

// ---- a level

void BattlePassRewardItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(free->take_button, Bind<&BattlePassRewardItem::ReceiveRewardFree>(this));
    Listen(senior->take_button, Bind<&BattlePassRewardItem::ReceiveRewardSenior>(this));
    Listen(btn_addhero, [] { EVENT_DEFINE::BATTLE_PASS_OPEN_SELECT_HERO.Raise(); });
    Listen(EVENT_DEFINE::UPDATE_BATTLE_PASS_INFO, Bind<&BattlePassRewardItem::UpdateBattlePassInfo>(this));
}

void BattlePassRewardItem::UpadteData(const BattlePassInfo& level) {
    level_ = level;
    ShowNumber(battle_pass_level, level.exp_level_up);
    UpdateBattlePassInfo();
}

void BattlePassRewardItem::UpdateBattlePassInfo() {
    if (level_.index < 0) return;
    SetExp();
    SetRewardInfo();
    SetReceiveAndLock();
}

void BattlePassRewardItem::SetExp() {
    const int32_t crowns = PassOfPlayer().exp;
    const auto [fill, has_marker] = PassRules::Bar(
        BattlePassConfigManager::Instance().GetStartEndExp(level_.index), level_.exp_level_up, crowns);
    const bool is_reached = crowns >= level_.exp_level_up;
    jinduBar->Show(fill, is_reached);
    battle_pass_level->SetColor(is_reached ? look::text_on_gold : look::note);
    CurGoldCrownObj.SetActive(has_marker);
    ShowNumber(CurGoldNum, crowns);
    if (!has_marker || !jinduBar) return;
    engine::Area& marker = *engine::Area::Of(*CurGoldCrownObj);
    marker.SetShift({(fill - 0.5f) * engine::Area::Of(jinduBar->Object())->Size().x, 0});
}

void BattlePassRewardItem::SetRewardInfo() {
    const auto show = [](const Widget<PassReward>& widget, const RewardLists::AnyInfos& rewards,
                         ItemAnyInfo& shown) {
        widget.SetActive(!rewards.empty());
        shown = rewards.empty() ? ItemAnyInfo() : AsListed(rewards.front());
        if (!rewards.empty()) widget->SetData(shown);
    };
    show(free, GameUtils::GetAnyInfoList(level_.resource_free, level_.item_rewards_free), free_reward_);
    RewardLists::AnyInfos paid =
        GameUtils::GetAnyInfoList(level_.resource_battlepass, level_.item_rewards_battlepass);
    const bool needs_hero = PassRules::NeedsHero(PassOfSeason(), PassOfPlayer(), level_.index);
    const ItemRewardConfigVO* hero = PassRules::ChosenHero(PassOfSeason(), PassOfPlayer());
    if (level_.is_custom == 1 && hero) paid.push_back(ItemAnyInfo::OfItem(hero->id, hero->count));
    show(senior, paid, senior_reward_);
    btn_addhero.SetActive(needs_hero);
}

void BattlePassRewardItem::SetReceiveAndLock() {
    const auto state = [&](bool is_senior) -> PassReward::Shown {
        return {.is_taken = PassRules::IsTaken(PassOfPlayer(), level_.index, is_senior),
                .can_take = PassRules::CanTake(PassOfSeason(), PassOfPlayer(), level_.index, is_senior),
                .is_locked = is_senior && !PassOfPlayer().is_senior};
    };
    free->SetState(state(false));
    senior->SetState(state(true));
    lock_senior.SetActive(btn_addhero.Active() && !PassOfPlayer().is_senior);
}

bool BattlePassRewardItem::Receive(bool is_senior) {
    if (!PassRules::CanTake(PassOfSeason(), PassOfPlayer(), level_.index, is_senior)) return false;
    Server::Send(C2S_MESSAGE_TYPE::BATTLEPASS_RECEIVE,
                 {.receive_index = level_.index, .is_senior = is_senior});
    LockUntilAnswer((is_senior ? senior : free)->take_button, {S2C_MESSAGE_TYPE::BATTLEPASS_RECEIVE});
    return true;
}

void BattlePassRewardItem::ReceiveRewardFree() {
    if (!Receive(false)) OpenItemTip(free_reward_);
}

void BattlePassRewardItem::ReceiveRewardSenior() {
    if (Receive(true)) return;
    if (level_.is_custom != 0) return OpenItemTip(senior_reward_);
    EVENT_DEFINE::BATTLE_PASS_OPEN_BOXTIPS.Raise(senior_reward_);
}

}  // namespace game
