#include "battle/combat/buffs/memory_graph_db.h"

#include <atomic>
#include <gtest/gtest.h>
#include <string>
#include <thread>

namespace game {
namespace {

struct Link {
    std::string SMID;
    int32_t source = 0;
    int32_t target = 0;
};
using Graph = MemoryGraphDB<Link>;

void AddLink(Graph& graph, const char* id, int32_t source, int32_t target) {
    graph.AddPoint(source);
    graph.AddPoint(target);
    graph.AddEdge(std::make_shared<Link>(Link{id, source, target}));
}

std::string Names(const Graph::Edges& edges) {
    std::string names;
    for (const auto& edge : edges) names += edge->SMID + " ";
    return names;
}
std::string At(const Graph& graph, int32_t point) {
    Graph::Edges edges;
    return graph.TryGetEege(point, edges) ? Names(edges) : "no such point";
}
std::string Between(const Graph& graph, int32_t source, int32_t target) {
    Graph::Edges edges;
    return graph.TryGetEeges(source, target, edges) ? Names(edges) : "none";
}

TEST(MemoryGraphDB, FindsEdgesByPointAndByPair) {
    Graph graph;
    AddLink(graph, "ab", 1, -2);
    AddLink(graph, "aa", 1, 1);
    AddLink(graph, "ba", -2, 1);
    AddLink(graph, "ac", 1, 3);

    EXPECT_EQ(At(graph, 1), "ab aa ba ac ");
    EXPECT_EQ(At(graph, -2), "ab ba ");
    EXPECT_EQ(Between(graph, -2, 1), "ab ba ");
    EXPECT_EQ(Between(graph, 1, 1), "aa ");
    EXPECT_EQ(Between(graph, -2, 3), "none");
    EXPECT_EQ(At(graph, 4), "no such point");

    EXPECT_FALSE(graph.AddPoint(1));
    EXPECT_EQ(graph.PointCount(), 3);
    graph.AddEdge(std::make_shared<Link>(Link{"lost", 1, 99}));
    EXPECT_FALSE(graph.ContainsEdge("lost"));
    AddLink(graph, "ab", 3, 3);  // a second one of the same name
    EXPECT_EQ(graph.TryGetEdge("ab")->source, 1);
    EXPECT_EQ(At(graph, 3), "ac ");
}

TEST(MemoryGraphDB, EdgesGoWithTheirPoint) {
    Graph graph;
    std::string events;
    graph.EdgeRemoved.Add([&](const Graph::Edge& edge) {
        // All have gone before the first is told of, and a handler may change the graph.
        EXPECT_EQ(At(graph, 1), "");
        events += edge->SMID + " ";
        if (edge->SMID == "ab") graph.RemoveEdge("bc");
    });
    graph.PointRemoved.Add([&](int32_t point) { events += std::to_string(point) + " "; });
    AddLink(graph, "ab", 1, 2);
    AddLink(graph, "bc", 2, 3);
    AddLink(graph, "aa", 1, 1);
    AddLink(graph, "ca", 3, 1);

    EXPECT_TRUE(graph.RemovePoint(1));
    EXPECT_EQ(events, "ab bc aa ca 1 ");
    EXPECT_EQ(At(graph, 2) + At(graph, 3), "");
    EXPECT_FALSE(graph.RemovePoint(1));
    EXPECT_FALSE(graph.RemoveEdge("ab"));
    EXPECT_EQ(events, "ab bc aa ca 1 ");

    AddLink(graph, "bc", 2, 3);
    AddLink(graph, "cb", 3, 2);
    AddLink(graph, "cc", 3, 3);
    graph.Clear();
    EXPECT_TRUE(graph.IsPointEmpty());
    AddLink(graph, "bc", 2, 3);
    AddLink(graph, "cb", 3, 2);
    AddLink(graph, "cc", 3, 3);
    EXPECT_TRUE(graph.RemoveEeges(3, 2));
    EXPECT_FALSE(graph.RemoveEeges(3, 2));
    EXPECT_EQ(At(graph, 3), "cc ");
    EXPECT_EQ(events, "ab bc aa ca 1 ") << "handlers went with the battle";
}

TEST(MemoryGraphDBThreads, AnswersWhileItChanges) {
    Graph graph;
    std::atomic<bool> done = false;
    std::thread reader([&] {
        while (!done) {
            Graph::Edges edges;
            graph.TryGetEege(1, edges);
            for (const auto& edge : edges) EXPECT_EQ(edge->source, 1);
            graph.TryGetEeges(1, 2, edges);
            graph.TryGetEdge("ab");
        }
    });
    for (int i = 0; i < 2000; ++i) {
        AddLink(graph, "ab", 1, 2);
        AddLink(graph, "aa", 1, 1);
        graph.RemovePoint(1);
    }
    done = true;
    reader.join();
}

}  // namespace
}  // namespace game
