#pragma once

#include <cstdint>

namespace game {

// What the rooms of a raid tell each other. It travels as a command (command::sync_message), and comes in the
// same frame of every room. Each client of a room sends what the room has to say.
enum class SyncMeaasgeType : int32_t {
    Room_Result = 0,
    Update_Crystal_HP = 1,
    Make_Cannon_Ready_Boss = 2,
    KillCannonReadyBoss = 3,
    Update_Damage_Boss = 4,
    Clone_Boss_Dead = 5,
    Add_Phase_3_Boss_Clone_HP = 6,
    Phase_3_Boss_Dead = 7,
    Change_Phase_3_3_Boss_Room_Index = 8,
    Update_Phase_3_Boss_Buff = 9,
    Update_CannonReadyBossHP = 10,
    Update_Phase_3_Boss_Clone_HP = 11,
    Update_Phase_3_Boss_HP = 12,
    Player_Damage = 13,
    Level_2_Phase_2_Raid_Make_Cannon_Ready_Enemy_Initiate_Voting = 14,
    Level_2_Phase_2_Agree_Raid_Make_Cannon_Ready_Enemy = 15,
    Level_2_Phase_2_Choose_Symbol = 16,
    RAID_SET_CHANGE_STATE_TIME_INDEX = 19,
    RAID_NEED_CHANGE_DRAGON_COLOR = 20,
    Level_3_Phase_3_Change_Chield = 21,
    Player_Quit = 22,
    Treasure_Map_Submit_Fragment = 23,
    L4_P3_Vote_Enemy_Result = 24,
    L4_P3_Vote_Buff_Result = 25,
    L4_P3_Preview_Boss_Clone_HP = 26,
    L4_P3_Preview_Boss_Clone_Shield = 27,
    L4_P3_Task_Player_Completed = 28,
    L3_P2_Wheel_Damage = 29,
    Room_Deserted = 30,  // by all its players; said by the server
};

}  // namespace game
