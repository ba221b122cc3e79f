#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/ordered_set.h"
#include "base/storage/manifest_data.h"
#include "config/managers/lookup.h"

// Tutorials, guides and story dialogues are tables of one kind: steps, each with ids of commands to run, ids
// of conditions to wait for, and what finishes it. The id of a command is the command's word and more, like
// "tips_3"; the word also names the table with what the command needs to know.
namespace game {

// The keys of the buttons that finish some steps.
class StepButtons {
  public:
    bool Has(std::string_view key) const { return keys_.Has(key); }
    void Clear() { keys_.Clear(); }
    // Adds what this step, or this one of its finishes, waits for, if that is a button.
    template <class Finish>
    void AddClicked(const Finish& finish) {
        if (finish.finish_type == "click_button" || finish.finish_type == "click_button_false") Add(finish);
        AddTouched(finish);
    }
    // Guides and dialogues know no clicks.
    template <class Finish>
    void AddTouched(const Finish& finish) {
        if (finish.finish_type == "touch_button") Add(finish);
    }

  private:
    template <class Finish>
    void Add(const Finish& finish) {
        if (!finish.finish_value.empty()) keys_.Add(finish.finish_value[0]);
    }

    tolvi::OrderedSet<std::string> keys_;
};

// The word of a command's id; nothing for a command that is only a word, like "pause".
std::optional<std::string_view> CommandWord(std::string_view id);

// What the managers of these tables have in common. Each has the getters of the commands that its table
// knows; the others do not compile. All take the whole id, and answer null when there is no such command.
template <class Manager, class Config, class Index = tolvi::NoIndex>
class StepTables : public tolvi::ManifestData<Manager, Config, Index> {
  public:
    static std::optional<std::string_view> GetCommondTypeByID(std::string_view id) { return CommandWord(id); }
    const auto& GetCondition() const { return Data().condition; }

    const auto* GetAddSceneDataByID(std::string_view id) const { return Data().addscene.Find(id); }
    const auto* GetAddTaskHeroDataByID(std::string_view id) const { return Data().addtaskhero.Find(id); }
    const auto* GetArrowMoveDataByID(std::string_view id) const { return Data().arrowmove.Find(id); }
    const auto* GetBattleTipsDataByID(std::string_view id) const { return Data().battletips.Find(id); }
    const auto* GetCameraCanMoveDataByID(std::string_view id) const { return Data().cameracanmove.Find(id); }
    const auto* GetCameraMoveDataByID(std::string_view id) const { return Data().cameramove.Find(id); }
    const auto* GetCameraRotateDataByID(std::string_view id) const { return Data().camerarotate.Find(id); }
    const auto* GetClearGroupDataByID(std::string_view id) const { return Data().cleargroup.Find(id); }
    const auto* GetClearStepDataByID(std::string_view id) const { return Data().clearstep.Find(id); }
    const auto* GetCreatRoomDataByID(std::string_view id) const { return Data().creatroom.Find(id); }
    const auto* GetDeleteHeroFromBattleDataByID(std::string_view id) const {
        return Data().deleteherofrombattle.Find(id);
    }
    const auto* GetDialogueDataByID(std::string_view id) const { return Data().dialogue.Find(id); }
    const auto* GetEmotionIconDataByID(std::string_view id) const { return Data().emotionicon.Find(id); }
    const auto* GetGoBattleTutorialDataByID(std::string_view id) const {
        return Data().gobattletutorial.Find(id);
    }
    const auto* GetGobActiveDataByID(std::string_view id) const { return Data().gobactive.Find(id); }
    const auto* GetHeadChatDataByID(std::string_view id) const { return Data().headchat.Find(id); }
    const auto* GetHighLightDataByID(std::string_view id) const { return Data().highlight.Find(id); }
    const auto* GetInitDataByID(std::string_view id) const { return Data().init.Find(id); }
    const auto* GetIsShowLimitTipsDataByID(std::string_view id) const {
        return Data().isshowlimittips.Find(id);
    }
    const auto* GetIsTouchDataByID(std::string_view id) const { return Data().istouch.Find(id); }
    const auto* GetJumpTipsDataByID(std::string_view id) const { return Data().jumptips.Find(id); }
    const auto* GetKillAllEnemyDataByID(std::string_view id) const { return Data().killallenemy.Find(id); }
    const auto* GetLeftButtonDataByID(std::string_view id) const { return Data().leftbutton.Find(id); }
    const auto* GetLoadEquipmentDataByID(std::string_view id) const { return Data().loadequipment.Find(id); }
    const auto* GetMakeEnemyDataByID(std::string_view id) const { return Data().makeenemy.Find(id); }
    const auto* GetMakeEnemyEquipDataByID(std::string_view id) const {
        return Data().makeenemyequip.Find(id);
    }
    const auto* GetMakeHeroDataByID(std::string_view id) const { return Data().makehero.Find(id); }
    const auto* GetMakeHykesDataByID(std::string_view id) const { return Data().makehykes.Find(id); }
    const auto* GetMakeNeedHeroDataByID(std::string_view id) const { return Data().makeneedhero.Find(id); }
    const auto* GetMakeShareEquipDataByID(std::string_view id) const {
        return Data().makeshareequip.Find(id);
    }
    const auto* GetMakeShareHeroDataByID(std::string_view id) const { return Data().makesharehero.Find(id); }
    const auto* GetMakeShopDataByID(std::string_view id) const { return Data().makeshop.Find(id); }
    const auto* GetMaskDataByID(std::string_view id) const { return Data().mask.Find(id); }
    const auto* GetNoticDataByID(std::string_view id) const { return Data().notic.Find(id); }
    const auto* GetOpenControlDataByID(std::string_view id) const { return Data().opencontrol.Find(id); }
    const auto* GetPlayAnimationDataByID(std::string_view id) const { return Data().playanimation.Find(id); }
    const auto* GetPlaySoundDataByID(std::string_view id) const { return Data().playsound.Find(id); }
    const auto* GetReceiveShareDataByID(std::string_view id) const { return Data().receiveshare.Find(id); }
    const auto* GetSetCameraDistanceDataByID(std::string_view id) const {
        return Data().cameradistance.Find(id);
    }
    const auto* GetSetEnemyShadowDataByID(std::string_view id) const { return Data().enemyshadow.Find(id); }
    const auto* GetSetHeroShopDataByID(std::string_view id) const { return Data().setheroshop.Find(id); }
    const auto* GetSetPlayerPosDataByID(std::string_view id) const { return Data().setplayerpos.Find(id); }
    const auto* GetSetTaskDataByID(std::string_view id) const { return Data().settask.Find(id); }
    const auto* GetSetWaveDataByID(std::string_view id) const { return Data().setwave.Find(id); }
    const auto* GetShowArrowDataByID(std::string_view id) const { return Data().showarrow.Find(id); }
    const auto* GetShowBorderDataByID(std::string_view id) const { return Data().showborder.Find(id); }
    const auto* GetShowEffectDataByID(std::string_view id) const { return Data().showeffect.Find(id); }
    const auto* GetShowImageDataByID(std::string_view id) const { return Data().showimage.Find(id); }
    const auto* GetTipsDataByID(std::string_view id) const { return Data().tips.Find(id); }
    const auto* GetUIMoveUpDataByID(std::string_view id) const { return Data().uimoveup.Find(id); }

  protected:
    using tolvi::ManifestData<Manager, Config, Index>::Data;
};

}  // namespace game
