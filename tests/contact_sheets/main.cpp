// contact_sheets FOLDER: puts the pictures of ./check screens together, to be looked at in one go.
// AREA/SAMPLE.png has all of one sample, a row for each size of the window; AREA.png has one of each sample.
#include <cstdio>
#include <filesystem>

#include "engine/data/files.h"
#include "engine/render/texture.h"

namespace fs = std::filesystem;
using engine::Pixels;

namespace {

using Row = std::vector<Pixels>;
// No shrunk picture is wider than kWidest. kGap is the space around and between the pictures of a
// sheet.
constexpr int kWidest = 400, kGap = 8;
constexpr size_t kSamplesInARow = 5;

// The factor is rounded up, so the result fits: 720 wide gives 1119 / 400 = 2 and a picture of
// 360, 1600 gives 4 and one of 400. Columns and rows left over by the division are dropped.
Pixels Shrunk(const fs::path& file) {
  const Pixels whole = Pixels::FromFile(file.string());
  const int factor = (whole.width + kWidest - 1) / kWidest;
  Pixels small(whole.width / factor, whole.height / factor);
  // The mask drops the bits that the shift pushed from one channel into the next. Each quarter is
  // then at most 63, and four of them make at most 252, so no channel carries into its neighbour.
  auto quarter = [&](int x, int y) { return whole.At(x, y) >> 2 & 0x3F3F3F3F; };
  for (int y = 0; y < small.height; ++y) {
    for (int x = 0; x < small.width; ++x) {
      // Four points of the block stand for all of it; with factor 4 they lie 0 and 2 pixels in.
      // With factor 1 all four are the same pixel.
      const int left = x * factor, top = y * factor, right = left + factor / 2, bottom = top + factor / 2;
      small.At(x, y) =
          (quarter(left, top) + quarter(right, top) + quarter(left, bottom) + quarter(right, bottom)) |
          0xFF000000;
    }
  }
  return small;
}

void WriteSheet(const fs::path& folder, std::vector<Row> rows) {
  // Later code asks each row for its first picture, so empty rows must go first.
  std::erase_if(rows, [](const Row& row) { return row.empty(); });
  if (rows.empty()) return;
  int width = 0, height = kGap;
  for (const Row& row : rows) {  // the pictures of one row have one size
    // Five pictures of 360 need 8 + 5 * 368 = 1848.
    width = std::max(width, kGap + int(row.size()) * (row[0].width + kGap));
    height += row[0].height + kGap;
  }
  Pixels sheet(width, height);
  std::fill(sheet.data.begin(), sheet.data.end(), 0xFF202020);
  int top = kGap;
  for (Row& row : rows) {
    int left = kGap;
    for (Pixels& picture : row) {
      for (int y = 0; y < picture.height; ++y)
        std::copy_n(&picture.At(0, y), picture.width, &sheet.At(left, top + y));
      left += picture.width + kGap;
    }
    top += row[0].height + kGap;
  }
  engine::WriteFileSafely(folder.string() + ".png", sheet.ToPng(), {.flush = false});
}

std::vector<fs::path> Inside(const fs::path& folder, std::string_view ending = {}) {  // without one: folders
  std::vector<fs::path> found;
  for (const auto& entry : fs::directory_iterator(folder)) {
    if (ending.empty() ? entry.is_directory() : entry.path().string().ends_with(ending))
      found.push_back(entry);
  }
  // A directory is listed in no fixed order; sorting keeps the sheets alike from run to run.
  std::sort(found.begin(), found.end());
  return found;
}

bool HasNewPictures(const fs::path& sample) {
  const std::string sheet = sample.string() + ".png";
  // A folder's time moves when files are added, removed or renamed in it, not when one is
  // rewritten in place.
  return !fs::exists(sheet) || fs::last_write_time(sheet) < fs::last_write_time(sample);
}

void WriteSample(const fs::path& sample) {
  std::vector<Row> rows;
  for (const char* size : {"upright.png", "narrow.png", "wide.png"}) {
    Row& row = rows.emplace_back();
    for (const fs::path& file : Inside(sample, size)) row.push_back(Shrunk(file));
  }
  WriteSheet(sample, std::move(rows));
}

void WriteArea(const fs::path& area) {
  const std::vector<fs::path> samples = Inside(area);
  // This has to be asked before the loop, as WriteSample renews the sheets that the answer depends
  // on.
  if (std::none_of(samples.begin(), samples.end(), HasNewPictures)) return;
  std::vector<Row> rows(1);
  for (const fs::path& sample : samples) {
    if (HasNewPictures(sample)) WriteSample(sample);
    // A row is begun only when another sample comes, so seven samples make rows of five and two.
    if (rows.back().size() == kSamplesInARow) rows.emplace_back();
    const auto english = Inside(sample, "en_upright.png");
    if (!english.empty()) rows.back().push_back(Shrunk(english.back()));
  }
  WriteSheet(area, std::move(rows));
}

}  // namespace

int main(int count, char** arguments) {
  if (count != 2 || !fs::is_directory(arguments[1])) {
    std::fputs("contact_sheets takes the folder of the pictures\n", stderr);
    return 1;
  }
  for (const fs::path& area : Inside(arguments[1])) WriteArea(area);
}
