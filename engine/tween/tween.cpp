/*
 * Creates the nodes behind the handles and passes settings, endings and sequence edits on to them.
 * A factory gives its node to the shared Tweens, which runs it from then on; the handle keeps only
 * a Ref and tests it before use. Adding a tween to a sequence moves its node out of Tweens and
 * into the sequence, so that the whole alone is run from there. Parts can be added only until the
 * sequence has begun.
 */
#include "engine/tween/tween.h"

#include "engine/core/log.h"

namespace engine {

namespace {

template <class... Args>
void Chain(std::function<void(Args...)>& calls, std::function<void(Args...)> next) {
  if (!calls) {
    calls = std::move(next);
  } else {
    // The old calls move into the closure before `calls` is overwritten, so the earlier action
    // runs first. Both get the arguments as lvalues: moving them into `first` could leave `next`
    // nothing.
    calls = [first = std::move(calls), next = std::move(next)](Args... args) {
      first(args...);
      next(args...);
    };
  }
}

class JumpTween final : public TweenNode {
 public:
  JumpTween(Object& object, Vec2 to, float height, int hops)
      : object(object), to(to), height(height), hops(std::max(1, hops)) {}

 private:
  void Begin() override {
    from = object.Position().Flat();
    if (relative) to += from;
  }
  // Each hop is one half up and one half down. With 2 hops a share of 0.25 gives halfHops 1 and
  // along 0: a fall begins at the full height. At share 1 halfHops is 4, which is even, so the
  // rise is 0 and it lands on `to`.
  void Show(double share, bool) override {
    const double halfHops = share * 2 * hops, along = halfHops - std::floor(halfHops);
    const bool falls = int(halfHops) % 2 == 1;
    const double rise = Eased(Ease::OutQuad, falls ? 1 - along : along) * height;
    const double y = from.y + (to.y - from.y) * Eased(Ease::OutQuad, share) + rise;
    object.SetPosition({Lerp(from.x, to.x, float(share)), float(y), object.Depth()});
  }
  Object& object;
  Vec2 from, to;
  float height;
  int hops;
};

}  // namespace

// ---- What changes ----

Tween Tween::Start(std::unique_ptr<TweenNode> node, float seconds, const Referable* changed) {
  node->length = std::max(0.0f, seconds);
  if (changed) node->changed.Set(*changed);
  return Tween(The<Tweens>().Add(std::move(node)));
}

Tween Tween::Move(Object& object, Vec2 to, float seconds) {
  return Change(
      object, [](Object& o) { return o.Position().Flat(); },
      [](Object& o, Vec2 place) {
        o.SetPosition({place, o.Depth()});
      },
      to, seconds);
}

Tween Tween::MoveLocal(Object& object, Vec2 to, float seconds) {
  return Change(
      object, [](Object& o) { return o.LocalPosition().Flat(); },
      [](Object& o, Vec2 place) {
        o.SetLocalPosition({place, o.LocalPosition().z});
      },
      to, seconds);
}

Tween Tween::MoveAnchored(Object& object, Vec2 to, float seconds) {
  return Change(
      object, [](Object& o) { return o.Rect().AnchoredPosition(); },
      [](Object& o, Vec2 place) { o.Rect().SetAnchoredPosition(place); }, to, seconds);
}

Tween Tween::MoveAnchoredX(Object& object, float to, float seconds) {
  return Change(
      object, [](Object& o) { return o.Rect().AnchoredPosition().x; },
      [](Object& o, float x) {
        // Y is read again at each write, so that a tween of X and one of Y can run on the same
        // object.
        o.Rect().SetAnchoredPosition({x, o.Rect().AnchoredPosition().y});
      },
      to, seconds);
}

Tween Tween::MoveAnchoredY(Object& object, float to, float seconds) {
  return Change(
      object, [](Object& o) { return o.Rect().AnchoredPosition().y; },
      [](Object& o, float y) {
        o.Rect().SetAnchoredPosition({o.Rect().AnchoredPosition().x, y});
      },
      to, seconds);
}

Tween Tween::Resize(Object& object, Vec2 sizeDelta, float seconds) {
  return Change(
      object, [](Object& o) { return o.Rect().SizeDelta(); },
      [](Object& o, Vec2 size) { o.Rect().SetSizeDelta(size); }, sizeDelta, seconds);
}

Tween Tween::Scale(Object& object, Vec3 factors, float seconds) {
  return Change(
      object, &Object::Scale, [](Object& o, Vec3 scale) { o.SetScale(scale); }, factors, seconds);
}

// std::remainder gives at most half a turn either way. From 350 to 10 it yields -20, so the start
// is read as -10 and the angle rises by 20 instead of falling by 340.
Tween Tween::Rotate(Object& object, float degrees, float seconds) {
  // Whole turns are taken off the start, not added to the end.
  return Change(
      object, [degrees](Object& o) { return degrees + std::remainder(o.Rotation().z - degrees, 360.0f); },
      [](Object& o, float angle) { o.SetRotation(angle); }, degrees, seconds);
}

// `relative` is not read before Begin, so it can still be set after Start.
Tween Tween::Turn(Object& object, float degrees, float seconds) {
  return Change(
             object, [](Object& o) { return o.Rotation().z; },
             [](Object& o, float angle) { o.SetRotation(angle); }, degrees, seconds)
      .SetRelative();
}

Tween Tween::Jump(Object& object, Vec2 to, float height, float seconds, int hops) {
  return Start(std::make_unique<JumpTween>(object, to, height, hops), seconds, &object);
}

// A plain node shows nothing; its length alone counts. The action is its OnDone, so a kill before
// the end drops it.
Tween Tween::After(float seconds, std::function<void()> action) {
  return Start(std::make_unique<TweenNode>(), seconds).OnDone(std::move(action));
}

// ---- How ----

Tween& Tween::SetEase(Ease ease) {
  if (node) node->ease = ease;
  return *this;
}

Tween& Tween::SetDelay(float seconds) {
  if (node) node->delay = std::max(0.0f, seconds);
  return *this;
}

Tween& Tween::SetLoops(int count, LoopKind kind) {
  if (!node) return *this;
  node->loops = count < 0 ? kEndless : std::max(1, count);
  node->loopKind = kind;
  return *this;
}

Tween& Tween::SetRelative() {
  if (node) node->relative = true;
  return *this;
}

Tween& Tween::SetRealTime(bool on) {
  if (node) node->realTime = on;
  return *this;
}

Tween& Tween::SetTarget(const Referable& target) {
  if (node) node->target.Set(target);
  return *this;
}

Tween& Tween::SetTag(std::string tag) {
  if (node) node->tag = std::move(tag);
  return *this;
}

Tween& Tween::OnStart(std::function<void()> action) {
  if (node) Chain(node->onStart, std::move(action));
  return *this;
}

Tween& Tween::OnUpdate(std::function<void(float)> action) {
  if (node) Chain(node->onUpdate, std::move(action));
  return *this;
}

Tween& Tween::OnDone(std::function<void()> action) {
  if (node) Chain(node->onDone, std::move(action));
  return *this;
}

Tween& Tween::OnEnded(std::function<void()> action) {
  if (node) Chain(node->onEnded, std::move(action));
  return *this;
}

// ---- While it runs ----

void Tween::SetPaused(bool paused) {
  if (node) node->paused = paused;
}

void Tween::Kill() {
  if (node) node->End(true);
}

void Tween::GoToEnd(bool calls) {
  TweenNode* ending = node.Get();
  if (!ending) return;
  // What it would write to is gone, so it must not be shown once more.
  if (ending->GetTie() == TweenNode::Tie::Broken) return ending->End(false);
  // This comes before Total, since kEndless has no last loop to go to: in the third pass `pass` is
  // 2 and `loops` becomes 3.
  ending->LoopNoMore();
  ending->GoTo(ending->Total(), calls);
  // True even after a skip, because OnEnded is still to be heard then.
  ending->End(true);
}

void Tween::Complete() { GoToEnd(true); }
void Tween::SkipToEnd() { GoToEnd(false); }

Task<> Tween::Done() const {
  if (!node) return {};
  // The completion lives in the node and is made for the first who waits; handles to the same node
  // share it.
  if (!node->waiting) node->waiting.emplace();
  return node->waiting->Wait();
}

namespace {

void KillIf(const std::function<bool(const TweenNode&)>& matches) {
  if (Tweens* tweens = FindThe<Tweens>()) tweens->KillIf(matches);
}

}  // namespace

void Tween::KillAll(const Referable& target) {
  KillIf([&](const TweenNode& node) { return node.changed.to == &target || node.target.to == &target; });
}

void Tween::KillTagged(std::string_view tag) {
  KillIf([&](const TweenNode& node) { return node.tag == tag; });
}

// ---- Sequences ----

SequenceTween* Sequence::Open() const {
  if (!node || !node->begun) return static_cast<SequenceTween*>(node.Get());
  LogWarning("A sequence that runs already cannot get further parts: make a new one");
  return nullptr;
}

// A part that cannot be taken, because the sequence has ended or begun, is ended without calls;
// otherwise it would run by itself. Comparing it with `sequence` keeps a node from becoming its
// own owner.
Sequence& Sequence::Add(double start, const Tween& tween) {
  SequenceTween* sequence = Open();
  TweenNode* part = tween.node.Get();
  if (sequence && part && part != sequence) {
    sequence->Insert(start, The<Tweens>().Take(*part));
  } else if (part) {
    part->End(false);
  }
  return *this;
}

Sequence& Sequence::Append(const Tween& tween) { return Add(node ? node->length : 0, tween); }

Sequence& Sequence::Join(const Tween& tween) {
  return Add(node ? static_cast<SequenceTween*>(node.Get())->LastStart() : 0, tween);
}

Sequence& Sequence::Insert(float at, const Tween& tween) { return Add(at, tween); }

// The wait counts as what was appended last: at a length of 0.3, Wait(0.2) makes the length 0.5,
// and a Join after it starts at 0.3, together with the wait.
Sequence& Sequence::Wait(float seconds) {
  if (SequenceTween* sequence = Open()) sequence->Wait(std::max(0.0f, seconds));
  return *this;
}

}  // namespace engine
