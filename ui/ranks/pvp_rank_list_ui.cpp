#include "ui/ranks/pvp_rank_list_ui.h"

#include <string>
#include <tuple>

#include "app/stores/people/friends.h"
#include "app/stores/progress/pvp_ranks.h"
#include "app/stores/settings.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "app/text/player_texts.h"
#include "app/text/text_of.h"
#include "engine/templates/fields.h"
#include "net/messages/pvp.h"
#include "ui/ranks/season_reward_preview_ui.h"

namespace game {

namespace {

constexpr int32_t no_rank = -1;

// Kinds of boards, in the order of the options.
struct RankType {
    Enum_PvPRankType type;
    std::string_view name;
};
constexpr RankType rank_types[] = {{Enum_PvPRankType::Server, "SYSTEM_TIPS_1479"},
                                   {Enum_PvPRankType::Friend, "SYSTEM_TIPS_1480"},
                                   {Enum_PvPRankType::World, "SYSTEM_TIPS_1481"}};

std::vector<std::string> NamesOfTypes() {
    const bool has_world = Store<PvpRanks>().MaxRankLevel() >= SettingOr(SYSTEMCONFIG_ID::WORLDRANK_OPEN, 0);
    std::vector<std::string> names;
    for (const RankType& row : rank_types) {
        if (row.type != Enum_PvPRankType::World || has_world) names.push_back(TextOf(row.name));
    }
    return names;
}

// The rows of a board. They are drawn while the player scrolls, and by then he may have asked for another
// one.
struct PvpLines {
    int32_t arena;
    Enum_PvPRankType type;

