#include "ui/battle/raid/level_4/raid_level4_map_ui.h"

#include <algorithm>
#include <random>
#include <utility>
#include <variant>

#include "app/text/text_of.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/raid/level_4/treasure_map.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_message.h"
#include "battle/raid/raid_sync.h"
#include "engine/ui/area.h"
#include "engine/ui/look.h"
#include "ui/base/drag_item.h"
#include "ui/base/player_name.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/frame_countdown.h"
#include "ui/battle/raid/raid_rooms.h"

namespace game {

using engine::Vec2;

FIELDS(RaidLevel4MapCellItem, Hidden(choose_gob), Hidden(start_gob), Hidden(end_gob), Hidden(put_effect_gob),
       icon);
FIELDS(RaidLevel4MapArrow, mapUI, Hidden(wear_gob), In(drag_gob, icon));
FIELDS(RaidLevel4MapPlayerItem, Hidden(my_gob), player_icon, name_text, unknown_gob, arrow_obj);
FIELDS(RaidLevel4MapTeamItem, team_txt);
FIELDS(RaidLevel4MapUI,
       In(window_gob, title_text, cd_text, cd_bar, close_button, note_text, cell_items, player_list));

namespace {

constexpr int32_t none = -1;
constexpr float put_seconds = 0.5f;
constexpr float reach = 40;  // of a cell, from its middle
constexpr engine::Color lit = engine::look::gold, dull = engine::look::text;

// Where a direction points on the screen.
Vec2 Towards(int32_t direction) {
    constexpr Vec2 ways[] = {{0, 1}, {0, -1}, {-1, 0}, {1, 0}};
    return ways[direction % 4];
}

}  // namespace

// ---- a tile

void TreasureWay::SetTile(int32_t packed) {
    if (std::exchange(packed_, packed) != packed) Repaint();
}

void TreasureWay::SetColor(const engine::Color& color) {
    if (std::exchange(color_, color) != color) Repaint();
}

void TreasureWay::Paint(const engine::Sheet& sheet) {
    if (packed_ < 0 || packed_ >= TreasureMap::cells) return;
    const Vec2 middle = sheet.area.Center();
    const float half = std::min(sheet.area.width, sheet.area.height) / 2;
    const Vec2 in = Towards(packed_ / 4), out = Towards(packed_ % 4);
    const Vec2 aside = {out.y, out.x};
    const float width = half * 0.24f;
    const Vec2 end = middle + out * (half * 0.86f);
    sheet.list.Line(middle - in * (half * 0.9f), middle, width, color_);
    sheet.list.Line(middle, end, width, color_);
    for (const float side : {-1.0f, 1.0f})
        sheet.list.Line(end, end - out * (half * 0.42f) + aside * (side * half * 0.42f), width, color_);
}

// ---- a cell

void RaidLevel4MapCellItem::Show(Kind kind, bool is_next) {
    Object().SetActive(true);
    start_gob.SetActive(kind == Kind::Start);
    end_gob.SetActive(kind == Kind::End);
    choose_gob.SetActive(is_next);
    icon->SetTile(none);
    icon->SetColor(dull);
}

void RaidLevel4MapCellItem::ShowDirection(int32_t packed) {
    choose_gob.SetActive(false);
    icon->SetTile(packed);
}

void RaidLevel4MapCellItem::ShowPutEffect() {
    put_effect_gob.SetActive(true);
    CallLater(put_seconds, [this] { put_effect_gob.SetActive(false); });
}

void RaidLevel4MapCellItem::ShowPathEffect() {
    icon->SetColor(lit);
    ShowPutEffect();
}

// ---- a tile of a player

void RaidLevel4MapArrow::OnShow() {
    BasicUIScreen::OnShow();
    const auto drag = DragItem::On(drag_gob);
    drag->OnOver = [this](Vec2) {
        if (!is_my_self_ || !mapUI->CanMove()) DragItem::On(drag_gob)->Cancel();
    };
    drag->OnDrop = [this](Vec2 point) {
        if (is_my_self_ && mapUI->CanMove()) mapUI->Drop(point, packed_);
    };
}

void RaidLevel4MapArrow::SetData(int32_t packed, bool is_wear, bool is_my_self) {
    packed_ = packed;
    is_my_self_ = is_my_self;
    icon->SetTile(packed);
    icon->SetColor(is_my_self ? lit : dull);
    wear_gob.SetActive(is_wear);
}

// ---- a player

void RaidLevel4MapPlayerItem::SetData(int32_t session_id) {
    const auto raid = RaidRooms::Decisions();
    if (const S2C_SimpleUserInfo* player = RaidRooms::FindPlayer(session_id)) {
        player_icon->SetData(CardOf(*player));
        ShowPlayerName(name_text, player->name);
    }
    const bool is_me = session_id == RaidRooms::OwnPlayer();
    my_gob.SetActive(is_me);
    const auto tiles = raid->TryGetPlayerTreasureFragment(session_id);
    const bool sees_tiles = tiles && raid->HasPlayerKilledCloneBoss(session_id);
    unknown_gob.SetActive(!sees_tiles);
    if (!sees_tiles) return item_list_.Clear();
    std::vector<int32_t> values = {tiles->packed_correct};
    if (tiles->decoy_packed != none) values.push_back(tiles->decoy_packed);
    // The order must not tell which tile is right, but be the same for everybody.
    const auto [start, end] = raid->GetTreasureStartEnd();
    std::minstd_rand random(static_cast<uint32_t>(start * TreasureMap::cells + end + 1));
    if (values.size() > 1 && random() % 2 == 0) std::swap(values[0], values[1]);

    const std::map<int32_t, int32_t> submitted = raid->GetSubmittedFragments();
    const auto placed = submitted.find(session_id);
    item_list_.Show(arrow_obj, values, [&](RaidLevel4MapArrow& arrow, int32_t value) {
        arrow.SetData(value, placed != submitted.end() && placed->second % TreasureMap::cells == value,
                      is_me);
    });
}

void RaidLevel4MapTeamItem::SetData(const Team& team) {
    team_txt->SetValue(team.name);
    team_txt->SetColor(team.color);
}

// ---- all of it

void RaidLevel4MapUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, [this] {
        Close();
        EVENT_DEFINE::RAID_TREASURE_MAP_HIDE_UI.Raise();
    });
    Listen(EVENT_DEFINE::RAID_TREASURE_MAP_SUCCESS, Bind<&RaidLevel4MapUI::OnTreasureMapSuccess>(this));
    Listen(EVENT_DEFINE::RAID_TREASURE_MAP_SEND_FRAGMENT, Bind<&RaidLevel4MapUI::OnMapSendFragment>(this));
    Listen(EVENT_DEFINE::RAID_TREASURE_MAP_CELL_OCCUPIED, Bind<&RaidLevel4MapUI::OnCellOccupied>(this));
}

