#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "app/scenes/scene_dialogs.h"
#include "app/text/list_orders.h"
#include "app/text/quality_colors.h"
#include "app/text/reward_look.h"
#include "app/text/unlock_conditions.h"
#include "engine/core/callback.h"
#include "engine/scene/scene_object.h"

namespace game {

class ErrorUI;
class ReconnectUI;

// The screens that every scene has, whichever is loaded.
struct SceneScreens : SceneDialogs {
    // Null where there is none.
    static ErrorUI* GetErrorUI();
    static ReconnectUI* GetReconnectUI();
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
