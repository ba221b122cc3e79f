#include "ui/battle/notices/battle_damage_tips_ui.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/raid/raid_sync.h"
#include "battle/statistics/statistics_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/scene/runtime.h"
#include "engine/templates/picture_loader.h"
#include "engine/ui/look.h"
#include "ui/base/tab_pages.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/raid/raid_rooms.h"
#include "ui/players/worn_name.h"

namespace game {

FIELDS(TipsItem, color, hero_icon, player_icon, scrollbar, name_text, stars, damage_text);
FIELDS(DamageButton, damage_button);
FIELDS(BattleDamageTipsUI, In(window_gob, title, close_button, page_buttons, empty_text, item_template,
                              Hidden(In(room_obj, room_buttons))));

namespace {

using Ranking = std::vector<StatisVO>;

template <Ranking (PlayerStatisVO::*ranking)() const>
Ranking Heroes() {
    const auto own =
        StatisticsManager::Instance().GetPlayerStaisVO(BattleUserDBManager::Instance().current_session_id);
    return own ? ((*own).*ranking)() : Ranking();
}

struct Page {
    std::string_view title, tab;
    Ranking (*ranking)();
    bool is_of_players;
};
constexpr Page pages[] = {
    {"PVP_STATISTICS_02", "STATISTICS_WAVE", Heroes<&PlayerStatisVO::GetHerosCurrentWaveDamageSTA>, false},
    {"PVP_STATISTICS_01", "STATISTICS_ALL", Heroes<&PlayerStatisVO::GetHerosTotalDamageSTA>, false},
    {"PVP_STATISTICS_05", "STATISTICS_TEAM_KILLS",
     [] { return StatisticsManager::Instance().GetPlayerTotalKillCountSTA(); }, true},
    {"PVP_STATISTICS_04", "STATISTICS_TEAM",
     [] { return StatisticsManager::Instance().GetPlayerTotalDamageSTA(); }, true},
    {"PVP_STATISTICS_03", "STATISTICS_KILLS", Heroes<&PlayerStatisVO::GetHerosCurrentWaveKill>, false},
};
constexpr size_t most_rows = 7;
constexpr int32_t team_page = 3;
constexpr size_t kills_of_players = 2;

bool IsByRoom(int32_t page) {
    return page == team_page && BattleUserDBManager::Instance().userDB.is_raid();
}

}  // namespace

// ---- a row

void StarRow::Show(int32_t stars, bool is_super) {
    if (std::exchange(stars_, stars) != stars || std::exchange(is_super_, is_super) != is_super) Repaint();
}

void StarRow::Paint(const engine::Sheet& sheet) {
    const float size = sheet.area.height;
    for (int32_t star = 0; star < stars_; ++star) {
        sheet.list.Icon("round-star",
                        {sheet.area.x + static_cast<float>(star) * size, sheet.area.y, size, size},
                        is_super_ ? engine::look::bad : engine::look::gold);
    }
}

void TipsItem::SetData(const StatisVO& entry, float share) {
    const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(entry.value);
    Object().SetActive(hero && entry.key > 0);
    if (!hero) return;
    const SkinDataVO* skin = HeroConfigManager::Instance().GetSkinData(hero->skin_id);
    const auto colour = static_cast<size_t>(FieldOf(hero->heroConfigData, &HeroDataVO::colour));
    color->SetColor(engine::look::quality[std::min(colour, engine::look::quality.size() - 1)]);
    color.SetActive(true);
    hero_icon.SetActive(true);
    player_icon.SetActive(false);
    engine::ShowAsset(hero_icon, FieldOf(skin, &SkinDataVO::icon));
    name_text->SetValue("");
    damage_text->SetValue(GameUtils::GetSimpleValue(entry.key));
    scrollbar->SetValue(share);
    stars.SetActive(true);
    stars->Show(hero->star + 1, hero->is_supper_hero);
}

void TipsItem::SetData2(const StatisVO& entry, float share) {
    ShowPlayer(PlayerInGameManager::GetPlayer(entry.value), entry, share);
}

void TipsItem::SetRaidData(const StatisVO& entry, float share) {
    ShowPlayer(RaidRooms::FindPlayer(entry.value), entry, share);
}

void TipsItem::ShowPlayer(const auto* player, const StatisVO& entry, float share) {
    Object().SetActive(player != nullptr);
    if (!player) return;
    color.SetActive(false);
    hero_icon.SetActive(false);
    stars.SetActive(false);
    player_icon.SetActive(true);
    player_icon->SetIcon(player->image);
    player_icon->SetIconFrame(player->ornament_map);
    ShowPlayerName(name_text, player->name, player->ornament_map);
    damage_text->SetValue(GameUtils::GetSimpleValue(entry.key));
    scrollbar->SetValue(share);
}

// ---- all of them

void BattleDamageTipsUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&BattleDamageTipsUI::Close>(this));
    std::vector<Tab> tabs;
    for (size_t i = 0; i < page_buttons.size(); ++i) {
        page_buttons[i]->SetLabel(TextOf(pages[i].tab));
        tabs.push_back({.button = page_buttons[i]});
    }
    // Raids compare the players of a room by their damage alone.
    page_buttons[kills_of_players].SetActive(!BattleUserDBManager::Instance().userDB.is_raid());
    for (size_t room = 0; room < room_buttons.size(); ++room)
        Listen(room_buttons[room], [this, room] { ChangeRoomIndex(static_cast<int32_t>(room)); });
    const Widget<TabPages> choice = TabPages::On(this);
    choice->chosen = Bind<&BattleDamageTipsUI::SetPage>(this);
    choice->SetTabs(std::move(tabs));
    choice->Select(page_index_);
}

