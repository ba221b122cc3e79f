#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "config/constants/guild_title.h"
#include "net/messages/guild_records.h"

namespace game {

struct UserGuildMemberVO : S2C_GuildMember {
    UserGuildMemberVO() { level = -1; }
    explicit UserGuildMemberVO(const S2C_GuildMember& member) { InitGuildMember(member); }
    void InitGuildMember(const S2C_GuildMember& member);
    bool Has(GuildTitle wanted) const { return title == static_cast<int32_t>(wanted); }

    std::string imageurl;
    int32_t noble_level = 0;
    int64_t score = 0;
};

// The player's guild; guild_id is -1 without one.
struct UserGuildVO : S2C_GuildInfo {
    UserGuildVO() { guild_id = -1; }

    void SetData(const S2C_GetGuildInformation& information);
    void SetMemberDetail(const std::vector<S2C_GuildMember>& details);
    // Whether the last answer is older than three seconds.
    bool CanUpdateMemberDetails() const;
    const UserGuildMemberVO* GetGuildMeberVO(int32_t session_id) const;
    UserGuildMemberVO* GetGuildMeberVO(int32_t session_id);

    bool joined = false;
    bool signed_ = false;
    int32_t phase = 0;  // of the guild war
    int32_t guild_warfare_status = 0;
    std::vector<UserGuildMemberVO> members;
    static constexpr std::chrono::seconds UPDATE_MEMBER_TIME{3};
    std::optional<std::chrono::steady_clock::time_point> member_detail_time;  // when the members came
};

struct GuildData {
    UserGuildVO guild_info;
    std::vector<S2C_RedPacketSimpleInfo> guild_RedPackList;
    bool are_red_packets_known = false;
    std::string tocaoString;  // what the player answers to a red packet
    std::string sent_name, sent_proclamation;
    C2S_UpdateGuildDeclare sent_profile;
    int32_t sent_member = 0;  // about whom the player has asked
    GuildTitle sent_title = GuildTitle::None;
};

class Guild : public GuildData {
  public:
    void SetGuild(const S2C_GetGuildInformation& information);
    // Nothing of it stays: what was said, given away or asked for belongs to that one.
    void QuitGuild() { static_cast<GuildData&>(*this) = {}; }

    bool HasGuild() const { return guild_info.guild_id != -1; }
    bool IsLeader() const;
    bool IsElder() const;
    int32_t GetMyTitle() const;
    const UserGuildMemberVO* GetLeader() const;
    int32_t GetOnlineNum() const;
    // Asks who the members are and which of them are online, unless that has just been told.
    void AskForMembers() const;
    int32_t GuildAddonDamage() const;  // %

    // What to send for what its leaders change. It is kept so once the server has agreed.
    C2S_UpdateGuildName Named(const std::string& name);
    C2S_UpdateGuildProclamation Proclaimed(const std::string& text);
    C2S_UpdateGuildDeclare Changed(const S2C_GuildInfo& profile);
    void TakeName() { guild_info.guild_name = sent_name; }
    void TakeProclamation() { guild_info.guild_proclamation = sent_proclamation; }
    void TakeProfile();

    // What the player may do about a member, and does. That is kept in the same way.
    bool MayManage(const UserGuildMemberVO& member) const;
    bool MayExpel(const UserGuildMemberVO& member) const;
    void GiveTitle(int32_t member, GuildTitle title);
    void Expel(int32_t member);
    void UpdateMemberTitle();
    void KickOutOfGuild();

    void SetRedPackList(const S2C_RedPacketSimpleInfos& packets) {
        guild_RedPackList = packets.infos;
        are_red_packets_known = true;
    }
    void RefreshRadPackInfo(const S2C_RedPacketInfo& packet);
    bool isHasRedPack_CanGet() const;
    // Whether the player may open it, now.
    static bool CanTake(const S2C_RedPacketSimpleInfo& packet);
    // Says tocaoString in the chat of the guild.
    void SendToCao() const;

    std::vector<std::string> newredpacklist;  // announced since the list came, also before a new login

    // What it takes to send a red packet, from the tables.
    void SetRedPackCondition();
    int32_t guild_RedPack_GuildMemberNum = 0;
    int32_t guild_RedPack_PlayNum_Min = 0;
    bool hasGuildRankPopUp = false;
    S2C_GuildRankPopUp guildRankPopUp;
};

}  // namespace game
