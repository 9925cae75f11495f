#pragma once
#include "engine/core/ref.h"
#include "engine/data/json.h"

namespace Tovaru::Clans {

// A part of the clans that can be switched off, with a section of its own in their save. It is made with the
// core, then given its section, then told of the game.
class ClanModule : public engine::Referable {
 public:
  virtual std::string SaveKey() const = 0;  // stands in players' saves: never change it
  // The adapters and caches of the state are there now; the player's clan is not known yet.
  virtual void OnGameConnected() {}
  virtual engine::Json ToJson() const = 0;
  virtual void FromJson(const engine::Json& section) = 0;  // not called when the save has none
};

// The modules that are switched on, in the order in which they were made.
class ClanModules {
 public:
  ~ClanModules();

  // By its class, or by one of the roles in module_roles.h.
  template <class T>
  T* Find() const {
    for (const auto& module : modules) {
      if (T* found = dynamic_cast<T*>(module.get())) return found;
    }
    return nullptr;
  }

  bool IsClanBadgesModuleActive() const { return Has("clnbdgs"); }
  bool IsUserBadgesModuleActive() const { return Has("plrbdgs"); }
  bool IsStickersModuleActive() const { return Has("stckrs"); }
  bool IsWarehouseModuleActive() const { return Has("wrhs"); }
  bool IsGlobalChatModuleActive() const { return Has("glbcht"); }
  bool IsPerksModuleActive() const { return Has("prksstrg"); }
  bool IsEventsModuleActive() const { return Has("evntsCr"); }

  void Add(std::unique_ptr<ClanModule> module) { modules.push_back(std::move(module)); }
  void OnGameConnected();
  // The sections of modules that are off are written back as they were read: players have paid for some of
  // it.
  void ToJson(engine::Json& section) const;
  void FromJson(const engine::Json& section);

 private:
  bool Has(std::string_view saveKey) const;
  std::vector<std::unique_ptr<ClanModule>> modules;
  engine::Json unread;
};

}  // namespace Tovaru::Clans
