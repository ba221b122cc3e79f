#include "ui/backpack/backpack_ui.h"

#include <algorithm>
#include <utility>

#include "app/services/red_dot_manager.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/reward_lists.h"
#include "engine/core/text.h"
#include "engine/io/preferences.h"
#include "engine/templates/fields.h"
#include "net/messages/items.h"
#include "net/messages/shared_records.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(BackpackItem, chosen_gob, item, choose_button);
FIELDS(BackpackUI, close_button, item_list,
       In(page_gob, item, name_text, num_text, In(scroll, desc_text, showcase, prop_items, iumpInfoUI),
          open_button));

namespace {

std::vector<ItemAnyInfo> OwnedThings() {
    const Backpack& backpack = Store<Backpack>();
    std::vector<ItemAnyInfo> things;
    const auto add = [&](int32_t id, int64_t count, std::vector<int64_t> data = {}) {
        if (count > 0) things.push_back(ItemAnyInfo::OfItem(id, count, std::move(data)));
    };
    for (const PackageItemInfo& item : backpack.items) add(item.pid, item.num);
    for (const PackageHeroChipInfo& chip : backpack.hero_chips) add(chip.id, chip.num);
    for (const S2C_AccompanyOrnament& ornament : backpack.ornaments) {
        const bool has_lapsed = backpack.GetOrnament(ornament.type, ornament.id).id == 0;
        if (!has_lapsed) add(ornament.id, ornament.num, {ornament.expire_time});
    }
    for (const int32_t skin : backpack.map_skin_dict.Keys()) add(skin, 1);
    RewardLists::SortRewards(things);
    return things;
}

// When the latest of the things came that the player has seen: in ms, by the server's clock.
std::string BackpackSeenKey() {
    return engine::Concat("backpack_seen_", Store<UserCurrentDBVO>().session_id);
}
int64_t BackpackSeen() {
    int64_t time = -1;  // what he begins with has come at 0
    engine::ParseNumber(engine::Preferences::Shared().GetText(BackpackSeenKey()), time);
    return time;
}

}  // namespace

void BackpackUI::MarkNewBags() {
    const int64_t seen = BackpackSeen();
    const bool has_new = std::ranges::any_of(Store<Backpack>().items, [&](const PackageItemInfo& item) {
        return item.num > 0 && item.time_of_gain > seen && !AllInBag(item.pid).empty();
    });
    RedDotManager::Instance().Mark(RedDotType::BACKPACK, has_new);
}

void BackpackItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(choose_button, Bind<&BackpackItem::Choose>(this));
}

void BackpackItem::SetData(const Shown& shown) {
    shown_ = shown;
    chosen_gob.SetActive(shown.is_chosen);
    item->SetData(shown.thing);
    item->item_button.SetActive(false);
}

void BackpackUI::OnShow() {
    BasicUIScreen::OnShow();
    // Map skins come with a message of their own.
    for (const auto& changed :
         {EVENT_DEFINE::REFRESH_USER_CARDBACKPACK, EVENT_DEFINE::REFRESH_USER_HERO_SKIN})
        Listen(changed, Bind<&BackpackUI::Refresh>(this));
    Listen(S2C_MESSAGE_TYPE::ITEM_OPEN_ERROR, Bind<&UIUtils::ShowRefusal>());
    Listen(open_button, Bind<&BackpackUI::OpenBag>(this));
    Refresh();
}

void BackpackUI::Open(bool keeps_chosen) {
    if (!keeps_chosen) {
        chosen_ = 0;
        item_list->SetNormalizedPosition(1);
    }
    Object().SetActive(true);
}

void BackpackUI::Refresh() {
    int64_t latest = -1;
    for (const PackageItemInfo& item : Store<Backpack>().items) latest = std::max(latest, item.time_of_gain);
    if (latest > BackpackSeen())
        engine::Preferences::Shared().SetText(BackpackSeenKey(), std::to_string(latest));
    MarkNewBags();
    Fill();
}

void BackpackUI::Fill() {
    const std::vector<ItemAnyInfo> things = OwnedThings();
    page_gob.SetActive(!things.empty());
    auto chosen = std::find_if(things.begin(), things.end(),
                               [this](const ItemAnyInfo& thing) { return thing.item_id == chosen_; });
    if (chosen == things.end()) chosen = things.begin();
    if (chosen != things.end()) {
        shown_ = chosen->item_id;
        open_button.SetActive(Show(*chosen).is_bag);
    }
    FillLater(item_list, [this, things, place = chosen - things.begin()] {
        std::vector<BackpackItem::Shown> cells;
        for (const ItemAnyInfo& thing : things) {
            const bool is_chosen = static_cast<std::ptrdiff_t>(cells.size()) == place;
            cells.push_back({thing, is_chosen, [this](int32_t id) { Choose(id); }});
        }
        item_list->SetData(std::move(cells));
    });
}

void BackpackUI::Choose(int32_t id) {
    chosen_ = id;
    Fill();
}

// The answer needs no handler here: rewards that arrive are shown wherever the player is.
void BackpackUI::OpenBag() {
    chosen_ = shown_;  // so that the next one can be opened, too, even if something better comes out
    LockUntilAnswer(open_button, {S2C_MESSAGE_TYPE::ITEM_OPEN, S2C_MESSAGE_TYPE::ITEM_OPEN_ERROR});
    Server::Send(C2S_MESSAGE_TYPE::ITEM_OPEN, {.int_value = shown_});
}

}  // namespace game
