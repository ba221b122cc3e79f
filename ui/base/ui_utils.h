#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "app/text/list_orders.h"
#include "app/text/quality_colors.h"
#include "app/text/reward_look.h"
#include "app/text/unlock_conditions.h"
#include "engine/core/callback.h"
#include "engine/scene/scene_object.h"

namespace game {

class ErrorUI;
class ReconnectUI;
struct S2C_Lobby_Error;

// The screens that every scene has, whichever is loaded.
struct SceneScreens {
    // Null where there is none.
    static ErrorUI* GetErrorUI();
    static ReconnectUI* GetReconnectUI();
    // Shows an error on whichever scene is there; the action follows when the player has read it. The title
    // is a key.
    static void ShowError(const std::string& text, const engine::Callback<void()>& action = {},
                          std::string_view title = "SYSTEM_TIPS_1");
    // Shows what the server has refused, where nothing else follows.
    static void ShowRefusal(const S2C_Lobby_Error& error);
    // Shows a line that is gone after a second, by its key.
    static void ShowTip(std::string_view key);
    static engine::SceneObject* GetBattleCanvas();
    static engine::SceneObject* GetCurrentCanvas();  // of the hall

    // Shows the veil of the hall. `delay` is in seconds, until its spinner comes; a clear background leaves
    // the hall as bright as it is.
    static void ShowLoading(float delay, bool clear_background);
    static void HideLoading();
};

// Fills a place of a screen with a figure for a while.
struct PlaceContents {
    using Arrived = engine::Callback<void(engine::SceneObject&)>;

    // Puts the figure into the middle of the place, as large as that is.
    static void Put(engine::SceneObject& figure, engine::SceneObject& parent);

    // Loads a figure into the place, instead of the one that was there.
    static void SetSpineUrl(engine::SceneObject& parent, const std::string& address,
                            const Arrived& done = {});
    static void SetHeroSpine(int32_t skin_id, engine::SceneObject& parent, const Arrived& done = {});
    static void ClearSpine(engine::SceneObject& parent);

    // Screens stay below their mount points until the scene is left, so the first of these does nothing.
    static void ClearUIRoot(const engine::Ref<engine::SceneObject>&) {}
    static void ClearUIRootUnsafe(const engine::Ref<engine::SceneObject>& parent);
};

// The small helpers that all screens share. Each family stands for itself.
struct UIUtils : SceneScreens, PlaceContents, QualityColors, RewardLook, UnlockConditions, ListOrders {};

}  // namespace game
