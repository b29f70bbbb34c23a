/*
 * Runs a table view against a list of strings and against rows made from a template, and compares
 * the texts on screen after scrolling, editing, selecting and reloading. The fixture is itself the
 * data source: the table asks it for count, heights and cells, and it takes used cells back from
 * the table before it makes new ones. An edit changes the list first and then tells the table.
 * Shown steps the frames that the layout needs before it reads the rows.
 */
#include <gtest/gtest.h>

#include "tests/support/LogCapture.h"
#include "tests/support/Screen.h"
#include "ui/Focusable.h"
#include "ui/TableRows.h"

using namespace Tessivar;

namespace {

struct Row : TableViewCell {
  std::string text;
};

// Rows 40 high, 10 apart, in a view that shows 200 units of them.
struct TableViewTest : testing::Test, ITableViewDataSource {
  Screen screen;
  std::vector<std::string> rows{"a", "b", "c", "d", "e", "f", "g", "h", "i", "j"};
  // Built from screen, which therefore has to be declared above it. The fields below are not yet
  // set while MakeTable runs; the source is handed over only in the constructor's body, when they
  // are.
  TableView& table = MakeTable();
  int made = 0;
  bool isFocusable = false;
  std::string story;

  TableView& MakeTable() {
    auto& object = screen.Put<Engine::ScrollView>("Table", {0, 0}, nullptr, {300, 200}).Owner();
    auto& content = Engine::Object::Create("Content", &object);
    auto& group = content.Add<Engine::VerticalGroup>();
    group.SetSpacing(10);
    group.SetControl(true, true);
    object.Find<Engine::ScrollView>()->SetContent(&content);
    return object.Add<TableView>();
  }
  TableViewTest() {
    // Makes a handler that notes a sign and an index, so that a selection moving from 1 to 2 reads
    // "-1+2".
    auto tell = [this](const char* what) {
      return [this, what](int32_t index) { story += what + std::to_string(index); };
    };
    table.OnCellSelected.Subscribe(&table, tell("+"));
    table.OnCellDeselected.Subscribe(&table, tell("-"));
    table.SetDataSource(this);
    screen.driver.Step(2);
  }

  int32_t GetNumberOfCellsInTableView(TableView&) override { return static_cast<int32_t>(rows.size()); }
  float GetHeightForCellIndexInTableView(TableView&, int32_t) override { return 40; }
  TableViewCell& GetCellForIndexInTableView(TableView& view, int32_t index) override {
    auto* cell = dynamic_cast<Row*>(view.GetReusableCell("Row"));
    // The comma puts both under the if: made counts the cells created, not those used again.
    if (!cell) cell = &Engine::Object::Create("Row").Add<Row>(), ++made;
    if (isFocusable && !cell->Owner().Find<Focusable>()) {
      cell->Owner().Add<Engine::Selectable>();
      cell->Owner().Add<Focusable>();
    }
    cell->text = rows[static_cast<size_t>(index)];
    return *cell;
  }

