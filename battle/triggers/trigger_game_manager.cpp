/*
 * Keeps one graph of which source and target each pipeline runs between, and ends pipelines along
 * with their edges. A removed edge comes back through OnEdgeRemoved, which stops the pipeline at
 * its player, so Init must have bound that handler before edges go. Sources queued in remove_ppid
 * wait for FrameUpdate.
 */
#include "battle/triggers/trigger_game_manager.h"

#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/players/player_in_game_manager.h"

namespace game {

void TriggerGameManager::Init() {
    memoryGraphDB_.EdgeRemoved.Add(engine::Bind<&TriggerGameManager::OnEdgeRemoved>(this));
}

void TriggerGameManager::FrameUpdate() {
    // The id is popped before its removal runs, so ids queued meanwhile still go in this same
    // call.
    while (!remove_ppid.empty()) {
        const int32_t source = remove_ppid.front();
        remove_ppid.pop_front();
        RemoveSourceDB(source);
    }
}

void TriggerGameManager::Clear() {
    remove_ppid.clear();
    memoryGraphDB_.Clear();
}

void TriggerGameManager::RemoveSourceDB(int32_t point_id) {
    BuffManagerV2::Instance().RemoveBuff(point_id);
    memoryGraphDB_.RemovePoint(point_id);
}

void TriggerGameManager::AddDB(const TriggerPipelineEdge& pipeline) {
    AddSourceDB(pipeline.source);
    AddSourceDB(pipeline.target);
    memoryGraphDB_.AddEdge(std::make_shared<const TriggerPipelineEdge>(pipeline));
}

// The pipeline ends with its edge, and so do those that it has started.
void TriggerGameManager::OnEdgeRemoved(const std::shared_ptr<const TriggerPipelineEdge>& pipeline) {
    if (PlayerInGameVO* player = PlayerInGameManager::GetPlayer(pipeline->session_id)) {
        player->trigger_dispatch.RemoveRunTime(pipeline->SMID, pipeline->trigger_type);
    }
}

bool TriggerGameManager::TryGetMemoryStorage(int32_t session_id, int32_t trigger_smid, int32_t memory_id,
                                             engine::Fixed& value) {
    // Set first: without a player the call below is skipped, and value would keep the caller's old
    // number.
    value = 0;
    const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id);
    return player && player->trigger_dispatch.TryGetMemoryStorage(trigger_smid, memory_id, value);
}

}  // namespace game

INSTANCE(game::TriggerGameManager)
