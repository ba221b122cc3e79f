// For --screen: lists and dialogs of a guild's members.
#include <string>
#include <utility>

#include "app/feature.h"
#include "app/stores/people/guild.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/trials/hear.h"
#include "net/messages/guild.h"
#include "ui/guild/guild_ui.h"
#include "ui/guild/red_packets/recipient_picker.h"

namespace game {

namespace {

constexpr std::pair<const char*, const char*> people[] = {
    {"青衫客", "centaur"}, {"白芷", "archer"}, {"晚舟", "fairy"},  {"陆沉舟", "barbarian"},
    {"晨星", "fox"},       {"阿石", "goblin"}, {"听雨", "falcon"}, {"一位名字很长很长的老朋友", "deer"},
};
constexpr int32_t somebody = 90001;

S2C_ImageInfo Face(size_t place) {
    return {.image_type = 1, .imageurl = std::string("avatar/") + people[place % std::size(people)].second};
}

void Join() {
    const int32_t self = Store<UserCurrentDBVO>().session_id;
    Store<Guild>().SetGuild({.joined = true,
                             .guild_info = {.guild_id = 10238,
                                            .guild_name = "山海令",
                                            .icon = "guild/mountains",
                                            .level = 7,
                                            .join_condition = 1,
                                            .leader_id = self}});
    std::vector<S2C_GuildMember> members;
    for (int32_t i = 0; i < 38; ++i) {
        const auto place = static_cast<size_t>(i);
        constexpr int64_t hour = 3'600'000;
        members.push_back({.session_id = i == 4 ? self : somebody + i,
                           .title = i == 4  ? 1
                                    : i < 3 ? 2
                                            : 3,
                           .image = Face(place),
                           .name = people[place % std::size(people)].first,
                           .online = i % 3 == 0 ? 0 : 1 + i % 2,
                           .offline_time = Server::Now() - i * hour,
                           .level = 60 - i,
                           .fight_power = int64_t{468'000} - 9100 * i,
                           .contribution = 1280 - 30 * i,
                           .week_contribution = 320 - 8 * i});
    }
    Store<Guild>().guild_info.SetMemberDetail(members);
}
void ShowMembers(GuildUI_V3& window) {
    Join();
    window.Open(true, GUILD_PAGE::MEMBER);
}
void ShowTools(GuildUI_V3& window) {
    ShowMembers(window);
    window.guild_main_UI3->guild_member_UI->manageMemberUI->Open(Store<Guild>().guild_info.members[6]);
}
void ShowFoundMembers(GuildUI_V3& window) {
    ShowMembers(window);
    window.guild_main_UI3->guild_member_UI->guildFindResultUI->SetData(
        {Store<Guild>().guild_info.members[1], Store<Guild>().guild_info.members[7]});
}
void ShowRoom(GuildUI_V3& window) {
    ShowMembers(window);
    window.guild_main_UI3->SetPage(GUILD_PAGE::INFO);
    window.guild_main_UI3->guild_info_UI->guild_member_expandUI->Open();
}
void ShowApplicants(GuildUI_V3& window) {
    ShowMembers(window);
    window.guild_main_UI3->SetPage(GUILD_PAGE::INFO);
    window.guild_main_UI3->guild_info_UI->guild_membership_application_UI->Open();
    S2C_GetGuildApplyList list{.total_page = 3, .current_page = 2};
    for (int32_t i = 0; i < 8; ++i)
        list.apply_infos.push_back({.session_id = somebody + i,
                                    .name = people[static_cast<size_t>(i)].first,
                                    .level = 20 + i,
                                    .image = Face(static_cast<size_t>(i)),
                                    .online = i % 2,
                                    .age = i % 3 == 0 ? -1 : 22 + i});
    Hear(S2C_MESSAGE_TYPE::GUILD_GET_GUILD_APPLY_LIST, list);
}
void ShowApplications(GuildUI_V3& window) {
    Store<Guild>().QuitGuild();
    window.Open(false, GUILD_PAGE::NONE);
    window.join_guild_UI3->applyListUI->Open();
    Hear(S2C_MESSAGE_TYPE::GUILD_APPLY_GUILD_LIST, {.guild_simple_info_array = {{.guild_id = 10238,
                                                                                 .guild_name = "山海令",
                                                                                 .icon = "guild/mountains",
                                                                                 .level = 9,
                                                                                 .join_condition = 2,
                                                                                 .is_applyed = true,
                                                                                 .member_count = 31,
                                                                                 .max_member_count = 46,
                                                                                 .fight_power = 3'976'300}}});
}
void ShowPicker(GuildRedPackSelectMemberUI& picker) {
    Join();
    picker.Open({somebody + 7, somebody + 9}, 5);
}

constexpr TrialRow member_trials[] = {
    Trial<GuildUI_V3, ShowMembers>("test/guild_members"),
    Trial<GuildUI_V3, ShowTools>("test/guild_manage"),
    Trial<GuildUI_V3, ShowFoundMembers>("test/guild_member_found"),
    Trial<GuildUI_V3, ShowRoom>("test/guild_room"),
    Trial<GuildUI_V3, ShowApplicants>("test/guild_applicants"),
    Trial<GuildUI_V3, ShowApplications>("test/guild_applications"),
    Trial<GuildRedPackSelectMemberUI, ShowPicker>("test/red_packet_recipients"),
};

}  // namespace

namespace features {
extern const Feature guild_members_trials{.trials = member_trials};
}

}  // namespace game
