#include "ui/battle/units/dialog_manager.h"

#include <algorithm>
#include <vector>

#include "app/text/text_of.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/loop/battle_setting_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "ui/battle/equipment/gve_hero_model_equip_ui.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/units/hero_mode_manager.h"
#include "ui/battle/units/speech_bubble.h"

namespace game {

using engine::Bind;

namespace {

// The own hero with this skin on the field; -1 when he isn't there.
int32_t FindOwnHero(int32_t skin_id) {
    const PlayerInGameVO* player =
        PlayerInGameManager::GetPlayer(BattleUserDBManager::Instance().current_session_id.Get());
    return player ? player->GetHeroSmidInBattle(skin_id) : -1;
}

// The speakers of a message, in its order.
std::vector<int32_t> FindSpeakers(const AllianceMessage& message) {
    std::vector<int32_t> speakers;
    for (const int32_t skin : message.hero_alliance) speakers.push_back(FindOwnHero(skin));
    return speakers;
}

}  // namespace

void DialogManager::Enter(const StageStart&, engine::SceneObject&) {
    have_met_.clear();  // and not after a gap, where they would greet each other again
    random_pause_ = static_cast<float>(random_.Range(RANDOM_MIN_TIME, RANDOM_MAX_TIME));
    Listen(EVENT_DEFINE::HERO_ALLIANCE_MESSAGE, Bind<&DialogManager::HeroAllianceMessage>(this));
}

void DialogManager::Clear() {
    lines_.clear();
    speaking_ = {};
    pause_ = 0;
}

void DialogManager::HeroAllianceMessage(int32_t id, int32_t talk) {
    // Nothing has to be cleared: who is on the field is looked up when somebody speaks at random.
    if (talk == static_cast<int32_t>(DIALOG_TYPE::CLEAR_HERO)) return;
    const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(id);
    const HeroConfigManager& config = HeroConfigManager::Instance();
    const HeroAllianceTree* tree = hero ? config.GetHeroAllianceById(hero->skin_id) : nullptr;
    if (!tree) return;
    for (const std::string& message_id : tree->message_list) {
        const AllianceMessage* message = config.GetAllianceMessage(message_id);
        if (!message || message->type != talk) continue;
        if (talk == static_cast<int32_t>(DIALOG_TYPE::PUT_HERO)) {
            AddMeeting(*message);
        } else if (talk == static_cast<int32_t>(DIALOG_TYPE::STAR_UP) ||
                   HeroUtils::HasSameHeroInBattle(hero->hero_original_id, message->args)) {
            Add(*message, id);
        }
    }
}

void DialogManager::Add(const AllianceMessage& message, int32_t hero) {
    for (const std::string& line : message.message_queue) lines_.push_back({hero, line});
}

void DialogManager::AddMeeting(const AllianceMessage& message) {
    const std::vector<int32_t> speakers = FindSpeakers(message);
    const auto has_met = [&](int32_t skin) { return have_met_.contains(skin); };
    if (std::find(speakers.begin(), speakers.end(), -1) != speakers.end() ||
        std::any_of(message.hero_alliance.begin(), message.hero_alliance.end(), has_met)) {
        return;
    }
    for (size_t i = 0; i < std::min(speakers.size(), message.message_queue.size()); ++i) {
        lines_.push_back({speakers[i], message.message_queue[i]});
    }
    have_met_.insert(message.hero_alliance.begin(), message.hero_alliance.end());
}

void DialogManager::AddAtRandom() {
    constexpr int32_t all = 0, any = 1;  // of its heroes have to be there
    std::vector<std::vector<DialogTips>> choices;
    for (const auto& [id, message] : HeroConfigManager::Instance().GetAllianceMessages()) {
        if (message.type != static_cast<int32_t>(DIALOG_TYPE::RANDOM)) continue;
        const std::vector<int32_t> speakers = FindSpeakers(message);
        std::vector<DialogTips> lines;
        for (size_t i = 0; i < std::min(speakers.size(), message.message_queue.size()); ++i) {
            if (speakers[i] != -1) lines.push_back({speakers[i], message.message_queue[i]});
        }
        const bool is_complete = lines.size() == speakers.size();
        if (!lines.empty() && (message.args == any || (message.args == all && is_complete))) {
            choices.push_back(std::move(lines));
        }
    }
    if (choices.empty()) return;
    const int32_t choice = random_.Range(0, static_cast<int32_t>(choices.size()));
    for (DialogTips& line : choices[static_cast<size_t>(choice)]) lines_.push_back(std::move(line));
}

void DialogManager::Follow(float seconds) {
    if (!BattleSettingManager::Instance().GetIsAllianceMessage()) {
        const bool was_talking = !lines_.empty() || speaking_.hero_smid != -1;
        lines_.clear();
        speaking_ = {};
        if (was_talking) EVENT_DEFINE::HIDE_HERO_ALLIANCE_MESSAGE.Raise();
        return;
    }
    random_pause_ -= seconds;
    if (random_pause_ <= 0) {
        random_pause_ = static_cast<float>(random_.Range(RANDOM_MIN_TIME, RANDOM_MAX_TIME));
        AddAtRandom();
    }
    pause_ -= seconds;
    if (pause_ > 0 || lines_.empty()) return;
    speaking_ = std::move(lines_.front());
    lines_.pop_front();
    seconds_spoken_ = 0;
    pause_ = ANIMATION_TIME;
    EVENT_DEFINE::SHOW_HERO_ALLIANCE_MESSAGE(speaking_.hero_smid).Raise(speaking_.content);
}

void DialogManager::Draw(const StageFrame& frame) {
    // What he wears, and would wear, is shown in the same place.
    const BattleHud* hud = BattleHud::Current();
    if (hud && hud->gveHeroModelEquipUI.Active() &&
        hud->gveHeroModelEquipUI->HeroSmid() == speaking_.hero_smid)
        speaking_ = {};
    const HeroModel* speaker = HeroModeManager::Instance().GetModel(speaking_.hero_smid);
    if (!speaker) return;
    seconds_spoken_ += frame.seconds;
    const std::optional<engine::Vec2> head = frame.ToScreen(speaker->Head() + engine::Vec3(0, 0.9f, 0));
    const std::string text = TextOf(speaking_.content);
    if (head && !DrawSpeech(frame, *head, text, seconds_spoken_)) speaking_ = {};
}

}  // namespace game

INSTANCE(game::DialogManager)
