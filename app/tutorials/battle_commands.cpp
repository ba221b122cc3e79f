#include "app/tutorials/battle_commands.h"

#include <vector>

#include "app/tutorials/step_words.h"
#include "app/tutorials/tutorial_events.h"
#include "app/tutorials/tutorial_gates.h"
#include "battle/combat/effect_events.h"
#include "battle/tutorials/battle_tutorial_manager.h"
#include "config/managers/steps/tutorial_config_managers.h"
#include "config/records/tutorial.h"
#include "engine/core/log.h"
#include "ui/battle/field/battle_field.h"

namespace game {

namespace {

// A place or an angle is whole, or it isn't meant.
std::vector<float> WholeOrNone(const std::vector<float>& numbers) {
    return numbers.size() < 3 ? std::vector<float>() : numbers;
}

void MoveEye(const CameraMoveVO& row) {
    EVENT_DEFINE::TUTORIAL_CAMERA_MOVE.Raise(row.target_pos, row.move_time);
}
void TurnEye(const CameraRotateVO& row) {
    EVENT_DEFINE::TUTORIAL_CAMERA_ROTATE.Raise(WholeOrNone(row.target_pos),
                                               WholeOrNone(row.target_euler_angles), row.move_time);
}
void FreeEye(const CameraCanMoveVO& row) {
    EVENT_DEFINE::TUTORIAL_SET_CAMERA_CAN_MOVE.Raise(row.can_move == 1);
}
void SetDistance(const SetCameraDistanceVO& row) {
    EVENT_DEFINE::TUTORIAL_SET_CAMERADISTANCE.Queue(row.distance);
}
void ShowEffect(const ShowEffectVO& row) {
    if (row.target_pos.size() < 3) return;
    const BattleField& field = BattleField::Instance();
    const engine::Vec3 place = {row.target_pos[0], row.target_pos[1], row.target_pos[2]};
    EVENT_DEFINE::TUTORIAL_SHOW_EFFECT.Queue(field.ToBattle(field.ToWorld(place)), row.effect_id,
                                             row.loop != 0);
}

void TurnLeftPage(const LeftButtonSetVO& row) {
    EVENT_DEFINE::TUTORIAL_SETLEFTBUTTON.Raise(row.function);
}
void ShowPart(const GobActiveVO& row) {
    EVENT_DEFINE::TUTORIAL_SET_GOB_ACTIVE.Raise(row.ui_path, row.type != 0);
}
void LetTouch(const IsTouchVO& row) {
    EVENT_DEFINE::TUTORIAL_SET_IS_CAN_TOUCH.Raise(row.ui_path, row.type == 0);
}

void SetWave(const SetWaveVO& row) {
    EVENT_DEFINE::TUTORIAL_SET_WAVE.Raise(row.wave);
}
void ChooseLoot(const MakeEnemyEquipVO& row) {
    BattleTutorialManager::Instance().enemy_equip.Set(row.equip_id);
}
void LetShadows(const SetEnemyShadowVO& row) {
    BattleTutorialManager::Instance().isCanAddShadow = row.is_open != 0;
}

void SetControl(const OpenControlVO& row) {
    TutorialGates::Instance().SetControl(row.value != 0);
    BattleTutorialManager::Instance().isCanRefreshShop = row.value != 0;
}
void LetWarn(const IsShowLimitTipsVO& row) {
    TutorialGates::Instance().isShow_LimitTips = row.is_show != 0;
}

// Others are told by their ids, and look at their rows themselves.
template <const tolvi::Event<std::string>& asked>
void Ask(const std::string& id) {
    asked.Raise(id);
}
void ShowWay(const std::string&) {
    EVENT_DEFINE::SINGLE_PROLOGUE_ENMEY_PATH_EFFECT.Queue(1);
}
void HideRange(const std::string&) {
    EVENT_DEFINE::TUTORIAL_CLOSE_ATTACK_RANGE.Raise();
}

struct Row {
    std::string_view word;
    void (*act)(const std::string& id);
    CommandFate fate = CommandFate::Done;
};

template <class Tables>
struct CommandsOf {
    template <auto find, auto act>
    static void Do(const std::string& id) {
        if (const auto* row = (Tables::Instance().*find)(id)) return act(*row);
        engine::LogError("a battle's tutorial has no command ", id);
    }

