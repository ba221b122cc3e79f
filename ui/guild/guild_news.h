#pragma once

#include <string>

namespace game {

// What waits for the player in his guild, for red dots.
struct GuildNews {
    static bool MayManage();      // whether he is its leader, or an elder
    static bool HasApplicants();  // players wait to be let in
    static bool IsNewLeader();    // and hasn't seen yet what that allows him
    static bool MaySign();
    static std::string SignLabel();  // of the button for that: what it brings, or that it's done
    static bool HasRedPacket();

    // Whether anything waits: for the button that opens the guild.
    static bool HasAny() { return IsOfPage() || HasRedPacket(); }
    // Whether something waits on the page about the guild.
    static bool IsOfPage() { return HasApplicants() || MaySign() || IsNewLeader(); }
};

}  // namespace game
