#pragma once

#include "engine/scene/Template.h"
#include "ui/TableView.h"

namespace Tessivar {

// For data sources: a cell like the template's that was taken off the screen, or else a new one.
template <class Cell>
Cell& CellOf(const Engine::Template<Cell>& model, TableView& tableView) {
  auto* parked = dynamic_cast<Cell*>(tableView.GetReusableCell(model.Read().ReuseIdentifier()));
  return parked ? *parked : model.Instantiate(&tableView.Owner());
}

}  // namespace Tessivar
