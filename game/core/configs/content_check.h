#pragma once
#include "engine/core/format.h"
#include "game/core/configs/content_rules.h"

namespace Tovaru::Game {

// What the rules for different parts of the content have in common. Whatever is expected in vain becomes a
// sentence; "where" begins it.
class ContentCheck {
 protected:
  explicit ContentCheck(const GameContent& content) : content(content) {}

  template <class... Values>
  void Expect(bool isTrue, std::string_view sentence, const Values&... values) {
    if (!isTrue) faults.push_back(engine::Format(sentence, values...));
  }

  // Each has a value of its own there.
  template <class Records, class Member>
  void ExpectUnique(const Records& records, Member member, std::string_view where) {
    std::set<std::remove_cvref_t<decltype(std::invoke(member, *std::begin(records)))>> seen;
    for (const auto& each : records) {
      Expect(seen.insert(std::invoke(member, each)).second, "{0}: {1} stands there twice", where,
             NameOf(std::invoke(member, each)));
    }
  }

  void ExpectHero(const std::string& key, std::string_view where);
  void ExpectProperty(const UnitPropertyKey& key, std::string_view where);
  void ExpectLocation(int32_t index, std::string_view where);
  void ExpectRate(TypeOfCrystalsCoefficient kind, std::string_view where);

  // What rewards speak of exists, wherever the player takes them.
  void CheckRewards(std::span<const RewardPtr> rewards, std::string_view where);
  void CheckReward(const RewardPtr& reward, std::string_view where);
  // Not every place pays every kind.
  void ExpectKinds(std::span<const RewardPtr> rewards, std::initializer_list<RewardType> kinds,
                   std::string_view where);
  // A tier means another chest at each location, so all of them need one.
  void CheckChest(ChestTier tier, std::string_view where);

  const GameContent& content;
  std::vector<std::string> faults;

 private:
  static std::string NameOf(const std::string& text) { return text; }
  static std::string NameOf(const BaseKey& key) { return key.Text(); }
  template <class Number>
    requires std::is_arithmetic_v<Number> || std::is_enum_v<Number>
  static std::string NameOf(Number number) {
    return engine::Format("{0}", number);
  }
};

std::vector<std::string> FindEconomyFaults(const GameContent& content);
std::vector<std::string> FindBattleFaults(const GameContent& content);

}  // namespace Tovaru::Game
