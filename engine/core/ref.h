#pragma once

namespace engine {

// Base of whatever may end while others still refer to it.
class Referable {
 public:
  Referable() = default;
  Referable(const Referable&) {}  // a copy has a life of its own
  Referable& operator=(const Referable&) { return *this; }
  virtual ~Referable() {
    if (life) life->over = true;
  }
  bool HasEnded() const { return life && life->over; }

 protected:
  // From now on every Ref to this reads as none, though the object itself may be freed later.
  void EndReferences() { Share()->over = true; }

 private:
  template <class T>
  friend class Ref;

  struct Life {
    int holders = 0;
    bool over = false;
  };
  // Counted without locks: references belong to the main thread.
  class LifeHandle {
   public:
    LifeHandle() = default;
    explicit LifeHandle(Life* life) : life(life) { ++life->holders; }
    LifeHandle(const LifeHandle& other) : life(other.life) {
      if (life) ++life->holders;
    }
    LifeHandle(LifeHandle&& other) noexcept : life(std::exchange(other.life, nullptr)) {}
    LifeHandle& operator=(LifeHandle other) noexcept {
      std::swap(life, other.life);
      return *this;
    }
    ~LifeHandle() {
      if (life && --life->holders == 0) delete life;
    }
    Life* operator->() const { return life; }
    explicit operator bool() const { return life != nullptr; }

   private:
    Life* life = nullptr;
  };

  const LifeHandle& Share() const {
    if (!life) life = LifeHandle(new Life);
    return life;
  }
  mutable LifeHandle life;
};

// Refers to a scene object, component or service that may end before you. Reads as none once it has ended.
// T may also be an interface that the object implements.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  template <class U>
    requires std::is_convertible_v<U*, T*>
  Ref(U* target) : target(target) {
    if (target) life = AsReferable(target)->Share();
  }
  template <class U>
    requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>)
  Ref(const Ref<U>& other) : Ref(other.Get()) {}

  T* Get() const { return life && !life->over ? target : nullptr; }
  T* operator->() const {
    T* alive = Get();
    if (!alive) throw std::logic_error("A reference was used after its object had ended");
    return alive;
  }
  T& operator*() const { return *operator->(); }
  explicit operator bool() const { return Get() != nullptr; }

  friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
  friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }
  friend bool operator==(const Ref& a, std::nullptr_t) { return !a.Get(); }

 private:
  template <class U>
  static const Referable* AsReferable(U* target) {
    if constexpr (std::is_base_of_v<Referable, U>) {
      return target;
    } else {
      auto* base = dynamic_cast<const Referable*>(target);
      if (!base) throw std::logic_error("Only what derives from Referable can be referred to");
      return base;
    }
  }
  T* target = nullptr;
  Referable::LifeHandle life;
};

}  // namespace engine
