#pragma once
#include "engine/core/reactive.h"
#include "foundation/base/configs_provider.h"
#include "game/api/keys.h"

namespace Tovaru::Game {

struct Price;
struct UpgradePropertyLevelData;

// Something that the player raises level by level, with the buffs that are on it. Paying is the caller's job.
class IUpgradeable {
 public:
  virtual ~IUpgradeable() = default;

  int32_t Level() const { return ReactiveLevel().Get(); }
  virtual const engine::Observable<int32_t>& ReactiveLevel() const = 0;
  virtual int32_t MaxLevel() const = 0;
  bool IsMaxLevel() const { return Level() >= MaxLevel(); }
  virtual const Price& GetPrice() const = 0;  // of the next level

  // Stops at the top, and is refused there. With 0 levels it only tells everybody anew.
  virtual bool Upgrade(int32_t levels) = 0;
  virtual void SetLevel(int32_t level) = 0;
  virtual const engine::Event<>& OnUpgrade() const = 0;  // after every change of level or buffs

  virtual float AbsBuffSum() const = 0;
  virtual float PercentBuffSum() const = 0;            // a fraction
  virtual const std::string& KeyHeroBuff() const = 0;  // whose buff came last; "" once any has gone
  virtual void SetBuff(float fraction, const std::string& hero) = 0;
  virtual void RemoveBuff(float fraction) = 0;
  // Those of castle skins.
  virtual void SetBuffWithoutHero(float fraction) = 0;
  virtual void SetAbsBuffWithoutHero(float value) = 0;
  void RemoveBuffWithoutHero(float fraction) { SetBuffWithoutHero(-fraction); }
  void RemoveAbsBuffWithoutHero(float value) { SetAbsBuffWithoutHero(-value); }
};

// A number of the castle or the army, with a table of what its levels are worth.
class IUpgradeProperty : public IUpgradeable {
 public:
  virtual const UpgradePropertyLevelData* GetLevel(int32_t level) const = 0;  // none outside of the table
  const UpgradePropertyLevelData* CurrentLevel() const { return GetLevel(std::min(Level(), MaxLevel())); }
  const UpgradePropertyLevelData* NextLevel() const { return GetLevel(Level() + 1); }
  virtual std::optional<float> CurrentValue() const = 0;  // of the current level; none without one
  // What a level's value is worth, raised by the equipped card, laboratories and buffs.
  virtual float GetCalculatedValue(float levelValue) const = 0;
  float GetCurrentCalculatedValue() const { return GetCalculatedValue(CurrentValue().value_or(0)); }
};

// The properties of a battle, or those of the player between battles. A battle's end with it: hold them
// weakly.
class IPropertiesInfo {
 public:
  virtual ~IPropertiesInfo() = default;
  bool HasProperty(const UnitPropertyKey& key) const { return GetProperty(key) != nullptr; }
  virtual bool IsOpened(const UnitPropertyKey& key) const = 0;
  virtual std::shared_ptr<IUpgradeProperty> GetProperty(const UnitPropertyKey& key) const = 0;  // or none
};

class IMetaUpgradeManager {
 public:
  virtual ~IMetaUpgradeManager() = default;
  virtual bool IsAvailableUnitPropertyInCategory(const UnitPropertyKey& key) const = 0;
};

// What the player has researched. Found in "core"; without it nothing is raised.
class ILabsUpgradeManager {
 public:
  virtual ~ILabsUpgradeManager() = default;
  virtual float GetUnitPropertyUpgradePercent(const UnitPropertyKey& key) const = 0;  // a fraction
  virtual bool IsAvailableLabButton() const = 0;  // the main laboratory is open
  virtual bool HasOpenAnyLab() const = 0;
  virtual int32_t GetUpgradeAvailableCount() const = 0;  // researches that could begin now

  const engine::Event<const LabPropertyKey&>& OnUpgradeLab() const { return labUpgraded; }
  const engine::Event<const LabPropertyKey&>& OnUpdateLab() const { return labUpdated; }
  void SendUpgradeEvent(const LabPropertyKey& key) { labUpgraded.Raise(key); }
  void SendUpdateEvent(const LabPropertyKey& key) { labUpdated.Raise(key); }

 private:
  engine::EventSource<const LabPropertyKey&> labUpgraded, labUpdated;
};

// A stat as screens show it.
class IViewStat {
 public:
  virtual ~IViewStat() = default;
  virtual std::string GetIcon() const = 0;
  virtual std::string GetLocalizationKey() const = 0;
  virtual std::string GetValue() const = 0;
};

// A stat is shown with the icon and name of its property. Found in "core".
class IPropertyLabels {
 public:
  struct Label {
    std::string icon, nameKey;
  };
  virtual ~IPropertyLabels() = default;
  virtual Label LabelOf(const UnitPropertyKey& key) const = 0;  // empty for one that is not known
};

}  // namespace Tovaru::Game