    static constexpr Row rows[] = {
        {"makeenemy", Ask<EVENT_DEFINE::TUTORIAL_MAKE_ENEMY>},
        {"makehero", Ask<EVENT_DEFINE::TUTORIAL_MAKE_HERO>},
        {"makeshop", Ask<EVENT_DEFINE::TUTORIAL_MAKE_SHOP>, CommandFate::Seen},
        {"killallenemy", Ask<EVENT_DEFINE::TUTORIAL_KILL_ALL_ENEMY>},
        {"loadequipment", Ask<EVENT_DEFINE::TUTORIAL_LOAD_EQUIPMENT>},
        {"deleteherofrombattle", Ask<EVENT_DEFINE::TUTORIAL_DELETE_HERO_FROM_BATTLE>},
        {"makesharehero", Ask<EVENT_DEFINE::TUTORIAL_MAKE_SHARE_HERO>},
        {"makeshareequip", Ask<EVENT_DEFINE::TUTORIAL_MAKE_SHARE_EQUIP>},
        {"makeneedhero", Ask<EVENT_DEFINE::TUTORIAL_MAKE_NEED_HERO>},
        {"receiveshare", Ask<EVENT_DEFINE::TUTORIAL_RECEIVE_SHARE>},
        {"setplayerpos", Ask<EVENT_DEFINE::TUTORIAL_SET_PLAYER_POS>},
        {"populationup", Ask<EVENT_DEFINE::TUTORIAL_POPULATION_UP>},
        {"emotionicon", Ask<EVENT_DEFINE::TUTORIAL_EMOTION_ICON>},
        {"playsound", Ask<EVENT_DEFINE::TUTORIAL_PLAYSOUND>},
        {"cameramove", Do<&Tables::GetCameraMoveDataByID, MoveEye>, CommandFate::Seen},
        {"camerarotate", Do<&Tables::GetCameraRotateDataByID, TurnEye>},
        {"cameracanmove", Do<&Tables::GetCameraCanMoveDataByID, FreeEye>},
        {"cameradistance", Do<&Tables::GetSetCameraDistanceDataByID, SetDistance>},
        {"showeffect", Do<&Tables::GetShowEffectDataByID, ShowEffect>},
        {"showpatheffect", ShowWay, CommandFate::AlsoDrawn},
        {"closeattackrangeeffect", HideRange},
        {"leftbutton", Do<&Tables::GetLeftButtonDataByID, TurnLeftPage>},
        {"gobactive", Do<&Tables::GetGobActiveDataByID, ShowPart>},
        {"istouch", Do<&Tables::GetIsTouchDataByID, LetTouch>},
        {"setwave", Do<&Tables::GetSetWaveDataByID, SetWave>},
        {"makeenemyequip", Do<&Tables::GetMakeEnemyEquipDataByID, ChooseLoot>},
        {"enemyshadow", Do<&Tables::GetSetEnemyShadowDataByID, LetShadows>},
        {"opencontrol", Do<&Tables::GetOpenControlDataByID, SetControl>},
        {"isshowlimittips", Do<&Tables::GetIsShowLimitTipsDataByID, LetWarn>},
    };
};

template <class Tables>
CommandFate Run(const std::string& id) {
    const Row* row = FindWord(CommandsOf<Tables>::rows, CommandWord(id).value_or(""));
    if (!row) return CommandFate::Unknown;
    row->act(id);
    return row->fate;
}

}  // namespace

CommandFate RunBattleCommand(const std::string& id, bool is_prologue) {
    return is_prologue ? Run<TutorialBattleConfigManager>(id) : Run<TutorialBaseConfigManager>(id);
}

}  // namespace game
