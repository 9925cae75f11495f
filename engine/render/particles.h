#pragma once
#include "engine/render/effect.h"
#include "engine/render/world.h"

namespace engine {

// One cloud of particles: only arithmetic, no scene. `place` says where the emitter stands in the world, with
// its units those of the drawings.
class ParticleCloud {
 public:
  explicit ParticleCloud(Asset<ParticleEffect> effect);

  void Begin();
  void Stop() { emitting = false; }  // what lives lives on
  void Clear() { particles.clear(); }
  bool IsEmitting() const { return emitting; }
  bool IsAlive() const { return emitting || !particles.empty(); }
  size_t Count() const { return particles.size(); }

  void Advance(float seconds, const Affine& place);
  void Draw(DrawList& list, const Affine& toTarget, const Affine& place, Color tint, Tone tone) const;
  Rect Bounds(const Affine& place) const;  // in the world; empty when nothing lives

  Asset<ParticleEffect> effect;
  // What users may change while it plays.
  FloatRange lifetime;
  float perDistance = 0;
  float burstFactor = 1;
  Vec2 areaFactor{1, 1};

 private:
  struct Particle {
    Vec2 at, way;  // way is per second
    float age = 0, lifetime = 1;
    float size = 1;
    float angle = 0, spin = 0;  // radians
    float phase = 0, tumble = 0;
    Color color;
    uint32_t sprite = 0;
  };
  void Move(float seconds, float scale);
  void Emit(float seconds, const Affine& place);
  void Bear(int count, const Affine& place, Vec2 from);

  std::vector<Particle> particles;
  bool emitting = false;
  bool fresh = false;  // begun since it last advanced
  float time = 0;      // of its present loop; below 0: the delay
  float heard = -1;    // bursts up to this time have been played
  float due = 0;       // part of the next particle
  float dueOnWay = 0;
  Vec2 last;  // where the emitter was
  float largestDrawing = 0;
  Rect extent;
};

// Plays a particle effect at its object: in the world beside a ParticleRenderer, in the interface drawn by
// it.
//
//   sparks.Play();
//   bag += sparks.OnEnded().Subscribe([this] { Close(); });
//
// It runs the same when nothing is drawn, so that it can time other things.
class ParticleEmitter final : public Component {
 public:
  void SetEffect(Asset<ParticleEffect> next);
  const Asset<ParticleEffect>& Effect() const { return effect; }

  void Play();             // from its beginning; what still lives goes on
  void Stop();             // no more are born; those alive finish their lives
  void Clear();            // removes those alive
  bool IsPlaying() const;  // more are to come
  bool IsAlive() const;    // or some are still to be seen
  size_t Count() const;
  const Event<>& OnEnded() const { return ended; }  // nothing is alive any more, and nothing will come

  float Duration() const { return effect ? effect->duration : 0; }
  bool UsesRealTime() const { return effect && effect->realTime; }
  float Speed() const { return speed; }
  void SetSpeed(float factor) { speed = std::max(0.0f, factor); }
  void SetBurstFactor(float factor);  // how many of a burst's particles come; also of its children's
  // The following change the effect itself, not its children.
  void SetAreaFactor(Vec2 factors);
  FloatRange Lifetime() const { return clouds.empty() ? FloatRange{} : clouds[0].lifetime; }
  void SetLifetime(FloatRange seconds);
  float PerDistance() const { return clouds.empty() ? 0 : clouds[0].perDistance; }
  void SetPerDistance(float count);

  void Draw(DrawList& list, const Affine& toTarget, Color tint = kWhite, Tone tone = Tone::Normal) const;
  Rect Bounds() const;  // in the world

  void OnCreated() override { SetEffect(effect); }
  void OnActivated() override;
  void OnLateFrame() override;
  void OnDeactivated() override;

  static void Fields(auto& self, auto& field) {
    field("effect", self.effect);
    field("playing", self.playsAtOnce);
    field("speed", self.speed, {.min = 0});
  }

 private:
  Affine Place() const;
  Asset<ParticleEffect> effect;
  bool playsAtOnce = true;  // whenever it is switched on
  float speed = 1;
  float burstFactor = 1;
  std::vector<ParticleCloud> clouds;  // the effect's own, then those of its children
  bool running = false;
  EventSource<> ended;
};

// Shows the particles of its object in the world.
class ParticleRenderer final : public WorldGraphic {
 public:
  Rect Bounds() const override;
  void Draw(DrawList& list, const Affine& toTarget) const override;

 private:
  ParticleEmitter* Emitter() const;
  mutable Ref<ParticleEmitter> emitter;
};

}  // namespace engine
