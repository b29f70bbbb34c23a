#pragma once

#include <string>
#include <vector>

#include "Picture.h"

// Where a part of a picture lies on a page, in texels from its top left corner.
struct Place {
  int x = 0, y = 0, width = 0, height = 0;
};

// Both parts of a picture, which always share a page.
struct Placed {
  const Picture* picture;
  Place plain, tinted;
};

struct Page {
  int width = 0, height = 0;
  std::vector<Placed> pictures;
};

// Lays pictures out on as few and as full pages as simple shelves allow. Large ones get a page each, so that a screen's
// background doesn't load with its buttons.
std::vector<Page> LayOut(std::vector<const Picture*> pictures);

constexpr int kLevels = 4;

// What the page's file holds: its texels and their smaller versions, each half as wide and high, one after the other.
// They are deflated in strips of 2 MiB, so that several threads can read a page; the strips' packed sizes come first.
std::string FileOf(const Page& page);
