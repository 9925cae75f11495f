/*
 * Checks how services get into composition roots and how they leave them: by offer or by plain
 * addition, and out again when the offer, the service or the root ends. Each test has an
 * engine::Context before its first engine::The call; DiTest brings one and gathers the log lines,
 * so that refusals which are only logged can be compared. The last two tests put injectors on
 * scene objects, and the final one follows services from scene text into a root and out again.
 */
#include "foundation/base/di.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/scene/templates.h"
#include "foundation/base/scene_injector.h"

namespace Tovaru {
namespace {

struct IVoice {
  using IsOffered = void;
  virtual ~IVoice() = default;
};
struct Dog : IVoice {};

struct DiTest : testing::Test {
  // Stands before injector because members are initialised in order, and the initialiser of
  // injector already calls engine::The.
  engine::Context context;
  DInjector& injector = engine::The<DInjector>();
  std::vector<std::string> lines;
  // Declared after lines, so it is destroyed first, while the vector that its callback writes to
  // still exists.
  engine::Subscription listening;
  DiTest() {
    engine::The<engine::Log>().SilenceConsole();
    listening =
        engine::The<engine::Log>().OnLine().Subscribe([this](auto& line) { lines.push_back(line.text); });
  }
};

TEST(LazyInjectTest, ForgetsAServiceThatHasEndedAndNamesAMissingOne) {
  struct Screen : engine::Referable {
    using IsOffered = void;
  };
  engine::Context context;
  // Made before there is any root, so the lookup has to happen on use and not on construction.
  LazyInject<Screen> screen;
  EXPECT_FALSE(screen);
  CompositionRoot* core = engine::The<DInjector>().CreateCompositionRoot(DITag::core);
  Screen first;
  {
    // The offer lasts as long as this handle: leaving the block withdraws it, although first
    // itself lives on.
    auto offer = DI::Offer(&first);
    EXPECT_EQ(screen.Value(), &first);
  }
  EXPECT_FALSE(screen);
  {
    Screen second;
    // There is no handle here; it is the end of second that makes the service disappear.
    DI::Add(&second);
    EXPECT_EQ(screen.Value(), &second);
  }
  // Dereferencing without a service throws, while the bool test merely answers false.
  EXPECT_THAT([&] { (void)*screen; },
              testing::ThrowsMessage<std::logic_error>(testing::HasSubstr("Screen is used")));
  DI::Add(&first);
  EXPECT_EQ(screen.Value(), &first);
  // This time the service outlives its root, and the end of the root alone is enough to lose it.
  engine::The<DInjector>().DestroyCompositionRoot(core);
  EXPECT_FALSE(screen);
}

TEST_F(DiTest, ServicesAreFoundUnderTheirExactTypeAlsoThroughADependency) {
  CompositionRoot* core = injector.CreateCompositionRoot(DITag::core);
  CompositionRoot* game = injector.CreateCompositionRoot(DITag::game);
  Dog dog;
  LazyInject<IVoice> voice;
  EXPECT_FALSE(voice);
  DI::Add<IVoice>(&dog);
  DI::Add<IVoice>(nullptr);  // does not take the earlier one away
  EXPECT_EQ(voice.Value(), &dog);
  EXPECT_EQ(DI::Get<Dog>(), nullptr);
  EXPECT_EQ(DI::Get<IVoice>(DITag::game), nullptr);
  // From here on a search in game goes on to core, so the voice added there is found until core is
  // destroyed.
  injector.SetRootDependency(*game, DITag::core);
  EXPECT_EQ(DI::Get<IVoice>(DITag::game), &dog);
  injector.DestroyCompositionRoot(core);
  EXPECT_EQ(DI::Get<IVoice>(DITag::game), nullptr);
  // A missing root throws, whereas a service missing from a root that exists gives nullptr.
  EXPECT_THROW(DI::Get<IVoice>(), std::out_of_range);
}

TEST_F(DiTest, DependenciesNeverGoInACircle) {
  CompositionRoot *a = injector.CreateCompositionRoot("a"), *b = injector.CreateCompositionRoot("b"),
                  *c = injector.CreateCompositionRoot("c");
  b->SetDependency(a);
  c->SetDependency(b);
  // By now c depends on b and b on a, so this would close a circle. It is refused with a log line,
  // as is the attempt of a to depend on itself.
  a->SetDependency(c);
  a->SetDependency(a);
  injector.SetRootDependency(*a, "nobody");
  EXPECT_EQ(injector.CreateCompositionRoot("a"), nullptr);
  EXPECT_EQ(a->Get<Dog>(), nullptr);
  EXPECT_EQ(lines, (std::vector<std::string>{
                       "Can't set as dependency own child. Tag \"a\", DependencyTag \"c\"",
                       "Can't set as dependency root as self. Tag \"a\"", "Can't set null or Disposed Root",
                       "Create CompositionRoot with tag \"a\" twice."}));
}

struct Voice final : engine::Component, Injectable<Voice> {};
struct Volume final : Injectable<Volume> {
  int32_t loudness = 0;
  static void Fields(auto& self, auto& field) { field("loudness", self.loudness); }
};

TEST_F(DiTest, ATagLeavesOnlyAnInjectorBehind) {
  struct Tag final : SceneTag {};
  engine::Object& object = engine::CreateObject("Scene");
  object.Add<Tag>();
  EXPECT_EQ(object.Find<Tag>(), nullptr);
  EXPECT_NE(object.Find<SceneInjector>(), nullptr);
}

TEST_F(DiTest, AnInjectorBringsWhatItsSceneHasIntoTheNewRoot) {
  // These are the type names that the scene text below uses, so they are registered before
  // Instantiate reads it.
  engine::The<engine::ComponentTypes>().Add<SceneInjector>("SceneInjector");
  engine::The<engine::ComponentTypes>().Add<Voice>("Voice");
  engine::The<engine::TypeTable<IInjectable>>().Add<Volume>("Volume");
  engine::Object& scene = engine::Instantiate({"scene", engine::Json::Parse(R"({"components": [
      {"type": "SceneInjector", "behaviours": ["#"], "scriptables": [{"type": "Volume", "loudness": 3}]},
      {"type": "Voice"}]})")});
  // The scene is older than both roots. Creating game brings nothing into it; the services arrive
  // with core, where a Get without a tag looks.
  injector.CreateCompositionRoot(DITag::game);
  EXPECT_EQ(DI::Get<Voice>(DITag::game), nullptr);
  injector.CreateCompositionRoot(DITag::core);
  EXPECT_EQ(DI::Get<Voice>(), scene.Find<Voice>());
  EXPECT_EQ(DI::Get<Volume>()->loudness, 3);
  scene.Destroy();
  // The services are expected to be gone only after the loop has made a step, not straight after
  // Destroy.
  engine::The<engine::Loop>().Step(0.02f);
  EXPECT_EQ(DI::Get<Voice>(), nullptr);
  EXPECT_EQ(DI::Get<Volume>(), nullptr);
}

}  // namespace
}  // namespace Tovaru
