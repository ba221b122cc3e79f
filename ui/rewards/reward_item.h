#pragma once

#include "app/stores/belongings/item_any_info.h"
#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/quality_frame.h"
#include "ui/lists/list_adapter.h"

namespace game {

// Anything that players get or own, in a small square: picture, quality, count and name. A touch describes
// it.
//
//     reward_item->SetData(ItemAnyInfo::OfItem(100001, 3));
class RewardItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // An unknown thing, from a mail or a table, gets a picture but no name.
    void SetData(const ItemAnyInfo& info);
    void SetDataSimple(int32_t id, ITEM_TYPE type, int64_t count) { SetData({id, type, count}); }

    // Shows how many of an item are needed: "3/5", in red as long as there are too few.
    void ShowUseNum(int32_t need);
    void HideNum() { num_text.SetActive(false); }
    void ShowName(bool is_shown) { name_text.SetActive(is_shown); }
    void SetNameColor(const engine::Color& color) { name_text->SetColor(color); }
    void SetExtra(bool is_extra) { e_wai_gob.SetActive(is_extra); }  // came on top of the others
    void SetGeted(bool is_geted) { geted_gob.SetActive(is_geted); }

    // Appears with an effect and a sound, for rewards that come one after the other.
    void DelayShow();
    void ShowEffect();

    Widget<SceneObject> root_gob;
    Widget<QualityFrame> colour;
    Widget<Picture> icon;
    Widget<Text> num_text, lv_text, suit_txt, name_text;
    // Marks: new for the player, better than what he has, already used up.
    Widget<SceneObject> new_gob, lvup_gob, map_use_gob_none;
    Widget<Picture> star_node, effect_animation;
    Widget<SceneObject> get_icon, geted_gob, e_wai_gob;
    Widget<SceneObject> tiao;  // for the first one who beats a boss

    Widget<Button> item_button;

  private:
    void OnBtnClick();

    ItemAnyInfo itemAnyInfo_;
};

struct MailRewardBasicGridAdapter : GridOf<ItemAnyInfo, RewardItem> {};

}  // namespace game
