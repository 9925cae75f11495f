#pragma once
#include "foundation/base/di.h"
#include "game/core/game_save.h"
#include "game/core/saved_fields.h"

namespace Tovaru::Game {

// Wants to know how long the player was away. Not told at the very first launch.
class IOfflineStateTick {
 public:
  virtual ~IOfflineStateTick() = default;
  virtual void OfflineTick(float timeOffline) = 0;
};

class BaseSubState;

// What top-level states and those within them have in common: the owner of the data says how it is read and
// written.
class SavedState : public ISaveObserver {
 public:
  using IsOffered = void;

  void ReadSave(const engine::Json& data) override;
  engine::Json CreateSave() override;

 protected:
  virtual void ReadSaveData(const engine::Json& data) = 0;  // always an object
  virtual void CreateSaveData(engine::Json& object) = 0;    // fills an empty one

  void ReadSubState(const engine::Json& data, BaseSubState& state);
  // For one whose owner comes later: until ReadSubState it is written back as it was.
  void KeepSubState(const engine::Json& data, BaseSubState& state);
  void SaveSubState(engine::Json& object, BaseSubState& state);
  void Save() {
    if (save) save->Save();
  }

  ISaveManager* save = nullptr;

 private:
  engine::Json unread;  // what CreateSave gives back as long as nobody has read it
  bool isRead = false;
};

// A state of the game that outlives the process. Derive from StateOf, below.
class BaseState : public SavedState {
 public:
  virtual void Init();  // registers, and reads what was saved
  void ReadSave(const engine::Json& data) override;
};

// A part of another state, in its JSON object.
class BaseSubState : public SavedState {};

// A state that lists its fields once, like every other record; saved_fields.h has kinds of field for it.
//
//   class MineState final : public StateOf<MineState> {        // or StateOf<MineState, BaseSubState>
//    public:
//     std::string Key() const override { return "mne"; }
//     static void Fields(auto& self, auto& field) {
//       field("gld", self.gold);
//       field(self.cart);                                        // a state within it, under its own key
//     }
//    protected:
//     void AfterRead() override { gold = std::max(0.0, gold); }
//
// A member that the save lacks leaves its field as it is, and members that no field names are written back.
template <class Derived, class Base = BaseState>
class StateOf : public Base {
 protected:
  virtual void AfterRead() {}    // checks what was read, and joins it with the configuration
  virtual void BeforeWrite() {}  // for fields that are worked out only for the save

 private:
  struct Reader : engine::FieldReader {
    Reader(StateOf& owner, engine::Reading& reading) : FieldReader(owner.saved, reading), owner(owner) {}
    using FieldReader::operator();
    void operator()(BaseSubState& state) { owner.ReadSubState(owner.saved, state); }
    StateOf& owner;
  };
  struct Writer : engine::FieldWriter {
    explicit Writer(engine::Json& object) : FieldWriter(object), object(object) {}
    using FieldWriter::operator();
    void operator()(BaseSubState& state) { object.Set(state.Key(), state.CreateSave()); }
    engine::Json& object;
  };

  void ReadSaveData(const engine::Json& data) final {
    saved = data;
    engine::Reading lenient;
    Reader reader(*this, lenient);
    Derived::Fields(static_cast<Derived&>(*this), reader);
    AfterRead();
  }
  void CreateSaveData(engine::Json& object) final {
    BeforeWrite();
    object = saved;
    Writer writer(object);
    Derived::Fields(static_cast<Derived&>(*this), writer);
  }

  engine::Json saved;
};

// The time that the player was away before this run.
class TimeState final : public BaseState, public IOfflineStateTick {
 public:
  std::string Key() const override { return "time"; }
  int64_t OfflineTime() const { return offlineTime; }
  void OfflineTick(float timeOffline) override { offlineTime += int64_t(timeOffline); }

 protected:
  void ReadSaveData(const engine::Json&) override {}
  void CreateSaveData(engine::Json&) override {}

 private:
  int64_t offlineTime = 0;  // whole seconds
};

}  // namespace Tovaru::Game
