#pragma once
#include <set>

#include "engine/ui/label.h"

namespace engine::ui {
class InputField;
}

namespace Tovaru::Clans {

// The emoji that have pictures. A name is the code points in hex: "1f600", "1f44d-1f3fb", "2764-fe0f".
struct EmojiSpritesConfig {
  std::string folder;  // below content/art
  std::vector<std::string> names;

  static void Fields(auto& self, auto& field) {
    field("folder", self.folder, {.required = true});
    field("names", self.names, {.required = true});
  }
};

struct EmojiTextString {
  std::string resultString;         // rich text, in which nothing but the blank boxes is markup
  std::vector<std::string> emojis;  // the picture for each box
};

class EmojiTextStringProcessor {
 public:
  EmojiTextStringProcessor();  // with the emoji of the clans' configuration
  explicit EmojiTextStringProcessor(const EmojiSpritesConfig& config);

  // What has no picture stays as it was written.
  EmojiTextString Process(std::string_view text) const;

 private:
  std::string folder;
  std::set<std::string> names;
};

// Shows what a player has written in the label on its object, with pictures for its emoji.
class EmojiText final : public engine::ui::Element {
 public:
  void SetText(std::string_view text);
  void Follow(engine::ui::InputField& field);  // whose label this is
  size_t PictureCount() const { return pictures.size(); }

  void OnLateFrame() override;
  void Draw(const engine::ui::DrawState& state) override;

  static void Fields(auto& self, auto& field) { field("checkMode", self.checkMode); }

 private:
  engine::ui::Label& Label() const { return GetObject().Get<engine::ui::Label>(); }

  void LoadPictures(const std::vector<std::string>& addresses);

  bool checkMode = false;  // it also follows texts that are given to the label itself
  std::string written;     // into the label
  std::vector<engine::Asset<engine::Sprite>> pictures;
};

}  // namespace Tovaru::Clans