void RaidLevel4MapUI::Open(int32_t kill_boss_cd, int32_t kill_boss_time_limit) {
    if (BattleHud* hud = BattleHud::Current()) hud->OpenVote(*this);
    Object().SetActive(true);
    is_solved_ = false;
    kill_boss_cd_ = kill_boss_cd;
    title_text->SetValue(TextOf("RAID_L4_MAP"));
    note_text->SetValue(TextOf("RAID_L4_MAP_NOTE"));
    FrameCountdown::On(cd_text)->share = cd_bar;
    FrameCountdown::On(cd_text)->Until(kill_boss_cd, kill_boss_time_limit);
    route_ = RaidRooms::Decisions()->GetTreasureRoute();
    RefreshFromData();
}

void RaidLevel4MapUI::OnStep() {
    if (!is_solved_ && TimeUtils::GetCurrentTimeIndex() >= kill_boss_cd_) Close();
}

RaidLevel4MapCellItem* RaidLevel4MapUI::CellAt(int32_t cell) const {
    return cell >= 0 && cell < TreasureMap::cells ? cell_items[static_cast<size_t>(cell)].Get() : nullptr;
}

void RaidLevel4MapUI::RefreshFromData() {
    using Kind = RaidLevel4MapCellItem::Kind;
    const std::map<int32_t, int32_t> submitted = RaidRooms::Decisions()->GetSubmittedFragments();
    const TreasureMap map{.route = route_, .submitted_fragments = submitted};
    current_cell_index_ = map.NextCell();
    for (const auto& cell : cell_items) cell.SetActive(false);
    for (const int32_t cell : route_) {
        const Kind kind = cell == route_.front()  ? Kind::Start
                          : cell == route_.back() ? Kind::End
                                                  : Kind::Normal;
        if (RaidLevel4MapCellItem* item = CellAt(cell)) item->Show(kind, cell == current_cell_index_);
    }
    for (const auto& [session_id, value] : submitted) {
        if (RaidLevel4MapCellItem* item = CellAt(value / TreasureMap::cells))
            item->ShowDirection(value % TreasureMap::cells);
    }
    ShowPlayers();
}

