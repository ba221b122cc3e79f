#include "ui/home/home_show_ui.h"

#include <algorithm>
#include <utility>

#include "app/stores/belongings/offers.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/settings.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/constants/game_function.h"
#include "config/constants/privileges.h"
#include "config/managers/items/shop_config_manager.h"
#include "engine/templates/fields.h"
#include "net/messages/profile.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(HomeShowUI, close_button, cabinet, hero_button, achievement_button, title_button, badge_button,
       wing_button, count_text, Hidden(open_badge_buff), shelf_list, badgeBuffUI, setUI, heroInfoUI);

namespace {

namespace answer = S2C_MESSAGE_TYPE;

// How many places each kind has. The last ones may need a god's favour.
struct PlaceCount {
    int32_t all = 0;
    int32_t of_gods = 0;
    int32_t god_level = 0;
};
PlaceCount PlacesFor(HOME_SHOW_TYPE type) {
    constexpr int32_t usual = 8;
    PlaceCount count{
        .all = SettingItem(SYSTEMCONFIG_ID::HOME_SHOW_ITEM_COUNT, static_cast<size_t>(type) - 1, usual)};
    if (type != HOME_SHOW_TYPE::BADGE) return count;
    const ShopConfigManager& table = ShopConfigManager::Instance();
    const FunctionOpening& functions = Store<FunctionOpening>();
    const int32_t level = table.GetGodLevelByPrivilegeType(ForGods::badges);
    if (level == -1 || functions.IsFunctionOff(GameFunction::gods) ||
        !functions.IsFunctionOpen(GameFunction::gods))
        return count;
    count.of_gods = table.GetHeroPrivilege(level, ForGods::badges);
    count.god_level = level;
    count.all += count.of_gods;
    return count;
}

}  // namespace

bool HomeShowUI::IsOwn() const {
    return session_id_ == Store<UserCurrentDBVO>().session_id;
}

void HomeShowUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&HomeShowUI::Close>(this));
    Listen(hero_button, Bind<&HomeShowUI::HeroOnClick>(this));
    Listen(achievement_button, Bind<&HomeShowUI::AchievementOnClick>(this));
    Listen(title_button, Bind<&HomeShowUI::TitleOnClick>(this));
    Listen(badge_button, Bind<&HomeShowUI::BadgeOnClick>(this));
    Listen(wing_button, Bind<&HomeShowUI::WingOnClick>(this));
    Listen(open_badge_buff, Bind<&HomeShowUI::OpenBadgeBuffUI>(this));
    Listen(badgeBuffUI->close_button, [this] { open_badge_buff.SetActive(true); });
    // What the player has changed may come late, when he visits somebody.
    const auto at_home = [this]<class Record>(void (HomeShowUI::*take)(const Record& changed)) {
        return [this, take](const Record& changed) {
            if (IsOwn()) (this->*take)(changed);
        };
    };
    Listen(answer::HOME_SET_SHOW_INFO_BADGE, at_home(&HomeShowUI::TakeOrnaments));
    Listen(answer::HOME_SET_SHOW_INFO_HERO, at_home(&HomeShowUI::TakeHero));
    Listen(answer::HOME_SET_SHOW_INFO_HONOR, at_home(&HomeShowUI::TakeTrophy));
    Listen(answer::HOME_SET_SHOW_INFO_WING, at_home(&HomeShowUI::TakeWing));
    for (const Reply<S2C_Lobby_Error> refused :
         {answer::HOME_SET_SHOW_INFO_ERROR, answer::HOME_SET_SHOW_INFO_BADGE_ERROR,
          answer::HOME_SET_SHOW_INFO_HERO_ERROR, answer::HOME_SET_SHOW_INFO_HONOR_ERROR,
          answer::HOME_SET_SHOW_INFO_WING_ERROR})
        Listen(refused, &UIUtils::ShowRefusal);
}

void HomeShowUI::OnHide() {
    BasicUIScreen::OnHide();
    setUI->Close();
    heroInfoUI->Close();
}

