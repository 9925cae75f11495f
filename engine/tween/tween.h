#pragma once
#include "engine/scene/object.h"
#include "engine/tween/node.h"

namespace engine {

// Something that changes smoothly. It starts by itself in this frame's tween phase, and reads where it starts
// from after its delay:
//
//   Tween::Move(hero, {0, 10}, 0.2f).SetEase(Ease::OutBack).SetDelay(0.1f).OnDone([] { Cheer(); });
//   Tween::Value(0.0f, 1.0f, 0.5f, [this](float value) { ShowProgress(value); }).SetTarget(*this);
//   Tween fade = Tween::Change(group, &Group::Alpha, &Group::SetAlpha, 0, 0.2f);
//   co_await fade.Done();
//
// This is a cheap handle. Whatever is asked of a tween that has ended does nothing.
// A tween ends silently, without any call, when what it changes or its target is destroyed.
class Tween {
 public:
  Tween() = default;

  // ---- What changes ----
  static Tween Move(Object& object, Vec2 to, float seconds);  // in the world; its depth stays
  static Tween MoveLocal(Object& object, Vec2 to, float seconds);
  static Tween MoveAnchored(Object& object, Vec2 to, float seconds);
  static Tween MoveAnchoredX(Object& object, float to, float seconds);
  static Tween MoveAnchoredY(Object& object, float to, float seconds);
  static Tween Resize(Object& object, Vec2 sizeDelta, float seconds);
  static Tween Scale(Object& object, Vec3 factors, float seconds);
  static Tween Scale(Object& object, float factor, float seconds) {
    return Scale(object, {factor, factor, factor}, seconds);
  }
  static Tween Rotate(Object& object, float degrees, float seconds);  // to this angle, the short way round
  static Tween Turn(Object& object, float degrees, float seconds);    // on by this angle, any number of turns
  // In hops to a place in the world. Each hop rises by `height`.
  static Tween Jump(Object& object, Vec2 to, float height, float seconds, int hops = 1);

  // Any property of a component or object, by its getter and setter.
  template <class Target, class Get, class Set,
            class T = std::remove_cvref_t<std::invoke_result_t<Get&, Target&>>>
  static Tween Change(Target& target, Get get, Set set, std::type_identity_t<T> to, float seconds) {
    auto read = [&target, get] { return T(std::invoke(get, target)); };
    auto write = [&target, set](const T& value) { std::invoke(set, target, value); };
    return Start(std::make_unique<ValueTween<T, decltype(read), decltype(write)>>(read, write, to), seconds,
                 &target);
  }
  template <class T>
  static Tween Value(T from, std::type_identity_t<T> to, float seconds,
                     std::type_identity_t<std::function<void(T)>> set) {
    static_assert(!std::is_integral_v<T>, "There is nothing between whole numbers: write 0.0f");
    auto read = [from] { return from; };
    return Start(
        std::make_unique<ValueTween<T, decltype(read), std::function<void(T)>>>(read, std::move(set), to),
        seconds);
  }
  static Tween After(float seconds, std::function<void()> action);  // only calls

  // ---- How ----
  Tween& SetEase(Ease ease);                                      // OutQuad otherwise; sequences run evenly
  Tween& SetDelay(float seconds);                                 // once, before all loops
  Tween& SetLoops(int count, LoopKind kind = LoopKind::Restart);  // kEndless: until it is killed
  Tween& SetRelative();                                           // the end is given as seen from the start
  Tween& SetRealTime(bool on = true);                             // also while the game's time stands still
  Tween& SetTarget(const Referable& target);                      // ends with it, and with KillAll(target)
  Tween& SetTag(std::string tag);
  // Further calls of the same kind are added, not replaced.
  Tween& OnStart(std::function<void()> action);
  Tween& OnUpdate(std::function<void(float elapsed)> action);  // from 0 to 1, loops included
  Tween& OnDone(std::function<void()> action);
  // Done or killed; only if it had started. Parts of a sequence end with the whole.
  Tween& OnEnded(std::function<void()> action);

  // ---- While it runs ----
  bool IsActive() const { return bool(node); }
  void Pause() { SetPaused(true); }
  void Play() { SetPaused(false); }
  void Kill();       // stops where it is
  void Complete();   // goes to its end at once and makes all its calls; an endless one ends its present loop
  void SkipToEnd();  // the same without the calls, but for OnEnded
  Task<> Done() const;  // over as soon as the tween has ended, however it did

  static void KillAll(const Referable& target);  // those that change it or have it as their target
  static void KillTagged(std::string_view tag);

 protected:
  explicit Tween(TweenNode& node) : node(&node) {}
  static Tween Start(std::unique_ptr<TweenNode> node, float seconds, const Referable* changed = nullptr);
  Ref<TweenNode> node;

 private:
  friend class Sequence;
  void SetPaused(bool paused);
  void GoToEnd(bool calls);
};

// Tweens one after another, or at the same time:
//
//   Sequence()
//       .Append(Tween::Scale(icon, 1.2f, 0.1f))
//       .Join(Tween::Turn(icon, 360, 0.3f))    // together with what was appended last
//       .Wait(0.2f)
//       .Call([this] { ShowTexts(); })
//       .SetLoops(2);
//
// What belongs to the whole (target, tag, time, loops) is said last. Loops start again from the values that
// were read the first time; calls are made on the way forward only. An endless part plays once. Without a
// target the sequence ends when all that it changes has been destroyed.
class Sequence : public Tween {
 public:
  Sequence() : Tween(Start(std::make_unique<SequenceTween>(), 0)) {}
  Sequence& Append(const Tween& tween);
  Sequence& Join(const Tween& tween);
  Sequence& Insert(float at, const Tween& tween);
  Sequence& Wait(float seconds);
  Sequence& Call(std::function<void()> action) { return Append(Tween::After(0, std::move(action))); }

 private:
  SequenceTween* Open() const;  // none once it runs
  Sequence& Add(double start, const Tween& tween);
};

}  // namespace engine