// The players of the own room come first. Of the others nobody tells in which room they are, if there are
// several.
void RaidLevel4MapUI::ShowPlayers() {
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    const int32_t own = RaidRooms::Own();
    RaidLevel4MapTeamItem::Team others;
    for (const int32_t room : RaidRooms::Fighting()) {
        if (room == own) continue;
        others.name += (others.name.empty() ? "" : "  ") + RaidRooms::NameOf(room);
    }
    std::vector<std::variant<RaidLevel4MapTeamItem::Team, int32_t>> rows;
    const bool has_others = !others.name.empty();
    if (has_others)
        rows.emplace_back(RaidLevel4MapTeamItem::Team{RaidRooms::NameOf(own), RaidRooms::ColorOf(own)});
    for (const int32_t session_id : battle.sites) {
        if (session_id > 0) rows.emplace_back(session_id);
    }
    if (has_others) rows.emplace_back(std::move(others));
    for (const int32_t session_id : battle.raid_all_players.Keys()) {
        if (!Has(battle.sites, session_id)) rows.emplace_back(session_id);
    }
    FillLater(player_list, [this, rows = std::move(rows)] { player_list->SetItems(rows); });
}

void RaidLevel4MapUI::OnMapSendFragment(int32_t) {
    if (!is_solved_) ShowPlayers();
}

// The battle only reports right tiles. After the last one it may have forgotten the map already, so the tile
// follows from the known way.
void RaidLevel4MapUI::OnCellOccupied(int32_t cell) {
    const auto place = std::ranges::find(route_, cell);
    RaidLevel4MapCellItem* item = CellAt(cell);
    if (!item || place == route_.end()) return;
    const bool is_known = !RaidRooms::Decisions()->GetTreasureRoute().empty();
    if (is_known) RefreshFromData();
    const auto step = static_cast<int32_t>(place - route_.begin());
    item->ShowDirection(PackTreasureFragment(GetTreasureFragmentAtStep(route_, step)));
    item->ShowPutEffect();
}

void RaidLevel4MapUI::OnTreasureMapSuccess() {
    constexpr float first = 0.2f, pause = 0.3f, stays = 0.5f;
    is_solved_ = true;
    float seconds = first;
    for (size_t step = 1; step + 1 < route_.size(); ++step, seconds += pause) {
        CallLater(seconds, [this, cell = route_[step]] {
            if (RaidLevel4MapCellItem* item = CellAt(cell)) item->ShowPathEffect();
        });
    }
    CallLater(seconds - first + stays, [this] {
        EVENT_DEFINE::RAID_TREASURE_MAP_EFFECT_FINISH.Raise(stays);
        Close();
    });
}

bool RaidLevel4MapUI::CanMove() const {
    return !is_solved_ && current_cell_index_ != none &&
           !RaidRooms::Decisions()->GetSubmittedFragments().contains(RaidRooms::OwnPlayer());
}

// The battle decides whether the tile is right, and says nothing about a wrong one.
void RaidLevel4MapUI::Drop(Vec2 point, int32_t packed) const {
    const RaidLevel4MapCellItem* cell = CellAt(current_cell_index_);
    const engine::Area* area = cell ? engine::Area::Of(cell->Object()) : nullptr;
    if (!area) return;
    const engine::Rect seen = area->ScreenRect();
    if (Distance(point, seen.Center()) > reach * seen.width / area->Size().x) return;
    // A decoy may fit here by chance. But then nobody would be left who has the tile for another cell.
    const auto own = RaidRooms::Decisions()->TryGetPlayerTreasureFragment(RaidRooms::OwnPlayer());
    if (!own || own->packed_correct != packed) return UIUtils::ShowTip("RAID_L4_WRONG_TILE");
    RaidRooms::SendRaidSync(static_cast<int32_t>(SyncMeaasgeType::Treasure_Map_Submit_Fragment),
                            {current_cell_index_ * TreasureMap::cells + packed});
    const auto step = static_cast<int32_t>(std::ranges::find(route_, current_cell_index_) - route_.begin());
    if (PackTreasureFragment(GetTreasureFragmentAtStep(route_, step)) != packed)
        UIUtils::ShowTip("RAID_L4_WRONG_TILE");
}

}  // namespace game
