#pragma once
#include "engine/data/fields.h"

namespace Tovaru::Game {

// Records of several kinds in one list, told apart by a number that stands among their members:
//
//   constexpr Kinds<BaseReward, CurrencyReward, ChestReward> kRewards{"reward_type"};
//   RewardPtr reward = kRewards.Read(json, reading);
//
// Each kind says its number as Type(). Without the number it is kind 0; a number that no kind has gives none.
// That is a fault in content only: servers also serve newer games, which know more kinds, and one such record
// must not cost the whole file.
template <class Base, class... Kind>
struct Kinds {
  using Pointer = std::shared_ptr<const Base>;
  using Type = decltype(std::declval<const Base&>().Type());
  const char* member;

  Pointer Read(const engine::Json& json, engine::Reading& reading) const {
    if (json.IsNothing()) return nullptr;
    Pointer record;
    const auto type = engine::Read<Type>(json[member]);
    if (json.IsObject()) (void)(ReadAs<Kind>(json, type, reading, record) || ...);
    if (!record && (reading.IsStrict() || !json.IsObject()))
      reading.Fail(json, std::string("no record has this \"") + member + "\"");
    return record;
  }

  engine::Json Write(const Pointer& record) const {
    engine::Json json;
    (void)(WriteAs<Kind>(record.get(), json) || ...);
    return json;
  }

 private:
  template <class T>
  bool ReadAs(const engine::Json& json, Type type, engine::Reading& reading, Pointer& record) const {
    auto made = std::make_shared<T>();
    if (type != made->Type()) return false;
    engine::FieldReader reader(json, reading);
    reader(member, type);
    T::Fields(*made, reader);
    reader.Finish(*made);
    record = std::move(made);
    return true;
  }

  template <class T>
  bool WriteAs(const Base* record, engine::Json& json) const {
    const T* as = dynamic_cast<const T*>(record);
    if (!as) return false;
    json = engine::Write(*as);
    json.Set(member, as->Type());
    return true;
  }
};

}  // namespace Tovaru::Game