  // From the top down, as they are placed.
  std::string Shown() {
    screen.driver.Step(2);
    std::string shown;
    float bottom = 1e9f;
    auto& view = table.Owner().Transform();
    for (auto* row : table.Owner().FindAllInChildren<Row>()) {
      // Measured in the table's own space, where y grows upwards: a row may begin no higher than
      // the one before it ended.
      auto rect = row->Owner().Transform().RectIn(view);
      EXPECT_LE(rect.Top(), bottom + 0.1f) << row->text;
      bottom = rect.y;
      shown += row->text;
    }
    return shown;
  }
};

// Ten rows and nine gaps are 490 high, so a view of 200 can't scroll past 290. Row f ends just
// there and still counts, which gives "fghij". All this scrolling may create six cells at most.
TEST_F(TableViewTest, OnlyWhatIsOnScreenExistsAndIsUsedAgain) {
  EXPECT_EQ(Shown(), "abcd");
  for (int i = 0; i < 10; ++i) {
    table.FocusOnCellAtIndex(i, TableView::CellAnchor::Top, false);
    Shown();
  }
  EXPECT_EQ(Shown(), "fghij");
  EXPECT_LE(made, 6);
  table.FocusOnCellAtIndex(4, TableView::CellAnchor::Middle, true);
  screen.driver.Step(5);
  EXPECT_TRUE(table.IsCellVisibleAtIndex(4));
}

// Setting the index by code is not told, or story would begin with "+1". A shift caused by an edit
// is told, as a deselection of the old index and a selection of the new one.
TEST_F(TableViewTest, EditsKeepWhatIsShownAndChosenRight) {
  table.SetSelectedCellIndex(1);
  rows.insert(rows.begin(), "new");
  EXPECT_TRUE(table.InsertCellAtIndex(0));
  EXPECT_EQ(Shown(), "newabc");
  EXPECT_EQ(story, "-1+2");
  EXPECT_EQ(dynamic_cast<Row&>(*table.GetCellAtIndex(2)).text, "b");

  rows.erase(rows.begin() + 1);
  EXPECT_TRUE(table.RemoveCellAtIndex(1));
  EXPECT_EQ(Shown(), "newbcd");
  EXPECT_EQ(story, "-1+2-2+1");

  table.GetCellAtIndex(2)->OnClicked({});
  EXPECT_EQ(story, "-1+2-2+1-1+2");
  LogCapture log;
  // The list still has ten rows, so index 10 lies beyond it. It becomes valid once the list has
  // grown to eleven, as in MayStandOnItsFoot.
  EXPECT_FALSE(table.InsertCellAtIndex(10));
  EXPECT_TRUE(log.Has("Unable to add the target row: 10 is out of range [0..9]"));
}

// A press on a row goes on while the table is filled anew.
TEST_F(TableViewTest, RowsKeepTheirCellsWhenAllIsReloaded) {
  table.FocusOnCellAtIndex(5, TableView::CellAnchor::Top, false);
  Shown();
  table.FocusOnCellAtIndex(0, TableView::CellAnchor::Top, false);
  Shown();
  auto* second = table.GetCellAtIndex(1);
  table.ReloadData();
  EXPECT_EQ(table.GetCellAtIndex(1), second);
}

TEST_F(TableViewTest, MayStandOnItsFoot) {
  table.SetScrollingStartingOrder(TableView::ScrollAnchor::Bottom);
  EXPECT_EQ(Shown(), "edcba");  // the first one lies at the foot
  EXPECT_TRUE(table.IsCellVisibleAtIndex(0));
  rows.push_back("k");
  table.InsertCellAtIndex(10);
  EXPECT_EQ(Shown(), "edcba");
  table.FocusOnCellAtIndex(10, TableView::CellAnchor::Top, false);
  EXPECT_EQ(Shown().front(), 'k');
}

TEST_F(TableViewTest, TheSelectionStaysWithItsCell) {
  table.SetScrollingStartingOrder(TableView::ScrollAnchor::Bottom);
  table.SetSelectedCellIndex(2);  // before the rows are laid out anew
  EXPECT_EQ(Shown(), "edcba");
  EXPECT_EQ(table.SelectedCellIndex(), 2);

  // Whoever is told can still find the cell that was chosen.
  std::string found;
  table.OnCellDeselected.Subscribe(&table, [&](int32_t index) {
    // The list has changed by now, but the cell still holds its old text. The insertion reports c
    // at 2 and the removal reports it at 3, hence "cc".
    if (auto* cell = dynamic_cast<Row*>(table.GetCellAtIndex(index))) found += cell->text;
  });
  rows.insert(rows.begin(), "new");
  table.InsertCellAtIndex(0);
  EXPECT_EQ(Shown(), "dcbanew");
  rows.erase(rows.begin() + 3);
  table.RemoveCellAtIndex(3);
  EXPECT_EQ(found, "cc");
  EXPECT_FALSE(table.HasSelection());
}

TEST_F(TableViewTest, WhoHearsOfAnEditMayReloadEverything) {
  // Reloads from within the table's own notice, in the middle of an insertion and of a removal.
  // The selection still has to move from 9 to 10, and then to vanish with its row.
  table.OnCellDeselected.Subscribe(&table, [&](int32_t) { table.ReloadData(); });
  table.SetSelectedCellIndex(9);
  rows.insert(rows.begin(), "new");
  table.InsertCellAtIndex(0);
  EXPECT_EQ(table.SelectedCellIndex(), 10);
  rows.pop_back();
  table.RemoveCellAtIndex(10);
  screen.driver.Step();
  EXPECT_EQ(Shown(), "newabc");
  EXPECT_FALSE(table.HasSelection());
}

TEST_F(TableViewTest, ACellCanBeShownBeforeTheFirstFrame) {
  table.SetDataSource(nullptr);
  screen.driver.Step();
  table.SetDataSource(this);
  table.FocusOnCellAtIndex(9, TableView::CellAnchor::Bottom, false);
  EXPECT_EQ(Shown().back(), 'j');
}

TEST_F(TableViewTest, KeysGoThroughAllOfIt) {
  rows.resize(30, "x");
  rows.back() = "end";
  isFocusable = true;
  table.ReloadData();
  screen.driver.Press("Tab");
  // Forty presses are more than the 29 moves to the last row. A focus that went round would end
  // elsewhere, so "+29" shows that it stops there.
  for (int i = 0; i < 40; ++i) {
    screen.driver.Press("Down");  // as fast as can be
  }
  screen.driver.Press("Enter");
  screen.driver.Step();
  EXPECT_EQ(story, "+29");
}

TEST_F(TableViewTest, WithoutSourceOrRowsItIsEmpty) {
  table.SetDataSource(nullptr);
  EXPECT_EQ(Shown(), "");
  auto kept = std::exchange(rows, {});
  table.SetDataSource(this);
  EXPECT_EQ(Shown(), "");
  rows = kept;  // nobody has to say so
  EXPECT_EQ(Shown(), "abcd");
  // With two rows left, index 9 is gone. The table has to ask for the count again before it asks
  // for a cell, as the fixture reads the list without a range check.
  rows = {"a", "b"};  // nor here, though others are about to come into view
  table.FocusOnCellAtIndex(9, TableView::CellAnchor::Bottom, false);
  EXPECT_EQ(Shown(), "ab");
}

// All are as high as their template, and lie edge to edge.
TEST(TableRowsTest, RowsOfATemplateFillATable) {
  Screen screen;
  auto& table = *screen.driver.World().Instantiate("widgets/table-view", &screen.canvas).Find<TableView>();
  auto shown = [&] {
    screen.driver.Step(2);
    std::string texts;
    float foot = 0;
    for (auto* cell : table.Owner().FindAllInChildren<TableViewCell>()) {
      auto place = cell->Transform().RectIn(table.Transform());
      EXPECT_EQ(place.height, 52);
      EXPECT_TRUE(texts.empty() || std::abs(place.Top() - foot) < 0.01f) << place.Top() << " below " << foot;
      foot = place.y;
      texts += cell->Owner().FindInChildren<Engine::Label>()->Text();
    }
    return texts;
  };
  {
    TableRows<Engine::Label> rows;
    ASSERT_TRUE(ParseField("widgets/table-row", rows));
    rows.Show(table, 20, [](Engine::Label& row, int32_t index) { row.SetText(std::to_string(index)); });
    EXPECT_EQ(shown(), "012345");
    table.FocusOnCellAtIndex(19, TableView::CellAnchor::Bottom, false);
    EXPECT_EQ(shown(), "141516171819");
    // A second Show replaces both count and texts, though the table still stands at its end.
    rows.Show(table, 2, [](Engine::Label& row, int32_t index) { row.SetText(std::to_string(index) + "!"); });
    EXPECT_EQ(shown(), "0!1!");
  }
  EXPECT_EQ(shown(), "");  // who filled it is gone
}

TEST_F(TableViewTest, TellsWhenScrollingIsOver) {
  screen.driver.Step(5);
  int over = 0;
  table.OnScrollOver.Subscribe(&table, [&] { ++over; });
  screen.driver.Drag({640, 400}, {640, 300}, 0.5f);
  screen.driver.Step(30);
  EXPECT_EQ(over, 1);
}

}  // namespace
