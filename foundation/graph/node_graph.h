#pragma once
#include <any>

#include "engine/core/ref.h"
#include "foundation/base/entity.h"

// Graphs made as data: nodes with named ports, and wires between the ports. A kind of node lists its ports:
//
//   class Sum final : public Node {
//     std::vector<PortRule> DeclaredPorts() const override {
//       return {{"terms", "number[]", PortType::Input}, {"result", "number", PortType::Output}};
//     }
//   };
//   The<TypeTable<Node>>().Add<Sum>("Sum");

namespace Tovaru::Graph {

enum class PortType : int32_t { Input, Output };
enum class ConnectionType : int32_t { Multiple, Override };  // Override: a new wire replaces the old one
enum class ConstraintType : int32_t { None, Inherited, Strict, InheritedInverse };

// The types of what goes through wires, by name. "number[]" is a list of "number".
class ValueTypes {
 public:
  void Declare(const std::string& name, std::vector<std::string> ownBases) {
    bases[name] = std::move(ownBases);
  }
  bool Accepts(const std::string& wanted, const std::string& given) const;  // itself, or derived from it
  static std::string ItemOf(const std::string& type);                       // of a list; otherwise the type

 private:
  std::map<std::string, std::vector<std::string>> bases;
};

struct PortRule {
  std::string name, typeName;
  PortType direction = PortType::Input;
  ConnectionType connectionType = ConnectionType::Multiple;
  ConstraintType constraintType = ConstraintType::None;
};

class Node;
class NodePort;
class NodeGraph;

// The far end of a wire.
struct PortConnection {
  std::string node, name;                   // the node's id, and its port
  std::vector<engine::Vec2> reroutePoints;  // where the wire bends when it is drawn

  static void Fields(auto& self, auto& field) {
    field("node", self.node);
    field("name", self.name);
    field("reroutePoints", self.reroutePoints);
  }
};

class NodePort : public PortRule {
 public:
  bool dynamic = false;  // an item of a declared list, "terms 2", rather than a declared port
  int32_t index = 0;

  Node& Owner() const { return *node; }
  std::string DynamicName() const;  // the name of the port that it is an item of; otherwise its own
  std::vector<NodePort*> GetConnections() const;
  bool IsConnectedTo(const NodePort& other) const;
  bool CanConnectTo(const NodePort& other) const;

  void Connect(NodePort* other);  // asks for opposite directions only, not for CanConnectTo
  void Disconnect(NodePort& other);
  void ClearConnections();

  static void Fields(auto& self, auto& field) {
    field("name", self.name, {.required = true});
    field("typeName", self.typeName);
    field("direction", self.direction);
    field("connectionType", self.connectionType);
    field("constraintType", self.constraintType);
    field("dynamic", self.dynamic);
    field("index", self.index);
    field("connections", self.connections);
  }

 private:
  friend class Node;
  friend class NodeGraph;
  NodePort* Resolve(const PortConnection& end) const;
  Node* node = nullptr;
  std::vector<PortConnection> connections;
};

class Node : public Entity {
 public:
  Node() = default;
  Node(const Node&) = delete;
  virtual ~Node() = default;

  engine::Vec2 position;

  NodeGraph* Graph() const { return graph; }
  // Pointers to ports hold until the node's ports change.
  NodePort* GetPort(std::string_view name);
  std::vector<NodePort*> Ports(PortType direction);
  NodePort& AddDynamicPort(const std::string& declaredName);  // throws when that is not declared
  void ClearConnections();
  // Makes the ports that it holds those that its class declares today, and keeps the wires that still fit.
  // Throws for a dynamic port that belongs to no declared one.
  void UpdatePorts();

  virtual std::vector<PortRule> DeclaredPorts() const { return {}; }
  virtual int32_t MostInGraph() const { return std::numeric_limits<int32_t>::max(); }
  virtual void OnCreateConnection(NodePort& /*from*/, NodePort& /*to*/) {}
  virtual void OnRemoveConnection(NodePort& /*own*/) {}
  virtual std::any GetValue(const NodePort&) const { return {}; }

  static void Fields(auto& self, auto& field) {
    Entity::Fields(self, field);
    field("position", self.position);
    field("ports", self.ports);
  }

 private:
  friend class NodeGraph;
  void Join(NodeGraph& owner);
  NodePort& AddPort(const PortRule& rule);
  void RemovePort(std::string name);
  PortRule RuleOfItems(const std::string& declaredName) const;

  NodeGraph* graph = nullptr;
  std::vector<NodePort> ports;
};

// A frame around other nodes.
class NodeGroup final : public Node {
 public:
  int32_t width = 400, height = 400;  // without the bar with its title
  engine::Color bgColor = engine::kWhite.WithAlpha(0.1f), titleColor = engine::kWhite;

  std::vector<Node*> GetNodes() const;

  static void Fields(auto& self, auto& field) {
    field("width", self.width);
    field("height", self.height);
    field("bgColor", self.bgColor);
    field("titleColor", self.titleColor);
  }
};

class NodeGraph : public Entity {
 public:
  NodeGraph() = default;
  NodeGraph(const NodeGraph&) = delete;
  virtual ~NodeGraph() = default;

  const std::vector<std::unique_ptr<Node>>& Nodes() const { return nodes; }
  Node* GetNodeById(std::string_view nodeId) const;

  virtual Node* AddNode(std::unique_ptr<Node> node);  // none when there are enough of its kind
  virtual Node* CopyNode(const Node& original);       // without its wires
  virtual bool RemoveNode(Node& node);                // false for the last one of a required kind
  virtual void Clear() { nodes.clear(); }
  virtual bool Requires(std::type_index /*nodeType*/) const { return false; }

  // Nodes of unknown types are left out, and all others get the ports that their classes have today.
  void Load(const engine::Json& json);

  static void Fields(auto& self, auto& field) {
    Entity::Fields(self, field);
    field("nodes", self.nodes);
  }

 private:
  int32_t CountLike(const Node& node) const;
  std::vector<std::unique_ptr<Node>> nodes;
};

}  // namespace Tovaru::Graph
