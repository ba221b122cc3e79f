#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "app/stores/belongings/play_with_adorn_vo.h"
#include "base/event.h"
#include "config/constants/adorn_type.h"

namespace game {

// The player chooses another ornament, or a picture of his own.
namespace EVENT_DEFINE {
EVENT(INDIVIDUA_CHOOSE_USER_ICON, std::string)
EVENT(INDIVIDUA_CHOOSE_USER_COVER, std::string)
EVENT(INDIVIDUA_CHOOSE_USER_ICON_FRAME, PlayWithAdornVO)
EVENT(INDIVIDUA_CHOOSE_USER_ACHIEVE, PlayWithAdornVO)
EVENT(INDIVIDUA_CHOOSE_USER_VISITING_CARD, int32_t)
EVENT(INDIVIDUA_CHOOSE_USER_MAINBG, int32_t)
EVENT(INDIVIDUA_CHOOSE_USER_INDIVIDUALBG, int32_t)
EVENT(INDIVIDUA_CHOOSE_USER_RANKBG, int32_t)
EVENT(INDIVIDUA_CHOOSE_USER_BATTLE_FLAG, int32_t)
EVENT(INDIVIDUA_CHOOSE_USER_NAME, int32_t)
EVENT(INDIVIDUA_CHOOSE_USER_CHATBG, int32_t)

EVENT(INDIVIDUA_CLOSE_USERICONUI)  // closes the window
}  // namespace EVENT_DEFINE

// What the window can show.
enum class OrnamentType : int32_t {
    NONE = -1,
    ICON = 0,
    ICONFRAME = 1,
    COVER = 2,
    BORDER = 3,
    ROOM = 4,
    BUBBLE = 5,
    MESSAGE = 6,
    SHOW = 7,
    EMOJI = 8,
    ACHIEVE = 9,
    VISITINGCARD = 10,
    MAIN_BG = 11,
    INDIVIDUAL_BG = 12,
    ROOMALL = 13,  // a row of tabs
    OTHER = 14,    // and another one
    RANK_BG = 15,
    BATTLE_FLAG = 16,
    NAME = 17,
    CHAT_BG = 18,
};

// Where ornaments come from, as players choose among them.
enum class GetWay : int32_t { All, Activity, Combat, Join, Other };

// A kind of ornament: a tab with a chooser behind it.
struct OrnamentPage {
    ADORN_TYPE kind;
    OrnamentType page;
    OrnamentType tabs;                     // among which it is
    void (*tell)(const PlayWithAdornVO&);  // scripts, which one the player looks at
    bool can_take_off = true;
    bool has_filter = false;  // by GetWay

    // Whether its tab tells of new ones.
    bool HasRedDot() const;

    static std::span<const OrnamentPage> All();
    static const OrnamentPage& Of(OrnamentType page);
};

}  // namespace game
