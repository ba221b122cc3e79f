#include "ui/home/home_show_badge_buff_ui.h"

#include <vector>

#include "app/stores/belongings/backpack.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/constants/define.h"
#include "config/managers/lobby/playwith_config_manager.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(HomeShowBadgeBuffItem, desc_text);
FIELDS(HomeShowBadgeBuffUI, item_list, close_button);

void HomeShowBadgeBuffItem::SetData(const std::string& desc) {
    desc_text->SetValue(TextOf(desc));
}

void HomeShowBadgeBuffUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&HomeShowBadgeBuffUI::Close>(this));
}

void HomeShowBadgeBuffUI::UpdateList(const tolvi::OrderedMap<int32_t, HomeShowVO>& badges, bool open) {
    enum Gives : int32_t { while_owned = 1, while_shown = 2 };
    std::vector<std::string> lines;
    const auto add = [&](int32_t id, Gives when) {
        const PlayWithOrnament* ornament = PlaywithConfigManager::Instance().GetPlayWithOrnament(id);
        const bool has_text =
            ornament && !ornament->buff_desc.empty() && ornament->buff_desc != DEFINE::EMPTY;
        if (has_text && ornament->buff_type == when) lines.push_back(ornament->buff_desc);
    };
    for (const HomeShowVO& badge : badges.Values()) add(badge.id, while_shown);
    const Backpack& backpack = Store<Backpack>();
    for (const S2C_AccompanyOrnament& own : backpack.ornaments)
        add(backpack.GetOrnament(own.type, own.id).id, while_owned);  // none when it has lapsed
    if (open && !lines.empty()) Object().SetActive(true);
    FillLater(
        item_list, [list = item_list, lines] { list->SetData(lines); }, Then::ToStart);
}

}  // namespace game
