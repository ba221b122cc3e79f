#include "battle/combat/buffs/buff_manager_v2.h"

#include <algorithm>

#include "base/lazy_state_machine_guid_utils.h"
#include "battle/combat/buffs/buff_timer_manager_v2.h"
#include "battle/combat/buffs/buff_totals.h"
#include "battle/combat/buffs/buff_v2_edge.h"
#include "battle/combat/buffs/buff_watch_manager_v2.h"
#include "battle/combat/buffs/burn_watch_manager_v2.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/unit_events.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_in_game_manager.h"
#include "engine/core/guard.h"
#include "engine/core/text.h"

namespace game {

using engine::Fixed;

namespace {

// For the pipeline that has added it. Its id is in the upper half of the buff's own, below the type of its
// trigger.
void TellPipeline(bool is_add, const BuffEdgeID& edge_id, int64_t buff_id) {
    const int64_t pipeline = buff_id >> 32 & 0xFFFFFF;
    if (pipeline == 0) return;
    EVENT_DEFINE::GAME_EVENT_BUFF_CHANGE(pipeline).Raise(is_add, edge_id, buff_id);
}

bool TotalsOf(const engine::PoolMap<TriggerBuffType, BuffTotal>& totals, BuffManagerV2::AllBuffs& out_dict) {
    out_dict.clear();
    for (const auto& [type, total] : totals) {
        if (Fixed value; total.Get(value)) out_dict[type] = value;
    }
    return !out_dict.empty();
}

}  // namespace

BuffManagerV2::BuffManagerV2()
    : buff_db_(std::make_unique<BuffDB>()),
      totals_(std::make_unique<BuffTotals>()),
      buff_timer_manager_(std::make_unique<BuffTimerManagerV2>()),
      buff_watch_manager_(std::make_unique<BuffWatchManagerV2>()),
      burn_watch_manager_(std::make_unique<BurnWatchManagerV2>()) {}
BuffManagerV2::~BuffManagerV2() = default;

// Handlers that players have registered by now stay.
void BuffManagerV2::Init(const std::vector<int32_t>& filter_buff) {
    filter_buff_set_ = {filter_buff.begin(), filter_buff.end()};
    buff_db_->EdgeRemoved.Add(engine::Bind<&BuffManagerV2::RemovedEege>(this));
    init_finish_ = true;
}

void BuffManagerV2::Clear() {
    init_finish_ = false;
    filter_buff_set_.clear();
    {
        const std::lock_guard lock(registering_);
        buff_action_.clear();
    }
    burn_watch_manager_->Clear();
    buff_timer_manager_->Clear();
    buff_watch_manager_->Clear();
    buff_db_->Clear();
    totals_->Clear();
    commonds_.clear();
    ended_pipelines_.clear();
}

void BuffManagerV2::FrameUpdate() {
    if (!init_finish_) return;
    // What one brings about comes behind all others.
    for (size_t i = 0; i < commonds_.size(); ++i) {
        const Commond commond = commonds_[i];
        engine::Guard("buff", [&] { std::visit([&](const auto& values) { Do(values); }, commond); });
    }
    commonds_.clear();
    ended_pipelines_.clear();
    buff_timer_manager_->FrameUpdate();
    burn_watch_manager_->FrameUpdate();
}

void BuffManagerV2::AddTo(StateDigest& digest) const {
    digest.Add(commonds_.size());
    totals_->AddTo(digest);
    buff_timer_manager_->AddTo(digest);
    buff_watch_manager_->AddTo(digest);
    burn_watch_manager_->AddTo(digest);
}

void BuffManagerV2::Queue(const Commond& commond) {
    if (init_finish_) commonds_.push_back(commond);
}

void BuffManagerV2::AddBuff(const AddBuffVO& buff) {
    if (!IsBanned(buff.type)) Queue(buff);
}
void BuffManagerV2::AddRangeBuff(const AddRangeBuffVO& buff) {
    if (!IsBanned(buff.buff_type)) Queue(buff);
}
void BuffManagerV2::AddBurnBuff(const AddBurnBuffVO& buff) {
    if (!IsBanned(TriggerBuffType::burn)) Queue(buff);
}
void BuffManagerV2::RemoveBuff(int32_t point_id) {
    Queue(RemovePointVO{point_id});
}
void BuffManagerV2::RemoveBuff(int32_t source_smid, int32_t target_smid) {
    Queue(SourceTargetBuffVO{source_smid, target_smid});
}
void BuffManagerV2::RemoveBuffByEdgeID(const BuffEdgeID& edge_id, int64_t buff_id) {
    Queue(RemoveBuffByEdgeIDVO{edge_id, buff_id});
}
void BuffManagerV2::RemoveWaiting(int32_t ppline_id) {
    if (!commonds_.empty()) ended_pipelines_.insert(ppline_id);
}

// Every buff draws an id, also one that joins others. Handlers hear of it when the totals are right.
void BuffManagerV2::Do(const AddBuffVO& buff) {
    const int32_t smid =
        tolvi::LazyStateMachineGuidUtils::GetGUID(tolvi::GUID_TYPE_DEFINE::GUID_TYPE_BUFF_MANAGER);
    const int64_t buff_id = int64_t{buff.ppline_id} << 32 | static_cast<uint32_t>(smid);
    const BuffEdgeID edge_id = GetEdgeID(buff.source, buff.target, buff.type, buff.override_id);
    if (ended_pipelines_.contains(buff.ppline_id)) RemoveBuffByEdgeID(edge_id, buff_id);
    if (buff.duration > 0) {
        buff_timer_manager_->AddTimer(edge_id, buff_id,
                                      int64_t{TimeUtils::GetCurrentTimeIndex()} + buff.duration);
    }
    if (const auto present = buff_db_->TryGetEdge(edge_id)) {
        present->AddMerge(buff_id, buff.BuffValue);
        totals_->Update(*present);
        TellPipeline(true, edge_id, buff_id);
        return;
    }
    const auto edge = engine::MakePooled<BuffV2Edge>(edge_id, buff);
    edge->AddMerge(buff_id, buff.BuffValue);
    buff_db_->AddPoint(buff.source);
    buff_db_->AddPoint(buff.target);
    buff_db_->AddEdge(edge);
    totals_->Add(edge);
    TellPipeline(true, edge_id, buff_id);
    TellHandlers(*edge, false);
}

void BuffManagerV2::Do(const AddRangeBuffVO& buff) {
    if (buff.is_watch) return buff_watch_manager_->AddRangeBuff(buff);
    const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(buff.player_session_id);
    if (!player) return;
    for (const int32_t smid : player->heroInBattleSMID.GetReadOnlyArray()) {
        const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        if (!hero) continue;
        if (buff.range == -1 || buff.IsInRange(hero->hero_2dpos())) {
            AddBuff(buff.BuffFor(buff.source_id, smid));
        }
    }
}

// Fire shows as a buff, and hurts by itself.
void BuffManagerV2::Do(const AddBurnBuffVO& burn) {
    AddBuff({.source = burn.source_id,
             .target = burn.target_smid,
             .ppline_id = burn.ppline_id,
             .type = TriggerBuffType::burn,
             .BuffValue = burn.damage,
             .duration = burn.duration});
    burn_watch_manager_->AddBurnBuff(burn);
}

void BuffManagerV2::Do(const RemovePointVO& commond) {
    buff_db_->RemovePoint(commond.point_id);
    buff_watch_manager_->RemoveRangeBuff(commond.point_id);
}

void BuffManagerV2::Do(const SourceTargetBuffVO& commond) {
    buff_db_->RemoveEeges(commond.source_smid, commond.target_smid);
}

void BuffManagerV2::Do(const RemoveBuffByEdgeIDVO& commond) {
    const auto edge = buff_db_->TryGetEdge(commond.edge_id);
    if (!edge || !edge->RemoveMerge(commond.buff_id)) return;
    if (edge->IsEmpty()) {
        buff_db_->RemoveEdge(commond.edge_id);
    } else {
        totals_->Update(*edge);
    }
    TellPipeline(false, commond.edge_id, commond.buff_id);
}

void BuffManagerV2::RemovedEege(const std::shared_ptr<BuffV2Edge>& edge) {
    totals_->Remove(*edge);
    TellHandlers(*edge, true);
}

void BuffManagerV2::TellHandlers(const BuffV2Edge& edge, bool removed) const {
    engine::PoolVector<BuffEvent> handlers;
    {
        const std::lock_guard lock(registering_);
        const auto found = buff_action_.find(edge.type);
        if (found == buff_action_.end()) return;
        handlers = found->second;
    }
    for (const BuffEvent& handler : handlers) {
        engine::Guard("buff handler", [&] { handler(edge.source, edge.target, edge.BuffValue(), removed); });
    }
}

bool BuffManagerV2::GetBuffValue(int32_t point_id, TriggerBuffType type, Fixed& value) const {
    return totals_->TryGetValue(point_id, type, value);
}

bool BuffManagerV2::GetAllBuff(int32_t point_id, AllBuffs& out_dict) const {
    BuffDB::Edges edges;
    buff_db_->TryGetEege(point_id, edges);
    engine::PoolMap<TriggerBuffType, BuffTotal> totals;
    for (const auto& edge : edges) {
        if (edge->target == point_id) totals[edge->type].Add(*edge);
    }
    return TotalsOf(totals, out_dict);
}

bool BuffManagerV2::GetAllBuff(int32_t source_id, int32_t target_id, AllBuffs& out_dict) const {
    BuffDB::Edges edges;
    buff_db_->TryGetEeges(source_id, target_id, edges);
    engine::PoolMap<TriggerBuffType, BuffTotal> totals;
    for (const auto& edge : edges) totals[edge->type].Add(*edge);
    return TotalsOf(totals, out_dict);
}

void BuffManagerV2::RegisterBuffEvent(TriggerBuffType type, const BuffEvent& handler) {
    const std::lock_guard lock(registering_);
    engine::PoolVector<BuffEvent>& handlers = buff_action_[type];
    handlers.insert(handlers.begin(), handler);
}

void BuffManagerV2::UnRegisterBuffEvent(TriggerBuffType type, const BuffEvent& handler) {
    const std::lock_guard lock(registering_);
    const auto found = buff_action_.find(type);
    if (found == buff_action_.end()) return;
    engine::PoolVector<BuffEvent>& handlers = found->second;
    const auto latest = std::find(handlers.begin(), handlers.end(), handler);
    if (latest != handlers.end()) handlers.erase(latest);
}

}  // namespace game

INSTANCE(game::BuffManagerV2)
