/*
 * Shows a list of items with rows for only those in or near the view, copied from templates and
 * used again as they scroll out. Calls from outside mostly note what is wanted: a source, edits, a
 * target. Update, run when layouts have finished, carries it out through Fill: edits first, then
 * lanes, lines, the aim and last the rows, each step relying on the one before. The sizes hold one
 * entry for each item, the starts one for each line and a last one for the end.
 */
#include "engine/ui/recycling_list.h"

#include "engine/core/log.h"

namespace engine::ui {

namespace {
constexpr float kSameSize = 0.01f;
}  // namespace

// ---- What the screen says ----

void RecyclingList::OnCreated() {
  RectComponent::OnCreated();
  // Templates are only copied from, so they stay off; Bind switches the row it fills on.
  for (const Ref<Object>& each : templates) {
    if (each) each->SetActive(false);
  }
  if (!content) content = &GetObject().AddChild("Rows");
  content->SetSiblingIndex(0);
  for (size_t i = content->Children().size(); i-- > 0;) {
    Object& child = content->Child(i);
    if (child.Find<ListRow>()) child.Destroy();  // this list is a copy of a live one
  }
  RectTransform& rect = content->GetOrAddRect();
  const bool upright = along == Axis::Vertical;
  // The content spans the list across and is held at its top or left edge, so growth at the far
  // end leaves the rows before it in place.
  rect.SetAnchors(upright ? Vec2{0, 1} : Vec2{0, 0}, upright ? Vec2{1, 1} : Vec2{0, 1});
  rect.SetPivot(upright ? Vec2{0.5f, 1} : Vec2{0, 0.5f});
  rect.SetSizeDelta({});
  rect.SetAnchoredPosition({});
  scroll = &GetObject().GetOrAdd<ScrollView>();
  scroll->SetContent(*content);
  scroll->SetAxes(!upright, upright);
}

void RecyclingList::OnActivated() {
  // The layouts must be done first, because TakeRowSizes reads the sizes they gave the rows.
  updating = The<Layouts>().OnFinished().Subscribe([this] { Update(); });
}

void RecyclingList::SetSource(ListSource next) {
  // Has to come before the source is replaced, so that the old one cleans up what it has bound.
  UnbindAll();
  source = std::move(next);
  sizes.clear();
  edits.clear();
  stale = true;
  target = Target{0, 0, false};
  if (scroll) scroll->Stop();
}

void RecyclingList::Reload() { stale = true; }

void RecyclingList::Change(int32_t index, int32_t count) {
  // Edits are played in order, so each index counts in the list as the edits before it left it. A
  // negative count removes items.
  if (count != 0) edits.push_back({index, count});
}

void RecyclingList::ScrollTo(int32_t index, float seconds, float share, Ease ease) {
  scroll->Stop();
  if (seconds > 0) Update();  // so that it knows the way
  // A jump only sets the target here, and Aim carries it out in the next Update. An empty list has
  // no way to glide along, so there it is a jump too.
  target = Target{index, share, seconds > 0 && !sizes.empty()};
  if (target->smooth) scroll->MoveTo(ContentPosition(OffsetOf(index, share, Seen())), seconds, ease);
}

float RecyclingList::Position() const {
  const Vec2 position = scroll->NormalizedPosition();
  return along == Axis::Vertical ? 1 - position.y : position.x;
}

void RecyclingList::SetPosition(float position) {
  target.reset();
  scroll->Stop();
  scroll->SetNormalizedPosition(along == Axis::Vertical ? Vec2{0, 1 - position} : Vec2{position, 1});
}

ListRow* RecyclingList::RowAt(int32_t index) const {
  for (const Ref<ListRow>& row : rows) {
    if (row && row->bound && row->index == index) return row.Get();
  }
  return nullptr;
}

std::vector<ListRow*> RecyclingList::Rows() const {
  std::vector<ListRow*> result;
  for (const Ref<ListRow>& row : rows) {
    if (row && row->bound) result.push_back(row.Get());
  }
  std::sort(result.begin(), result.end(), [](ListRow* a, ListRow* b) { return a->index < b->index; });
  return result;
}

// ---- Where things are ----

RecyclingList::Window RecyclingList::Seen() const {
  const Vec2 at = content->Rect().AnchoredPosition(), view = content->Parent()->Rect().Size();
  // Scrolling on moves the content up, where y grows, or to the left, where x falls; the sign
  // makes the offset grow in both cases.
  return {along == Axis::Vertical ? at.y : -at.x, Along(along, view), Along(Across(along), view)};
}

Vec2 RecyclingList::ContentPosition(float offset) const {
  return WithAlong(along, content->Rect().AnchoredPosition(), along == Axis::Vertical ? offset : -offset);
}

void RecyclingList::MoveTo(float offset) { content->Rect().SetAnchoredPosition(ContentPosition(offset)); }

int32_t RecyclingList::LineAt(float offset) const {
  const auto next = std::upper_bound(starts.begin(), starts.end(), offset);
  return std::clamp(int32_t(next - starts.begin()) - 1, 0, std::max(0, int32_t(starts.size()) - 2));
}

float RecyclingList::OffsetOf(int32_t index, float share, const Window& seen) const {
  // Needs at least one item, as clamp must not get an upper bound below the lower one; callers
  // check this first.
  const size_t line = size_t(std::clamp(index, 0, Count() - 1) / perLine);
  const float whole = Along(along, content->Rect().Size());
  // The first and the last line come with the air around them.
  const float from = line == 0 ? 0 : starts[line];
  // The start of the next line includes the spacing between the two, which does not belong to this
  // one.
  const float to = line + 2 == starts.size() ? whole : starts[line + 1] - spacing;
  // The share says where in the view the line stands: in a view of 400, a line of 100 that starts
  // at 1000 gives the offset 1000 for share 0, 850 for 0.5 and 700 for 1.
  const float offset = from - (seen.length - (to - from)) * share;
  return std::clamp(offset, 0.0f, std::max(0.0f, whole - seen.length));
}

Object& RecyclingList::TemplateOf(int32_t type) const {
  if (type < 0 || size_t(type) >= templates.size() || !templates[size_t(type)]) {
    throw std::logic_error("The list \"" + GetObject().Path() + "\" has no row of type " +
                           std::to_string(type) + "; name its objects under \"rows\"");
  }
  Object& found = *templates[size_t(type)];
  found.GetOrAddRect();
  return found;
}

float RecyclingList::GuessSize(int32_t index) const {
  return source.size ? source.size(index) : Along(along, TemplateOf(TypeOf(index)).Rect().Size());
}

// ---- Keeping the rows ----

void RecyclingList::Update() {
  if (!source.bind || !content || !scroll) return;
  const Window seen = Seen();
  const bool resized = TakeRowSizes();
  // Nothing has changed since the last time, so an idle list costs little more than the look at
  // its rows' sizes.
  if (!resized && !stale && edits.empty() && !target && seen == window) return;
  try {
    Fill(seen, resized);
  } catch (...) {
    LogCaught("The list \"" + GetObject().Path() + "\" cannot be shown");
    // Without a source Update returns at once, so the failure is not repeated and logged again at
    // every layout; SetSource starts afresh.
    source = {};
  }
}

void RecyclingList::Fill(const Window& seen, bool resized) {
  // Mere scrolling skips all this and goes straight to the rows.
  if (resized || stale || !edits.empty() || seen.breadth != window.breadth) {
    // The first item that is seen stays in its place. At the very start the start stays, so that new items
    // show up.
    int32_t anchor = seen.offset > 0 && !sizes.empty() ? LineAt(seen.offset) * perLine : -1;
    const float before = anchor >= 0 ? starts[size_t(anchor / perLine)] : 0;
    ApplyEdits(anchor);
    MeasureLanes(seen.breadth);
    MeasureLines();
    if (anchor >= 0 && anchor < Count()) {
      // If a line above grows from 50 to 80, the anchor's start moves by 30 and the content is
      // shifted by as much. The number of lanes may have changed as well, so the line is worked
      // out again.
      const float moved = starts[size_t(anchor / perLine)] - before;
      scroll->Shift(WithAlong(along, {}, along == Axis::Vertical ? moved : -moved));
    }
    if (!resized) scroll->PullInside();
  }
  Aim(seen);
  // Read again, since the shift and the aim may have moved the content.
  window = Seen();
  const bool bound = BindRange(window);
  // New rows may still find their sizes; until then a jump keeps its aim.
  if (target && !target->smooth && !bound && !resized) target.reset();
  // Done last, so that a row released and used again in the same pass is not switched off and on.
  for (const Ref<ListRow>& row : rows) {
    if (row && !row->bound) row->GetObject().SetActive(false);
  }
}

bool RecyclingList::TakeRowSizes() {
  // A source that tells sizes is the authority: PlaceRow then sets the rows to them, so there is
  // nothing to read back.
  if (source.size) return false;
  bool changed = false;
  for (const Ref<ListRow>& row : rows) {
    if (!row || !row->bound || row->index >= Count()) continue;
    const float size = Along(along, row->GetObject().Rect().Size());
    float& known = sizes[size_t(row->index)];
    if (std::abs(known - size) < kSameSize) continue;
    known = size;
    changed = true;
  }
  return changed;
}

void RecyclingList::ApplyEdits(int32_t& anchor) {
  for (const Edit& edit : std::exchange(edits, {})) {
    const int32_t from = std::clamp(edit.index, 0, Count()), gone = std::min(-edit.count, Count() - from);
    if (edit.count > 0) {
      // Below 0 means not known yet; the loop at the end fills in a guess.
      sizes.insert(sizes.begin() + from, size_t(edit.count), -1);
    } else {
      sizes.erase(sizes.begin() + from, sizes.begin() + from + gone);
    }
    const int32_t moved = edit.count > 0 ? edit.count : -gone;
    for (const Ref<ListRow>& row : rows) {
      if (!row || row->index < from) continue;
      // Comes before the index changes, so that the clean-up still sees the item the row showed.
      if (row->bound) Unbind(*row);
      // Rows of removed items get -1, later ones move along: taking 2 items out at 3 turns rows 3
      // and 4 to -1 and row 7 to 5. Free rows are renumbered too, because TakeRow goes by the item
      // they last showed.
      row->index = row->index < from - std::min(0, moved) ? -1 : row->index + moved;
    }
    // An anchor at 10 becomes 13 when 3 items come in at 4. If it is removed itself, the place
    // where the gap closed takes over.
    if (anchor >= from) anchor = std::max(from, anchor + moved);
  }
  const int32_t count = std::max(0, source.count());
  // The source has the last word: if the edits do not add up to its count, everything is bound
  // anew. The exchange stands first so that the mark is cleared in either case.
  if (std::exchange(stale, false) || count != Count()) {
    UnbindAll();
    sizes.resize(size_t(count), -1);
    // Sizes measured from rows are kept over a reload as the best guess, but not where the source
    // decides on size or type.
    if (source.size || source.type) std::fill(sizes.begin(), sizes.end(), -1);
  }
  for (int32_t i = 0; i < count; ++i) {
    if (sizes[size_t(i)] < 0) sizes[size_t(i)] = std::max(0.0f, GuessSize(i));
  }
}

void RecyclingList::MeasureLanes(float breadth) {
  const Axis across = Across(along);
  const float room = breadth - padding.Along(across);
  const float own = lanes == 1 && stretch ? room : Along(across, TemplateOf(0).Rect().Size());
  // With no fixed number, as many lanes as fit: room for 320, rows of 100 and spacing of 10 give
  // 330 / 110 = 3. The last lane needs no spacing after it, so one is added to the room; the small
  // extra keeps an exact fit from being lost to rounding.
  perLine =
      lanes > 0 ? lanes : std::max(1, int32_t((room + spacing + kSameSize) / std::max(1.0f, own + spacing)));
  const float gaps = spacing * float(perLine - 1);
  laneBreadth = std::max(0.0f, stretch ? (room - gaps) / float(perLine) : own);
  // What is left over goes half to each side, so the lanes stand in the middle.
  firstLane = padding.Before(across) + (room - gaps - laneBreadth * float(perLine)) / 2;
}

void RecyclingList::MeasureLines() {
  const size_t lines = (sizes.size() + size_t(perLine) - 1) / size_t(perLine);
  starts.resize(lines + 1);
  // Summed as a double, so that rounding does not pile up over a long list.
  double at = padding.Before(along);
  for (size_t line = 0; line < lines; ++line) {
    starts[line] = float(at);
    const auto first = sizes.begin() + ptrdiff_t(line) * perLine;
    // The last line may have fewer items than lanes.
    const auto end = first + std::min(ptrdiff_t(perLine), sizes.end() - first);
    at += double(*std::max_element(first, end)) + spacing;
  }
  starts[lines] = float(at);
  const float after = padding.Along(along) - padding.Before(along);
  // Each line added a spacing after itself; the one after the last line is taken off again.
  SetLength(content->Rect(), along, std::max(0.0f, float(at) - (lines ? spacing : 0) + after));
}

// A jump or a glide goes to its item even when sizes turn out otherwise on the way.
void RecyclingList::Aim(const Window& seen) {
  if (!target || sizes.empty()) return;
  if (target->smooth && Distance(content->Rect().AnchoredPosition(), scroll->glideTo) < 0.1f) {
    scroll->Stop();  // it has arrived; from now on it stays there
    target->smooth = false;
  }
  const bool gliding = scroll->glide.IsActive();
  // A glide that was stopped, a drag or a fling means that the user or another call has taken
  // over, so the target is given up.
  if (target->smooth != gliding || scroll->IsDragged() || scroll->Velocity() != Vec2{}) return target.reset();
  const float offset = OffsetOf(target->index, target->share, seen);
  if (gliding) {
    scroll->glideTo = ContentPosition(offset);
  } else {
    MoveTo(offset);
  }
}

bool RecyclingList::BindRange(const Window& seen) {
  int32_t first = 0, end = 0;
  if (!sizes.empty() && seen.length > 0) {
    first = LineAt(seen.offset - ahead) * perLine;
    end = std::min(Count(), (LineAt(seen.offset + seen.length + ahead) + 1) * perLine);
  }
  // Rows that left the range are released before any is taken, so they can serve the items that
  // came in.
  std::vector<ListRow*> places(size_t(end - first));
  for (const Ref<ListRow>& row : rows) {
    if (!row || !row->bound) continue;
    if (row->index >= first && row->index < end) {
      places[size_t(row->index - first)] = row.Get();
    } else {
      Unbind(*row);
    }
  }
  bool bound = false;
  for (int32_t i = first; i < end; ++i) {
    ListRow* row = places[size_t(i - first)];
    if (!row) {
      row = &TakeRow(i);
      Bind(*row, i);
      bound = true;
    }
    // Rows that stay are placed again too, as the lines may have moved under them.
    PlaceRow(*row);
  }
  return bound;
}

void RecyclingList::PlaceRow(const ListRow& row) const {
  RectTransform& rect = row.GetObject().Rect();
  const Axis across = Across(along);
  if (source.size) SetLength(rect, along, sizes[size_t(row.index)]);
  SetLength(rect, across, laneBreadth);
  PlaceFromCorner(rect, across, firstLane + float(row.index % perLine) * (laneBreadth + spacing));
  PlaceFromCorner(rect, along, starts[size_t(row.index / perLine)]);
}

// Best the one that showed this item before, as after a reload.
ListRow& RecyclingList::TakeRow(int32_t index) {
  const int32_t type = TypeOf(index);
  ListRow* found = nullptr;
  for (const Ref<ListRow>& row : rows) {
    if (!row || row->bound || row->type != type) continue;
    // Any free row of the type will do, but one that last showed this item replaces it.
    if (!found || row->index == index) found = row.Get();
  }
  if (found) return *found;
  const Object& source = TemplateOf(type);
  ListRow& row = Copy(source, content.Get()).Add<ListRow>();
  row.type = type;
  std::erase_if(rows, [](const Ref<ListRow>& each) { return !each; });
  rows.emplace_back(&row);
  return row;
}

void RecyclingList::Bind(ListRow& row, int32_t index) {
  // Marked as bound before the source fills it. If that fails, the row stays bound and is not
  // tried again at every update.
  row.Bind(index, row.type);
  row.GetObject().SetActive(true);
  try {
    source.bind(row);
  } catch (...) {
    LogCaught("Row " + std::to_string(index) + " of \"" + GetObject().Path() + "\" cannot be shown");
  }
}

void RecyclingList::UnbindAll() {
  for (const Ref<ListRow>& row : rows) {
    if (row && row->bound) Unbind(*row);
  }
}

void RecyclingList::Unbind(ListRow& row) {
  row.Unbind([&] {
    if (source.unbind) source.unbind(row);
  });
}

void ListRow::Bind(int32_t itemIndex, int32_t itemType) {
  index = itemIndex;
  type = itemType;
  bound = true;
  ++serial;
}

void ListRow::Unbind(const std::function<void()>& cleanUp) {
  // Cleared first, so that the row counts as free even if the clean-up fails. The index stays, for
  // TakeRow to find the row by.
  bound = false;
  // Changes on binding and on release alike, so a number kept from before no longer matches once
  // the row has moved on.
  ++serial;
  try {
    cleanUp();
    for (const auto& component : GetObject().Components()) {
      if (auto* recycled = dynamic_cast<IRecycled*>(component.get())) recycled->OnRecycled();
    }
  } catch (...) {
    LogCaught("Row " + std::to_string(index) + ", \"" + GetObject().Path() + "\", cannot be cleaned up");
  }
}

}  // namespace engine::ui
