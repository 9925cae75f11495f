#pragma once

namespace app {

// All that content can name: the types of the tables that the game reads its files with, each with its fields
// and what the sources say of it. The game has to be prepared.
struct Catalogue {
  struct Entry {
    std::string name, about, fields;
  };
  struct Section {
    std::string title, about, shared;  // the fields that all its entries have
    std::vector<Entry> entries;
  };
  std::vector<Section> sections;
  static Catalogue Read();

  // As Markdown; only what has these words in its name or its sentence, or all of it.
  std::string Write(std::string_view wanted = {}) const;
};

}  // namespace app