// Clears the shelves, so that nothing of the last home is seen until the answer is there.
void HomeShowUI::Open(int32_t session_id) {
    Object().SetActive(true);
    session_id_ = session_id;
    setUI->Close();
    Clear();
    show_type_ = HOME_SHOW_TYPE::NONE;
    HeroOnClick();
    shelf_list.SetActive(false);  // each place would say that it's free
    count_text->SetValue("");
    things_.Ask(*this, C2S_MESSAGE_TYPE::HOME_GET_SHOW_INFO, {.int_value = session_id_},
                answer::HOME_GET_SHOW_INFO, Bind<&HomeShowUI::Take>(this));
}

void HomeShowUI::Clear() {
    for (Places& places : shown_) places.Clear();
    HomeDBManager::Instance().Clear();
}

// ---- what the server tells

void HomeShowUI::Put(HOME_SHOW_TYPE type, int32_t pos, const HomeShowVO& thing) {
    if (thing.id > 0) {
        PlacesOf(type)[pos] = thing;
    } else {
        PlacesOf(type).Remove(pos);
    }
}

void HomeShowUI::PutAll(HOME_SHOW_TYPE type, const tolvi::OrderedMap<int32_t, int32_t>& ids) {
    PlacesOf(type).Clear();
    for (const auto& [pos, id] : ids) Put(type, pos, {.id = id});
}

void HomeShowUI::Take(const S2C_GetOthersHomeShowInfo& home) {
    using enum HOME_SHOW_TYPE;
    unlock_info_ = home.unlock_info;
    Clear();
    for (const auto& [pos, hero] : home.hero_info_map)
        Put(HERO, pos, {.id = hero.hero_info.hero_id, .hero_info = hero});
    for (const auto& [pos, trophy] : home.honor_map)
        Put(ACHIEVEMENT, pos, {.id = trophy.honor_id, .lv = trophy.level});
    PutAll(TITLE, home.title_map);
    PutAll(BADGE, home.badge_map);
    for (const auto& [pos, wing] : home.wing_map)
        Put(WING, pos, {.id = wing.wing_id, .lv = wing.level, .quality = wing.quality});
    HomeDBManager::Instance().UpdateShowHeres(PlacesOf(HERO));
    auto& cups = Store<Offers>().home_show_cup_dict;
    cups.Clear();
    for (const S2C_OthersHomePosCupInfo& place : home.pos_map.Values()) {
        for (const int32_t cup : place.cup_map.Values()) cups[cup] = cup;
    }
    show_type_ = NONE;
    shelf_list.SetActive(true);
    HeroOnClick();
}

void HomeShowUI::TakeOrnaments(const S2C_HomeSetShowInfo& changed) {
    const bool are_badges = changed.type == ShelfKind::Of(HOME_SHOW_TYPE::BADGE).wire_type;
    if (!are_badges && changed.type != ShelfKind::Of(HOME_SHOW_TYPE::TITLE).wire_type) return;
    PutAll(are_badges ? HOME_SHOW_TYPE::BADGE : HOME_SHOW_TYPE::TITLE, changed.value_map);
    if (are_badges) badgeBuffUI->UpdateList(PlacesOf(HOME_SHOW_TYPE::BADGE), false);
    UpdateShowList();
}
void HomeShowUI::TakeHero(const S2C_OthersHomeIndexHeroInfo& changed) {
    Put(HOME_SHOW_TYPE::HERO, changed.index,
        {.id = changed.hero_info.hero_info.hero_id, .hero_info = changed.hero_info});
    HomeDBManager::Instance().UpdateShowHeres(PlacesOf(HOME_SHOW_TYPE::HERO));
    UpdateShowList();
}
void HomeShowUI::TakeTrophy(const S2C_HomeIndexHonorInfo& changed) {
    Put(HOME_SHOW_TYPE::ACHIEVEMENT, changed.index,
        {.id = changed.honor_info.honor_id, .lv = changed.honor_info.level});
    UpdateShowList();
}
void HomeShowUI::TakeWing(const S2C_HomeIndexWingInfo& changed) {
    const S2C_HomeWingInfo& wing = changed.wing_info;
    Put(HOME_SHOW_TYPE::WING, changed.index, {.id = wing.wing_id, .lv = wing.level, .quality = wing.quality});
    UpdateShowList();
}

