#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "ui/players/player_icon_item.h"

namespace game {

class OptionVote;
struct VoteKind;

// A player who votes for an option.
class GodBlessPlayerItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(int32_t session_id);

    Widget<SceneObject> is_me;
    Widget<PlayerIconItem> playerIcon;
    Widget<Text> name_text;
};
using EndlessSkipWavePlayerItem = GodBlessPlayerItem;

// An option of a vote, and who is for it.
class OptionVoteItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const VoteKind& kind, int32_t option);

    Widget<OptionVote> vote;  // around it
    Widget<Button> btn_choose;
    Widget<Picture> icon;
    Widget<Text> name_text, desc_text;
    std::array<Widget<GodBlessPlayerItem>, 4> voters;

  private:
    void Choose();

    int32_t option_ = -1;
};
using GodBlessSelectItem = OptionVoteItem;
using PvpCardPoolSelectItem = OptionVoteItem;
using EndlessSkipWaveSelectItem = OptionVoteItem;

// A vote of all players: at the start of some duels on a blessing for everybody, or on the cards that are
// left; in endless battles now and then on how many waves they skip. A first touch shows an option, a second
// one votes for it. The panel is there until the vote is decided, also for a player who joins later.
class OptionVote : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;
    void OnStep() override;

    void Select(int32_t option);
    int32_t Selected() const { return selected_; }
    int32_t Decision() const { return decision_; }
    std::vector<int32_t> VotersFor(int32_t option) const;

    Widget<SceneObject> window_gob;
    Widget<Text> title_text, countdown;
    Widget<ProgressBar> bar;  // of the time to vote
    Widget<Button> btn_choose;
    std::array<Widget<OptionVoteItem>, 4> items;

  private:
    void Begin(const VoteKind& kind, const std::vector<int32_t>& offer);
    void Draw();
    bool HasVoted() const;
    void FitWindow();
    void OnChooseBtnClick();

    engine::AreaLayout window_place_;  // with all options

    const VoteKind* kind_ = nullptr;  // null: there is no vote
    std::vector<int32_t> offer_;
    int32_t end_ = 0;                                          // frame
    std::shared_ptr<const std::map<int32_t, int32_t>> votes_;  // by session id
    int32_t selected_ = -1;
    int32_t decision_ = -1;
    double seconds_left_ = 0;  // once it's decided
};
using GodBlessSelectUI = OptionVote;
using PvpCardPoolUI = OptionVote;
using EndlessSkipWaveSelectUI = OptionVote;

}  // namespace game
