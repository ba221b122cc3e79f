#include "app/text/labels.h"

#include "app/text/text_of.h"
#include "base/string_data.h"
#include "engine/core/text.h"

namespace game {

using engine::Concat;

namespace {

std::string NumberedText(std::string_view key, int32_t offset = 0) {
    return tolvi::StringData::Instance().GetStringOffset(key, offset);
}

struct Name {
    int32_t number;
    const char* key;
};

// The text of its key, or else what is given.
template <size_t count>
std::string NameIn(const Name (&names)[count], int32_t number, const std::string& otherwise) {
    for (const Name& name : names) {
        if (name.number == number) return NumberedText(name.key);
    }
    return otherwise;
}

}  // namespace

std::string Labels::GetChineseNum(int32_t number) {
    return number >= 0 && number <= 10 ? NumberedText("SYSTEM_TIPS_381", number) : Concat(number);
}

std::string Labels::GetWeekDayName(int32_t day) {
    return NumberedText("SYSTEM_TIPS_368", day - 1);
}

std::string Labels::GetLevelStrByLEvel(int32_t level) {
    return level < 1 ? Concat("level error:  ", level) : NumberedText("SYSTEM_TIPS_350", level - 1);
}

std::string Labels::GetReourcesName(int32_t type) {
    return NumberedText("KEY_RESOURCE_0", type);
}

std::string Labels::GetGuildTitleStr(int32_t title) {
    constexpr Name titles[] = {{1, "SYSTEM_TIPS_277"}, {2, "SYSTEM_TIPS_278"}, {3, "SYSTEM_TIPS_279"}};
    return NameIn(titles, title, "empty");
}

std::string Labels::GetRaidSymbol(int32_t number) {
    constexpr Name symbols[] = {{0, "SYSTEM_TIPS_1243"},  {-1, "SYSTEM_TIPS_1237"}, {-2, "SYSTEM_TIPS_1238"},
                                {-3, "SYSTEM_TIPS_1239"}, {-4, "SYSTEM_TIPS_1240"}, {-5, "SYSTEM_TIPS_1241"}};
    return NameIn(symbols, number, Concat(number));
}

std::string Labels::HeldUntil(int32_t wave) {
    return TextOf("SYSTEM_TIPS_613") + TextOf("WAVE_TIPS_01", {Concat(wave)});
}

std::string Labels::GetJoinRoomErrorStr(int32_t code) {
    constexpr Name errors[] = {
        {2, "SYSTEM_TIPS_280"},    // there is no such room
        {3, "SYSTEM_TIPS_281"},    // it is full
        {4, "SYSTEM_TIPS_282"},    // wrong password
        {5, "PLAYER_NOT_ONLINE"},  // has no text
        {6, "SYSTEM_TIPS_283"},    // another version of the client
        {7, "SYSTEM_TIPS_284"},    // already in a room
        {8, "SYSTEM_TIPS_285"},    // the room wants something else
        {9, "SYSTEM_TIPS_286"},    // the player is locked
        {11, "SYSTEM_TIPS_810"},   // no place is left for saving the tower
        {12, "SYSTEM_TIPS_822"},   // no more challenges of the tower today
        {13, "SYSTEM_TIPS_905"},   // the level is locked
    };
    return NameIn(errors, code, "empty");
}

std::string Labels::GetChatErrorStr(int32_t code) {
    return code >= 1 && code <= 9 ? NumberedText(Concat("SYSTEM_TIPS_", 286 + code)) : "empty";
}

}  // namespace game