// ---- what is seen of it

void HomeShowUI::SetShowType(HOME_SHOW_TYPE type) {
    if (std::exchange(show_type_, type) == type) return;
    const std::pair<const Widget<Button>&, HOME_SHOW_TYPE> tabs[] = {
        {hero_button, HOME_SHOW_TYPE::HERO},
        {achievement_button, HOME_SHOW_TYPE::ACHIEVEMENT},
        {title_button, HOME_SHOW_TYPE::TITLE},
        {badge_button, HOME_SHOW_TYPE::BADGE},
        {wing_button, HOME_SHOW_TYPE::WING}};
    for (const auto& [button, kind] : tabs)
        button->SetStyle(kind == type ? Button::Style::Chosen : Button::Style::Quiet);
    UpdateShowList();
    shelf_list->SetNormalizedPosition(1);
    // Only the owner sees what his badges give him.
    if (type == HOME_SHOW_TYPE::BADGE && IsOwn()) return OpenBadgeBuffUI();
    badgeBuffUI->Close();
    open_badge_buff.SetActive(false);
}

void HomeShowUI::UpdateShowList() {
    constexpr int32_t MIN_SHELF_COUNT = 2;
    constexpr auto SHELF_ITME_COUNT = static_cast<int32_t>(std::tuple_size_v<HomeShelf>);
    const PlaceCount count = PlacesFor(show_type_);
    const Places& places = PlacesOf(show_type_);
    std::vector<HomeShelf> shelves(static_cast<size_t>(
        std::max(MIN_SHELF_COUNT, (count.all + SHELF_ITME_COUNT - 1) / SHELF_ITME_COUNT)));
    int32_t taken = 0;
    for (int32_t pos = 0; pos < count.all; ++pos) {
        HomePlace& place =
            shelves[static_cast<size_t>(pos / SHELF_ITME_COUNT)][static_cast<size_t>(pos % SHELF_ITME_COUNT)];
        place = {.pos = pos, .type = show_type_, .is_own = IsOwn()};
        if (const HomeShowVO* thing = places.Find(pos)) {
            place.thing = *thing;
            ++taken;
        } else if (pos >= count.all - count.of_gods) {
            place.thing.lv = count.god_level;
        }
    }
    count_text->SetValue(TextOf("SHELF_COUNT", {std::to_string(taken), std::to_string(count.all)}));
    FillLater(shelf_list, [list = shelf_list, shelves] { list->SetItems(shelves); });
}

// Without any bonus the list stays closed. Its button is only there when the player has closed it.
void HomeShowUI::OpenBadgeBuffUI() {
    badgeBuffUI->UpdateList(PlacesOf(HOME_SHOW_TYPE::BADGE), true);
    open_badge_buff.SetActive(false);
}

// ---- what is done there

void HomeShowUI::ShowSet(int32_t pos) {
    if (show_type_ == HOME_SHOW_TYPE::NONE) return;
    std::vector<int32_t> shown;
    for (const HomeShowVO& thing : PlacesOf(show_type_).Values()) shown.push_back(thing.id);
    const HomeShowVO* present = PlacesOf(show_type_).Find(pos);
    setUI->Open(ShelfKind::Of(show_type_), pos, present ? present->id : HomeShowSetUI::nothing, shown);
}

void HomeShowUI::OpenHeroInfo(int32_t pos, const engine::Rect& seen) {
    const HomeShowVO* hero = PlacesOf(HOME_SHOW_TYPE::HERO).Find(pos);
    if (!hero) return;
    heroInfoUI->Open(hero->hero_info, pos, unlock_info_);
    heroInfoUI->PlayAnimation();
    heroInfoUI->ShowHeroPreview();
    heroInfoUI->GrowFrom(seen);
}

}  // namespace game
