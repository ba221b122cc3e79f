#include "ui/main/main_ui.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "app/feature.h"
#include "app/scripts/yvk_bridge_manager.h"
#include "app/services/red_dot_manager.h"
#include "app/states/state_events.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/people/people_events.h"
#include "app/stores/player/energy_and_limits.h"
#include "app/stores/player/profile_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/progress/story_db_manager.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "app/text/game_utils.h"
#include "app/text/player_texts.h"
#include "app/text/skin_names.h"
#include "app/text/text_of.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "app/tutorials/tutorial_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "config/constants/define.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "config/managers/lobby/player_config_manager.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/templates/captions.h"
#include "engine/templates/fields.h"
#include "net/messages/guild.h"
#include "net/messages/gve.h"
#include "net/messages/story.h"
#include "net/messages/tower.h"
#include "net/udp_net_manager.h"
#include "ui/base/player_name.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/chat/chat_main_small_ui.h"
#include "ui/heroes/handbook/look_at_hero.h"
#include "ui/main/hall_events.h"
#include "ui/main/hero_preview_manager.h"
#include "ui/main/level_up_tips.h"
#include "ui/main/next_mode.h"
#include "ui/rewards/buy_energy_ui.h"
#include "ui/rewards/mgve_rank_result_ui.h"
#include "ui/rewards/reward_events.h"
#include "ui/rewards/reward_tips.h"
#include "ui/rooms/invitation_ui.h"
#include "ui/star_map/star_map_ui.h"
#include "ui/tips/hero_video_tips_ui.h"

