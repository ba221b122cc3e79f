// For --screen: red packets in every state.
#include <string>
#include <vector>

#include "app/feature.h"
#include "app/stores/people/guild.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "net/messages/guild.h"
#include "ui/guild/guild_ui.h"
#include "ui/guild/red_packets/red_packet_popup.h"

namespace game {

namespace {

constexpr int32_t somebody = 90001;

S2C_ImageInfo Face(const char* name) {
    return {.image_type = 1, .imageurl = std::string("avatar/") + name};
}
S2C_RedPacketSimpleInfo Packet(const char* id, int32_t package, REDPACK_STATE state, int32_t received) {
    constexpr int64_t hour = 3'600'000;
    return {.id = id,
            .config_id = package,
            .content = package == 3 ? "今晚必胜" : "大吉大利",
            .image = Face(package == 1 ? "archer" : "centaur"),
            .name = package == 1 ? "白芷" : "青衫客",
            .session_id = somebody + package,
            .state = static_cast<int32_t>(state),
            .expire_time = Server::Now() + (state == REDPACK_STATE::TIMEOUT ? -1 : 5 + package) * hour,
            .total_count = 5 * package,
            .received_count = received};
}
void HavePackets() {
    Store<Guild>().SetGuild(
        {.joined = true, .guild_info = {.guild_id = 10237, .guild_name = "长夜灯", .level = 8}});
    std::vector<S2C_GuildMember> members(12);
    for (size_t i = 0; i < members.size(); ++i) members[i].session_id = somebody + static_cast<int32_t>(i);
    Store<Guild>().guild_info.SetMemberDetail(members);
    using enum REDPACK_STATE;
    Store<Guild>().SetRedPackList(
        {.infos = {Packet("1", 1, CANGET, 2), Packet("2", 3, CANGET, 7), Packet("3", 2, SELF_RECEIVED, 6),
                   Packet("4", 1, FINISH, 5), Packet("5", 2, TIMEOUT, 8)}});
    Store<Guild>().guild_RedPackList[1].exclusive = true;
    Store<Guild>().guild_RedPackList[1].is_exclusive_target_player = true;
}
void ShowTab(GuildUI_V3& window) {
    HavePackets();
    window.Open(true, GUILD_PAGE::REDPACK);
}
void ShowKinds(GuildUI_V3& window) {
    ShowTab(window);
    window.guild_main_UI3->guild_redpackUI->SetPage(REDPACK_PAGE::SEND);
}
void ShowSendForm(GuildUI_V3& window) {
    ShowKinds(window);
    window.guild_main_UI3->guild_redpackUI->sendPopUI->Open(2);
}
void ShowWaiting(GuildRedPackPopUI& popup) {
    HavePackets();
    popup.Open(REDPACKPOP_PAGE::LIST);
}
S2C_RedPacketInfo Opened(bool has_share) {
    S2C_RedPacketInfo info{.simple_info = Packet("1", 1, REDPACK_STATE::SELF_RECEIVED, 5)};
    const int32_t self = has_share ? Store<UserCurrentDBVO>().session_id : somebody + 9;
    for (const auto& [name, face, player, jade] : {std::tuple("陆沉舟", "barbarian", somebody + 3, 31),
                                                   {"晚舟", "fairy", somebody + 4, 12},
                                                   {"晨星", "fox", self, 68},
                                                   {"阿石", "goblin", somebody + 5, 47},
                                                   {"一位名字很长很长的老朋友", "deer", somebody + 6, 22}})
        info.receive_infos.push_back({.name = name,
                                      .session_id = player,
                                      .ingot_count = jade,
                                      .image = Face(face),
                                      .claim_status = true});
    return info;
}
void ShowShare(GuildRedPackPopUI& popup) {
    popup.ShowOpen(Opened(true));
}
void ShowTooLate(GuildRedPackPopUI& popup) {
    popup.ShowLook(Opened(false));
}

constexpr TrialRow trials[] = {
    Trial<GuildUI_V3, ShowTab>("test/red_packets"),
    Trial<GuildUI_V3, ShowKinds>("test/red_packet_kinds"),
    Trial<GuildUI_V3, ShowSendForm>("test/red_packet_form"),
    Trial<GuildRedPackPopUI, ShowWaiting>("test/red_packet"),
    Trial<GuildRedPackPopUI, ShowShare>("test/red_packet_share"),
    Trial<GuildRedPackPopUI, ShowTooLate>("test/red_packet_too_late"),
};

}  // namespace

namespace features {
extern const Feature red_packets_trials{.trials = trials};
}

}  // namespace game
