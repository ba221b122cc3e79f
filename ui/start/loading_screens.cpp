#include "ui/start/loading_screens.h"

#include <algorithm>
#include <random>
#include <utility>

#include "app/assets/addressables_asset_utils.h"
#include "app/battles/battle_entry.h"
#include "app/game.h"
#include "app/states/state_events.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/lobby/resource_config_managers.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "net/udp_net_manager.h"
#include "ui/base/ui_utils.h"
#include "ui/start/battle_place.h"

namespace game {

FIELDS(LogoProgressUI, desc_text, progress_text, logo_state_progress);
FIELDS(LogoChaseFrameUI, txt_progress, scrollbar_progress);
FIELDS(LoginLogoStateUI, icon, txt_progress, logo_state_scroll);
FIELDS(LogoStateUI, landscape, preview_parent, place_mode, place_name, place_note, title, desc, way_text,
       txt_progress, logo_state_scroll);

// ---- the start

void LogoProgressUI::SetProgress(float progress, const std::string& extra) {
    progress_text->SetValue(GameUtils::GetPercentStr(progress, 1) + extra);
    logo_state_progress->SetValue(progress);
}

void LogoProgressUI::SetStateDesc(const std::string& content) {
    desc_text->SetValue(content);
}

void LogoChaseFrameUI::SetProgress(float value) {
    Object().SetActive(true);
    progress = value;
    scrollbar_progress->SetValue(value);
    txt_progress->SetValue(GameUtils::GetPercentStr(value, 0));
}

// ---- between scenes

void GlidingProgressUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::UPDATE_LOADING_PROGRESS, Bind<&GlidingProgressUI::SetTargetProgress>(this));
}

void GlidingProgressUI::OnStep() {
    if (time_left_ <= 0) return;
    const float left =
        std::max(time_left_ - static_cast<float>(engine::Runtime::Current().Clock().delta), 0.0f);
    SetProgress(target_progress_ + (progress - target_progress_) * (left / time_left_));
    time_left_ = left;
}

void GlidingProgressUI::Restart() {
    target_progress_ = 0;
    time_left_ = 0;
    SetProgress(0);
}

void GlidingProgressUI::SetProgress(float value) {
    progress = value;
    logo_state_scroll->SetValue(value);
    txt_progress->SetValue(GameUtils::GetPercentStr(value, 0));
}

void GlidingProgressUI::SetTargetProgress(float target, float time_left) {
    target_progress_ = target;
    time_left_ = time_left;
    if (time_left == 0) SetProgress(target);
}

namespace {

const tolvi::Rows<LoadingShowVO>& Rows() {
    return LoadingConfigManager::Instance().GetLoadingConfigList();
}

// A random index below `count`; 0 for an empty list.
int32_t RandomPlace(size_t count) {
    static std::mt19937 generator{std::random_device()()};
    const auto last = static_cast<int32_t>(std::max<size_t>(count, 1)) - 1;
    return std::uniform_int_distribution(0, last)(generator);
}

}  // namespace

void LoginLogoStateUI::SetData() {
    Restart();
    const std::vector<std::string>& pictures = LoadingConfigManager::Instance().GetLoginLoadingConfigList();
    if (pictures.empty()) return;
    SetAddressableRawImage(icon, pictures[static_cast<size_t>(RandomPlace(pictures.size()))]);
}

void LogoStateUI::SetPlace(const BattlePlace& place) {
    landscape->SetAddress(place.landscape.empty() ? "backdrop/loading" : place.landscape);
    place_mode->SetValue(place.mode);
    place_name->SetValue(place.level);
    place_note->SetValue(place.note);
    way_text->SetValue(TextOf(place.level.empty() ? "LOADING_SOON" : "LOADING_FIELD"));
}

// With all loaded the bar is full, and the others may still take a while.
void LogoStateUI::OnStep() {
    constexpr double soon = 1.5;  // seconds
    GlidingProgressUI::OnStep();
    const Game* game = Game::Instance();
    const bool waits =
        game && !game->battle_server_ip_address.empty() && BattleEntry::Instance().IsWaitingForPlayers();
    waited_ = waits ? waited_ + engine::Runtime::Current().Clock().real_delta : 0;
    if (waited_ < soon) return;
    const bool is_connected = UDPNetManager::Instance().IsConnected();
    way_text->SetValue(TextOf(is_connected ? "LOADING_OTHERS" : "LOADING_CONNECTION"));
}

void LogoStateUI::SetData() {
    SetPlace({});
    load_hero_index = RandomPlace(Rows().Count());
    SetLoadData(load_hero_index, {});
}

void LogoStateUI::OnHide() {
    BasicUIScreen::OnHide();
    ClearHero();
}

void LogoStateUI::SetLoadData(int32_t load_index, Callback<void()> done) {
    SetSimpleData();
    if (load_index < 0) load_index = RandomPlace(Rows().Count());
    const LoadingShowVO* row = Rows().Find(static_cast<size_t>(load_index));
    if (!row) {
        if (done) done();
        return;
    }
    title->SetValue(TextOf(row->loading_title));
    desc->SetValue(TextOf(row->loading_desc));
    SetHeroSpine(row->index, done);
}

void LogoStateUI::SetHeroSpine(int32_t skin_id, const Callback<void()>& done) {
    ClearHero();
    const SkinDataVO* skin = HeroConfigManager::Instance().GetSkinData(skin_id);
    if (!skin || !preview_parent) {
        if (done) done();
        return;
    }
    const int64_t number = ++hero_number_;
    AddressablesAssetUtils::UnsafeLoadResourceAndInstantiate(
        GameUtils::GetHeroSpinePrefabPath(skin->spine, false),
        [self = engine::Ref<LogoStateUI>(this), number, done](const AddressablesAssetUtils::Instance& hero) {
            if (!self || self->hero_number_ != number) return hero->Release();
            self->handle_ = hero;
            if (SceneObject* figure = hero->Result().Get()) {
                UIUtils::Put(*figure, *self->preview_parent);
            }
            if (done) done();
        });
}

void LogoStateUI::ClearHero() {
    ++hero_number_;
    if (handle_) std::exchange(handle_, nullptr)->Release();
}

}  // namespace game
