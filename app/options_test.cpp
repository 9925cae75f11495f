/*
 * Checks Options::Parse with one command line that sets several options, a server address that
 * loses its last slash, and a table of command lines that must throw std::invalid_argument.
 */
#include "app/options.h"

#include <gtest/gtest.h>

namespace app {
namespace {

Options Parse(std::vector<std::string> words) {
  std::vector<char*> arguments;
  for (auto& word : words) arguments.push_back(word.data());
  // The pointers lead into words, which lives until Parse has returned. The result holds strings
  // of its own, so it may outlive them.
  return Options::Parse(arguments);
}

TEST(Options, AreReadOrRefusedWithASentence) {
  const Options options = Parse({"--size", "1080x1920", "--seed", "7", "--headless", "--data", "here"});
  EXPECT_EQ(options.program.width, 1080);
  EXPECT_EQ(options.program.height, 1920);
  EXPECT_EQ(options.program.seed, 7u);
  EXPECT_TRUE(options.program.headless);
  EXPECT_EQ(options.data, "here");
  EXPECT_EQ(Parse({"--server", "http://localhost:8080/"}).server, "http://localhost:8080");
  const std::vector<std::vector<std::string>> wrong{
      {"--size", "big"},        {"--size", "720"},    {"--frames", "-1"},
      {"--seed", "x"},          {"--data"},           {"--data", ""},
      {"--data", "--headless"}, {"--sise"},           {"--server", "nonsense"},
      {"--server", "http://"},  {"--link", "WELCOME"}};
  // Prints the option of the row that failed to throw.
  for (const auto& words : wrong) EXPECT_THROW(Parse(words), std::invalid_argument) << words[0];
}

}  // namespace
}  // namespace app
