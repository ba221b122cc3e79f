#include "ui/battle/notices/gold_boss_damage_ui.h"

#include <algorithm>
#include <functional>
#include <string>

#include "app/services/setting_manager.h"
#include "app/services/sound_play_manager.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/wave_events.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/statistics/statistics_manager.h"
#include "config/constants/sound_define.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "engine/ui/look.h"
#include "ui/base/countdown.h"
#include "ui/base/player_name.h"
#include "ui/battle/chat/user_quick_chat_emoji_show_ui.h"
#include "ui/battle/equipment/pvp_drop_equipment_ui.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/slide_bar.h"

namespace game {

FIELDS(GoldBossDamageItem, player_icon, name_text, damage_text, gold_icon, gold_text, damage_bar);
FIELDS(GoldBossDamageUI, Hidden(In(rank_gob, title_text, left_cdtime_txt, close_button, damage_item)));

void GoldBossDamageItem::SetData(const HrutRankInfo& info, const engine::BigInt& most) {
    const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(info.session_id);
    player_icon->SetIcon(player ? player->image : PlayerCard().image);
    ShowPlayerName(name_text, player ? player->name : "");
    const bool is_own = info.session_id == BattleUserDBManager::Instance().current_session_id;
    name_text->SetColor(is_own ? engine::look::gold : engine::look::text);
    damage_text->SetValue(GameUtils::GetSimpleValue(info.hurt_num));
    gold_icon.SetActive(info.gold_num.has_value());
    gold_text.SetActive(info.gold_num.has_value());
    if (info.gold_num) gold_text->SetValue(engine::Concat(info.gold_num->ToInt()));
    const double share = most > 0 ? info.hurt_num.ToDouble() / most.ToDouble() : 0;
    SlideBar::On(damage_bar)->SlideTo(static_cast<float>(share), 1);
}

void GoldBossDamageUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::GOLD_BOSS_COMMING, Bind<&GoldBossDamageUI::Init>(this));
    Listen(EVENT_DEFINE::GOLD_BOSS_DEAD, Bind<&GoldBossDamageUI::TakeDeath>(this));
    Listen(EVENT_DEFINE::GOLD_HURT_RANK, Bind<&GoldBossDamageUI::SetRank>(this));
    Listen(close_button, Bind<&GoldBossDamageUI::CloseClick>(this));
    const auto take = Bind<&GoldBossDamageUI::TakeSetting>(this);
    SettingManager::Instance().changed.Add(take);
    WhenItEnds([take] { SettingManager::Instance().changed.Remove(take); });
    Countdown::On(left_cdtime_txt)->ended = Bind<&GoldBossDamageUI::Close>(this);
    Countdown::On(left_cdtime_txt)->text = [](int64_t seconds) { return std::to_string(seconds); };
}

// A new boss ends the list of gold for the last one.
void GoldBossDamageUI::Init() {
    paid_.clear();
    tells_gold_ = false;
    Countdown::On(left_cdtime_txt)->Stop();
    if (!SettingManager::Instance().Is(Option::is_show_gold_boss_damage_tpye)) return Close();
    rank_gob.SetActive(true);
    title_text->SetValue(TextOf("GOLD_BOSS_DAMAGE"));
    Refresh();
}

void GoldBossDamageUI::Close() {
    rank_gob.SetActive(false);
    paid_.clear();
    tells_gold_ = false;
}

// Closing the list while the boss is there also brings back what had made room for it, as his death does.
void GoldBossDamageUI::CloseClick() {
    if (!tells_gold_) return EVENT_DEFINE::GOLD_BOSS_DEAD.Raise();
    Close();
}

void GoldBossDamageUI::TakeSetting(Option changed) {
    const bool is_off = !SettingManager::Instance().Is(Option::is_show_gold_boss_damage_tpye);
    if (changed == Option::is_show_gold_boss_damage_tpye && is_off && rank_gob.Active()) CloseClick();
}

// The list of gold stays open when the last boss dies, as it has just come. Until then, those who have been
// paid are kept for it.
void GoldBossDamageUI::TakeDeath() {
    if (!tells_gold_) rank_gob.SetActive(false);
}

void GoldBossDamageUI::OnStep() {
    BasicUIScreen::OnStep();
    // The list lies where the players' names stand, and has them, too.
    const BattleHud* hud = BattleHud::Current();
    if (const bool is_open = rank_gob.Active(); hud && std::exchange(hides_names_, is_open) != is_open) {
        constexpr float more_than_names = 126;
        hud->userEmojiShowUI->ShowNames(!is_open);
        hud->userEmojiShowUI->SpeakBehind(is_open ? more_than_names : 0);
    }
    // Loot opens by itself in the same place, and who has won how much is soon gone.
    constexpr float beside_loot = 312;
    const float shift = tells_gold_ && hud && hud->pvpDropEquipment.Active() ? beside_loot : 0;
    engine::Area& list = *engine::Area::Of(*rank_gob);
    list.SetPosition(list.Position() + engine::Vec2{shift - std::exchange(shift_, shift), 0});
    if (!rank_gob.Active() || tells_gold_) return;
    refresh_time_ -= static_cast<float>(engine::Runtime::Current().Clock().delta);
    if (refresh_time_ <= 0) Refresh();
}

void GoldBossDamageUI::Refresh() {
    constexpr float seconds = 2;
    refresh_time_ = seconds;
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    if (!players) return;
    std::vector<HrutRankInfo> all;
    for (const int32_t player : players->player_session_ids.GetReadOnlyArray()) {
        const auto statistics = StatisticsManager::Instance().GetPlayerStaisVO(player);
        all.push_back({player, statistics ? statistics->gold_boss_damage.Get() : engine::BigInt()});
    }
    ShowAll(std::move(all));
}

void GoldBossDamageUI::SetRank(engine::BigInt damage, engine::Fixed gold, int32_t session_id) {
    constexpr int32_t first_sound = SOUND_DEFINE::function_daliangjinbi1,
                      second_sound = SOUND_DEFINE::function_daliangjinbi2;
    constexpr double seconds = 9;
    std::erase_if(paid_, [&](const HrutRankInfo& info) { return info.session_id == session_id; });
    paid_.push_back({session_id, damage, gold});
    SoundPlayManager::Instance().PlayFunctionSound(
        GameUtils::GetRandomValue({first_sound, second_sound}, first_sound));
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    if (!players || static_cast<int32_t>(paid_.size()) < players->GetInGamePlayerCount()) return;
    tells_gold_ = true;
    rank_gob.SetActive(true);
    title_text->SetValue(TextOf("GOLD_BOSS_GOLD"));
    Countdown::On(left_cdtime_txt)->For(seconds);
    ShowAll(paid_);
}

void GoldBossDamageUI::ShowAll(std::vector<HrutRankInfo> players) {
    std::ranges::stable_sort(players, std::greater(), &HrutRankInfo::hurt_num);
    const engine::BigInt most = players.empty() ? engine::BigInt() : players.front().hurt_num;
    item_list_.Show(damage_item, players,
                    [&](GoldBossDamageItem& item, const HrutRankInfo& info) { item.SetData(info, most); });
}

}  // namespace game