    RankLine operator()(const S2C_PVPRankPlayerInfo& player, int32_t rank) const {
        RankLine line{.rank = rank, .player = CardOf(player), .facts = {}, .score = {}};
        line.player.rank->arena_type = arena;
        const std::string& guild = player.guild_name;
        line.facts = type == Enum_PvPRankType::World
                         ? UserDBManager::Instance().GetServerName(player.server_id)
                     : PlayerTexts::IsTold(guild) ? guild
                                                  : TextOf("PLAYER_WITHOUT_GUILD");
        const S2C_PVPRankLevelInfo& level = player.rank_level_info;
        line.score = level.rank_level == no_rank
                         ? TextOf("PVP_NO_RANK")
                         : TextOf("PVP_RANK_STARS", {std::to_string(level.rank_star)});
        return line;
    }
};

}  // namespace

void PvpRankListUI::ListFields(engine::FieldList& list) {
    RankPage::ListFields(list);
    list.Add(NAMED_FIELDS(arena_buttons, type_dropdown, season_reward_button));
}

void PvpRankListUI::OnShow() {
    RankPage::OnShow();
    for (const Arena arena : {normal, fair})
        Listen(arena_buttons[static_cast<size_t>(arena)], [this, arena] {
            rank_type_ = Enum_PvPRankType::Server;
            SetPage(arena);
        });
    Listen(type_dropdown, Bind<&PvpRankListUI::ChooseType>(this));
    Listen(season_reward_button, [this] {
        EVENT_DEFINE::OPEN_SEASON_REWARD_PREVIEW_UI.Raise(rank_type_ == Enum_PvPRankType::World
                                                              ? Enumn_SeasonRewardType::PVP_WORLD
                                                              : Enumn_SeasonRewardType::PVP_SERVER);
    });
}

void PvpRankListUI::Open(Enum_PvPRankType type, int32_t session_id) {
    Object().SetActive(true);
    wanted_player_ = session_id;
    rank_type_ = type;
    SetPage(normal);
}

void PvpRankListUI::SetPage(int32_t arena) {
    pvp_mode_ = arena;
    Mark(arena_buttons, arena);
    const auto row = std::ranges::find(rank_types, rank_type_, &RankType::type);
    type_dropdown->SetOptions(NamesOfTypes());
    const auto option = static_cast<int>(row - std::begin(rank_types));
    const bool is_offered = option < static_cast<int>(type_dropdown->Options().size());
    type_dropdown->SetValueSilently(is_offered ? option : 0);
    ChooseType(type_dropdown->Value());
}

void PvpRankListUI::ChooseType(int option) {
    rank_type_ = rank_types[option].type;
    season_reward_button.SetActive(rank_type_ != Enum_PvPRankType::Friend);
    Ask();
}

void PvpRankListUI::SendRequest() {
    const auto take = Bind<&PvpRankListUI::GetedRankList>(this);
    if (rank_type_ == Enum_PvPRankType::World) {
        board->question.Ask(*this, C2S_MESSAGE_TYPE::PVP_GET_ALL_RANK_LIST, {.int_value = pvp_mode_},
                            S2C_MESSAGE_TYPE::PVP_GET_ALL_RANK_LIST, take);
    } else {
        board->question.Ask(*this, C2S_MESSAGE_TYPE::PVP_GET_RANK_LIST,
                            {.type = static_cast<int32_t>(rank_type_), .arena_type = pvp_mode_},
                            S2C_MESSAGE_TYPE::PVP_GET_RANK_LIST, take);
    }
}

void PvpRankListUI::GetedRankList(const S2C_PVPRankListInfo& ranks) {
    S2C_PVPRankPlayerInfo self = ranks.self_info;
    if (self.session_id == 0) {
        const PlayerCard own = OwnCard();
        self = {.session_id = own.session_id,
                .name = own.name,
                .image = own.image,
                .rank_level_info = {.rank_level = no_rank},
                .ornament_map = own.ornaments,
                .server_id = own.server_id,
                .gender = own.gender,
                .level = own.level,
                .guild_name = own.guild_name,
                .guild_icon = own.guild_icon,
                .peerage_info = {.peerage_level = own.vip}};
    }
    board->no_rank_txt->SetValue(
        TextOf(rank_type_ == Enum_PvPRankType::Friend ? "RANK_LIST_TIPS_2" : "RANK_LIST_TIPS_1"));
    if (rank_type_ == Enum_PvPRankType::Friend) return ShowFriends(ranks, self);
    const PvpLines lines{.arena = pvp_mode_, .type = rank_type_};
    Show(ranks.info_list, lines, lines(self, ranks.self_ranking));
}

// Shows all friends, also those whom the server's answer leaves out, and the player among them.
void PvpRankListUI::ShowFriends(const S2C_PVPRankListInfo& ranks, const S2C_PVPRankPlayerInfo& self) {
    const auto told = [&](int32_t player) {
        const auto found = std::ranges::find(ranks.info_list, player, &S2C_PVPRankPlayerInfo::session_id);
        return found == ranks.info_list.end() ? nullptr : &*found;
    };
    constexpr S2C_PVPRankLevelInfo none{.rank_level = no_rank};
    std::vector<S2C_PVPRankPlayerInfo> places;
    for (const S2C_FriendVO& one : Store<Friends>().GetFriends()) {
        const S2C_SimplePannel& page = one.pannel;
        const S2C_PVPRankPlayerInfo* place = told(page.session_id);
        const auto& [rank, arena] = page.rank_level_info;  // pages tell of one
        places.push_back(place ? *place
                               : S2C_PVPRankPlayerInfo{.session_id = page.session_id,
                                                       .name = page.name,
                                                       .image = page.image,
                                                       .rank_level_info = arena == pvp_mode_ ? rank : none,
                                                       .cover = page.cover,
                                                       .gender = page.gender,
                                                       .level = page.level});
    }
    const S2C_PVPRankPlayerInfo* own = told(self.session_id);
    if (own || self.rank_level_info.rank_level != no_rank) places.push_back(own ? *own : self);
    std::ranges::stable_sort(places, std::greater(), [](const S2C_PVPRankPlayerInfo& place) {
        return std::tuple(place.rank_level_info.rank_level, place.rank_level_info.rank_star);
    });
    const auto place = std::ranges::find(places, self.session_id, &S2C_PVPRankPlayerInfo::session_id);
    const int32_t rank =
        place == places.end() ? RankLine::unranked : static_cast<int32_t>(place - places.begin()) + 1;
    const PvpLines lines{.arena = pvp_mode_, .type = rank_type_};
    Show(places, lines, lines(own ? *own : self, rank));
}

}  // namespace game
