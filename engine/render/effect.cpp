/*
 * Reads ranges and effects from JSON and sets how effects are found by name. An effect is either
 * written on the spot or named; a name goes through the assets to the load function below, which
 * reads a file whose children come back to the same codec, so loading nests.
 */
#include "engine/render/effect.h"

#include "engine/data/content.h"

namespace engine {

void Codec<FloatRange>::Read(const Json& json, FloatRange& value, Reading& reading) {
  if (json.IsNumber()) {
    value.from = value.to = json.AsFloat();
  } else if (json.Size() == 2 && json[0].IsNumber() && json[1].IsNumber()) {
    value = {json[0].AsFloat(), json[1].AsFloat()};
  } else {
    reading.Fail(json, "expected a number or [from, to]");
  }
}

Json Codec<FloatRange>::Write(const FloatRange& value) {
  // Equal ends shrink to one number, which reads back as the same range.
  if (value.from == value.to) return Json(value.from);
  Json list = Json::List();
  list.Add(value.from);
  list.Add(value.to);
  return list;
}

void Codec<Asset<ParticleEffect>>::Read(const Json& json, Asset<ParticleEffect>& value, Reading& reading) {
  // Emptied first, so that nothing, an empty name or a failed load leaves no effect.
  value = nullptr;
  if (json.IsObject()) {
    auto effect = std::make_shared<ParticleEffect>();
    Codec<ParticleEffect>::Read(json, *effect, reading);
    value = std::move(effect);
  } else if (!json.IsNothing() && !json.Text().empty()) {
    try {
      value = The<Assets<ParticleEffect>>().LoadNow(json.Text());
    } catch (const std::exception& error) {
      reading.Fail(json, "the effect \"" + json.Text() + "\" cannot be used: " + error.what());
    }
  }
}

void DeclareEffects() {
  // The names being loaded, outermost first. If a has the child b and b has the child a, the
  // second a is found here and refused.
  auto open = std::make_shared<std::vector<std::string>>();
  auto file = [](const std::string& name) { return "assets/effects/" + name + ".json"; };
  auto load = [open, file](const std::string& name) {
    if (std::find(open->begin(), open->end(), name) != open->end())
      throw std::runtime_error("it is its own child");
    open->push_back(name);
    // The name must come off however the load ends, or the next load of it would look like a
    // cycle.
    Subscription close = Subscription::Do([open] { open->pop_back(); });
    auto effect = std::make_shared<ParticleEffect>(The<Content>().ReadRecord<ParticleEffect>(file(name)));
    effect->name = name;
    return effect;
  };
  The<Assets<ParticleEffect>>().SetSource(
      {[file](const std::string& name) { return The<Content>().Has(file(name)); }, load, true});
}

}  // namespace engine
