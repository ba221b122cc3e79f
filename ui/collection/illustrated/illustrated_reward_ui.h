#pragma once

#include <cstdint>
#include <vector>

#include "ui/base/basic_ui_screen.h"
#include "ui/heroes/hero_card.h"
#include "ui/lists/list_adapter.h"
#include "ui/rewards/reward_icons.h"

namespace game {

// A gift of the book, and the experience that leads to it.
struct IllustratedRewardData {
    int32_t id = 0;
    int32_t min = 0, max = 0;
};
enum class RewardState : int32_t { ShortOf, CanGet, GetEnd };

// The way from one gift to the next, filled as far as the player has come.
class RewardWay final : public engine::Graphic {
  public:
    RewardWay() { SetBlocksTouches(false); }
    void SetShare(float share) {
        if (std::exchange(share_, share) != share) Repaint();
    }

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    float share_ = 0;
};

class IllustratedRewardItemUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    struct Shown {
        IllustratedRewardData data;
        int32_t value = 0;    // all experience
        int32_t claimed = 0;  // gifts so far

        RewardState State() const {
            if (claimed >= data.id) return RewardState::GetEnd;
            return value < data.max ? RewardState::ShortOf : RewardState::CanGet;
        }
        // Gifts are taken in their order: only this one can be next.
        bool IsNext() const { return data.id == claimed + 1; }
        bool isHave() const { return data.min <= value && value < data.max; }
    };
    void SetData(const Shown& shown);

    Widget<RewardWay> valueBar;
    Widget<ChosenRing> canget;
    Widget<Picture> gift_icon, geted;
    Widget<Text> maxValueText, curValueText;  // the player's own, where he is on his way to this gift
    Widget<Button> getButton;

  private:
    void Press();

    Shown shown_;
};

// Shows what is in a gift.
class IllustratedRewardInfoUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t id);
    void Close() { Object().SetActive(false); }

    Widget<Text> title_text;
    Widget<RewardIcons> reward_icons;
    Widget<Button> btn_close;
};

// All gifts in a row, with the next one in the middle.
class IllustratedRewardUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnStart() override;
    void OnShow() override;

    // `value` is all the experience, `claimed` how many gifts the player has taken.
    void Refresh(int32_t value, int32_t claimed);
    static void OpenReward(int32_t id);
    static void Claim(int32_t id);

    Widget<SceneObject> reward_root;

  private:
    struct RewardListAdapter : ListOf<IllustratedRewardItemUI::Shown, IllustratedRewardItemUI> {};
    void Fill();

    Widget<RewardListAdapter> rewards_;
    int32_t value_ = -1, claimed_ = 0;
};

}  // namespace game
