#pragma once

#include <cstdint>
#include <vector>

#include "engine/ui/drop_down.h"
#include "ui/base/button_pair.h"
#include "ui/endless/endless_creat_room_ui.h"
#include "ui/endless/endless_key_room_buff_ui.h"
#include "ui/endless/endless_key_ui.h"
#include "ui/endless/endless_rank_ui.h"
#include "ui/endless/endless_reward_ui.h"
#include "ui/endless/endless_room_list_ui.h"
#include "ui/endless/endless_today_waves.h"
#include "ui/endless/endless_way.h"
#include "ui/gve/level_lock_help_ui.h"

namespace game {

enum class EndlessType : int32_t;

// The lobby of a level of the abyss: how far the player has come, what the next waves bring, who has come
// further, and the ways into a battle. Where a key opens the door, it lies in the middle.
class EndlessMainUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;
    void OnHide() override;

    void Open(int32_t into_id);
    void Close() { Object().SetActive(false); }
    void SetLevel(int32_t level);
    void UpdataEndlessInfo() { SetLevel(currentLevel); }
    // Shows the rewards of a band of waves.
    void ShowRewardTip(int32_t index) { waveRewardTipUI->Open(currentLevel, index); }

    int32_t currentLevel = -1;
    int32_t endless_new_level = 4;  // from here on scripts show what there is
    int32_t use_key_id = -1;
    bool is_init_key = false;  // the server has told it since the lobby was opened
    ROOMLIST_SELECTTYPE roomlistType = ROOMLIST_SELECTTYPE::NONE;

    Widget<SceneObject> gob_wujin_source;  // all that scripts don't show
    Widget<EndlessWay> way;
    Widget<EndlessKeyRewardUI> keyRewardUI;
    Widget<SceneObject> landscape_gob, boss_gob;
    Widget<Text> all_level;  // of the player's heroes together
    Widget<Text> wave_text, place_text;
    Widget<Text> key_day_left_times_text;  // the wave to which he has come today
    Widget<Button> today_button, reward_button, room_button;
    Widget<SceneObject> key_reward_animator;  // glows behind the rewards
    Widget<SceneObject> today_wave_reward_gob;
    Widget<EndlessTodayWaveAdapter> endlessTodayWaveAdapter;
    Widget<EndlessSweepUI> sweepUI;
    Widget<SceneObject> rewardObj;
    Widget<EndlessRewardUI> endlessRewardUI;
    Widget<SceneObject> roomObj;
    Widget<Button> enlistButton, guildButton, friendButton;
    Widget<EndlessRoomListUI> roomListUI;
    Widget<Button> creat_button, quick_button;
    Widget<Button> alchemybutton, knowledge_button, enemy_button;
    ScriptButton transaction_button{"OpenEndlessTransactionUI"},
        key_backpack_button{"OpenEndlessKeyBackpackUI"};
    Widget<EndlessRankSmallUI> ranksmallUI;
    Widget<Button> close_button;  // the state's
    Widget<engine::DropDown> level_dropdown;
    Widget<Button> info_button;
    Widget<EndlessCreatRoomUI> creatRoomUI;
    Widget<EndlessRankUI> rankUI;
    Widget<EndlessWaveRewardTipUI> waveRewardTipUI;
    Widget<LevelUnLockInfoUI> levelUnLockInfoUI;
    Widget<EndlessKeyRoomBuffUI> keyRoomBuffUI;
    Widget<SceneObject> load_animator;  // the door, closing over the screen

  private:
    enum Tab : int { today, all, rooms };

    bool IsSecret() const { return currentLevel >= endless_new_level; }
    bool HasKey() const;
    void SetDiffculty() const;
    void SetlevelDropDown(int32_t into_id);
    void levelDropDownChange(int value);
    void ShowParts(EndlessType type);
    void ShowRightUI(EndlessType type);
    void ShowSweep(EndlessType type);
    void PlaceButtons();
    void ShowReached();
    void ShowRanks(const std::vector<S2C_GVERankPlayerInfo>& runs, int32_t own_rank);
    void SetTodayReward();
    void SetRoomType(ROOMLIST_SELECTTYPE type);
    void CountRooms(const S2C_GetEGveRoomList& list);
    void SwapRanks(bool was_whole, int32_t page);

    bool IsOpenOrTell();
    void OnClickCreate();
    void OnClickQuick();
    void OpenCreateRoom(int32_t level);
    void TakeKeys(const S2C_MapHolder& keys);

    // ---- the way through the door
    void PlayDoorAnimaton();
    void EndlessCreateRoom();
    void LoadAnimationFinish() { creatRoomUI->EndlessCreateRoom(); }
    void CreateRoomError();

    ButtonPair ways_in_;
    bool opens_door_ = false;
    bool has_company_ = false;               // somebody waits in an open room of this level
    std::vector<int32_t> endlessLevelList_;  // of the drop-down
    int32_t shown_level_ = -1;
    int doors_ = 0;  // counts doors, so that an old timer doesn't open a new one
};

}  // namespace game
