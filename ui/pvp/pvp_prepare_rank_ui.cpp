#include "ui/pvp/pvp_prepare_rank_ui.h"

#include <algorithm>
#include <span>
#include <utility>
#include <vector>

#include "app/chat/chat_data_manager.h"
#include "app/rooms/room_events.h"
#include "app/rooms/rooms.h"
#include "app/scripts/yvk_bridge_manager.h"
#include "app/services/red_dot_manager.h"
#include "app/services/sound_play_manager.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/game_clock.h"
#include "app/text/text_of.h"
#include "app/text/time_texts.h"
#include "config/constants/chat_channel_type.h"
#include "config/constants/sound_define.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "config/managers/levels/pvp_level_campaign_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/templates/painted_picture.h"
#include "engine/templates/picture_loader.h"
#include "net/messages/honours.h"
#include "net/messages/pvp.h"
#include "net/messages/recharge.h"
#include "ui/base/countdown.h"
#include "ui/base/player_name.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/chat/chat_ui.h"
#include "ui/pvp/pvp_events.h"
#include "ui/pvp/pvp_requests.h"
#include "ui/team_preparation/presets/prepare_for_war_ui.h"
#include "ui/tips/help_tip_ui.h"

namespace game {

FIELDS(PvpRankRoomPlayerItem, portrait_gob, icon_item, player_name, In(pet_gob, pet_icon));
FIELDS(PvpPrepareRankUI_V2, roomPlayerItem, keep_win_count, record_text, quit_button, help_button,
       In(useMoneyCardIcon, useMoneyCardText), season_text, chaos_mode_button, equity_mode_button,
       rankIconItem, standings_point_bar, standings_point_text,
       In(next_rank_level_gob, reward_hero_icon, rewardIcons, need_win_count_text, next_reward_text,
          next_reward_button),
       start_match_button, cancel_match_button, opponent_text, opponent_note, matching_text,
       prepare_for_war_button, line_up_text, face_template, ranking_button, rank_hero_button,
       season_hero_button, chat_button, pvpRankSeasonUI, pvpRankSeasonChangeUI);

void PvpPrepareRankUI::ListFields(engine::FieldList& list) {
    PvpPrepareRankUI_V2::ListFields(list);
    list.Add(NAMED_FIELDS(create_room_button, tag_2v2_gob));
}

void PvpPrepareRankUI::Open(bool is_1v1) {
    PvpPrepareRankUI_V2::Open(*Rooms::RulesOf(is_1v1 ? GameMode::pvp_1v1_rank : GameMode::pvp_nvn));
    create_room_button.SetActive(!is_1v1);
    tag_2v2_gob.SetActive(!is_1v1);
    prepare_for_war_button.SetActive(is_1v1);
    chat_button.SetActive(is_1v1);
}

namespace {

const PVPLevelCampaignConfigVO& Ranks() {
    return PVPLevelCampaignConfigManager::Instance().GetPVPLevelCampaignConfigVO();
}
std::string NameOf(int32_t rank, bool is_fair) {
    return TextOf(
        FieldOf(RowAt(Ranks().pvp2_rank, rank), is_fair ? &PvpRankV2::fair_name : &PvpRankV2::name));
}

int32_t ArenaOf(const RoomRules* rules) {
    return rules && rules->mode == GameMode::pvp_fair ? PvpPrepareRankUI_V2::equity
                                                      : PvpPrepareRankUI_V2::chaos;
}

// The next reward of the season; null when the player has reached them all.
const PvpSeasonBoxAward* NextBox(const PvpRankLevelInfo& own) {
    return FirstWhere(Ranks().season_award, [&](const PvpSeasonBoxAward& box) {
        const bool is_empty = box.resource_reward.Empty() && box.item_reward.Empty();
        return box.rank_point > own.season_top_rank_level && !is_empty;
    });
}

// The number of the season and its end, if the table knows them. Once it has ended, the server begins the
// next one when it's asked.
void ShowSeason(const Widget<Text>& season_text) {
    const std::string season = TextOf("PVP_SEASON", {std::to_string(GameClock::GetSeason())});
    const auto [row, left] = GameClock::PresentSeason();
    const auto clock = Countdown::On(season_text);
    clock->text = [season](int64_t seconds) {
        const std::string days = std::to_string(GameClock::DaysIn(seconds));
        return engine::Concat(season, " · ", TextOf("SYSTEM_TIPS_984", {days}));
    };
    clock->ended = [] { Server::Send(C2S_MESSAGE_TYPE::PVP_GET_RANK_INFO); };
    if (row) return clock->For(static_cast<double>(left));
    clock->Stop();
    season_text.SetActive(true);
    season_text->SetValue(season);
}

}  // namespace

void PvpRankRoomPlayerItem::SetData(const RoomMemberView& player) {
    icon_item->SetData(player.card);
    ShowPlayerName(player_name, player.card.name);
    const int32_t hero = Store<UserCurrentDBVO>().show_skin_id;
    const std::vector<int32_t> best = BestHeroes();
    const int32_t shown = hero > 0 || best.empty() ? hero : Store<HeroCollection>().WornSkin(best.front());
    if (portrait_gob) {
        engine::PaintedPicture::On(*portrait_gob, engine::PaintedPicture::Style::Portrait)
            .SetAddress(engine::Concat("hero/", shown, "/portrait"));
    }
    const PetDataVO* pet = PetConfigManager::Instance().GetPet(player.pet.pet_id);
    pet_gob.SetActive(player.pet.pet_id != 0 && pet);
    if (pet) ShowAsset(pet_icon, pet->icon);
}

void PvpPrepareRankUI_V2::OnShow() {
    BasicUIScreen::OnShow();
    was_match_ = false;
    Countdown::On(matching_text)->Stop();
    Listen(quit_button,
           [] { Server::Send(C2S_MESSAGE_TYPE::PVP_QUIT_ROOM, {.room_id = Rooms::Present().room_id}); });
    Listen(help_button, [] { HelpTipUI::ShowHelpTip("SYSTEM_TIPS_422"); });
    Listen(chaos_mode_button, [this] { SetMode(chaos); });
    Listen(equity_mode_button, [this] { SetMode(equity); });
    Listen(start_match_button, Bind<&PvpPrepareRankUI_V2::StartMatching>(this));
    Listen(cancel_match_button, [this] {
        Server::Send(C2S_MESSAGE_TYPE::PVP_CANCEL_MATCHING);
        LockUntilAnswer(cancel_match_button, {S2C_MESSAGE_TYPE::PVP_UPDATE_ROOM_INFO});
    });
    Listen(chat_button,
           [] { ChatUI::OpenChatUIToPage(ChatFromUI::PVP_ROOM, ChatChannelType::Chat_Channel_Team, -1); });
    Listen(prepare_for_war_button, [this] {
        const GameMode mode = mode_type_ == equity ? GameMode::pvp_fair : GameMode::pvp_1v1_rank;
        HallScreens::Open<RoomPrepareUI_V2>([mode](RoomPrepareUI_V2& screen) { screen.Open(mode); });
    });
    Listen(ranking_button, [] { EVENT_DEFINE::PVP_TO_RANKING.Raise(); });
    Listen(rank_hero_button, Bind<&PvpPrepareRankUI_V2::OpenSeason>(this));
    Listen(next_reward_button, Bind<&PvpPrepareRankUI_V2::OpenSeason>(this));
    Listen(season_hero_button, [] { YVKBridgeManager::Instance().OpenSeasonStore(); });
    Listen(EVENT_DEFINE::REFRESH_USER_CARDBACKPACK, Bind<&PvpPrepareRankUI_V2::UpdateMoneyCard>(this));
    Listen(EVENT_DEFINE::REFRESF_PVP_RANK, Bind<&PvpPrepareRankUI_V2::ShowArena>(this));
    Listen(EVENT_DEFINE::YVK_UPDATE_SEASON_REDDOT, Bind<&PvpPrepareRankUI_V2::ShowSeasonReddot>(this));
    Listen(S2C_MESSAGE_TYPE::SEASON_CHANGE_INFO,
           [this](const S2C_SeasonChange& change) { pvpRankSeasonChangeUI->Open(change); });
    // After a refusal the screen shows the state before the button was pressed.
    for (const auto refusal :
         {S2C_MESSAGE_TYPE::PVP_CREATOR_ROOM_FINISH_ERROR, S2C_MESSAGE_TYPE::PVP_START_BATTLE_INFO_ERROR,
          S2C_MESSAGE_TYPE::WPVP_START_MATCHING_ERROR})
        Listen(refusal, [this](const S2C_Lobby_Error&) { Redraw(); });
    EVENT_DEFINE::SYN_PACKAGE_MSG.Raise();
    Server::Send(C2S_MESSAGE_TYPE::PVP_GET_RANK_INFO);
    YVKBridgeManager::Instance().GetSeasonReddot();
}

void PvpPrepareRankUI_V2::Open(const RoomRules& rules) {
    Object().SetActive(true);
    pvpRankSeasonUI.SetActive(false);
    mode_type_ = ArenaOf(&rules);
    room_ = {};
    // As the stores know him, until the room is there.
    roomPlayerItem->SetData({.card = OwnCard(), .pet = {.pet_id = Store<PetCollection>().current_pet_id}});
    ShowArena();
    ShowMatching(room_);
    UpdateMoneyCard();
}

// ---- the arena

const PvpRankLevelInfo& PvpPrepareRankUI_V2::Standing() const {
    const PvpRankInfo& ranks = Store<PvpRanks>().pvp_rank_info;
    return mode_type_ == equity ? ranks.fair_rank_level_info : ranks.normal_rank_level_info;
}

void PvpPrepareRankUI_V2::SetMode(int32_t arena) {
    if (arena == mode_type_) return;
    mode_type_ = arena;
    ShowArena();
    start_match_button.SetActive(false);
    cancel_match_button.SetActive(false);
    OpenDuelRoom(arena == equity ? GameMode::pvp_fair : GameMode::pvp_1v1_rank);
}

void PvpPrepareRankUI_V2::ShowArena() {
    const auto mark = [](const Widget<Button>& button, bool is_chosen) {
        button->SetStyle(is_chosen ? Button::Style::Chosen : Button::Style::Quiet);
    };
    mark(chaos_mode_button, mode_type_ == chaos);
    mark(equity_mode_button, mode_type_ == equity);
    season_hero_button.SetActive(mode_type_ == equity);
    UpdateRankInfo();
    UpdateReward();
}

void PvpPrepareRankUI_V2::UpdateRankInfo() {
    const PvpRankLevelInfo& own = Standing();
    ShowSeason(season_text);
    keep_win_count->SetValue(TextOf("PVP_VICTORIES_IN_A_ROW", {std::to_string(own.keep_win_count)}));
    record_text->SetValue(TextOf(
        "PVP_RECORD", {std::to_string(Store<UserCurrentDBVO>().level), std::to_string(own.season_win_count),
                       NameOf(own.season_top_rank_level, mode_type_ == equity)}));
    rankIconItem->SetRankData(mode_type_, {.rank_level = own.rank_level, .rank_star = own.rank_star}, true);
    const int32_t full = FieldOf(RowAt(Ranks().pvp2_rank, own.rank_level), &PvpRankV2::win_max);
    standings_point_bar->SetValue(static_cast<float>(own.protect_point) /
                                  static_cast<float>(std::max(full, 1)));
    standings_point_text->SetValue(engine::Concat(own.protect_point, '/', full));
}

void PvpPrepareRankUI_V2::UpdateReward() {
    const PvpRankLevelInfo& own = Standing();
    const PvpRankV2* rank = RowAt(Ranks().pvp2_rank, own.rank_level);
    const PvpSeasonBoxAward* box = NextBox(own);
    const bool has_next = rank && rank->rank_star > 0;
    next_rank_level_gob.SetActive(has_next || box);
    need_win_count_text->SetValue(
        has_next ? TextOf("PVP_NEXT_RANK", {std::to_string(rank->rank_star - own.rank_star + 1),
                                            NameOf(own.rank_level + 1, mode_type_ == equity)})
                 : "");
    reward_hero_icon.SetActive(box != nullptr);
    rewardIcons.SetActive(box != nullptr);
    next_reward_text.SetActive(box != nullptr);
    if (!box) return;
    ShowAsset(reward_hero_icon, box->icon);
    rewardIcons->SetData(box->resource_reward, box->item_reward);
    next_reward_text->SetValue(
        TextOf("PVP_NEXT_BOX", {NameOf(box->rank_point, mode_type_ == equity), TextOf(box->name)}));
}

void PvpPrepareRankUI_V2::UpdateMoneyCard() {
    const int32_t left = Store<Backpack>().GetMoneyCardResidueNum();
    useMoneyCardIcon.SetActive(left > 0);
    useMoneyCardText->SetValue(TextOf("SYSTEM_TIPS_506", {std::to_string(left)}));
}

void PvpPrepareRankUI_V2::OpenSeason() {
    if (Serves("OpenSeason")) return YVKBridgeManager::Instance().OpenSeason(mode_type_);
    pvpRankSeasonUI->SetData(Standing().rank_level, Standing().season_win_count);
    pvpRankSeasonUI->SetNextBox(NextBox(Standing()));
}

void PvpPrepareRankUI_V2::ShowSeasonReddot(bool is_shown) {
    RedDotManager::ShowRedDot(rank_hero_button->Object(), is_shown, {-8, -6});
}

// ---- the way to an opponent

void PvpPrepareRankUI_V2::UpdatePlayerUI(const RoomView& room, bool) {
    if (room.members.empty()) return;
    const RoomRules* rules = Rooms::Current();
    if (rules && room_.room_id != room.room_id) ChatDataManager::Instance().JoinLobbyRoomChannel(rules->chat);
    room_ = room;
    roomPlayerItem->SetData(room.members.front());
    ShowMatching(room);
}

void PvpPrepareRankUI_V2::Redraw() {
    const int32_t arena = ArenaOf(Rooms::Current());  // he may have asked for the other one
    if (std::exchange(mode_type_, arena) != arena) ShowArena();
    UpdatePlayerUI(room_, false);
}

void PvpPrepareRankUI_V2::ShowMatching(const RoomView& room) {
    start_match_button.SetActive(!room.is_match && !room.members.empty());
    cancel_match_button.SetActive(room.is_match);
    quit_button->SetCloses(!room.is_match);  // Escape ends the search first
    for (const Widget<Button>& button :
         {prepare_for_war_button, ranking_button, rank_hero_button, next_reward_button})
        button->SetInteractable(!room.is_match);
    season_hero_button->SetInteractable(!room.is_match);
    opponent_text.SetActive(!room.is_match);
    opponent_note->SetValue(TextOf(room.is_match          ? "PVP_LOOKS_FOR_OPPONENT"
                                   : mode_type_ == equity ? "PVP_FAIR_OPPONENT_NOTE"
                                                          : "PVP_OPPONENT_NOTE"));
    if (std::exchange(was_match_, room.is_match) != room.is_match) {
        const auto clock = Countdown::On(matching_text);
        clock->text = [](int64_t seconds) {
            return engine::Concat(TextOf("PVP_MATCHING"), ' ', TimeTexts::GetTimeDownSec(seconds));
        };
        room.is_match ? clock->Since(Server::Now()) : clock->Stop();
    }
    constexpr size_t shown = 5;
    const std::vector<int32_t> heroes = BestHeroes();
    line_up_text->SetValue(TextOf("HALL_HEROES", {std::to_string(heroes.size())}));
    faces_.Show(face_template, std::span(heroes).first(std::min(heroes.size(), shown)),
                [](LineUpFace& face, int32_t hero) { face.Show(hero); });
}

void PvpPrepareRankUI_V2::StartMatching() {
    constexpr int32_t sound = SOUND_DEFINE::function_zhandoukaishi;
    Server::Send(C2S_MESSAGE_TYPE::PVP_START_MATCHING);
    LockUntilAnswer(start_match_button,
                    {S2C_MESSAGE_TYPE::PVP_UPDATE_ROOM_INFO, S2C_MESSAGE_TYPE::PVP_START_BATTLE_INFO_ERROR,
                     S2C_MESSAGE_TYPE::WPVP_START_MATCHING_ERROR});
    SoundPlayManager::Instance().PlayFunctionSound(sound);
}

}  // namespace game
