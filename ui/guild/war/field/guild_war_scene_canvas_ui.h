#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/singleton_component.h"
#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/main_tip_ui.h"
#include "ui/base/message_dialogs.h"
#include "ui/base/reconnect_ui.h"
#include "ui/base/row_pool.h"
#include "ui/guild/war/field/guild_war_scene_city_attach.h"
#include "ui/guild/war/field/guild_war_scene_path_attach_icon.h"
#include "ui/tips/help_tip_ui.h"

namespace game {

struct ItemAnyInfo;
class WarField;

// The canvas of the guild war, over its map. Both show what GuildWarDBManager knows, and follow it by
// themselves: whoever leads the player into the war loads the scene, and asks the server for the map.
//
//     if (const int32_t city = GuildWarSceneCanvasUI::Instance()->CityAt(pixel)) ...
//
// Other screens are made below its object and put in front of the labels with engine::PutInFront; dialogs
// that open later lie before them.
class GuildWarSceneCanvasUI : public tolvi::SingletonOnHierarchy<GuildWarSceneCanvasUI, BasicUIScreen> {
  public:
    static constexpr std::string_view scene = "ghz_scene_bigmap";
    static constexpr bool starts_hidden = false;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;
    void OnDestroy() override;

    // Called when the player comes, also when he comes back from his teams or from another server.
    void Open();
    // Shows the map with its labels, and nothing else.
    void OpenScene();
    void CloseScene();
    bool IsOpendSence() const;

    // The city, or its name, that is seen at a pixel of the screen; 0 where there is none.
    int32_t CityAt(engine::Vec2 pixel) const;
    void MoveTo(int32_t city_id) const;

    void ShowTip(const std::string& text) const;
    void ShowTipLabel(const std::string& text, float seconds) const;
    void ClearTips() const;
    void ShowConfrim(const std::string& desc, const Callback<void()>& cb_confirm, const std::string& title,
                     const Callback<void()>& cb_cancel = {}) const;
    void ShowHelp(const std::string& key) const;
    static void ShowItemTips(const ItemAnyInfo& info);
    // Shows a refusal of the server.
    void CommonErrorUI(const S2C_MessageVO& message) const;

    // What goes on in the war, in words. `phase` is a GuildWarPhaseType, `status` a GuildWarfarePhaseStatus.
    // Empty when nothing goes on.
    static std::string RefreshGuildWarState(int32_t phase, int32_t status);
    // Opens the war's main screen, if scripts have one.
    void DelayOpen();

    Widget<SceneObject> labels_gob;
    engine::Template<GuildWarSceneCityAttach> city_template;
    engine::Template<GuildWarScenePathAttachIcon> team_template;
    Widget<HelpTipUI> helpUI;
    Widget<MainConfirmUI> confirmUI;
    Widget<ErrorUI> tipUI;
    Widget<ReconnectUI> reconnectUI;
    Widget<MainTipUI> tipLabelUI;

  private:
    bool IsMapKnown() const;
    void Refresh();
    void FillCities();
    void UpdateTeamPath();

    engine::Ref<SceneObject> guildWarScene;  // the map, at the top of the scene
    engine::Ref<WarField> field_;
    bool was_known_ = false;
    RowPool<GuildWarSceneCityAttach> cityAttachArray;
    RowPool<GuildWarScenePathAttachIcon> selfPathIconArray;
};

}  // namespace game
