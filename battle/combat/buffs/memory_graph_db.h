#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <shared_mutex>
#include <utility>

#include "engine/core/pool.h"
#include "engine/core/signal.h"

namespace game {

// Who affects whom: points, and edges that lead from one to another. Finding the edges of a point or of a
// pair costs as much as there are of them, however large the graph is, and they come in the order they were
// added.
//
// An edge is any record with an `SMID`, unique in the graph, a `source` and a `target`; none of these may
// change while it is stored. One thread changes the graph, others may ask. Events come after the change, on
// the thread that made it, and when several edges go, all are gone before the first event: a handler may call
// the graph.
template <class TEdge, class TSMID = decltype(TEdge::SMID), class Hash = std::hash<TSMID>>
class MemoryGraphDB {
  public:
    using Edge = std::shared_ptr<TEdge>;
    using Edges = engine::PoolVector<Edge>;

    engine::Signal<int32_t> PointAdded;
    engine::Signal<int32_t> PointRemoved;
    engine::Signal<const Edge&> EdgeAdded;
    engine::Signal<const Edge&> EdgeRemoved;

    // False when it is there already.
    bool AddPoint(int32_t point) {
        {
            const std::unique_lock lock(mutex_);
            if (!points_.try_emplace(point).second) return false;
        }
        PointAdded.Raise(point);
        return true;
    }
    // With all its edges. The other ends stay.
    bool RemovePoint(int32_t point) {
        RemoveAdjacentEdges(point);
        Edges late;  // added by a handler
        {
            const std::unique_lock lock(mutex_);
            const auto found = points_.find(point);
            if (found == points_.end()) return false;
            late = found->second;
            for (const Edge& edge : late) TakeOut(*edge);
            points_.erase(point);
        }
        for (const Edge& edge : late) EdgeRemoved.Raise(edge);
        PointRemoved.Raise(point);
        return true;
    }
    bool ContainsPoint(int32_t point) const {
        const std::shared_lock lock(mutex_);
        return points_.contains(point);
    }
    bool IsPointEmpty() const { return PointCount() == 0; }
    int32_t PointCount() const {
        const std::shared_lock lock(mutex_);
        return static_cast<int32_t>(points_.size());
    }

    // Does nothing unless both ends are there and the SMID is new.
    void AddEdge(const Edge& edge) {
        {
            const std::unique_lock lock(mutex_);
            const auto source = points_.find(edge->source);
            const auto target = points_.find(edge->target);
            if (source == points_.end() || target == points_.end()) return;
            if (!edges_.try_emplace(edge->SMID, edge).second) return;
            source->second.push_back(edge);
            if (target != source) target->second.push_back(edge);
            pairs_[PairKey(edge->source, edge->target)].push_back(edge);
        }
        EdgeAdded.Raise(edge);
    }
    bool RemoveEdge(const TSMID& edge_id) {
        Edge edge;
        {
            const std::unique_lock lock(mutex_);
            const auto found = edges_.find(edge_id);
            if (found == edges_.end()) return false;
            edge = found->second;
            TakeOut(*edge);
        }
        EdgeRemoved.Raise(edge);
        return true;
    }
    bool RemoveEdge(const Edge& edge) { return RemoveEdge(edge->SMID); }
    // Between the two points, in both directions. False when there are none.
    bool RemoveEeges(int32_t source, int32_t target) {
        Edges removed;
        {
            const std::unique_lock lock(mutex_);
            const auto found = pairs_.find(PairKey(source, target));
            if (found == pairs_.end()) return false;
            removed = found->second;
            for (const Edge& edge : removed) TakeOut(*edge);
        }
        for (const Edge& edge : removed) EdgeRemoved.Raise(edge);
        return true;
    }
    // The point stays.
    void RemoveAdjacentEdges(int32_t point) {
        Edges removed;
        {
            const std::unique_lock lock(mutex_);
            const auto found = points_.find(point);
            if (found == points_.end()) return;
            removed = found->second;
            for (const Edge& edge : removed) TakeOut(*edge);
        }
        for (const Edge& edge : removed) EdgeRemoved.Raise(edge);
    }

    // Null when there is none.
    Edge TryGetEdge(const TSMID& edge_id) const {
        const std::shared_lock lock(mutex_);
        const auto found = edges_.find(edge_id);
        return found == edges_.end() ? nullptr : found->second;
    }
    // All that leave or enter the point. False when there is no such point.
    bool TryGetEege(int32_t point, Edges& eeges) const { return CopyList(points_, point, eeges); }
    // Between the two points, in both directions. False when there are none.
    bool TryGetEeges(int32_t source, int32_t target, Edges& eeges) const {
        return CopyList(pairs_, PairKey(source, target), eeges);
    }
    bool ContainsEdge(const TSMID& edge_id) const {
        const std::shared_lock lock(mutex_);
        return edges_.contains(edge_id);
    }
    bool ContainsEdge(const Edge& edge) const { return ContainsEdge(edge->SMID); }
    bool ContainsEdge(int32_t source, int32_t target) const {
        const std::shared_lock lock(mutex_);
        return pairs_.contains(PairKey(source, target));
    }

    // Handlers go too, and hear nothing of it.
    void Clear() {
        {
            const std::unique_lock lock(mutex_);
            points_.clear();
            pairs_.clear();
            edges_.clear();
        }
        PointAdded.Clear();
        PointRemoved.Clear();
        EdgeAdded.Clear();
        EdgeRemoved.Clear();
    }

  private:
    // The same for both directions.
    static uint64_t PairKey(int32_t a, int32_t b) {
        return uint64_t{static_cast<uint32_t>(std::max(a, b))} << 32 | static_cast<uint32_t>(std::min(a, b));
    }

    template <class Lists, class Key>
    bool CopyList(const Lists& lists, const Key& key, Edges& eeges) const {
        const std::shared_lock lock(mutex_);
        const auto found = lists.find(key);
        if (found == lists.end()) {
            eeges.clear();
            return false;
        }
        eeges = found->second;
        return true;
    }

    static void Erase(Edges& edges, const TEdge& edge) {
        edges.erase(std::find_if(edges.begin(), edges.end(),
                                 [&](const Edge& present) { return present.get() == &edge; }));
    }
    // Of a stored edge, which the caller keeps alive.
    void TakeOut(const TEdge& edge) {
        Erase(points_.at(edge.source), edge);
        if (edge.target != edge.source) Erase(points_.at(edge.target), edge);
        const auto pair = pairs_.find(PairKey(edge.source, edge.target));
        Erase(pair->second, edge);
        if (pair->second.empty()) pairs_.erase(pair);
        edges_.erase(edge.SMID);
    }

    mutable std::shared_mutex mutex_;
    engine::PoolHashMap<int32_t, Edges> points_;
    engine::PoolHashMap<uint64_t, Edges> pairs_;  // none is empty
    engine::PoolHashMap<TSMID, Edge, Hash> edges_;
};

}  // namespace game
