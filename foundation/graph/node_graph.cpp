#include "foundation/graph/node_graph.h"

namespace Tovaru::Graph {

namespace {

constexpr float kTitleBarHeight = 30;

bool Allows(ConstraintType constraint, const std::string& input, const std::string& output) {
  const auto& types = engine::The<ValueTypes>();
  switch (constraint) {
    case ConstraintType::Inherited:
      return types.Accepts(input, output);
    case ConstraintType::Strict:
      return input == output;
    case ConstraintType::InheritedInverse:
      return types.Accepts(output, input);
    default:
      return true;
  }
}

}  // namespace

bool ValueTypes::Accepts(const std::string& wanted, const std::string& given) const {
  if (wanted == given) return true;
  const auto known = bases.find(given);
  return known != bases.end() &&
         std::ranges::any_of(known->second, [&](const std::string& base) { return Accepts(wanted, base); });
}

std::string ValueTypes::ItemOf(const std::string& type) {
  return type.ends_with("[]") ? type.substr(0, type.size() - 2) : type;
}

// ---- Ports ----

std::string NodePort::DynamicName() const {
  if (!dynamic) return name;
  auto isOfWord = [](char letter) { return std::isalnum(uint8_t(letter)) || letter == '_'; };
  return {name.begin(), std::ranges::find_if_not(name, isOfWord)};
}

NodePort* NodePort::Resolve(const PortConnection& end) const {
  Node* other = node->Graph() ? node->Graph()->GetNodeById(end.node) : nullptr;
  return other ? other->GetPort(end.name) : nullptr;
}

std::vector<NodePort*> NodePort::GetConnections() const {
  std::vector<NodePort*> found;
  for (const PortConnection& end : connections) {
    if (NodePort* port = Resolve(end)) found.push_back(port);
  }
  return found;
}

bool NodePort::IsConnectedTo(const NodePort& other) const {
  return std::ranges::any_of(connections, [&](const PortConnection& end) { return Resolve(end) == &other; });
}

bool NodePort::CanConnectTo(const NodePort& other) const {
  if (direction == other.direction) return false;
  const NodePort& input = direction == PortType::Input ? *this : other;
  const NodePort& output = direction == PortType::Input ? other : *this;
  return Allows(input.constraintType, input.typeName, output.typeName) &&
         Allows(output.constraintType, input.typeName, output.typeName);
}

void NodePort::Connect(NodePort* other) {
  if (!other || other->direction == direction || IsConnectedTo(*other)) return;
  for (NodePort* side : {this, other}) {
    if (side->connectionType == ConnectionType::Override) side->ClearConnections();
  }
  connections.push_back({other->node->id, other->name, {}});
  other->connections.push_back({node->id, name, {}});
  node->OnCreateConnection(*this, *other);
  other->node->OnCreateConnection(*this, *other);
}

void NodePort::Disconnect(NodePort& other) {
  if (!std::erase_if(connections, [&](const PortConnection& end) { return Resolve(end) == &other; })) return;
  std::erase_if(other.connections, [&](const PortConnection& end) { return Resolve(end) == this; });
  node->OnRemoveConnection(*this);
  other.node->OnRemoveConnection(other);
}

void NodePort::ClearConnections() {
  for (NodePort* other : GetConnections()) Disconnect(*other);
  connections.clear();  // also those that lead nowhere
}

// ---- Nodes ----

NodePort* Node::GetPort(std::string_view name) {
  const auto at = std::ranges::find_if(ports, [&](const NodePort& port) { return port.name == name; });
  return at == ports.end() ? nullptr : &*at;
}

std::vector<NodePort*> Node::Ports(PortType direction) {
  std::vector<NodePort*> found;
  for (NodePort& port : ports) {
    if (port.direction == direction) found.push_back(&port);
  }
  return found;
}

void Node::Join(NodeGraph& owner) {
  graph = &owner;
  GenerateId();
  for (NodePort& port : ports) port.node = this;
}

NodePort& Node::AddPort(const PortRule& rule) {
  NodePort& port = ports.emplace_back();
  static_cast<PortRule&>(port) = rule;
  port.node = this;
  return port;
}

void Node::RemovePort(std::string name) {
  GetPort(name)->ClearConnections();
  std::erase_if(ports, [&](const NodePort& port) { return port.name == name; });
}

PortRule Node::RuleOfItems(const std::string& declaredName) const {
  for (PortRule rule : DeclaredPorts()) {
    if (rule.name != declaredName) continue;
    rule.typeName = ValueTypes::ItemOf(rule.typeName);
    return rule;
  }
  throw std::out_of_range("The node " + id + " declares no port \"" + declaredName + "\"");
}

NodePort& Node::AddDynamicPort(const std::string& declaredName) {
  PortRule rule = RuleOfItems(declaredName);
  int32_t index = 0;
  while (GetPort(declaredName + " " + std::to_string(index))) ++index;
  rule.name += " " + std::to_string(index);
  NodePort& port = AddPort(rule);
  port.dynamic = true;
  port.index = index;
  return port;
}

void Node::ClearConnections() {
  for (NodePort& port : ports) port.ClearConnections();
}

void Node::UpdatePorts() {
  const std::vector<PortRule> declared = DeclaredPorts();
  std::map<std::string, std::vector<PortConnection>> wires;  // of ports that are made anew
  for (const NodePort& held : std::vector(ports)) {
    const auto rule =
        std::ranges::find_if(declared, [&](const PortRule& each) { return each.name == held.name; });
    if (rule == declared.end() && held.dynamic) continue;
    const bool isSamePort = rule != declared.end() && !held.dynamic && held.direction == rule->direction;
    if (isSamePort && held.connectionType == rule->connectionType &&
        held.constraintType == rule->constraintType) {
      GetPort(held.name)->typeName = rule->typeName;
      continue;
    }
    if (isSamePort) wires[held.name] = held.connections;
    RemovePort(held.name);
  }
  for (const PortRule& rule : declared) {
    if (GetPort(rule.name)) continue;
    NodePort& port = AddPort(rule);
    for (const PortConnection& end : wires[rule.name]) {
      if (NodePort* other = port.Resolve(end); other && port.CanConnectTo(*other)) port.Connect(other);
    }
  }
  for (NodePort& port : ports) {
    if (!port.dynamic) continue;
    PortRule rule = RuleOfItems(port.DynamicName());
    rule.name = port.name;
    static_cast<PortRule&>(port) = rule;
  }
}

std::vector<Node*> NodeGroup::GetNodes() const {
  std::vector<Node*> inside;
  if (!Graph()) return inside;
  for (const auto& node : Graph()->Nodes()) {
    const engine::Vec2 at = node->position - position;
    const bool isInside =
        at.x >= 0 && at.x <= float(width) && at.y >= 0 && at.y <= float(height) + kTitleBarHeight;
    if (isInside && node.get() != this) inside.push_back(node.get());
  }
  return inside;
}

// ---- The graph ----

Node* NodeGraph::GetNodeById(std::string_view nodeId) const {
  const auto at = std::ranges::find_if(nodes, [&](const auto& node) { return node->id == nodeId; });
  return at == nodes.end() ? nullptr : at->get();
}

int32_t NodeGraph::CountLike(const Node& node) const {
  return int32_t(std::ranges::count_if(nodes, [&](const auto& each) {
    const Node& other = *each;
    return typeid(other) == typeid(node);
  }));
}

Node* NodeGraph::AddNode(std::unique_ptr<Node> node) {
  if (!node || CountLike(*node) >= node->MostInGraph()) return nullptr;
  Node& added = *nodes.emplace_back(std::move(node));
  added.Join(*this);
  added.UpdatePorts();
  return &added;
}

Node* NodeGraph::CopyNode(const Node& original) {
  const auto* type = engine::The<engine::TypeTable<Node>>().Of(original);
  if (!type) return nullptr;
  engine::Json fields = engine::Json::Object();
  type->write(original, fields);
  std::unique_ptr<Node> copy = type->make();
  engine::Reading reading;
  type->read(fields, *copy, reading);
  MarkAsClone(*copy);
  for (NodePort& port : copy->ports) port.connections.clear();
  return AddNode(std::move(copy));
}

bool NodeGraph::RemoveNode(Node& node) {
  if (node.Graph() != this || (Requires(typeid(node)) && CountLike(node) == 1)) return false;
  node.ClearConnections();
  std::erase_if(nodes, [&](const auto& each) { return each.get() == &node; });
  return true;
}

void NodeGraph::Load(const engine::Json& json) {
  engine::Reading reading;
  engine::ReadInto(json, *this, reading);
  std::erase(nodes, nullptr);
  for (const auto& node : nodes) node->Join(*this);
  for (const auto& node : nodes) node->UpdatePorts();
}

}  // namespace Tovaru::Graph
