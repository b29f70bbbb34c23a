#pragma once

#include <functional>
#include <stdexcept>

#include "engine/scene/Template.h"
#include "ui/TableView.h"

namespace Tessivar {

// A cell to fill: one that the table no longer shows, or a new one.
template <class Cell>
Cell& ReusableCell(TableView& table, const Engine::Template<Cell>& model) {
  if (auto* parked = table.GetReusableCell(model.Path())) return static_cast<Cell&>(*parked);
  auto& cell = model.Instantiate(&table.Owner());
  cell.SetReuseIdentifier(model.Path());
  return cell;
}

// A list whose rows are all made from one template, named in data. The screen that owns it fills them:
//
//   TableRows<PlayerRow> _players;  // fields("players", _players); players="player-row"
//   _players.Show(*_table, 20, [this](PlayerRow& row, int32_t index) { row.Setup(_ranking[index]); });
//
// `Row` is any component of the template, whose root is a TableViewCell; a Label will often do.
template <class Row>
class TableRows : private ITableViewDataSource {
 public:
  using Fill = std::function<void(Row& row, int32_t index)>;

  TableRows() = default;
  TableRows(const TableRows&) = delete;
  ~TableRows() override {
    if (_table && _table->DataSource() == this) _table->SetDataSource(nullptr);
  }

  // Again whenever there is something else to show. `fill` is kept: rows come and go as the list is scrolled.
  void Show(TableView& table, int32_t count, Fill fill) {
    _table = &table;
    _count = count;
    _fill = std::move(fill);
    table.SetDataSource(this);
  }

  friend bool ParseField(std::string_view text, TableRows& rows) { return ParseField(text, rows._template); }

 private:
  int32_t GetNumberOfCellsInTableView(TableView&) override { return _count; }
  float GetHeightForCellIndexInTableView(TableView&, int32_t) override {
    return _template.Read().Transform().SizeDelta().y;
  }
  TableViewCell& GetCellForIndexInTableView(TableView& table, int32_t index) override {
    auto& cell = ReusableCell(table, _template);
    auto* row = cell.Owner().FindInChildren<Row>(true);
    if (!row) throw std::runtime_error(_template.Path() + " has no " + Engine::Log::TypeName(typeid(Row)));
    _fill(*row, index);
    return cell;
  }

  Engine::Template<TableViewCell> _template;
  Engine::Ref<TableView> _table;
  int32_t _count = 0;
  Fill _fill;
};

}  // namespace Tessivar
