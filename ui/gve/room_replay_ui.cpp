#include "ui/gve/room_replay_ui.h"

#include <algorithm>
#include <ctime>
#include <functional>
#include <utility>

#include "app/battles/watch_level.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "config/constants/battle_define.h"
#include "config/constants/define.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/templates/picture_loader.h"
#include "net/messages/gve.h"
#include "ui/base/player_name.h"
#include "ui/base/ui_utils.h"
#include "ui/players/guild_mark.h"

namespace game {

using engine::Concat;

FIELDS(RoomReplayHeroItem, color, icon, star, txt_name);
FIELDS(RoomReplayPlayerItem, player_icon, player_name, player_level, player_guild_icon, player_guild_name,
       heroes);
FIELDS(RoomReplayItem, In(title, txt_title), win, lose, txt_stage, txt_time, txt_duration, btn_replay,
       players);
FIELDS(RoomReplayUI, dropdown, replay_list, no_record, btn_close);

void RoomReplayHeroItem::SetData(const D2D_BattleEndUsingHero& hero) {
    const SkinDataVO* skin = HeroConfigManager::Instance().GetSkinData(hero.hero_id);
    const int32_t colour = HeroUtils::ColourOf(hero.hero_id);
    ShowAsset(icon, FieldOf(skin, &SkinDataVO::icon));
    color->SetColor(UIUtils::GetHeroColorByIndex(colour));
    txt_name->SetValue(
        UIUtils::GetColorStr(UIUtils::GetHeroColor(colour), TextOf(FieldOf(skin, &SkinDataVO::name))));
    for (size_t i = 0; i < star.size(); ++i) star[i].SetActive(static_cast<int32_t>(i) <= hero.star);
}

void RoomReplayPlayerItem::SetData(const S2C_GVEBattlePlayerInfo& player) {
    const PlayerCard card = CardOf(player);
    player_icon->SetData(card);
    ShowPlayerName(player_name, card.name);
    player_level->SetValue(TextOf("LEVEL_SHORT", {std::to_string(player.level + 1)}));
    const bool has_guild = !player.guild_name.empty() && player.guild_name != DEFINE::EMPTY;
    const bool has_emblem = has_guild && !player.guild_icon.empty() && player.guild_icon != DEFINE::EMPTY;
    player_guild_icon.SetActive(has_emblem);
    if (has_emblem) ShowEmblem(player_guild_icon, player.guild_icon);
    player_guild_name->SetValue(has_guild ? player.guild_name : "");

    std::vector<D2D_BattleEndUsingHero> rarest = player.heroes.heroes;
    std::ranges::stable_sort(rarest, std::greater(), [](const D2D_BattleEndUsingHero& hero) {
        return HeroUtils::ColourOf(hero.hero_id);
    });
    for (size_t i = 0; i < heroes.size(); ++i) {
        heroes[i].SetActive(i < rarest.size());
        if (i < rarest.size()) heroes[i]->SetData(rarest[i]);
    }
}

void RoomReplayItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_replay, Bind<&RoomReplayItem::Replay>(this));
}

void RoomReplayItem::SetData(const ReplayVO& replay) {
    const S2C_GVEBattleInfo& info = replay.info;
    replay_id_ = info.id;
    level_ = replay.level;
    constexpr float with_title = 172, without = 142;
    engine::Area& area = *engine::Area::Of(Object());
    area.SetSize({area.Size().x, replay.show_title ? with_title : without});
    title.SetActive(replay.show_title);
    txt_title->SetValue(Concat(replay.title_index, TextOf("SYSTEM_TIPS_42")));
    win.SetActive(info.is_win);
    lose.SetActive(!info.is_win);
    txt_stage->SetValue(TextOf("WAVE_TIPS_01", {std::to_string(info.stage)}));
    const std::tm date = GameUtils::GetDateTime(info.time / 1000);
    char time[32] = {};
    std::strftime(time, sizeof time, "%Y/%m/%d %H:%M", &date);
    txt_time->SetValue(time);
    txt_duration->SetValue(
        GameUtils::GetTimeDownMillSec(info.battle_count_frame * 1000 / BATTLE_DEFINE::FRAME_RATE));
    for (size_t i = 0; i < players.size(); ++i) {
        players[i].SetActive(i < info.players.size());
        if (i < info.players.size()) players[i]->SetData(info.players[i]);
    }
}

void RoomReplayItem::Replay() {
    if (auto* battles = Object().GetAbove<RoomReplayUI>()) battles->Watch(level_, replay_id_);
    LockUntilAnswer(btn_replay, {S2C_MESSAGE_TYPE::GVE_RECORD_LOAD, S2C_MESSAGE_TYPE::GVE_RECORD_LOAD_ERROR});
}

// ---- all

void RoomReplayUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&RoomReplayUI::Close>(this));
    Listen(dropdown, Bind<&RoomReplayUI::ChangeLevel>(this));
}

void RoomReplayUI::Open(int32_t level) {
    Object().SetActive(true);
    std::vector<std::string> levels;
    for (const LevelInfo& info : LevelCampaignConfigManager::Instance().GetLevelInfos())
        levels.push_back(Concat(TextOf(info.chapters_name), "  ", TextOf(info.name)));
    dropdown->SetOptions(std::move(levels));
    dropdown->SetValueSilently(level - 1);
    ChangeLevel(level - 1);
}

void RoomReplayUI::ChangeLevel(int value) {
    const int32_t level = value + 1;
    no_record.SetActive(false);
    replay_list.SetActive(false);
    battles_.Ask(*this, C2S_MESSAGE_TYPE::GVE_LEVEL_RECORD_RANK, {.level = level},
                 S2C_MESSAGE_TYPE::GVE_LEVEL_RECORD_RANK,
                 [this, level](const S2C_GVELevelRecordRank& battles) { TakeBattles(level, battles); });
}

void RoomReplayUI::TakeBattles(int32_t level, const S2C_GVELevelRecordRank& battles) {
    std::vector<ReplayVO> rows;
    int32_t count = 0;
    for (const auto* group :
         {&battles.record_1p, &battles.record_2p, &battles.record_3p, &battles.record_4p}) {
        ++count;
        std::vector<S2C_GVEBattleInfo> latest = *group;
        std::ranges::stable_sort(latest, std::greater(), &S2C_GVEBattleInfo::time);
        for (S2C_GVEBattleInfo& info : latest) {
            const bool is_first = rows.empty() || rows.back().title_index != count;
            rows.push_back(
                {.info = std::move(info), .level = level, .title_index = count, .show_title = is_first});
        }
    }
    no_record.SetActive(rows.empty());
    replay_list.SetActive(true);
    FillLater(
        replay_list, [this, rows = std::move(rows)] { replay_list->SetData(rows); }, Then::ToStart);
}

void RoomReplayUI::Watch(int32_t level, const std::string& id) {
    watched_.Ask(*this, C2S_MESSAGE_TYPE::GVE_RECORD_LOAD, {.id = id}, S2C_MESSAGE_TYPE::GVE_RECORD_LOAD,
                 [level](const S2C_GVEBattleReport& battle) { WatchLevel(level, battle); },
                 {S2C_MESSAGE_TYPE::GVE_RECORD_LOAD_ERROR, &UIUtils::ShowRefusal});
}

}  // namespace game