namespace game {

FIELDS(MainUI, pet_button, pet_name, pet_desc,
       In(hero_gob, hero_name, hero_title, hero_quality, hero_show_button),
       In(player_gob, player_icon, player_name, player_level, player_exp, player_exp_progress, player_button),
       resourceTopUI, energy_text, stamina_button, pingUI, batteryUI, setting_button, quit_button,
       In(modes_gob, mode_template), lineUpUI, start_button, start_note, download_button, gveBoxButton,
       limitTimeLuckyBoxButton, above_template, menu_template, chatMainSmallUI, noticeUI, mainBattleUI,
       all_button_shield);

using engine::Concat;
using engine::Vec2;

// Makes the buttons that all families have in the hall.
void MainUI::MakeButtons() {
    std::vector<const HallButtonRow*> rows;
    for (const Feature* feature : Features()) {
        for (const HallButtonRow& row : feature->hall_buttons) rows.push_back(&row);
    }
    std::ranges::stable_sort(rows, {}, [](const HallButtonRow* row) { return row->order; });
    for (const HallButtonRow* row : rows) {
        SceneObject* object =
            row->place == HallButtonRow::Place::Own ? Object().FindBelow(row->name, true) : &MakeButton(*row);
        if (object) buttons_.push_back({row, object->Get<Button>()});
    }
}

SceneObject& MainUI::MakeButton(const HallButtonRow& row) const {
    const bool is_above = row.place == HallButtonRow::Place::Above;
    const SceneObject& original = (is_above ? above_template : menu_template)->Object();
    SceneObject& object = SceneObject::Copy(original, original.Parent());
    object.SetName(std::string(row.name));
    engine::Meaning look = engine::Captions::Current().For(row.name);
    if (!row.icon.empty()) look.icon = row.icon;
    if (!row.text.empty()) look.text = TextOf(row.text);
    if (is_above) {
        object.Find("icon")->Get<Picture>()->SetSprite({.name = look.icon});
        object.Find("name")->Get<Text>()->SetValue(look.text);
    } else {
        object.Get<Button>()->SetIcon(look.icon);
        object.Get<Button>()->SetLabel(look.text);
    }
    return object;
}

Widget<Button> MainUI::ButtonNamed(std::string_view name) const {
    const auto made =
        std::ranges::find(buttons_, name, [](const HallButton& each) { return each.row->name; });
    return made == buttons_.end() ? Widget<Button>() : made->button;
}

Widget<Button> MainUI::ButtonTo(std::string_view state) const {
    for (const HallButton& each : buttons_) {
        if (each.row->state == state) return each.button;
    }
    for (int i = 0; i < modes_.Count(); ++i) {
        const HallMode* mode = modes_[i]->mode;
        if (mode && mode->state == state) return modes_[i]->mode_button;
    }
    return {};
}

void MainUI::ListenToButtons() {
    for (const HallButton& each : buttons_) {
        Listen(each.button, [row = each.row] {
            row->press ? row->press() : EVENT_DEFINE::SET_GAME_STATE.Raise(std::string(row->state));
        });
    }
    Listen(EVENT_DEFINE::UPDATE_REDDOT, Bind<&MainUI::ShowButtons>(this));
    ShowButtons();
}

// Shows the buttons of open functions, with a red dot where something waits.
void MainUI::ShowButtons() {
    for (const auto& [row, button] : buttons_) {
        button.SetActive(!row->is_open || row->is_open());
        if (row->has_news) RedDotManager::ShowRedDot(button->Object(), row->has_news(), {-16, -12});
    }
}

namespace {

// Up to three cards stand side by side, the shorter row above. A single card is as wide as all of them and
// stands below.
engine::AreaLayout PlaceOfMode(size_t index, size_t count, Vec2 all) {
    constexpr float gap = 12;
    const float height = (all.y - gap) / 2;
    if (count == 1) return engine::AreaLayout::At(0, all.y - height, all.x, height);
    const size_t above = std::max<size_t>(count / 2, 1);
    const bool is_below = index >= above;
    const auto columns = static_cast<float>(is_below ? count - above : above);
    const Vec2 size = {(all.x - gap * (columns - 1)) / columns, height};
    const auto column = static_cast<float>(is_below ? index - above : index);
    return engine::AreaLayout::At(column * (size.x + gap), is_below ? size.y + gap : 0, size.x, size.y);
}

}  // namespace

void MainUI::ShowModes() {
    constexpr size_t most = 6;
    next_mode_ = NextMode();
    start_button.SetActive(next_mode_);
    if (next_mode_) start_note->SetValue(Concat(next_mode_->Name(), " · ", next_mode_->Progress()));
    const std::vector<const HallMode*> open = HallMode::OfHall(most);
    const Vec2 place = modes_gob ? engine::Area::Of(*modes_gob)->Size() : Vec2();
    modes_.Show(mode_template, open, [&](ModeCard& card, const HallMode* mode, int index) {
        card.SetData(mode);
        engine::Area::Of(card.Object())
            ->SetLayout(PlaceOfMode(static_cast<size_t>(index), open.size(), place));
    });
    // With a single card, the gold button below leads to it: so it also tells the player's progress.
    if (modes_.Count() == 1) modes_[0]->ShowNote();
}

void MainUI::ShowHeroes() {
    const std::vector<int32_t> heroes = BestHeroes();
    lineUpUI.SetActive(!heroes.empty());
    lineUpUI->Refresh(heroes);

    const int32_t chosen = Store<UserCurrentDBVO>().show_skin_id;
    shown_skin_ = chosen > 0 || heroes.empty() ? chosen : Store<HeroCollection>().WornSkin(heroes.front());
    const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(shown_skin_);
    const SkinDataVO* skin = HeroConfigManager::Instance().GetSkinData(shown_skin_);
    if (HeroPreviewManager* stage = HeroPreviewManager::Instance()) stage->ShowHero(hero ? shown_skin_ : 0);
    hero_gob.SetActive(hero && skin);
    if (!hero || !skin) return;
    hero_name->SetValue(TextOf(skin->name));
    hero_title->SetValue(LevelAndSkin(Store<HeroCollection>().GetGveHeroCardLevel(shown_skin_) + 1, *skin));
    const int32_t quality = Store<HeroCollection>().GetHeroCardQuality(shown_skin_);
    hero_quality.SetActive(quality > 0);
    hero_quality->SetQuality(quality, hero->colour);
}

void MainUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::REFRESH_USER_INFO, Bind<&MainUI::RefreshUserInfo>(this));
    Listen(EVENT_DEFINE::REFRESH_USER_CARDBACKPACK, Bind<&MainUI::RefreshUserInfo>(this));
    Listen(EVENT_DEFINE::ON_INIT_MAIN_UI_CONTROL, Bind<&MainUI::OnLoadHotFinish>(this));
    Listen(quit_button, Bind<&MainUI::ShowQuitDialog>(this));
    Listen(EVENT_DEFINE::REFRESH_USER_GVE_CARDBACKPACK, Bind<&MainUI::ShowHeroes>(this));
    // The stores hear these messages first, so their data is new when these functions are called.
    Listen(S2C_MESSAGE_TYPE::GVE_INFO, Bind<&MainUI::ShowModes>(this));
    Listen(EVENT_DEFINE::STORY_REFRESH_DATA, Bind<&MainUI::ShowModes>(this));
    Listen(EVENT_DEFINE::STORY_REFRESH_DATA, Bind<&MainUI::RefreshEnergy>(this));
    Listen(S2C_MESSAGE_TYPE::TOWER_CHALLENGE_INFO, Bind<&MainUI::ShowModes>(this));
    Listen(start_button, [this] {
        if (next_mode_) ModeCard::Enter(*next_mode_, start_button);
    });
    Listen(hero_show_button, [this] { LookAtHero(shown_skin_); });
    Listen(stamina_button, [] { BuyEnergyUI::Offer(false); });
    Listen(EVENT_DEFINE::REFRESH_FRIEND_APPLY_TIPS, Bind<&MainUI::ShowFriendApply>(this));
    ShowFriendApply();
    Listen(EVENT_DEFINE::TUTORIAL_SKIP, Bind<&MainUI::SkipTutorial>(this));
    chatMainSmallUI->SetChatPage(ChatChannelType::Chat_Channel_ALL_Call_UP);
    Listen(pet_button, [] {
        if (HeroPreviewManager* stage = HeroPreviewManager::Instance()) stage->GreetPet();
    });
    ListenToButtons();
    RefreshUserInfo();
    RefreshEnergy();
    RefreshPet();
    PlayAnimation();
    EVENT_DEFINE::OPEN_SINGLE_CAMERA.Raise(PetCameraType::MainScene);
    Server::Send(C2S_MESSAGE_TYPE::GUILD_GET_GUILD_INFORMATION);
    Server::Send(C2S_MESSAGE_TYPE::STORY_INFO);
    HallMode::AskProgress();
    if (UserDBManager::Instance().is_init_main_ui_control) OnLoadHotFinish();
    EVENT_DEFINE::ON_MAIN_UI_ENABLE.Raise();
    RewardTips::Instance().CheckRewardTips();
    for (const tolvi::Event<>& moment : {EVENT_DEFINE::MGVE_RANK_REWARD, EVENT_DEFINE::LEVELUP_REFRESH,
                                         EVENT_DEFINE::RESOURCES_TIPUI_CLOSE, EVENT_DEFINE::POP_TIPUI_CLOSE})
        Listen(moment, Bind<&MainUI::TellNews>(this));
    CallLater(1, Bind<&MainUI::TellNews>(this));
}