void BattleDamageTipsUI::OnStep() {
    BasicUIScreen::OnStep();
    constexpr double second = 1;
    const double now = engine::Runtime::Current().Clock().total;
    if (now < updated_at_ + second) return;
    updated_at_ = now;
    UpdateDamage();
}

void BattleDamageTipsUI::Open() {
    if (BattleHud* hud = BattleHud::Current()) hud->OpenSidePanel(*this);
    Object().SetActive(true);
}

void BattleDamageTipsUI::SetPage(int32_t page) {
    page_index_ = page;
    title->SetValue(TextOf(pages[static_cast<size_t>(page)].title));
    room_obj.SetActive(IsByRoom(page));
    ChangeRoomIndex(current_room_index_);
}

void BattleDamageTipsUI::ChangeRoomIndex(int32_t room) {
    current_room_index_ = room;
    for (const Widget<Button>& button : room_buttons) button.SetActive(false);
    for (const int32_t fighting : RaidRooms::Fighting()) {
        if (fighting >= static_cast<int32_t>(room_buttons.size())) continue;
        const Widget<Button>& button = room_buttons[static_cast<size_t>(fighting)];
        button.SetActive(true);
        button->SetLabel(RaidRooms::NameOf(fighting));
        button->SetStyle(fighting == room ? Button::Style::Chosen : Button::Style::Quiet);
    }
    UpdateDamage();
}

void BattleDamageTipsUI::UpdateDamage() {
    const Page& page = pages[static_cast<size_t>(page_index_)];
    const bool is_by_room = IsByRoom(page_index_);
    Ranking ranking = is_by_room
                          ? RaidSyncMeaasgeManager::Instance().GetPlayerTotalDamageSTA(current_room_index_)
                          : page.ranking();
    if (ranking.size() > most_rows) ranking.resize(most_rows);
    const double most = ranking.empty() ? 1 : std::max(ranking.front().key.ToDouble(), 1.0);
    items_.Show(item_template, ranking, [&](TipsItem& row, const StatisVO& entry) {
        const auto share = static_cast<float>(entry.key.ToDouble() / most);
        if (is_by_room) return row.SetRaidData(entry, share);
        page.is_of_players ? row.SetData2(entry, share) : row.SetData(entry, share);
    });
    empty_text.SetActive(ranking.empty() || ranking.front().key <= 0);
}

// ---- the way there

void DamageButton::OnShow() {
    BasicUIScreen::OnShow();
    Listen(damage_button, [] {
        if (const BattleHud* hud = BattleHud::Current()) hud->damageTipsUI->Open();
    });
}

}  // namespace game
