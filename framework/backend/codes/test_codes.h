#pragma once
#include "engine/data/fields.h"
#include "framework/backend/codes/codes_adapter.h"

// Codes written down for trying adapters without a server. The game itself never offers them: whoever can
// edit its files could give himself anything.
namespace Tovaru::PELX {

struct TestBonusCode {
  std::string Name;
  std::string command;  // what the server would answer under "action_data"

  BonusCode Code() const { return {engine::Json::Parse(command)}; }

  static void Fields(auto& self, auto& field) {
    field("name", self.Name);
    field("command", self.command);
  }
};

struct TestBonusCodeSource {
  bool Enabled = false;
  std::vector<TestBonusCode> Codes;

  static void Fields(auto& self, auto& field) {
    field("enabled", self.Enabled);
    field("codes", self.Codes);
  }
};

struct TestBonusLinkSource {
  bool Enabled = true;
  std::vector<std::string> commands;

  std::vector<BonusCode> TakeCodes() const {
    std::vector<BonusCode> codes;
    for (const std::string& command : commands) codes.push_back({engine::Json::Parse(command)});
    return codes;
  }

  static void Fields(auto& self, auto& field) {
    field("enabled", self.Enabled);
    field("commands", self.commands);
  }
};

}  // namespace Tovaru::PELX
