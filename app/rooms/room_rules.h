#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "config/constants/chat_channel_type.h"
#include "config/constants/chat_from_ui.h"
#include "config/constants/game_mode.h"
#include "config/constants/record_chat_game_mode.h"
#include "config/managers/levels/gve_level_type.h"

namespace game {

class Payload;
struct C2S_ModifyGVERoomInfo;
struct RoomInfoVO;
struct RoomView;

// How somebody wants to come into a room: modes refuse for different reasons. Invite: by asking others into
// his own.
enum class RoomWay { Create, Quick, Join, Invite };

// What rooms and their lists tell of a level.
struct RoomLevel {
    int32_t seats = 0;          // 0: there is no such level
    std::string name, chapter;  // text keys
    GVELevelType hall_type = GVELevelType::NORMAL;
    int32_t energy = 0;  // that a victory costs; 0: nothing
    std::string landscape = "backdrop/team";
};

// A request, and the messages that may answer it: whoever has pressed for it waits until then.
template <class... Parameters>
struct RoomRequest {
    void (*send)(Parameters...) = nullptr;
    int32_t done = 0, refused = 0;
};

// Whom a call is for: his guild, or else everybody. The server counts them by these numbers.
enum class CallChannel : int32_t { Uncounted = 0, World = 1, Guild = 2, Mgve = 3 };

// How others are called into a mode's rooms from the chat.
struct RoomCalls {
    // As the chat counts them; none: nobody is called there.
    RecordChatGameMode as = RecordChatGameMode::none;
    bool by_leader = false;               // he has a button for it
    CallChannel to = CallChannel::World;  // if it's another one, he can't choose his guild
    bool to_all_levels = false;           // else to those of about his own
    // That the mode has for them, besides.
    ChatChannelType page = ChatChannelType::Chat_Channel_Null;
};

// How the players of a mode meet: everything in which its rooms differ from those of others. A constant
// beside its screens, which Feature::rooms names; README.md has a whole one. What a mode doesn't have is
// null.
struct RoomRules {
    GameMode mode;
    RecordChatGameMode chat;

    // States of the game: in the room, and where one looks for one.
    std::string_view prepare, entry;
    ChatFromUI chat_page = ChatFromUI::MAIN;
    // Whether battles on this machine have a room, too: number -999.
    bool has_practice = false;

    RoomLevel (*level)(int32_t level);
    // Where not all rooms of a level have as many seats.
    int32_t (*seats)(const RoomView& room) = nullptr;
    // A text key; empty when nothing is in the way.
    std::string_view (*why_not)(int32_t level, RoomWay way) = nullptr;
    // The bundle that has to be on the device of whoever comes in.
    std::string (*files)(int32_t level) = nullptr;

    // What its leader is asked before he begins: a text key; empty when there is nothing to ask.
    std::string_view (*start_question)(const RoomView& room) = nullptr;

    // Requests. The room's next record shows what has come of them.
    void (*join)(int32_t room, const std::string& password) = nullptr;
    // Into any room of a level that has a place, and into one of his own: for the doors of ui/rooms.
    RoomRequest<int32_t> join_any;
    RoomRequest<int32_t, const std::string&, const std::string&> create;  // level, name, password
    bool has_names = false;  // that players choose when they open them
    void (*quit)(int32_t room) = nullptr;
    void (*ready)(bool is_ready) = nullptr;
    void (*start)(int32_t room) = nullptr;
    void (*kick)(int32_t player) = nullptr;
    void (*hand_over)(int32_t player) = nullptr;
    void (*change_sites)(int32_t from, int32_t to) = nullptr;
    // What its leader changes in its settings, and the levels among which he chooses there.
    RoomRequest<const C2S_ModifyGVERoomInfo&> modify;
    std::vector<int32_t> (*levels)() = nullptr;
    void (*speed_up)(int32_t room, bool short_interval, bool fast_enemies) = nullptr;
    void (*invite)(int32_t room, int32_t player) = nullptr;
    // Where some rooms are for one player: what he reads when he invites somebody, a text key.
    std::string_view for_one = "";
    // The rooms of all levels in which somebody waits: how they're asked for, by which message they're told,
    // and the first one there that everybody may enter; 0: none. For clients that play along by themselves.
    struct Waiting {
        void (*ask)() = nullptr;
        int32_t told = 0;
        int32_t (*first_open)(const Payload& list) = nullptr;
    };
    Waiting waiting;
    // Whether those of the player's guild are listed with all others whom he can invite.
    bool invites_guild = false;
    // Whether he can also do so from anybody's card.
    bool invites_by_card = false;
    // Whether that list opens by itself for who is alone there: he has come to play with friends.
    bool invites_at_once = false;
    // Whether it's for one player, and opens for who comes without one: so he finds it again after he has
    // looked at another page.
    bool opens_anew = false;
    // Whether a full room has a place for one more: those who keep others company give theirs away.
    bool has_company = false;
    // Others find it by themselves, where they look for one. So do those who keep company.
    bool is_listed = false;
    // Where a room has a password, that decides who comes in, and not how far he is.
    bool opens_by_password = false;
    // Whether seats tell of the pets that players bring along.
    bool shows_pets = false;
    // Whether they tell of guilds: in battles of this mode members of one guild are stronger together.
    bool has_guild_bonus = false;
    // Whether that list tells how often somebody has won in a team of two.
    bool has_teams_of_two = false;
    // Whether its title is that of its level, whatever its leader has called it.
    bool is_called_by_level = false;
    // Whether names on its seats stand without the colours that players wear.
    bool has_plain_names = false;
    // Requests for friendship wait until he has left it.
    bool hides_applications = false;
    // No sound tells that its battle begins, and titles are there at once.
    bool begins_quietly = false;

    // The player stands in it now: what else has to be asked.
    void (*entered)() = nullptr;
    // Before its record is shown, each time.
    void (*taken)(const RoomView& room) = nullptr;
    // Where he looks for another one: the level that this is told.
    int32_t (*entry_level)() = nullptr;

    // Whoever is put out of it reads so.
    bool tells_kick = false;
    // Nobody can begin alone.
    bool needs_others = false;
    RoomCalls calls;
    // What a call tells of the room behind the name of its level.
    std::string (*more_in_call)(const RoomInfoVO& call) = nullptr;
    bool voice = false;
    // The leader hears that there are seats left.
    bool reminders = false;
    // Players who do nothing have to leave the room.
    bool idle_timers = false;

    int32_t SeatsIn(const RoomView& room) const;
};

}  // namespace game
