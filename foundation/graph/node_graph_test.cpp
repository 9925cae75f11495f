#include "foundation/graph/node_graph.h"

#include <gtest/gtest.h>

namespace Tovaru::Graph {
namespace {

using engine::The;

// What today's class declares; tests change it between saving and loading.
struct Declared {
  std::vector<PortRule> ports{{"in", "unit", PortType::Input},
                              {"list", "unit[]", PortType::Input},
                              {"out", "hero", PortType::Output}};
};

struct Step final : Node {
  std::vector<PortRule> DeclaredPorts() const override { return The<Declared>().ports; }
  int32_t MostInGraph() const override { return 3; }

  static void Fields(auto&, auto&) {}
};

struct NodeGraphTest : testing::Test {
  NodeGraphTest() {
    The<engine::TypeTable<Node>>().Add<Step>("Step");
    The<ValueTypes>().Declare("hero", {"unit"});
    a = graph.AddNode(std::make_unique<Step>());
    b = graph.AddNode(std::make_unique<Step>());
  }
  engine::Context context;
  NodeGraph graph;
  Node *a = nullptr, *b = nullptr;
};

TEST_F(NodeGraphTest, PortsFitByDirectionAndType) {
  using enum ConstraintType;
  NodePort &in = *a->GetPort("in"), &out = *b->GetPort("out");
  EXPECT_FALSE(in.CanConnectTo(*b->GetPort("in")));
  for (auto [constraint, fits] :
       {std::pair(None, true), {Inherited, true}, {Strict, false}, {InheritedInverse, false}}) {
    for (NodePort* strict : {&in, &out}) {
      strict->constraintType = constraint;
      EXPECT_EQ(out.CanConnectTo(in), fits) << int(constraint);
      strict->constraintType = None;
    }
  }
}

TEST_F(NodeGraphTest, WiresAreReplacedAndGoWithTheirNodes) {
  NodePort& in = *a->GetPort("in");
  in.connectionType = ConnectionType::Override;
  in.Connect(b->GetPort("out"));
  Node* copy = graph.CopyNode(*b);
  EXPECT_TRUE(copy->GetPort("out")->GetConnections().empty());
  EXPECT_TRUE(in.IsConnectedTo(*b->GetPort("out")));
  EXPECT_EQ(graph.CopyNode(*b), nullptr);  // there are enough
  in.Connect(copy->GetPort("out"));
  EXPECT_EQ(in.GetConnections(), std::vector{copy->GetPort("out")});
  EXPECT_TRUE(b->GetPort("out")->GetConnections().empty());
  graph.RemoveNode(*copy);
  EXPECT_TRUE(in.GetConnections().empty());
}

TEST_F(NodeGraphTest, ALoadedGraphGetsTodaysPortsAndKeepsTheWiresThatFit) {
  b->GetPort("out")->Connect(a->GetPort("in"));
  b->GetPort("out")->Connect(&a->AddDynamicPort("list"));
  const engine::Json saved = engine::Write(graph);
  auto& declared = The<Declared>().ports;
  declared[1].typeName = "hero[]";
  for (auto [constraint, wires] : {std::pair(ConstraintType::Inherited, 1u), {ConstraintType::Strict, 0u}}) {
    declared[0].constraintType = constraint;
    NodeGraph loaded;
    loaded.Load(saved);
    Node& node = *loaded.GetNodeById(a->id);
    EXPECT_EQ(node.GetPort("in")->GetConnections().size(), wires);
    EXPECT_EQ(node.GetPort("list 0")->typeName, "hero");
    EXPECT_EQ(node.GetPort("list 0")->GetConnections().size(), 1u);
  }
  declared.erase(declared.begin() + 1);
  EXPECT_THROW(NodeGraph().Load(saved), std::out_of_range);
}

TEST_F(NodeGraphTest, AGroupHoldsWhatLiesInItsFrameAndTitleBar) {
  auto& group = static_cast<NodeGroup&>(*graph.AddNode(std::make_unique<NodeGroup>()));
  a->position = {400, 430};
  b->position = {400, 431};
  EXPECT_EQ(group.GetNodes(), std::vector{a});
}

}  // namespace
}  // namespace Tovaru::Graph
