/*
 * Advances tweens once in each run of their loop phase and plays sequences, whose parts get their
 * time from the sequence. Update adds the frame's time and hands it to GoTo, which begins the node
 * after its delay, finds the current pass and shows an eased share of it; a sequence turns that
 * share into times for its parts. Ended nodes stay in the list until all have had their turn, so
 * callbacks may end or add tweens meanwhile.
 */
#include "engine/tween/node.h"

#include "engine/core/log.h"
#include "engine/core/loop.h"

namespace engine {

namespace {

constexpr double kTiny = 1e-5;  // sums of frame times miss their mark by less

// Logs whatever the callback throws and goes on, so a failing callback does not end the tween.
template <class... Args>
void Call(const std::function<void(Args...)>& action, Args... args) {
  if (!action) return;
  try {
    action(args...);
  } catch (...) {
    LogCaught("What a tween calls failed");
  }
}

}  // namespace

// ---- One tween ----

TweenNode::Tie TweenNode::GetTie() const {
  // A reference that was made but leads nowhere any more breaks the tie. A node that never had one
  // reports none, even after it has ended.
  if (!changed.made && !target.made) return Tie::None;
  const bool broken = HasEnded() || (changed.made && !changed.to) || (target.made && !target.to);
  return broken ? Tie::Broken : Tie::Holds;
}

void TweenNode::KillIf(const std::function<bool(const TweenNode&)>& matches) {
  if (!HasEnded() && matches(*this)) End(true);
}

double TweenNode::Total() const {
  // The delay counts once, not for each pass: a delay of 1 and 3 loops of 2 make 7.
  return loops == kEndless ? std::numeric_limits<double>::infinity() : delay + length * loops;
}

double TweenNode::ShareAt(int inPass, double along) const {
  // Without a length, only the sign of along tells before from after.
  const double share = length < kTiny ? (along < 0 ? 0 : 1) : std::clamp(along / length, 0.0, 1.0);
  return Eased(ease, loopKind == LoopKind::BackAndForth && inPass % 2 == 1 ? 1 - share : share);
}

float TweenNode::Elapsed() const {
  if (length < kTiny) return 1;
  const double passes = std::max(time - delay, 0.0) / length;  // a sequence that loops goes back into delays
  // Endless loops report the share of the current pass, others that of all passes: 3 loops of
  // length 2 are at 0.5 after 3 seconds.
  return float(loops == kEndless ? passes - pass : passes / loops);
}

void TweenNode::GoTo(double next, bool calls) {
  // Snapping to the total lets the test for being over compare exactly.
  if (next > Total() - kTiny) next = Total();
  time = next;
  if (!begun) {
    if (next < delay - kTiny) return;
    begun = true;
    Begin();
    // A node begun without calls stays unstarted, which also keeps End from calling onEnded.
    started = calls;
    if (calls) Call(onStart);
  }
  const double inside = next - delay;
  // With length 2, 5 inside gives pass 2; with only 2 loops it is held at pass 1, the last.
  int wanted = length < kTiny || inside < 0 ? 0 : int((inside + kTiny) / length);
  if (loops != kEndless) wanted = std::min(wanted, loops - 1);
  while (pass != wanted && !HasEnded()) {  // every pass is played to its end
    const bool forward = wanted > pass;
    Show(ShareAt(pass, forward ? length : -kTiny), calls);
    pass += forward ? 1 : -1;
    // The new pass is entered at its near edge without calls, so a sequence rewinds its parts
    // before it plays them again.
    Show(ShareAt(pass, forward ? -kTiny : length), false);
  }
  if (HasEnded()) return;
  Show(ShareAt(pass, inside - pass * length), calls);
  const bool wasOver = std::exchange(over, next >= Total());
  if (!calls || HasEnded() || GetTie() == Tie::Broken) return;
  if (onUpdate) Call(onUpdate, Elapsed());
  // Called only on the step that reaches the end. A sequence that rewinds its part clears over, so
  // the next pass calls it again.
  if (over && !wasOver) Call(onDone);
}

void TweenNode::Update(const Clock& clock) {
  if (GetTie() == Tie::Broken) return End(false);
  if (paused) return;
  // Like every wait, it counts from the frame after the one it was made in.
  const float delta = clock.Frame() == madeInFrame ? 0 : realTime ? clock.UnscaledDelta() : clock.Delta();
  // A negative time is let through even when no time has passed, so the first step lands on 0.
  if (delta == 0 && time >= 0) return;
  try {
    GoTo(std::max(time, 0.0) + delta, true);
  } catch (...) {
    LogCaught("A tween failed and was ended");
    End(true);
  }
  if (over) End(true);
}

void TweenNode::End(bool calls) {
  if (HasEnded()) return;
  // The tie has to be read before the references end, because an ended node with a tie counts as
  // broken.
  calls = calls && GetTie() != Tie::Broken;
  EndReferences();
  EndParts(calls);
  if (calls && started) Call(onEnded);
  // Whoever waits is released even when the other calls are withheld.
  if (waiting) waiting->Complete();
}

// ---- Sequences ----

void SequenceTween::Insert(double start, std::unique_ptr<TweenNode> node) {
  // An endless part would make the sequence's length infinite.
  if (node->loops == kEndless) node->loops = 1;
  length = std::max(length, start + node->Total());
  lastStart = start;
  // Finds the place after all parts with the same start, so these keep the order in which they
  // were inserted.
  auto after = std::upper_bound(parts.begin(), parts.end(), start,
                                [](double value, const Part& part) { return value < part.start; });
  parts.insert(after, Part{start, std::move(node)});
}

// Without a target of its own it belongs to what its parts change, as long as any of that is left.
TweenNode::Tie SequenceTween::GetTie() const {
  if (target.made) return TweenNode::GetTie();
  Tie result = Tie::None;
  for (const Part& part : parts) {
    const Tie tie = part.node->GetTie();
    if (tie == Tie::Holds) return Tie::Holds;
    if (tie == Tie::Broken) result = Tie::Broken;
  }
  return result;
}

void SequenceTween::KillIf(const std::function<bool(const TweenNode&)>& matches) {
  if (HasEnded()) return;
  if (matches(*this)) return End(true);
  for (size_t i = 0; i < parts.size(); ++i) parts[i].node->KillIf(matches);
  // Ends the sequence itself only when no part holds any more and at least one is broken.
  if (GetTie() == Tie::Broken) End(true);
}

void SequenceTween::Show(double share, bool calls) {
  // Also a mere list of calls has a before and an after.
  const double next = length > 0 ? share * length : share - 1;
  if (next == at) return;
  const bool forward = next > std::exchange(at, next);
  if (forward) {
    for (size_t i = 0; i < parts.size() && parts[i].start < next + kTiny; ++i) {
      if (HasEnded() || (target.made && !target.to)) return;
      TweenNode& node = *parts[i].node;
      if (!node.over && !node.HasEnded() && node.GetTie() != Tie::Broken)
        node.GoTo(next - parts[i].start, calls);
    }
  } else {
    // Goes from the last part to the first, so where several change the same thing, the beginning
    // of the earliest one stands.
    for (size_t i = parts.size(); i-- > 0;) {
      TweenNode& node = *parts[i].node;
      const double inside = next - parts[i].start;
      if (!node.begun || inside > node.Total() || node.HasEnded() || node.GetTie() == Tie::Broken) continue;
      // The -1 takes the part back before its beginning; nothing is called on the way back.
      node.GoTo(inside > kTiny ? inside : -1, false);
    }
  }
}

void SequenceTween::EndParts(bool calls) {
  for (size_t i = 0; i < parts.size(); ++i) parts[i].node->End(calls);
}

// ---- All of them ----

Tweens::Tweens() {
  bag += The<Loop>().On(Phase::Tweens, [this] { Run(); });
  Context::Current().AtEnd(Ending::Work, [this] { running.clear(); });
}

TweenNode& Tweens::Add(std::unique_ptr<TweenNode> node) {
  node->slot = running.size();
  running.push_back(std::move(node));
  return *running.back();
}

void Tweens::KillIf(const std::function<bool(const TweenNode&)>& matches) {
  // Ending a node may call code that adds tweens, so the size is read anew each round.
  for (size_t i = 0; i < running.size(); ++i) {
    if (TweenNode* node = running[i].get()) node->KillIf(matches);
  }
}

void Tweens::Run() {
  const Clock& clock = The<Clock>();
  const size_t count = running.size();  // what begins meanwhile has its turn next time
  for (size_t i = 0; i < count; ++i) {
    // The pointer stays good if the list grows during the update, since only the owning pointers
    // move.
    TweenNode* node = running[i].get();
    if (node && !node->HasEnded()) node->Update(clock);
  }
  std::vector<std::unique_ptr<TweenNode>> ended;  // freed last: what they hold may end others
  size_t kept = 0;
  for (auto& node : running) {
    if (!node) continue;
    if (node->HasEnded()) {
      ended.push_back(std::move(node));
      continue;
    }
    node->slot = kept;
    if (&running[kept] != &node) running[kept] = std::move(node);
    ++kept;
  }
  // The list is compact and its slots are right before the ended nodes are freed.
  running.resize(kept);
}

}  // namespace engine
