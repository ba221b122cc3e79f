#pragma once

#include <array>
#include <cstdint>

#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/rewards/reward_icons.h"

namespace game {

// The key in use, or a free place for one.
class EndlessKeyUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetUseData(int32_t key_id);

    Widget<SceneObject> add_gob;
    Widget<Picture> key_icon;
    Widget<Text> name_text, grade_text;
    ScriptButton open_button{"OpenEndlessKeyUseUI"}, replace_button{"OpenEndlessKeyUseUI"};
};

// The key over its altar, with a light for each of its grades. It rises when it opens the door.
class EndlessKeyEffectUI : public BasicUIScreen {
  public:
    static constexpr size_t highest = 6;  // grade

    void ListFields(engine::FieldList& list) override;

    void SetUseData(int32_t key_id);
    void OpenDoor();

    Widget<SceneObject> altar_gob;
    Widget<Picture> icon;
    std::array<Widget<Picture>, highest> lights;
};

// The rewards that only this key brings. A touch shows those of all keys of its kind.
class EndlessKeyRewardUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void ShowRewards(int32_t key_id);
    void Close() { Object().SetActive(false); }

    Widget<RewardIcons> rewardIcons;
    Widget<SceneObject> gob_zhuzi_desc, gob_shiban_desc;  // of a key, of a stone
    Widget<Text> tip_text;
    Widget<Button> tip_button;

  private:
    void RewardTipClick() const;

    int32_t curr_key_id_ = -1, endless_type_ = -1;
};

class EndlessKeyRewardPreviewItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetRewards(int32_t key_id);

    Widget<Picture> key_icon;
    Widget<Text> name_text, tip_text;
    Widget<RewardIcons> rewardIcons;
};
class EndlessKeyRewardPreviewAdapter : public ListAdapter<int32_t, EndlessKeyRewardPreviewItem> {
  protected:
    void Draw(EndlessKeyRewardPreviewItem& item, const int32_t& key, int) override { item.SetRewards(key); }
};

// The rewards of all keys of a kind.
class EndlessKeyRewardPreviewUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t key_id);
    void Close() { Object().SetActive(false); }

    Widget<Button> close_button;
    Widget<EndlessKeyRewardPreviewAdapter> scrollView;
};

}  // namespace game
