#include "ui/base/ui_utils.h"

#include "app/assets/download_sync_keeper.h"
#include "app/text/error_code_utils.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "config/constants/shared_events.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "ui/canvases/battle_canvas_ui.h"
#include "ui/canvases/login_scene_canvas_ui.h"
#include "ui/canvases/logo_scene_canvas_ui.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/guild/war/field/guild_war_scene_canvas_ui.h"

namespace game {

namespace {

// Where no window hides it.
template <class Dialog>
Dialog* InFront(const BattleCanvasUI& battle, const engine::Widget<Dialog>& dialog) {
    dialog->Object().SetParent(&battle.Foremost());
    return dialog.Get();
}

}  // namespace

ErrorUI* SceneScreens::GetErrorUI() {
    const BattleCanvasUI* battle = BattleCanvasUI::Instance();
    if (battle && battle->syncErrorUI) return InFront(*battle, battle->syncErrorUI);
    if (const MainSceneCanvasUI* hall = MainSceneCanvasUI::Instance()) return hall->error_ui.Get();
    if (const GuildWarSceneCanvasUI* war = GuildWarSceneCanvasUI::Instance()) return war->tipUI.Get();
    const BattleCleanSceneCanvasUI* clean = BattleCleanSceneCanvasUI::Instance();
    return clean ? clean->error_ui.Get() : nullptr;
}

void SceneDialogs::ShowError(const std::string& text, const engine::Callback<void()>& action,
                             std::string_view title) {
    const std::string heading = TextOf(title);
    if (LogoSceneCanvasUI* start = LogoSceneCanvasUI::Instance()) {
        start->loginErrorUI->OpenError(text, heading, action);
    } else if (ErrorUI* dialog = SceneScreens::GetErrorUI()) {
        dialog->OpenError(text, heading, action);
    }
}

bool SceneDialogs::IsErrorShown() {
    if (const LogoSceneCanvasUI* start = LogoSceneCanvasUI::Instance()) return start->loginErrorUI->Visible();
    const ErrorUI* dialog = SceneScreens::GetErrorUI();
    return dialog && dialog->Visible();
}

void SceneDialogs::ShowRefusal(const S2C_Lobby_Error& error) {
    ShowError(ErrorCodeUtils::GetErrorCodeTips(error));
}

void SceneDialogs::ShowTip(std::string_view key) {
    const std::string text = TextOf(key);
    if (const MainSceneCanvasUI* hall = MainSceneCanvasUI::Instance()) {
        hall->tipUI->ShowTipLabel(text);
    } else {
        EVENT_DEFINE::TIPS.Raise(text);
    }
}

ReconnectUI* SceneScreens::GetReconnectUI() {
    const MainSceneCanvasUI* hall = MainSceneCanvasUI::Instance();
    if (hall && hall->reconnectUI) return hall->reconnectUI.Get();
    const BattleCanvasUI* battle = BattleCanvasUI::Instance();
    if (battle && battle->reconnectUI) return InFront(*battle, battle->reconnectUI);
    if (const GuildWarSceneCanvasUI* war = GuildWarSceneCanvasUI::Instance()) return war->reconnectUI.Get();
    const LogoSceneCanvasUI* logo = LogoSceneCanvasUI::Instance();
    return logo ? logo->reconnectUI.Get() : nullptr;
}

SceneObject* SceneScreens::GetBattleCanvas() {
    const BattleCanvasUI* canvas = BattleCanvasUI::Instance();
    return canvas ? &canvas->Object() : nullptr;
}

SceneObject* SceneScreens::GetCurrentCanvas() {
    const MainSceneCanvasUI* canvas = MainSceneCanvasUI::Instance();
    return canvas ? &canvas->Object() : nullptr;
}

void SceneScreens::ShowLoading(float delay, bool clear_background) {
    if (MainSceneCanvasUI* canvas = MainSceneCanvasUI::Instance())
        canvas->ShowLoading(delay, clear_background);
}

void SceneScreens::HideLoading() {
    if (MainSceneCanvasUI* canvas = MainSceneCanvasUI::Instance()) canvas->HideLoading();
}

void PlaceContents::Put(SceneObject& figure, SceneObject& parent) {
    figure.SetParent(&parent);
    figure.SetLocalScale({1, 1, 1});
    figure.GetOrAdd<engine::Area>().SetLayout(engine::AreaLayout::Fill());
    figure.SetActive(true);
}

void PlaceContents::SetSpineUrl(SceneObject& parent, const std::string& address, const Arrived& done) {
    DownloadSyncKeeper::SetUrlUnsafeGameObject(
        parent, address, [place = engine::Ref<SceneObject>(parent), done](SceneObject& figure) {
            if (!place) return;
            Put(figure, *place);
            if (done) done(figure);
        });
}

void PlaceContents::SetHeroSpine(int32_t skin_id, SceneObject& parent, const Arrived& done) {
    const SkinDataVO* skin = HeroConfigManager::Instance().GetSkinData(skin_id);
    if (skin) SetSpineUrl(parent, GameUtils::GetHeroSpinePrefabPath(skin->spine, false), done);
}

void PlaceContents::ClearSpine(SceneObject& parent) {
    DownloadSyncKeeper::UnsafeClearGameObject(parent);
}

void PlaceContents::ClearUIRootUnsafe(const engine::Ref<SceneObject>& parent) {
    if (parent) DownloadSyncKeeper::UnsafeClearGameObject(*parent);
}

}  // namespace game
