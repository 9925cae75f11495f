/*
 * Reads melodies written as words into notes that have a start and a length in steps.
 * Codec<Melody>::Read passes one text, or each text of a list, to ReadLine, which appends to the
 * same melody, so lines follow one another in time. The melody's step count is the clock they
 * share: AddChord starts notes at it, and ReadLine moves it on by one for every word but the bar.
 */
#include <charconv>

#include "engine/audio/synthesiser.h"

namespace engine {

namespace {

using audio::Melody;

constexpr float kAccent = 1.4f, kSoft = 0.6f;

// "C4", "F#3", "Bb5"; "x" for what has no pitch.
std::optional<int32_t> PitchOf(std::string_view word) {
  if (word == "x") return Melody::Note().pitch;
  // The place of a letter is its distance from C: D is at 2, F at 5, B at 11. Spaces fill the
  // semitones between, so a word that begins with one must be refused before the search.
  constexpr std::string_view kLetters = "C D EF G A B";  // a place for each semitone
  const size_t letter = word.empty() || word[0] == ' ' ? std::string_view::npos : kLetters.find(word[0]);
  if (letter == std::string_view::npos) return std::nullopt;
  word.remove_prefix(1);
  int32_t shift = 0;
  if (word.starts_with('#')) shift = 1;
  if (word.starts_with('b')) shift = -1;
  if (shift != 0) word.remove_prefix(1);
  if (word.size() != 1 || word[0] < '0' || word[0] > '9') return std::nullopt;
  // "A4" gives 12 * 5 + 9 = 69, and "Bb3" gives 12 * 4 + 11 - 1 = 58.
  return 12 * (word[0] - '0' + 1) + int32_t(letter) + shift;
}

bool AddChord(Melody& melody, std::string_view word) {
  float volume = 1;
  if (word.ends_with('!')) volume = kAccent;
  if (word.ends_with('?')) volume = kSoft;
  if (volume != 1) word.remove_suffix(1);
  while (true) {
    const size_t end = std::min(word.find('+'), word.size());
    const std::optional<int32_t> pitch = PitchOf(word.substr(0, end));
    if (!pitch) return false;
    melody.notes.push_back({melody.steps, 1, *pitch, volume});
    if (end == word.size()) return true;
    word.remove_prefix(end + 1);
  }
}

void Hold(Melody& melody) {
  // Goes back over all notes that start with the last one, so "C4+E4 -" makes both two steps long.
  // Without notes it does nothing.
  for (size_t i = melody.notes.size(); i-- > 0 && melody.notes[i].start == melody.notes.back().start;) {
    ++melody.notes[i].steps;
  }
}

void ReadLine(const Json& json, Melody& melody, Reading& reading) {
  std::vector<std::string_view> words;
  for (std::string_view left = json.Text(); !left.empty();) {
    const size_t end = std::min(left.find(' '), left.size());
    if (end > 0) words.push_back(left.substr(0, end));
    left.remove_prefix(std::min(end + 1, left.size()));
  }
  int32_t times = 1;
  // A lone "x" is a note without pitch, so a count needs something before its "x".
  if (!words.empty() && words[0].size() > 1 && words[0].ends_with('x')) {
    const char* end = words[0].data() + words[0].size() - 1;
    const auto [after, error] = std::from_chars(words[0].data(), end, times);
    if (error == std::errc() && after == end) words.erase(words.begin());
    // Even "0x" plays the line once.
    times = std::clamp(times, 1, 100);
  }
  for (int32_t i = 0; i < times; ++i) {
    for (std::string_view word : words) {
      if (word == "|") continue;
      if (word == "-") {
        Hold(melody);
      } else if (word != "." && !AddChord(melody, word)) {
        // Told in the first round only, or "8x" would report the same word eight times. The word
        // still takes up its step.
        if (i == 0) reading.Fail(json, "\"" + std::string(word) + "\" is no note: write C4, F#3+A3, - or .");
      }
      ++melody.steps;
    }
  }
}

}  // namespace

void Codec<Melody>::Read(const Json& json, Melody& value, Reading& reading) {
  value = {};
  if (json.IsText()) return ReadLine(json, value, reading);
  if (!json.IsList()) return reading.Fail(json, "expected notes as a text or a list of texts");
  for (const Json& line : json.AsList()) ReadLine(line, value, reading);
}

}  // namespace engine