void MainUI::OnCreate() {
    BasicUIScreen::OnCreate();
    // Heard also while other pages cover the hall.
    const auto show_hero = [](int32_t skin_id) {
        HallScreens::Open<HeroVideoTipsUI>([skin_id](HeroVideoTipsUI& tip) { tip.ShowUI(skin_id); });
    };
    ListenForLife(EVENT_DEFINE::SHOW_HERO_VIDEO_TIPS, Callback<void(int32_t)>(show_hero));
    ListenForLife(EVENT_DEFINE::START_OFFLINE_TIME_COUNTDOWN, Bind<&MainUI::OnResetOfflineTime>(this));
    MakeButtons();
}

void MainUI::OnStep() {
    download_button.SetActive(AssetBundleDownloadDataManager::Instance().IsNeedDownloadFiles());
    if (!RunTutorial()) return;
    // The connection is back, so the message that it was lost can close.
    if (const MainSceneCanvasUI* canvas = MainSceneCanvasUI::Instance())
        canvas->error_ui->Withdraw(Bind<&MainUI::ReconnectAfterTimeout>(this));
    if (UserDBManager::Instance().IsRunMainTutorial()) YVKBridgeManager::Instance().CloseAllUI();
}

void MainUI::OnHide() {
    BasicUIScreen::OnHide();
    CancelCalls();
    if (MainSceneCanvasUI* canvas = MainSceneCanvasUI::Instance()) canvas->closeFriendApplyTip();
    EVENT_DEFINE::OPEN_SINGLE_CAMERA.Raise(PetCameraType::None);
    EVENT_DEFINE::ON_MAIN_UI_DISENABLE.Raise();
}

void MainUI::OnResetOfflineTime(bool back_in_hall) {
    is_has_popup_ui = !back_in_hall;
    if (Visible()) TellNews();
}

// What pops up by itself, when nothing lies over the hall.
void MainUI::TellNews() {
    if (is_has_popup_ui) return;
    MGVERankResultUI::OpenSaved();
    ShowPopTips();
}

void MainUI::Open() {
    Object().SetActive(true);
}

void MainUI::Close() {
    Object().SetActive(false);
}

void MainUI::RefreshUserInfo() {
    const UserCurrentDBVO& player = Store<UserCurrentDBVO>();
    player_icon->SetUserInfo();
    ShowPlayerName(player_name, player.name);
    player_level->SetValue(PlayerTexts::Level(player.level));
    const int64_t needed = PlayerConfigManager::Instance().GetUserLevelUpNeedEXP(player.level - 1);
    const int64_t shown = std::min(player.exp, needed);
    player_exp->SetValue(Concat(shown, '/', needed));
    player_exp_progress->SetValue(needed > 0 ? static_cast<float>(shown) / static_cast<float>(needed) : 1);
    ShowModes();
    ShowHeroes();
    ShowButtons();
}

