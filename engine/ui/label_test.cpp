/*
 * Checks labels on a canvas: that a fitter sizes them, that tags vanish from the shown text, and
 * that a key follows the language while a plain text does not. The fixtures open a window and, for
 * translations, write a small content folder that is removed afterwards.
 */
#include "engine/ui/label.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "engine/core/loop.h"
#include "engine/data/content.h"
#include "engine/render/window.h"
#include "engine/ui/canvas.h"

namespace engine::ui {
namespace {

struct LabelTest : testing::Test {
  Context context;
  Object* root = nullptr;

  LabelTest() {
    The<Window>().Open({720, 1280});
    root = &CreateObject("root");
    root->Add<Canvas>();
  }
  Label& Make() { return root->AddChild("label").Add<Label>(); }
};

TEST_F(LabelTest, ATextMakesItsLayoutAsLargeAsItNeeds) {
  Label& label = Make();
  label.GetObject().Add<ContentFitter>().SetFit(Fit::Preferred, Fit::Preferred);
  label.SetText("A");
  // Layouts are finished in a phase of the loop, so the size is only right after a step.
  The<Loop>().Step(0.02f);
  const Vec2 small = label.Rect().Size();
  label.SetText("A longer text");
  The<Loop>().Step(0.02f);
  EXPECT_GT(label.Rect().Size().x, small.x * 4);
  // The wanted width is taken without a limit, so even the longer text stays on one line.
  EXPECT_EQ(label.Rect().Size().y, small.y);
  EXPECT_FALSE(label.Layout().IsCut());
}

TEST_F(LabelTest, TagsAreNotShownAndColourTheirPartOnly) {
  Label& label = Make();
  TextStyle style = label.Style();
  style.richText = true;
  label.SetStyle(style);
  label.SetText("Win <b>12</b>!");
  EXPECT_EQ(label.ShownText(), "Win 12!");
  label.SetColor({1, 0, 0, 0.5f});
  // The tags leave seven letters, as the space counts too.
  EXPECT_EQ(label.Layout().Letters().size(), 7u);
  EXPECT_EQ(label.Layout().Style().color, Color(1, 0, 0, 1));  // fading does not set the text anew
}

struct TranslatedLabelTest : LabelTest {
  // The process id keeps test runs side by side out of each other's folder.
  std::filesystem::path folder =
      std::filesystem::temp_directory_path() / ("label_test_" + std::to_string(getpid()));

  TranslatedLabelTest() {
    std::filesystem::create_directories(folder / "texts");
    std::ofstream(folder / "texts/test.json") << R"({
      "languages": [{ "code": "en", "name": "English" }, { "code": "de", "name": "German" }],
      "terms": { "DAYS": { "en": "{0} days of {1}", "de": "{0} Tage {1}" } } })";
    The<Content>().SetRoot(folder.string());
    The<Translations>().Load({"test"});
  }
  ~TranslatedLabelTest() override { std::filesystem::remove_all(folder); }
};

TEST_F(TranslatedLabelTest, AKeyFollowsTheLanguageWithItsValues) {
  Label& label = Make();
  // The label keeps the view as a std::string of its own, so a later change of language can still
  // fill it in.
  label.SetKey("DAYS", 7, std::string_view("sun"));
  EXPECT_EQ(label.ShownText(), "7 days of sun");
  The<Translations>().SetLanguage("de", false);
  EXPECT_EQ(label.ShownText(), "7 Tage sun");
  label.SetText("fixed");
  The<Translations>().SetLanguage("en", false);
  EXPECT_EQ(label.ShownText(), "fixed");
}

}  // namespace
}  // namespace engine::ui
