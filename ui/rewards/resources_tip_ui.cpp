#include "ui/rewards/resources_tip_ui.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "app/services/sound_play_manager.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/hero_utils.h"
#include "ui/settlement/settlement_hero_level_up_ui.h"

namespace game {

FIELDS(ResourcesTipUI, close_button, noble_badge, title_text,
       In(scroll, note_text, In(heroes_gob, hero_template), rewardIcons,
          In(extra_gob, extra_note, extraIcons)),
       confirm_button);

namespace {

void Fill(const Widget<RewardIcons>& icons, const std::vector<ItemAnyInfo>& rewards, const RewardPage& page) {
    icons.SetActive(!rewards.empty());
    icons->SetShowName(true, page.has_colored_names);
    icons->SetRewardAnimatin(true);
    // What noble levels bring stands level by level.
    page.noble_level > 0 ? icons->SetListed(rewards) : icons->SetData(rewards);
}

}  // namespace

void ResourcesTipUI::OpenFirstReward(const S2C_UserReward& reward,
                                     std::vector<S2C_HeroLevelUpInfo> lvup_infos, GameMode mode) {
    std::vector<RewardPage> pages = RewardTips::PagesOf(reward, mode);
    std::erase_if(lvup_infos, [](const S2C_HeroLevelUpInfo& hero) { return hero.use_exp <= 0; });
    if (!lvup_infos.empty())
        pages.push_back({.open = [lvup_infos] { SettlementHeroLevelUpUI::OpenAsReward(lvup_infos); }});
    RewardTips::Instance().Add(std::move(pages));
}

void ResourcesTipUI::OnShow() {
    BasicUIScreen::OnShow();
    for (const Widget<Button>& button : {close_button, confirm_button})
        Listen(button, Bind<&RewardTips::CloseFirst>(&RewardTips::Instance()));
    sounds_ = true;
    PlayAnimation();
}

void ResourcesTipUI::Show(const RewardPage& page) {
    Object().SetActive(true);
    // Who presses just now still means what has ended by itself, such as the word of a victory.
    close_button->SetInteractable(false);
    CallLater(0.5f, [this] { close_button->SetInteractable(true); });
    const bool is_noble = page.noble_level > 0;
    noble_badge.SetActive(is_noble);
    noble_badge->Show(page.noble_level);
    title_text->SetValue(page.title);
    note_text.SetActive(!page.note.empty());
    note_text->SetValue(page.note);
    std::vector<ItemAnyInfo> heroes, others;
    std::ranges::partition_copy(page.rewards, std::back_inserter(heroes), std::back_inserter(others),
                                &RewardTips::IsNewHero);
    for (ItemAnyInfo& card : others) {
        if (card.item_type == ITEM_TYPE::hero && !HeroUtils::IsSkinHero(card.item_id))
            card.title_name = TextOf("HERO_CARD");
    }
    heroes_gob.SetActive(!heroes.empty());
    heroes_.Show(hero_template, heroes, [](DrawnHeroCard& card, const ItemAnyInfo& hero, int place) {
        card.SetData(hero.item_id, place);
    });
    Fill(rewardIcons, others, page);
    extra_gob.SetActive(!page.extra.empty());
    extra_note->SetValue(page.extra_title);
    Fill(extraIcons, page.extra, page);
    scroll->SetOffset({});
    const bool is_first = std::exchange(sounds_, false);
    if (is_first || is_noble) SoundPlayManager::Instance().PlayFunctionSound(is_noble ? 339 : 274);
}

}  // namespace game
