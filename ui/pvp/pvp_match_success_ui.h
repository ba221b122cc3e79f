#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/math/random.h"
#include "engine/ui/control.h"
#include "net/messages/pvp_records.h"
#include "ui/players/player_icon_item.h"

namespace game {

// A place in a match that is about to begin. It lights up once its player has agreed.
class PvpMatchPlayerItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    // `is_show_icon` tells who the player is.
    void SetData(const S2C_MatchSuccessPlayer& player, bool is_show_icon);
    void SetReadyState(bool is_ready) { ready_gob.SetActive(is_ready); }
    static constexpr int32_t nobody = 0;  // robots are below it
    int32_t SessionId() const { return session_id_; }

    Widget<PlayerIconItem> icon_item;
    Widget<Text> player_name;
    Widget<SceneObject> is_me, ready_gob;

  private:
    int32_t session_id_ = nobody;
};

// Opponents have been found, and all players have to agree within a time. For duels between servers and for
// teams that happens by itself.
class PvpMatchSuccessUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;
    static constexpr size_t places = 4;  // the player's side first

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    // As soon as the screen is loaded, unless the match has ended by then.
    static void Show(const S2C_MatchSuccess& match, bool is_wpvp, bool is_pvp2v2);
    // The player has left the room, or the battle begins.
    static void End();
    // Somebody hasn't agreed. If that's the player, he no longer looks for opponents, and reads why.
    static void Fail();
    void Open(const S2C_MatchSuccess& match, bool is_wpvp, bool is_pvp2v2);
    // Shows the match when there is no time left to agree.
    void SetRoomInfo();

    Widget<Text> title_text, time_text;
    Widget<engine::ProgressBar> time_bar;
    Widget<Button> confirm_button;
    std::array<Widget<PvpMatchPlayerItem>, places> playerItems;

  private:
    std::string TellTime(int64_t seconds) const;
    void SeatPlayers(const S2C_MatchSuccess& match);
    void AwaitRobots();
    Widget<PvpMatchPlayerItem> PlaceOf(int32_t session_id) const;
    void Confirm();
    void SendConfirm();
    void TakeConfirmed(const S2C_ConfirmedPlayers& confirmed);
    bool ConfirmsItself() const { return is_wpvp_ || is_pvp2v2_; }

    std::vector<Widget<PvpMatchPlayerItem>> player_item_list_;  // in use
    std::vector<int32_t> robot_session_id_list_;                // robots that haven't agreed yet
    int64_t match_end_time_ = 0;                                // ms of the server's clock
    int64_t match_cd_ = 0;                                      // the second that was heard last
    bool is_wpvp_ = false, is_pvp2v2_ = false;
    bool is_confirm_all_ = false;
    engine::SeededRandom random_{1};
};

}  // namespace game
