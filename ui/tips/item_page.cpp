#include "ui/tips/item_page.h"

#include "app/services/sprite_manager.h"
#include "app/text/game_utils.h"
#include "app/text/reward_look.h"
#include "app/text/text_of.h"
#include "engine/ui/look.h"

namespace game {

ItemTip ItemPage::Show(const ItemAnyInfo& info) {
    ItemTip tip = TellOf(info).value_or(ItemTip());
    item->SetData(info);
    item->HideNum();
    item->ShowName(false);
    item->item_button.SetActive(false);
    name_text->SetValue(TextOf(RewardLook::GetName(info)));
    name_text->SetColor(tip.has_quality ? RewardLook::GetColorByItemAnyInfo(info) : engine::look::text);
    num_text->SetValue(tip.owned ? TextOf("ITEM_OWNED", {GameUtils::GetFullValue(*tip.owned)}) : "");
    label_icon.SetActive(tip.hero_style && SpriteManager::HasHeroStyleSprite(*tip.hero_style));
    if (label_icon.Active()) SpriteManager::SetHeroStyleSprite(label_icon, *tip.hero_style);
    showcase->SetData(info);
    desc_text.SetActive(!tip.text.empty());
    desc_text->SetValue(tip.text);
    prop_items.SetActive(!tip.contents.empty());
    prop_items->SetListed(tip.contents);
    iumpInfoUI->SetData(tip.jumps);
    scroll->SetOffset({});
    return tip;
}

}  // namespace game
