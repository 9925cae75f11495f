/*
 * Moves, bears and draws particles. An emitter holds one cloud for its effect and one for each
 * effect nested in it, and advances them once a frame while it is running. A cloud moves its old
 * particles first, then bears new ones, then measures the area they fill. Drawing and Bounds use
 * that state without changing it. When no cloud is alive any more the emitter stops running and
 * raises `ended`; a renderer only finds its emitter and passes the drawing on.
 */
#include "engine/render/particles.h"

#include "engine/core/clock.h"
#include "engine/render/rasteriser.h"

namespace engine {

namespace {

// Show never changes what the game itself draws from its random source.
struct ParticleRandom : Random {
  // A fixed seed, so the sequence of numbers begins the same way each time.
  ParticleRandom() : Random(1) {}
};

// The stops are spread evenly over the life, and there has to be at least one. With three stops a
// share of 0.75 gives place 1.5, halfway between the second and the third.
template <class T>
T AlongLife(const std::vector<T>& stops, float share) {
  const float place = share * float(stops.size() - 1);
  const size_t index = std::min(size_t(place), stops.size() - 1);
  return index + 1 < stops.size() ? Lerp(stops[index], stops[index + 1], place - float(index)) : stops[index];
}

// One number for both directions: a scale of 2 by 8 gives 4. A mirrored place has a negative
// determinant, hence the absolute value.
float ScaleOf(const Affine& place) { return std::sqrt(std::abs(place.Determinant())); }

}  // namespace

// ---- One cloud ----

ParticleCloud::ParticleCloud(Asset<ParticleEffect> source)
    : effect(std::move(source)), lifetime(effect->lifetime), perDistance(effect->perDistance) {
  for (const auto& sprite : effect->sprites) {
    // The diagonal, so that the bounds hold however a particle is turned.
    if (sprite) largestDrawing = std::max(largestDrawing, sprite->size.Length());
  }
  if (const auto& sizes = effect->sizeOverLife; !sizes.empty()) {
    largestDrawing *= *std::max_element(sizes.begin(), sizes.end());
  }
}

void ParticleCloud::Begin() {
  emitting = fresh = true;
  // Time below zero is the delay, in which Emit bears nothing.
  time = -effect->delay;
  // Lies before zero, so that bursts at time 0 are still to come.
  heard = -1;
  due = dueOnWay = 0;
}

void ParticleCloud::Advance(float seconds, const Affine& place) {
  const float scale = effect->stays ? ScaleOf(place) : 1;
  Move(seconds, scale);
  // The first step after Begin takes no time. Without a delay, bursts at time 0 so appear at once,
  // and the way from an outdated `last` is not counted. Emitting after Move leaves newborn
  // particles where they were born for this frame.
  if (emitting) Emit(std::exchange(fresh, false) ? 0 : seconds, place);
  last = {place.dx, place.dy};

  extent = {};
  if (particles.empty()) return;
  Vec2 low = particles[0].at, high = low;
  float largest = 0;
  for (const Particle& each : particles) {
    low = {std::min(low.x, each.at.x), std::min(low.y, each.at.y)};
    high = {std::max(high.x, each.at.x), std::max(high.y, each.at.y)};
    largest = std::max(largest, each.size);
  }
  // Half a diagonal at the largest size any particle can have, added on each side.
  const Vec2 margin = Vec2{0.5f, 0.5f} * (largest * largestDrawing);
  extent = Rect::Between(low - margin, high + margin);
}

void ParticleCloud::Move(float seconds, float scale) {
  const Vec2 pull = effect->gravity * (scale * seconds);
  // An exponential makes drag independent of the frame rate: two half steps slow a particle as
  // much as a whole one.
  const float kept = std::exp(-effect->drag * seconds);
  size_t alive = 0;
  for (Particle& each : particles) {
    each.age += seconds;
    if (each.age >= each.lifetime) continue;
    each.way = (each.way + pull) * kept;
    each.at += each.way * seconds;
    each.angle += each.spin * seconds;
    each.phase += each.tumble * seconds;
    // Living particles close the gaps of the dead and keep their order, so none of them jumps in
    // front of another.
    if (&particles[alive] != &each) particles[alive] = each;
    ++alive;
  }
  particles.resize(alive);
}

void ParticleCloud::Emit(float seconds, const Affine& place) {
  time += seconds;
  if (time < 0) return;
  const float length = effect->duration;
  const Vec2 origin{place.dx, place.dy};

  // The part of this step that lies within the duration. With a duration of 1 and a step of 0.2
  // that ends at 1.1, it is 1 - 0.9 = 0.1. The minimum with `time` below does the same for a step
  // in which the delay ends.
  const float inDuration = effect->loops ? seconds : std::max(0.0f, length - (time - seconds));
  due += effect->perSecond * std::min({seconds, time, inDuration});
  Bear(int(due), place, origin);
  // The fraction is carried over: 2.6 due bears two now and leaves 0.6, so low rates are not lost
  // between frames.
  due -= std::floor(due);

  if (perDistance > 0 && seconds > 0) {
    // `perDistance` counts for 100 units in the effect's own measure, so the way is divided by the
    // scale. The lower limit avoids a division by zero where the place has shrunk to nothing.
    dueOnWay += perDistance * Distance(last, origin) / std::max(1e-6f, ScaleOf(place)) / 100;
    // After a long jump no more are tried than the cloud can hold. They are spread evenly over the
    // way, the last one at its end.
    const int count = std::min(int(dueOnWay), effect->limit);
    for (int i = 1; i <= count; ++i) Bear(1, place, Lerp(last, origin, float(i) / float(count)));
    dueOnWay -= std::floor(dueOnWay);
  }

  while (true) {
    for (const auto& burst : effect->bursts) {
      // A burst counts when it lies after `heard` and no later than `time`, so it comes once in
      // each round.
      if (burst.time <= heard || burst.time > time) continue;
      Bear(int(std::lround(burst.count.Pick(The<ParticleRandom>()) * burstFactor)), place, origin);
    }
    heard = time;
    if (time < length) return;
    if (!effect->loops) break;
    // The next round begins with what is left: with a duration of 1, a time of 1.25 becomes 0.25,
    // and bursts up to there follow in the same frame. A long frame may go through several rounds.
    time -= length;
    heard = -1;
  }
  emitting = false;
}

void ParticleCloud::Bear(int count, const Affine& place, Vec2 from) {
  Random& random = The<ParticleRandom>();
  const ParticleEffect& e = *effect;
  // Particles beyond the limit are dropped and not made up for later.
  for (; count > 0 && particles.size() < size_t(e.limit); --count) {
    Particle born;
    const Vec2 half = e.area * areaFactor * 0.5f;
    if (e.shape == EmissionShape::Box) {
      born.at = {half.x * random.Range(-1.0f, 1.0f), half.y * random.Range(-1.0f, 1.0f)};
    } else {
      const float turn = random.Range(0.0f, 2 * kPi);
      // The root spreads them evenly over the surface. A quarter of the values give a radius of up
      // to 0.5, and that circle holds a quarter of the area.
      const float radius = e.shape == EmissionShape::Ring ? 1 : std::sqrt(random.Value());
      born.at = half * Vec2{std::cos(turn), std::sin(turn)} * radius;
    }
    const float heading = e.direction.Pick(random) * kDegrees;
    Vec2 way{std::cos(heading), std::sin(heading)};
    // A particle born exactly at the centre has no way outward and keeps the effect's direction.
    if (e.outward && born.at != Vec2{}) way = born.at.Normalized();
    born.way = way * e.speed.Pick(random);
    // Draw divides the age by this, so it must not be zero.
    born.lifetime = std::max(0.01f, lifetime.Pick(random));
    born.size = e.size.Pick(random);
    born.angle = e.angle.Pick(random) * kDegrees + (e.alongWay ? std::atan2(way.y, way.x) : 0);
    born.spin = e.spin.Pick(random) * kDegrees;
    born.tumble = e.tumble.Pick(random) * 2 * kPi;
    if (born.tumble != 0) born.phase = random.Range(0.0f, 2 * kPi);
    if (!e.colors.empty()) born.color = e.colors[size_t(random.Range(0, int32_t(e.colors.size())))];
    if (!e.sprites.empty()) born.sprite = uint32_t(random.Range(0, int32_t(e.sprites.size())));
    // Particles that stay are turned into the outer space at birth and no longer follow the
    // emitter. The others keep positions relative to it, so `from` matters only here.
    if (e.stays) {
      born.at = from + place.ApplyDirection(born.at);
      born.way = place.ApplyDirection(born.way);
      born.size *= ScaleOf(place);
      born.angle += std::atan2(place.xy, place.xx);
    }
    particles.push_back(born);
  }
}

Rect ParticleCloud::Bounds(const Affine& place) const {
  if (particles.empty()) return {};
  // The extent is measured in the space the particles live in, which for those that stay needs no
  // further turning.
  return effect->stays ? extent : place.Around(extent);
}

void ParticleCloud::Draw(DrawList& list, const Affine& toTarget, const Affine& place, Color tint,
                         Tone tone) const {
  const ParticleEffect& e = *effect;
  if (particles.empty() || tint.a <= 0) return;
  const Affine view = e.stays ? toTarget : toTarget * place;
  const Material material{e.blend, tone};

  struct Look {
    std::shared_ptr<Texture> texture;
    Vec2 half, low, high;
  };
  std::vector<Look> looks;
  for (const auto& sprite : e.sprites) {
    // Sprites without pixels are left out. The particle's number is therefore taken modulo the
    // rest, and a particle is still drawn when its own sprite is missing.
    if (sprite && HasPixels(*sprite))
      looks.push_back({sprite->region.texture, sprite->size * 0.5f, sprite->UvLow(), sprite->UvHigh()});
  }
  if (looks.empty()) return;

  std::span<Vertex> room;
  const Texture* texture = nullptr;
  for (size_t i = 0; i < particles.size(); ++i) {
    const Particle& each = particles[i];
    const Look& look = looks[each.sprite % looks.size()];
    if (room.empty() || look.texture.get() != texture) {
      texture = look.texture.get();
      // Counts how many particles in a row share the texture, so that they are added in one go.
      // Their order is kept, since later ones lie on top.
      size_t same = i + 1;
      while (same < particles.size() && looks[particles[same].sprite % looks.size()].texture.get() == texture)
        ++same;
      room = list.AddQuads(look.texture, material, same - i);
      if (room.empty()) return;
    }
    const float share = each.age / each.lifetime;
    const float size = e.sizeOverLife.empty() ? each.size : each.size * AlongLife(e.sizeOverLife, share);
    Color color = each.color * tint;
    if (!e.colorOverLife.empty()) color = color * AlongLife(e.colorOverLife, share);
    const uint32_t packed = PackColor(color);

    const float c = std::cos(each.angle), s = std::sin(each.angle);
    // Tumbling squeezes the height by the cosine of the phase. At half a turn it is -1, and the
    // drawing stands upside down.
    const float height = each.tumble == 0 ? look.half.y : look.half.y * std::cos(each.phase);
    const Vec2 right = view.ApplyDirection(Vec2{c, s} * (look.half.x * size));
    const Vec2 up = view.ApplyDirection(Vec2{-s, c} * (height * size));
    const Vec2 at = view.Apply(each.at);
    room[0] = {at - right - up, packed, {look.low.x, look.low.y}};
    room[1] = {at - right + up, packed, {look.low.x, look.high.y}};
    room[2] = {at + right + up, packed, {look.high.x, look.high.y}};
    room[3] = {at + right - up, packed, {look.high.x, look.low.y}};
    room = room.subspan(4);
  }
}

// ---- The component ----

namespace {

// The effect itself comes before its children, so the first cloud is the one that the setters for
// area, lifetime and distance address.
void AddClouds(std::vector<ParticleCloud>& clouds, const Asset<ParticleEffect>& effect) {
  if (!effect) return;
  clouds.emplace_back(effect);
  for (const auto& child : effect->children) AddClouds(clouds, child);
}

}  // namespace

void ParticleEmitter::SetEffect(Asset<ParticleEffect> next) {
  effect = std::move(next);
  clouds.clear();
  AddClouds(clouds, effect);
  // The new clouds do not know the factor yet. Area, lifetime and distance are not set again and
  // have to be given after each change of effect.
  SetBurstFactor(burstFactor);
  // An emitter that is not active yet is started by OnActivated instead.
  if (IsActive() && playsAtOnce) Play();
}

void ParticleEmitter::Play() {
  for (ParticleCloud& cloud : clouds) cloud.Begin();
  running = true;
}

void ParticleEmitter::Stop() {
  // `running` stays set, so that particles already born go on being advanced until OnLateFrame
  // finds none alive.
  for (ParticleCloud& cloud : clouds) cloud.Stop();
}

void ParticleEmitter::Clear() {
  for (ParticleCloud& cloud : clouds) cloud.Clear();
}

bool ParticleEmitter::IsPlaying() const {
  return std::any_of(clouds.begin(), clouds.end(),
                     [](const ParticleCloud& cloud) { return cloud.IsEmitting(); });
}

bool ParticleEmitter::IsAlive() const {
  return std::any_of(clouds.begin(), clouds.end(),
                     [](const ParticleCloud& cloud) { return cloud.IsAlive(); });
}

size_t ParticleEmitter::Count() const {
  size_t count = 0;
  for (const ParticleCloud& cloud : clouds) count += cloud.Count();
  return count;
}

void ParticleEmitter::SetBurstFactor(float factor) {
  burstFactor = factor;
  for (ParticleCloud& cloud : clouds) cloud.burstFactor = factor;
}

void ParticleEmitter::SetAreaFactor(Vec2 factors) {
  if (!clouds.empty()) clouds[0].areaFactor = factors;
}

void ParticleEmitter::SetLifetime(FloatRange seconds) {
  if (!clouds.empty()) clouds[0].lifetime = seconds;
}

void ParticleEmitter::SetPerDistance(float count) {
  if (!clouds.empty()) clouds[0].perDistance = count;
}

Affine ParticleEmitter::Place() const {
  // The interface counts in pixels of the drawings, the world in its own units.
  const float unit = GetObject().HasRect() ? 1 : 1 / kPixelsPerUnit;
  return GetObject().ToWorld() * Affine{unit, 0, 0, unit, 0, 0};
}

void ParticleEmitter::Draw(DrawList& list, const Affine& toTarget, Color tint, Tone tone) const {
  const Affine place = Place();
  for (const ParticleCloud& cloud : clouds) cloud.Draw(list, toTarget, place, tint, tone);
}

Rect ParticleEmitter::Bounds() const {
  const Affine place = Place();
  std::optional<Rect> all;
  for (const ParticleCloud& cloud : clouds) {
    // An empty cloud has an empty rectangle at zero, which would stretch the bounds to there.
    if (cloud.Count() == 0) continue;
    const Rect one = cloud.Bounds(place), other = all.value_or(one);
    all = Rect::Between({std::min(one.x, other.x), std::min(one.y, other.y)},
                        {std::max(one.High().x, other.High().x), std::max(one.High().y, other.High().y)});
  }
  return all.value_or(Rect{});
}

void ParticleEmitter::OnActivated() {
  if (playsAtOnce) Play();
}

void ParticleEmitter::OnLateFrame() {
  if (!running) return;
  const Clock& clock = The<Clock>();
  const float scaled = clock.Delta() * speed, real = clock.UnscaledDelta() * speed;
  const Affine place = Place();
  for (ParticleCloud& cloud : clouds) cloud.Advance(cloud.effect->realTime ? real : scaled, place);
  // Set before `ended` is raised, so that a listener may call Play and the emitter goes on
  // running.
  running = IsAlive();
  if (!running) ended.Raise();
}

void ParticleEmitter::OnDeactivated() {
  Stop();
  Clear();
  // Ends at once and without raising `ended`, as OnLateFrame then returns early.
  running = false;
}

// ---- In the world ----

ParticleEmitter* ParticleRenderer::Emitter() const {
  // Looked up on first use and remembered; while none is found, each call looks again.
  if (!emitter) emitter = GetObject().Find<ParticleEmitter>();
  return emitter.Get();
}

Rect ParticleRenderer::Bounds() const {
  const ParticleEmitter* found = Emitter();
  return found ? found->Bounds() : Rect{};
}

void ParticleRenderer::Draw(DrawList& list, const Affine& toTarget) const {
  if (const ParticleEmitter* found = Emitter()) found->Draw(list, toTarget, ShownColor(), material.tone);
}

}  // namespace engine
