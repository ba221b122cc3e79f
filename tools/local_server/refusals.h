#pragma once

#include <cstdint>

#include "net/messages/shared.h"
#include "tools/local_server/say.h"

namespace game {

// Why the server does not do what the player has asked for. The game knows a text for each:
// "KEY_ERROR_1901"...
enum class Refused : int32_t {
    No = 0,  // he does
    HasGuild = 1001,
    GuildNameTaken = 1002,
    TooDearForGuild = 1003,
    HasNoGuild = 1004,
    NoSuchGuild = 1005,
    LeftGuildLately = 1008,  // with the ms that he has to wait
    LeadersStay = 1009,
    NoRightInGuild = 1010,
    MemberIsGone = 1013,
    GuildIsClosed = 1015,
    GuildIsFull = 1016,
    ExpelsHimself = 1017,
    TooDear = 1901,
    EnoughToday = 1902,
    NoStamina = 1903,
    NotPassedYet = 1904,
    NoSuchItem = 1905,
    NoSuchLevel = 1906,
    NoSuchRoom = 1907,
    RoomIsFull = 1908,
    RoomIsFighting = 1909,
    NobodyWaits = 1910,
    NoSuchHero = 1911,
    NotBetterYet = 1912,
    NotNobleEnough = 1950,
    PlaceIsClosed = 1960,
    SoulIsClosed = 1970,
    NothingToRefine = 1971,
    NoSuchPreset = 1980,
    NotHisOwn = 1981,  // so that he can't take it into a battle
    BadName = 1982,
    TooManyLeftOut = 1990,
    NoSuchLineUp = 1991,
    NoSuchReplay = 2010,
    NoTrumpet = 2047,
    NothingToEnter = 2050,
    TooManyFriends = 2070,  // of one of the two
    NoSuchPlayer = 2071,
    BlockedByHim = 2072,
    TooManyBlocked = 2073,
    NoSuchRedPacket = 2106,
    NobodyNear = 2110,
    PictureTooLarge = 2120,
    NoPicture = 2121,  // but some other file
    TooManyPictures = 2122,
    NoSuchPicture = 2123,
    NoSuchDuel = 2130,
    RunIsOver = 2131,  // of duels in teams
    NothingWonYet = 2132,
    WaveNotReached = 2140,
    AlreadyTaken = 2141,
    StillToCome = 2155,
    NoSuchTalent = 2160,
    TalentIsClosed = 2161,
    TalentIsLit = 2162,
    NoStarlight = 2163,
    StarPageIsClosed = 2164,
    NotDeepEnough = 2220,
    SweptToday = 2221,
    NoSweepThere = 2222,
    NothingToSweep = 2223,
    NoSuchPace = 2230,  // of a room's battle
    TextTooLong = 2280,
    WrongPhoneCode = 2281,
    PhoneIsTaken = 2282,  // by another account
    NoPhoneYet = 2283,
    NameIsTaken = 2284,
    NoSuchCode = 2285,
    CodeIsUsed = 2286,
    NotEarnedYet = 2290,    // on the way of the battle pass
    HeroToBeChosen = 2291,  // before he can be had
    PassIsComplete = 2292,
    PassIsOpen = 2293,  // paid for already
    NotPaid = 2294,
    NotForSale = 2300,
    HasItAlready = 2301,
    TooMuchForMinors = 2302,  // money
    NoSuchOrnament = 2310,    // of those that he has
    BadGuildRules = 2320,
    GuildWantsMore = 2321,  // higher levels
    GuildIsLargest = 2322,
    NotSoldYet = 2323,
    EnoughOfGoods = 2324,
    NoSuchShelf = 2340,  // or place on it
    NotHisToShow = 2341,
    ShownAlready = 2342,
    NoSuchRedPackage = 2370,
    TooFewForRedPacket = 2371,  // members
    BadShares = 2372,
    BadRecipients = 2373,
    NotForHim = 2374,
    NotOpenedYet = 2375,
    NoFightNow = 2380,  // of the guild war
    NoSuchTeam = 2381,
    TeamIsBusy = 2382,
    NoWayThere = 2383,
    CityIsFull = 2384,
    DearerThanSeen = 2385,
    NoSuchSkin = 3201,  // of those that he has
    NotNobleForGuild = 9618,
    WrongPassword = 9765,  // clients ask for another one
};

inline Said Refuse(Reply<S2C_Lobby_Error> reply, Refused why) {
    return Say(reply, {.error_code = static_cast<int32_t>(why)});
}

}  // namespace game
