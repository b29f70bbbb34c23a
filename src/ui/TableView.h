#pragma once

#include <algorithm>
#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/input/Handlers.h"
#include "engine/layout/LayoutElement.h"
#include "engine/layout/LinearGroup.h"
#include "engine/widgets/ScrollView.h"

namespace Tessivar {

class TableView;
class TableViewCell;

// Whoever knows what a table shows.
class ITableViewDataSource {
 public:
  virtual ~ITableViewDataSource() = default;
  virtual int32_t GetNumberOfCellsInTableView(TableView& tableView) = 0;
  virtual float GetHeightForCellIndexInTableView(TableView& tableView, int32_t index) = 0;
  // A filled cell. Ask the table for one to use again before making another.
  virtual TableViewCell& GetCellForIndexInTableView(TableView& tableView, int32_t index) = 0;
};

class TableViewCell : public Engine::Component, public Engine::PressHandler, public Engine::SubmitHandler {
 public:
  std::function<void(TableViewCell&)> OnSelection;

  void OnClicked(const Engine::Pointer&) override {
    if (OnSelection) OnSelection(*this);
  }
  void OnSubmitted() override { OnClicked({}); }
  // Cells with the same one serve for each other: those of a class, if nothing else is said. Empty: the cell is not
  // kept.
  virtual std::string ReuseIdentifier() const;
  void SetReuseIdentifier(std::string identifier) { _reuseIdentifier = std::move(identifier); }
  // It is taken off the screen.
  virtual void Clean() {}

 private:
  std::optional<std::string> _reuseIdentifier;
};

// A long list of which only the cells on screen exist. Beside a scroll view whose content has a vertical group.
//
// Cells have the indexes of the data source, rows are counted from the top. They are the same, or the reverse when the
// list starts at the bottom.
class TableView : public Engine::Component {
 public:
  enum class ScrollAnchor : int32_t { Top, Bottom };
  enum class CellAnchor : int32_t { Top, Bottom, Middle };

  Engine::Event<int32_t, bool> OnCellVisibilityChanged;
  Engine::Event<> OnScrollOver;  // a moment after the last movement
  Engine::Event<int32_t> OnCellSelected, OnCellDeselected;

  // Needed only by those who want the table before it is created.
  void Init();

  ITableViewDataSource* DataSource() const { return _dataSource; }
  // It has to outlive the table, or be taken away.
  void SetDataSource(ITableViewDataSource* dataSource);
  ScrollAnchor ScrollingStartingOrder() const { return _scrollingStartingOrder; }
  void SetScrollingStartingOrder(ScrollAnchor anchor);

  // Now; otherwise the next frame does it where it is needed.
  void ReloadData();
  TableViewCell* GetReusableCell(const std::string& reuseIdentifier);

  // For a cell that the data source has, or has no more. False, with an error, when there is no such index.
  bool InsertCellAtIndex(int32_t index);
  bool InsertCellAtIndexAndFocusOnIt(int32_t index, CellAnchor cellAnchor, bool animated);
  bool RemoveCellAtIndex(int32_t index);
  void NotifyCellDimensionsChangedAtIndex(int32_t index);
  void FocusOnCellAtIndex(int32_t index, CellAnchor cellAnchor, bool animated);
  bool IsMovingToCell() const { return _focusTarget.has_value(); }

  TableViewCell* GetCellAtIndex(int32_t index) const;
  int32_t GetIndexOfCell(const TableViewCell& cell) const;  // -1 when it is not on screen
  bool IsCellVisibleAtIndex(int32_t index) const { return GetCellAtIndex(index) != nullptr; }
  // Rows.
  int32_t IndexFirstCellVisible() const { return _rowToVisibleCells.empty() ? 0 : _rowToVisibleCells.begin()->first; }
  int32_t IndexLastCellVisible() const { return _rowToVisibleCells.empty() ? 0 : _rowToVisibleCells.rbegin()->first; }

  // -1 when none is. It stays with its cell, on whichever row that comes to lie. Setting it raises no event.
  int32_t SelectedCellIndex() const { return _selectedIndex; }
  void SetSelectedCellIndex(int32_t index) { _selectedIndex = std::max(index, -1); }
  bool HasSelection() const { return _selectedIndex >= 0; }

  int32_t MaxIndex() const { return static_cast<int32_t>(_rowHeights.size()); }
  bool IsEmpty() const { return _dataSource && Count() == 0; }
  float ContentWidth() const;
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override { Init(); }
  void OnEnabled() override;
  void OnResized() override;
  void OnUpdate() override;
  void OnLateUpdate() override;

 private:
  struct Rows {
    int32_t first, last;  // none when the last is before the first
  };
  int32_t Count() const;
  int32_t IndexOfRow(int32_t row) const { return RowOfIndex(row); }
  int32_t RowOfIndex(int32_t index) const;
  bool IsReady() const { return _scrollView && _layoutGroup && _topContentPlaceholder; }

  void ApplyAnchoring();
  Engine::LayoutElement& AddPlaceholder(const char* name);
  void UpdateContentHeight();
  float ContentHeight() const;
  float ScrollableHeight() const;
  // The summed heights of the rows above.
  float TopOf(int32_t row) const { return row <= 0 ? 0 : _rowEnds[static_cast<size_t>(row) - 1]; }
  int32_t RowAt(float y) const;
  Rows RowsOnScreen() const;

  void ShowRow(int32_t row);
  void Park(int32_t row);
  void ShiftRows(int32_t from, int32_t by);
  void RefreshVisibleRows();
  void FollowFocus();
  void UpdatePlaceholders();
  float PreferredHeight(int32_t row) const;

  void SetScrollY(float position);
  void ShowScrollPosition(float position);
  void OnScrolled(Engine::Vec2 position);
  Engine::Routine AnimateTo(float target);
  Engine::Routine TellScrollOver();
  void FinishFocus();
  void OnCellClicked(TableViewCell& cell);
  void Select(int32_t index);

  ITableViewDataSource* _dataSource = nullptr;
  ScrollAnchor _scrollingStartingOrder = ScrollAnchor::Top;
  bool _restsAtBottom = false;     // when all its rows fit, they lie at the lower edge
  std::vector<float> _rowHeights;  // with the spacing
  std::vector<float> _rowEnds;     // the heights summed up
  std::map<int32_t, Engine::Ref<TableViewCell>> _rowToVisibleCells;
  std::map<std::string, std::deque<Engine::Ref<TableViewCell>>> _reusableCells;
  int32_t _selectedIndex = -1;
  float _scrollY = 0;  // from the top of the content
  bool _requiresReload = false, _requiresRefresh = false, _isInit = false;
  std::optional<float> _focusTarget;  // of a movement that is under way
  Engine::RoutineHandle _focusRoutine, _stabilizationRoutine;
  float _previousPosition = 0;
  Engine::Ref<Engine::Object> _followedFocus;

  Engine::Ref<Engine::ScrollView> _scrollView;
  Engine::Ref<Engine::VerticalGroup> _layoutGroup;
  Engine::Ref<Engine::LayoutElement> _topContentPlaceholder, _bottomContentPlaceholder;
  Engine::Ref<Engine::Object> _reusableCellContainer;
};

}  // namespace Tessivar

template <>
struct Engine::EnumNames<Tessivar::TableView::ScrollAnchor> {
  using Anchor = Tessivar::TableView::ScrollAnchor;
  static constexpr std::pair<std::string_view, Anchor> kNames[] = {{"Top", Anchor::Top}, {"Bottom", Anchor::Bottom}};
};
