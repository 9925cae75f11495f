#pragma once
#include "engine/core/clock.h"
#include "engine/core/event.h"
#include "engine/core/geometry.h"
#include "engine/core/ref.h"
#include "engine/core/task.h"
#include "engine/tween/ease.h"

namespace engine {

enum class LoopKind : int32_t { Restart, BackAndForth };
constexpr int kEndless = -1;

// What runs behind a Tween. It has a length and can show any share of it, forward and back, so that sequences
// can be made of others and loop as a whole.
class TweenNode : public Referable {
 public:
  virtual ~TweenNode() = default;

  // Whether what it belongs to is still there. One that belongs to nothing lives by itself.
  enum class Tie { None, Holds, Broken };
  virtual Tie GetTie() const;
  virtual void KillIf(const std::function<bool(const TweenNode&)>& matches);

  double Total() const;  // its delay and all its loops
  void GoTo(double next, bool calls);
  void Update(const Clock& clock);
  void End(bool calls);
  void LoopNoMore() {  // an endless one then ends with its present loop
    if (loops == kEndless) loops = pass + 1;
  }

  struct Bond {  // to something that may be destroyed
    void Set(const Referable& what) { to = &what, made = true; }
    Ref<const Referable> to;
    bool made = false;
  };
  Bond changed, target;
  std::string tag;
  Ease ease = Ease::OutQuad;
  float delay = 0;
  double length = 0;
  int loops = 1;
  LoopKind loopKind = LoopKind::Restart;
  bool relative = false;
  bool realTime = false;
  bool paused = false;
  bool begun = false;    // has read where it starts from
  bool started = false;  // has said so
  bool over = false;     // at its end, seen forward
  double time = -1;      // where it is; below 0: before its beginning
  int64_t madeInFrame = The<Clock>().Frame();
  size_t slot = 0;  // its place among those that run
  std::function<void()> onStart, onDone, onEnded;
  std::function<void(float)> onUpdate;
  std::optional<Completion<>> waiting;

 protected:
  virtual void Begin() {}             // reads where it starts from
  virtual void Show(double, bool) {}  // the eased share; the flag says whether calls are made
  virtual void EndParts(bool) {}

 private:
  double ShareAt(int inPass, double along) const;
  float Elapsed() const;
  int pass = 0;
};

// Changes a value from what `get` says when it starts.
template <class T, class Get, class Set>
class ValueTween final : public TweenNode {
 public:
  ValueTween(Get get, Set set, T to) : get(std::move(get)), set(std::move(set)), to(to) {}

 private:
  void Begin() override {
    from = get();
    if (relative) to = from + to;
  }
  void Show(double share, bool) override { set(share == 1 ? to : Lerp(from, to, float(share))); }
  Get get;
  Set set;
  T from{}, to;
};

class SequenceTween final : public TweenNode {
 public:
  SequenceTween() { ease = Ease::Linear; }
  void Insert(double start, std::unique_ptr<TweenNode> node);
  void Wait(double seconds) { lastStart = std::exchange(length, length + seconds); }
  double LastStart() const { return lastStart; }

  Tie GetTie() const override;
  void KillIf(const std::function<bool(const TweenNode&)>& matches) override;

 private:
  void Show(double share, bool calls) override;
  void EndParts(bool calls) override;

  struct Part {
    double start = 0;
    std::unique_ptr<TweenNode> node;
  };
  std::vector<Part> parts;  // by their start
  double lastStart = 0;     // of what was appended last
  double at = -1;
};

// All tweens that run.
class Tweens {
 public:
  Tweens();
  TweenNode& Add(std::unique_ptr<TweenNode> node);
  std::unique_ptr<TweenNode> Take(TweenNode& node) { return std::move(running[node.slot]); }
  void KillIf(const std::function<bool(const TweenNode&)>& matches);
  size_t Count() const { return running.size(); }

 private:
  void Run();
  std::vector<std::unique_ptr<TweenNode>> running;
  Bag bag;
};

}  // namespace engine
