/*
 * Shows a long list with cells only for the rows on the screen, while two placeholders take up the
 * height of the rows above and below. Indices belong to the data source, rows count from the top
 * of the content, and the two run in opposite directions when the list starts at the bottom. Row
 * heights are summed into row ends, from which the scroll position gives the rows to show. Changes
 * mostly set a flag: OnUpdate does a pending reload, OnLateUpdate a pending refresh. Cells that
 * leave the screen are parked by identifier and handed out again.
 */
#include "ui/TableView.h"

#include <algorithm>
#include <cmath>

#include "engine/input/EventSystem.h"
#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "foundation/FormatText.h"
#include "foundation/QlorLogger.h"

namespace Tessivar {

namespace {

constexpr auto kModuleName = "TableView";
constexpr float kScrollTimeToFocus = 0.4f, kStabilizationDelay = 0.15f;

// The tolerance grows with the values: around 2000 a difference of 0.002 still counts as equal,
// while below 1 it stays at 0.000001.
bool IsNear(float a, float b) { return std::abs(a - b) <= 1e-6f * std::max({1.0f, std::abs(a), std::abs(b)}); }

}  // namespace

std::string TableViewCell::ReuseIdentifier() const {
  // Cells with no identifier set share a pool by class name. One set to an empty string keeps a
  // cell out of reuse: Park then removes it.
  if (_reuseIdentifier) return *_reuseIdentifier;
  return Engine::Log::ClassName(typeid(*this));
}

void TableView::Describe(Engine::Fields& fields) {
  fields("scrollingStartingOrder", _scrollingStartingOrder);
  fields("restsAtBottom", _restsAtBottom);
  fields("OnCellSelected", OnCellSelected);
  fields("OnCellDeselected", OnCellDeselected);
  fields("OnScrollOver", OnScrollOver);
}

void TableView::Init() {
  // The flag is set before the checks, so a failed setup is reported once and not tried again.
  if (std::exchange(_isInit, true)) return;
  _scrollView = Owner().Find<Engine::ScrollView>();
  if (!_scrollView || !_scrollView->Content()) return QlorLogger::Error(kModuleName, "The scroll view is missing");
  _layoutGroup = Owner().FindInChildren<Engine::VerticalGroup>(true);
  if (!_layoutGroup) return QlorLogger::Error(kModuleName, "The vertical layout group is missing");
  ApplyAnchoring();
  _topContentPlaceholder = &AddPlaceholder("TopContentPlaceholder");
  _bottomContentPlaceholder = &AddPlaceholder("BottomContentPlaceholder");
  _reusableCellContainer = &Engine::Object::Create("ReusableCells", &Owner());
  // Cells parked under an inactive object are not drawn, and need no switching of their own.
  _reusableCellContainer->SetActive(false);
}

void TableView::ApplyAnchoring() {
  bool isTop = _scrollingStartingOrder == ScrollAnchor::Top;
  float edge = isTop ? 1 : 0;
  bool fillsFromTop = isTop && !_restsAtBottom;
  _layoutGroup->SetChildAlignment(fillsFromTop ? Engine::Alignment::Top : Engine::Alignment::Bottom);
  // Anchors and pivot lie on the same edge, so that the content grows away from it when its height
  // changes.
  auto& content = _scrollView->Content()->Transform();
  content.SetAnchors({0, edge}, {1, edge});
  content.SetPivot({0.5f, edge});
}

Engine::LayoutElement& TableView::AddPlaceholder(const char* name) {
  auto& placeholder = Engine::Object::Create(name, _scrollView->Content());
  placeholder.SetActive(false);
  return placeholder.Add<Engine::LayoutElement>();
}

// The pointer is not owned: a source that goes away first must detach itself by setting null, as
// TableRows does. Nothing is asked of the source here, as the rows are loaded later.
void TableView::SetDataSource(ITableViewDataSource* dataSource) {
  _dataSource = dataSource;
  _requiresReload = true;
}

void TableView::SetScrollingStartingOrder(ScrollAnchor anchor) {
  _scrollingStartingOrder = anchor;
  if (IsReady()) ApplyAnchoring();
  _requiresReload = true;
}

// --- Rows

int32_t TableView::Count() const {
  return _dataSource ? _dataSource->GetNumberOfCellsInTableView(const_cast<TableView&>(*this)) : 0;
}

int32_t TableView::RowOfIndex(int32_t index) const {
  // From the bottom, index 0 of 10 is row 9 and index 9 is row 0.
  return _scrollingStartingOrder == ScrollAnchor::Top ? index : MaxIndex() - 1 - index;
}

float TableView::ContentHeight() const { return _scrollView->Content()->Transform().Size().y; }
float TableView::ContentWidth() const { return IsReady() ? _scrollView->Content()->Transform().Size().x : 0; }
float TableView::ScrollableHeight() const { return std::max(ContentHeight() - Transform().Size().y, 0.0f); }

// Each height already includes one spacing, and the ends leave out the padding: heights of 50, 50
// and 30 give ends of 50, 100 and 130. Must follow every change to _rowHeights, or the search in
// RowAt uses old ends.
void TableView::UpdateContentHeight() {
  _rowEnds.resize(_rowHeights.size());
  float end = 0;
  for (size_t i = 0; i < _rowHeights.size(); ++i) _rowEnds[i] = end += _rowHeights[i];
  float height = end + static_cast<float>(_layoutGroup->Padding().Sum(Engine::kVertical));
  // A short list needs content as tall as the view, or there would be no room above it to push it
  // down.
  if (_restsAtBottom) height = std::max(height, Transform().Size().y);
  _scrollView->Content()->Transform().SetHeight(height);
}

// Finds the first row that ends at or after y: with ends of 50, 100 and 130, 60 gives row 1, 50
// gives row 0, and 500 is held to row 2. There must be at least one row, which RowsOnScreen
// checks.
int32_t TableView::RowAt(float y) const {
  auto found = std::lower_bound(_rowEnds.begin(), _rowEnds.end(), y);
  return std::max(static_cast<int32_t>(std::min(found, _rowEnds.end() - 1) - _rowEnds.begin()), 0);
}

TableView::Rows TableView::RowsOnScreen() const {
  // A last row before the first makes RefreshVisibleRows park everything and show nothing.
  if (_rowEnds.empty()) return {0, -1};
  auto padding = static_cast<float>(_layoutGroup->Padding().top);
  // Padding still in view takes room from the rows: with a padding of 20, a scroll of 5 and a view
  // of 100, the rows from 0 to 85 are on the screen.
  float top = std::max(_scrollY - padding, 0.0f), gap = std::max(padding - _scrollY, 0.0f);
  return {RowAt(top), RowAt(top + Transform().Size().y - gap)};
}

// The first row has one more spacing, so that the others lie where the summed heights say.
float TableView::PreferredHeight(int32_t row) const {
  return _rowHeights[static_cast<size_t>(row)] - (row == 0 ? 0 : _layoutGroup->Spacing());
}

// Parks all visible cells, asks the source for its count and every height, then fills the screen
// anew. Parking comes before the heights are replaced, because rows are turned into indices by the
// old count.
void TableView::ReloadData() {
  if (!IsReady()) return;
  // Those on the screen come before the others: rows get their own cells back, and a press goes on.
  auto parked = std::exchange(_reusableCells, {});
  while (!_rowToVisibleCells.empty()) Park(_rowToVisibleCells.begin()->first);
  for (auto& [identifier, cells] : parked) {
    auto& all = _reusableCells[identifier];
    all.insert(all.end(), cells.begin(), cells.end());
  }
  int32_t count = Count();
  _requiresReload = _dataSource && count == 0;  // until there is something to show
  _rowHeights.assign(static_cast<size_t>(count), 0);
  for (int32_t row = 0; row < count; ++row) {
    _rowHeights[static_cast<size_t>(row)] =
        _dataSource->GetHeightForCellIndexInTableView(*this, IndexOfRow(row)) + _layoutGroup->Spacing();
  }
  if (count > 0 && _selectedIndex >= count) _selectedIndex = -1;  // one may be chosen before there is anything
  UpdateContentHeight();
  // The scroll view counts from 1 at the top down to 0: a position of 0.75 with 400 to scroll is
  // 100 from the top.
  _scrollY = std::clamp((1 - _scrollView->VerticalPosition()) * ScrollableHeight(), 0.0f, ScrollableHeight());
  RefreshVisibleRows();
}

void TableView::ShowRow(int32_t row) {
  int32_t index = IndexOfRow(row);
  auto& cell = _dataSource->GetCellForIndexInTableView(*this, index);
  cell.Owner().SetParent(_scrollView->Content(), false);
  cell.OnSelection = [this](TableViewCell& clicked) { OnCellClicked(clicked); };
  if (!cell.Owner().Find<Engine::LayoutElement>()) cell.Owner().Add<Engine::LayoutElement>();
  // Entered before the event, so that a listener can already find the cell by its index.
  _rowToVisibleCells[row] = &cell;
  OnCellVisibilityChanged(index, true);
}

// The row must be among the visible ones. It leaves the map first, which lets the loops that call
// this come to an end even if the cell itself is already gone.
void TableView::Park(int32_t row) {
  auto node = _rowToVisibleCells.extract(row);
  if (auto* cell = node.mapped().Get()) {
    auto identifier = cell->ReuseIdentifier();
    if (identifier.empty()) {
      cell->Owner().Remove();
    } else {
      cell->Clean();
      _reusableCells[identifier].push_back(cell);
      cell->Owner().SetParent(_reusableCellContainer.Get(), false);
    }
  }
  OnCellVisibilityChanged(IndexOfRow(row), false);
}

// Skips cells that were destroyed while parked. Null tells the caller to make a new one, as
// ReusableCell does.
TableViewCell* TableView::GetReusableCell(const std::string& reuseIdentifier) {
  auto& parked = _reusableCells[reuseIdentifier];
  while (!parked.empty()) {
    auto cell = parked.front();
    parked.pop_front();
    if (cell) return cell.Get();
  }
  return nullptr;
}

void TableView::RefreshVisibleRows() {
  // Cleared first, so that a refresh asked for by a listener during this one is not lost.
  _requiresRefresh = false;
  auto [first, last] = RowsOnScreen();
  // Rows that left the screen are parked from both ends before new ones are shown, so that their
  // cells can be used again at once.
  while (!_rowToVisibleCells.empty() && _rowToVisibleCells.begin()->first < first) {
    Park(_rowToVisibleCells.begin()->first);
  }
  while (!_rowToVisibleCells.empty() && _rowToVisibleCells.rbegin()->first > last) {
    Park(_rowToVisibleCells.rbegin()->first);
  }
  for (int32_t row = first; row <= last; ++row) {
    if (_rowToVisibleCells.count(row) == 0) ShowRow(row);
  }
  UpdatePlaceholders();
}

void TableView::UpdatePlaceholders() {
  auto show = [](Engine::LayoutElement& placeholder, float height) {
    placeholder.SetPreferredHeight(std::max(height, 0.0f));
    placeholder.Owner().SetActive(height > 0);
  };
  float above = 0, below = 0;
  if (!_rowToVisibleCells.empty()) {
    above = TopOf(_rowToVisibleCells.begin()->first);
    // The group puts a spacing before the placeholder, so it is taken off here. With the last row
    // visible this is minus one spacing, and the placeholder is hidden.
    below = _rowEnds.back() - TopOf(_rowToVisibleCells.rbegin()->first + 1) - _layoutGroup->Spacing();
  }
  show(*_topContentPlaceholder, above);
  show(*_bottomContentPlaceholder, below);
  // The group lays its children out in sibling order, and the map is sorted by row.
  size_t place = 0;
  _topContentPlaceholder->Owner().SetSiblingIndex(place++);
  for (auto& [row, cell] : _rowToVisibleCells) {
    if (!cell) continue;
    cell->Owner().SetSiblingIndex(place++);
    cell->Owner().Find<Engine::LayoutElement>()->SetPreferredHeight(PreferredHeight(row));
  }
  _bottomContentPlaceholder->Owner().MoveToLast();
}

// --- Changes without a reload

void TableView::ShiftRows(int32_t from, int32_t by) {
  std::map<int32_t, Engine::Ref<TableViewCell>> shifted;
  // Inserting at row 3 moves rows 3 and 4 to 4 and 5 and leaves 3 free for the refresh to fill.
  // When removing, the row itself must be parked first, or the next one would take a key still in
  // use.
  for (auto& [row, cell] : _rowToVisibleCells) shifted[row >= from ? row + by : row] = cell;
  _rowToVisibleCells = std::move(shifted);
}

void TableView::Select(int32_t index) {
  _selectedIndex = index;
  OnCellSelected(index);
}

// The source must already hold the new item: the index is checked against its count, while the
// table still has the old rows.
bool TableView::InsertCellAtIndex(int32_t index) {
  int32_t count = Count();
  if (!IsReady() || index < 0 || index >= count) {
    QlorLogger::Error(kModuleName, FormatText("Unable to add the target row: {0} is out of range [0..{1}]",
                                              std::to_string(index), std::to_string(count - 1)));
    return false;
  }
  int32_t selected = _selectedIndex, rows = MaxIndex();
  bool isSelectionMoved = selected >= index;
  if (isSelectionMoved) OnCellDeselected(selected);  // while its cell still has this index
  if (MaxIndex() == rows) {                          // else who heard it has reloaded all
    float height = _dataSource->GetHeightForCellIndexInTableView(*this, index) + _layoutGroup->Spacing();
    // RowOfIndex would count without the new row. With 5 rows starting from the bottom, a new
    // index 0 becomes row 5, below all the others.
    int32_t row = std::clamp(_scrollingStartingOrder == ScrollAnchor::Top ? index : rows - index, 0, rows);
    _rowHeights.insert(_rowHeights.begin() + row, height);
    ShiftRows(row, 1);
    UpdateContentHeight();
  }
  // The same item stays selected under its new index, and listeners hear of it as a new selection.
  if (isSelectionMoved) Select(selected + 1);
  _requiresRefresh = true;
  return true;
}

bool TableView::InsertCellAtIndexAndFocusOnIt(int32_t index, CellAnchor cellAnchor, bool animated) {
  bool isInserted = InsertCellAtIndex(index);
  FocusOnCellAtIndex(index, cellAnchor, animated);
  return isInserted;
}

// Checked against the rows the table knows, so the source may have dropped the item already.
bool TableView::RemoveCellAtIndex(int32_t index) {
  if (!IsReady() || index < 0 || index >= MaxIndex()) {
    QlorLogger::Error(kModuleName, FormatText("Unable to remove the target row: {0} is out of range [0..{1}]",
                                              std::to_string(index), std::to_string(MaxIndex() - 1)));
    return false;
  }
  int32_t selected = _selectedIndex, row = RowOfIndex(index), rows = MaxIndex();
  if (selected >= index) OnCellDeselected(selected);
  if (selected == index) _selectedIndex = -1;
  if (MaxIndex() == rows) {  // else who heard it has reloaded all
    float height = _rowHeights[static_cast<size_t>(row)];
    // Worked out before the heights change: true only if the whole row lies above the top of the
    // view.
    bool isAbove = TopOf(row + 1) <= _scrollY;
    // Before the shift, while the row still stands for this index.
    if (_rowToVisibleCells.count(row)) Park(row);
    _rowHeights.erase(_rowHeights.begin() + row);
    ShiftRows(row, -1);
    UpdateContentHeight();
    // With a scroll of 300, removing a row of 60 above the view gives 240.
    if (isAbove) ShowScrollPosition(_scrollY - height);  // what is on the screen stays there
  }
  if (selected > index) Select(selected - 1);
  _requiresRefresh = true;
  return true;
}

void TableView::NotifyCellDimensionsChangedAtIndex(int32_t index) {
  if (!IsReady() || !_dataSource || index < 0 || index >= MaxIndex()) {
    QlorLogger::Error(kModuleName,
                      FormatText("A cell is notifying that its dimension changed, but the index {0} is out of bounds",
                                 std::to_string(index)));
    return;
  }
  _rowHeights[static_cast<size_t>(RowOfIndex(index))] =
      _dataSource->GetHeightForCellIndexInTableView(*this, index) + _layoutGroup->Spacing();
  UpdateContentHeight();
  _requiresRefresh = true;
}

// --- Cells

TableViewCell* TableView::GetCellAtIndex(int32_t index) const {
  // Only rows on the screen have cells, so any other index gives null.
  auto found = _rowToVisibleCells.find(RowOfIndex(index));
  return found == _rowToVisibleCells.end() ? nullptr : found->second.Get();
}

int32_t TableView::GetIndexOfCell(const TableViewCell& cell) const {
  for (auto& [row, visible] : _rowToVisibleCells) {
    if (visible == &cell) return IndexOfRow(row);
  }
  return -1;
}

void TableView::OnCellClicked(TableViewCell& cell) {
  int32_t index = GetIndexOfCell(cell);
  // A cell that is no longer visible has no index, and its click is dropped.
  if (index < 0) return;
  // A click on the cell already selected also sends both events.
  if (HasSelection()) OnCellDeselected(_selectedIndex);
  Select(index);
}

// --- Scrolling

void TableView::SetScrollY(float position) {
  if (_rowEnds.empty()) return;
  // The furthest position is the top of the last row, so that a row is left to show.
  float last = TopOf(MaxIndex() - 1) + static_cast<float>(_layoutGroup->Padding().top);
  position = std::clamp(position, 0.0f, last);
  if (position == _scrollY) return;
  _scrollY = position;
  _requiresRefresh = true;
}

void TableView::ShowScrollPosition(float position) {
  // Set before the scroll view is moved: if that comes back through OnScrolled, the position is
  // near enough to be ignored. Content that fits the view has nothing to scroll, and the check
  // also avoids a division by zero.
  SetScrollY(position);
  if (ScrollableHeight() > 0) _scrollView->SetVerticalPosition(1 - _scrollY / ScrollableHeight());
}

void TableView::OnScrolled(Engine::Vec2 position) {
  float scrolled = (1 - position.y) * ScrollableHeight();
  if (!IsNear(scrolled, _scrollY)) SetScrollY(scrolled);
}

void TableView::FocusOnCellAtIndex(int32_t index, CellAnchor cellAnchor, bool animated) {
  if (_requiresReload) ReloadData();  // without its rows nobody knows where a cell lies
  if (!IsReady() || index < 0 || index >= MaxIndex()) {
    QlorLogger::Error(kModuleName,
                      FormatText("Unable to focus on the target index: {0} is out of bounds", std::to_string(index)));
    return;
  }
  _focusRoutine.Stop();
  // An earlier focus still under way jumps to its target, and the new one starts from there.
  FinishFocus();
  int32_t row = RowOfIndex(index);
  float target = TopOf(row) + static_cast<float>(_layoutGroup->Padding().top) + _layoutGroup->Spacing();
  // The space the view has left beside the row. For a row of 50 with its top at 610 in a view of
  // 300 this is 250, so the target is 610 for the top, 485 for the middle and 360 for the bottom.
  float room = Transform().Size().y - (_rowHeights[static_cast<size_t>(row)] - _layoutGroup->Spacing());
  if (cellAnchor == CellAnchor::Bottom) target -= room;
  if (cellAnchor == CellAnchor::Middle) target -= room / 2;
  bool isEnd = cellAnchor == CellAnchor::Bottom && row == MaxIndex() - 1;
  // The last row at the bottom brings the padding below it into view too.
  if (isEnd) target += static_cast<float>(_layoutGroup->Padding().bottom);
  _focusTarget = std::clamp(target, 0.0f, ScrollableHeight());
  if (animated) {
    _focusRoutine = StartRoutine(AnimateTo(*_focusTarget));
  } else {
    FinishFocus();
  }
}

Engine::Routine TableView::AnimateTo(float target) {
  float start = _scrollY;
  double began = Engine::World::Current().Time();
  for (float share = 0; share < 1;) {
    // The times are subtracted before the cast to float, which would lose precision on a large
    // clock value. After 0.1 of the 0.4 seconds the share is 0.25, so a move from 100 to 300
    // stands at 150.
    share = std::min(static_cast<float>(Engine::World::Current().Time() - began) / kScrollTimeToFocus, 1.0f);
    ShowScrollPosition(start + (target - start) * share);
    if (share < 1) co_await Engine::NextFrame();
  }
  FinishFocus();
}

// Does nothing without a target, so it can be called whether or not a focus is under way.
void TableView::FinishFocus() {
  if (!_focusTarget) return;
  ShowScrollPosition(*_focusTarget);
  _focusTarget.reset();
}

Engine::Routine TableView::TellScrollOver() {
  co_await Engine::Seconds(kStabilizationDelay);
  OnScrollOver();
}

void TableView::OnEnabled() {
  if (_scrollView) WhileEnabled(_scrollView->valueChanged.Subscribe(this, &TableView::OnScrolled));
}

void TableView::OnResized() {
  // Only then does the height of the content depend on that of the view. The rows in view may
  // change in either case.
  if (_restsAtBottom && IsReady()) UpdateContentHeight();
  _requiresRefresh = true;
}

void TableView::OnUpdate() {
  if (!IsReady()) return;
  if (_requiresReload) ReloadData();
  float position = _scrollView->VerticalPosition();
  if (IsNear(position, _previousPosition)) return;
  _previousPosition = position;
  // Each movement starts the wait again, so OnScrollOver comes once the position has kept still
  // for 0.15 seconds.
  _stabilizationRoutine.Stop();
  _stabilizationRoutine = StartRoutine(TellScrollOver());
}

// Keys and gamepads can go on only to rows that exist: one they reach at the edge moves to the middle.
void TableView::FollowFocus() {
  auto* system = Engine::EventSystem::Current();
  auto* selected = system ? system->Selected() : nullptr;
  // Acts only when the selection changes, so scrolling away from a selected cell does not pull the
  // list back.
  if (_followedFocus == selected) return;
  _followedFocus = selected;
  auto* cell = selected && !system->HasPressSelected() ? selected->FindInParents<TableViewCell>() : nullptr;
  int32_t index = cell ? GetIndexOfCell(*cell) : -1;
  if (index < 0) return;
  int32_t row = RowOfIndex(index);
  bool isFirst = row == IndexFirstCellVisible();
  if (!isFirst && row != IndexLastCellVisible()) return;
  // The next one is there at once, however fast the keys are.
  float step = _rowHeights[static_cast<size_t>(row)] * (isFirst ? -1.0f : 1.0f);
  // Moves by the row's own height, up from the first row and down from the last, before the slower
  // move to the middle begins.
  ShowScrollPosition(std::clamp(_scrollY + step, 0.0f, ScrollableHeight()));
  FocusOnCellAtIndex(index, CellAnchor::Middle, true);
}

// Comes after the updates, so several changes within a frame cost one refresh. A pending reload is
// left to OnUpdate, as it shows the rows anew anyway.
void TableView::OnLateUpdate() {
  if (!IsReady() || _requiresReload) return;
  FollowFocus();
  if (!_requiresRefresh) return;
  // Whoever gave up his rows may not have said so yet: none that is gone can be asked for.
  Count() < MaxIndex() ? ReloadData() : RefreshVisibleRows();
}

}  // namespace Tessivar