void MainUI::ShowFriendApply() {
    if (MainSceneCanvasUI* canvas = MainSceneCanvasUI::Instance()) canvas->RefreshFriendApplyTipsUI(true);
}

bool MainUI::IsHasHeroLevelUp() {
    constexpr int32_t can_break_through = 2;
    const HeroCollection& heroes = Store<HeroCollection>();
    for (const auto& [id, hero] : heroes.gve_card_package) {
        if (heroes.GetState(id) >= can_break_through) return true;
    }
    return false;
}

// Shows the story's stamina. Energy is shown where it's spent: before battles with others.
void MainUI::RefreshEnergy() {
    const StoryDBManager& story = StoryDBManager::Instance();
    const bool is_told = story.infos != S2C_StoryInfos();  // not before the hall has asked for it
    energy_text->SetValue(is_told ? Concat(story.infos.used_stamina, '/', story.GetMaxStamina()) : "");
}

void MainUI::RefreshPet() {
    const PetDataVO* pet = PetConfigManager::Instance().GetPet(Store<PetCollection>().current_pet_id);
    if (!pet) return;
    pet_name->SetValue(TextOf(pet->name));
    pet_desc->SetValue(TextOf(pet->pet_buff_desc));
}

void MainUI::OnLoadHotFinish() {
    engine::LogInfo("OnLoadHotFinish");
    is_connected_finish_ = false;
    RunTutorial();
    const UserDBManager& store = UserDBManager::Instance();
    if (store.IsSendMainGuideEvent() && !store.IsRunMainTutorial()) {
        EVENT_DEFINE::GUIDE_CHANGE_STATE.Raise(std::string("GAME_STATE_MAIN"));
    }
    TellOfRoomTimeout();
    ShowFriendApply();
    // One may have come on his way here.
    if (!HallScreens::Held<InvitationAllUI>().Active()) InvitationUI::RefreshJoinRoom();
}

bool MainUI::RunTutorial() {
    if (is_connected_finish_ || !UserDBManager::Instance().is_init_main_ui_control) return false;
    if (!UDPNetManager::Instance().IsConnected()) return false;
    is_connected_finish_ = true;
    const TutorialDBManager& tutorials = TutorialDBManager::Instance();
    const TutorialType current = BattleUserDBManager::Instance().curTutorial_type;
    const bool is_free = current == TutorialType::NONE || current == TutorialType::MAIN;
    const bool is_over = tutorials.IsFinish(TutorialType::MAIN) && tutorials.IsFinish(TutorialType::RAID);
    if (is_free && !is_over && tutorials.GetIsOpenTutorial(TutorialType::MAIN, false)) {
        // If the player was put out of a room, he reads that before the tutorial begins.
        if (Store<EnergyAndLimits>().isRoomOverTime_Quit) return true;
        StartMainTutorial();
    } else if (is_over) {
        EVENT_DEFINE::MAINTUTORIAL_FINISH.Raise();
    }
    SkipTutorial();
    return true;
}

void MainUI::StartMainTutorial() {
    engine::LogInfo("StartMainTutorial");
    BattleUserDBManager::Instance().curTutorial_type = TutorialType::MAIN;
    EVENT_DEFINE::ON_TUTORIAL_GAME_STATE_CHANGE.Raise("GAME_STATE_MAIN");
}

// During the main tutorial the player can't leave for the download centre.
void MainUI::SkipTutorial() {
    download_button->click_button->SetInteractable(!UserDBManager::Instance().IsRunMainTutorial());
}

void MainUI::TellOfRoomTimeout() {
    bool& was_put_out = Store<EnergyAndLimits>().isRoomOverTime_Quit;
    const MainSceneCanvasUI* canvas = MainSceneCanvasUI::Instance();
    if (!was_put_out || !canvas) return;
    was_put_out = false;
    canvas->error_ui->OpenError(TextOf("SYSTEM_TIPS_619"), TextOf("SYSTEM_TIPS_1"),
                                Bind<&MainUI::ReconnectAfterTimeout>(this));
}

void MainUI::ReconnectAfterTimeout() {
    if (UDPNetManager::Instance().IsConnected()) return;
    UDPNetManager::Instance().DoConnect(DEFINE::CURRENT_SERVER, DEFINE::Port,
                                        [self = engine::Ref<MainUI>(this)](bool connected) {
                                            if (!connected || !self) return;
                                            engine::LogInfo("房间退出断网后大厅服务器连接成功");
                                            self->is_connected_finish_ = false;
                                            EVENT_DEFINE::RECONNECT_SUCCESS.Raise();
                                        });
}

void MainUI::ShowQuitDialog() {
    if (const MainSceneCanvasUI* canvas = MainSceneCanvasUI::Instance()) canvas->quitPopUI->Open();
}

}  // namespace game
