#pragma once

namespace game {

struct PlayWithAdornVO;
struct S2C_FriendVO;
struct UserGuildMemberVO;

// In which orders players stand in lists: whether a comes before b.
struct ListOrders {
    using Member = UserGuildMemberVO;

    // The most first.
    static bool SortLevel_Down(const Member& a, const Member& b);
    static bool SortContribute_Down(const Member& a, const Member& b);
    static bool SortScore_Down(const Member& a, const Member& b);
    static bool SortFightPower_Down(const Member& a, const Member& b);
    // Players who are online, then the others, the latest first.
    static bool SortState_Down(const Member& a, const Member& b);
    // The leader first, and by name among equals.
    static bool SortJob_Down(const Member& a, const Member& b);
    // The shortest name first.
    static bool SortName_Down(const Member& a, const Member& b);

    // The other way round.
    static bool SortLevel_Up(const Member& a, const Member& b) { return SortLevel_Down(b, a); }
    static bool SortContribute_Up(const Member& a, const Member& b) { return SortContribute_Down(b, a); }
    static bool SortScore_Up(const Member& a, const Member& b) { return SortScore_Down(b, a); }
    static bool SortFightPower_Up(const Member& a, const Member& b) { return SortFightPower_Down(b, a); }
    static bool SortState_Up(const Member& a, const Member& b) { return SortState_Down(b, a); }
    static bool SortJob_Up(const Member& a, const Member& b) { return SortJob_Down(b, a); }
    static bool SortName_Up(const Member& a, const Member& b) { return SortName_Down(b, a); }

    // What the player has first, then what is new, then the latest.
    static bool OrnamentSortUse(const PlayWithAdornVO& a, const PlayWithAdornVO& b);

    // For invitations to a room: players who are online, then those in a game, then the rest.
    static bool RoomSortState(const S2C_FriendVO& a, const S2C_FriendVO& b);
    static bool RoomSortState(const Member& a, const Member& b);
};

}  // namespace game
