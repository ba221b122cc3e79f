#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "net/messages/guild.h"

namespace game {

enum class GuildTitle : int32_t { None = 0, Leader = 1, Elder = 2, Member = 3 };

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
    std::string tocaoString;  // what the player answers to a red packet
};

class Guild : public GuildData {
  public:
    void SetGuild(const S2C_GetGuildInformation& information);
    void QuitGuild() { guild_info = {}; }

    bool HasGuild() const { return guild_info.guild_id != -1; }
    bool IsLeader() const;
    bool IsElder() const;
    int32_t GetMyTitle() const;
    const UserGuildMemberVO* GetLeader() const;
    int32_t GetOnlineNum() const;
    int32_t GuildAddonDamage() const;  // %

    void SetRedPackList(const S2C_RedPacketSimpleInfos& packets) { guild_RedPackList = packets.infos; }
    void RefreshRadPackInfo(const S2C_RedPacketInfo& packet);
    bool isHasRedPack_CanGet() const;
    // Says tocaoString in the chat of the guild.
    void SendToCao() const;

    // What it takes to send a red packet, from the tables.
    void SetRedPackCondition();
    int32_t guild_RedPack_GuildMemberNum = 0;
    int32_t guild_RedPack_PlayNum_Min = 0;
    bool hasGuildRankPopUp = false;
    S2C_GuildRankPopUp guildRankPopUp;
};

}  // namespace game
