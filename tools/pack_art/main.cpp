// pack_art OUT FOLDER...: draws every SVG below the folders and packs them into OUT: pages of texels, and index.xml,
// which says where each picture lies. A picture is named by its path below its folder. Everything is drawn anew each
// time.

#include <algorithm>
#include <atomic>
#include <bit>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <functional>
#include <map>
#include <mutex>
#include <pugixml.hpp>
#include <thread>

#include "Page.h"
#include "Picture.h"

namespace fs = std::filesystem;

namespace {

// Each thread takes the next index from a shared counter until the indices run out, so a slow item
// holds up only its own thread. The threads are joined when the vector is destroyed, so every item
// is done on return. The counter is declared before the vector and so outlives them. An exception
// leaving the work would end the program, so the work must catch its own.
void InParallel(size_t count, const std::function<void(size_t)>& work) {
  std::atomic<size_t> next{0};
  std::vector<std::jthread> threads;
  // hardware_concurrency may return 0 when the number is unknown; at least one thread must run or
  // nothing would be done.
  for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i) {
    threads.emplace_back([&] {
      for (size_t item; (item = next++) < count;) work(item);
    });
  }
}

struct File {
  fs::path path;
  std::string name;
};

std::vector<File> FindFiles(const std::vector<fs::path>& folders) {
  std::vector<File> files;
  for (const fs::path& folder : folders) {
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
      if (entry.path().extension() != ".svg") continue;
      // With the folder "art", "art/icons/back.svg" becomes "icons/back". The generic form has
      // forward slashes on every platform, which Folder relies on.
      files.push_back({entry.path(), entry.path().lexically_relative(folder).replace_extension().generic_string()});
    }
  }
  // Directory iteration has no set order; sorting lets the order of the pictures depend on their
  // names instead.
  std::sort(files.begin(), files.end(), [](const File& a, const File& b) { return a.name < b.name; });
  return files;
}

// Names every file that cannot be drawn, then gives up.
std::vector<Picture> DrawAll(const std::vector<File>& files) {
  // Each task writes only the slot of its own file, so no lock is needed and the pictures keep the
  // order of the files, whichever is drawn first.
  std::vector<std::vector<Picture>> drawn(files.size());
  std::atomic<bool> failed = false;
  InParallel(files.size(), [&](size_t i) {
    try {
      drawn[i] = DrawPictures(files[i].path, files[i].name);
    } catch (const std::exception& error) {
      std::fprintf(stderr, "%s: %s\n", files[i].path.c_str(), error.what());
      failed = true;
    }
  });
  // Tested only after all files have been tried, and before Pack touches the output folder, so a
  // bad drawing leaves the earlier output in place.
  if (failed) std::exit(1);
  std::vector<Picture> pictures;
  for (auto& some : drawn) std::move(some.begin(), some.end(), std::back_inserter(pictures));
  return pictures;
}

// For each picture the first one with the same texels.
std::vector<const Picture*> FindEqual(const std::vector<Picture>& pictures) {
  // The pointers kept here and returned lead into the given vector, which must not grow or move
  // while they are in use.
  std::multimap<size_t, const Picture*> known;
  std::vector<const Picture*> firsts;
  for (const Picture& picture : pictures) {
    size_t hash = 0;
    for (const Texels* part : {&picture.plain, &picture.tinted}) {
      std::string_view bytes(reinterpret_cast<const char*>(part->data.data()), part->data.size() * sizeof(uint32_t));
      hash = hash * 31 + std::hash<std::string_view>()(bytes);
    }
    auto [begin, end] = known.equal_range(hash);
    // The hash covers only the bytes: 2 x 8 and 4 x 4 texels of one colour hash alike. Comparing
    // whole Texels tells their sizes apart, and also settles chance collisions.
    auto same = std::find_if(begin, end, [&](const auto& entry) {
      return entry.second->plain == picture.plain && entry.second->tinted == picture.tinted;
    });
    if (same == end) same = known.emplace(hash, &picture);
    firsts.push_back(same->second);
  }
  return firsts;
}

// "icons/back" gives "icons"; a name without a slash gives the empty string, which groups the
// pictures at the top.
std::string Folder(const std::string& name) {
  size_t slash = name.rfind('/');
  return slash == std::string::npos ? "" : name.substr(0, slash);
}

// Writes the numbers with a space after each, then drops the last space, so it needs at least one
// number. 12.5 and 40 give "12.5 40".
template <typename... Numbers>
std::string Joined(Numbers... numbers) {
  std::string text;
  char buffer[32];
  ((std::snprintf(buffer, sizeof buffer, "%g ", double(numbers)), text += buffer), ...);
  text.pop_back();
  return text;
}

// Of large pictures in which much is empty; drawing others cell by cell would not pay.
std::string Gaps(const Picture& picture) {
  // Of 256 cells at most 192 may be filled for the gaps to be told.
  constexpr int kLarge = 256, kMostFilled = kCells * kCells * 3 / 4;
  if (std::max(picture.plain.width, picture.tinted.width) < kLarge) return "";
  Cells cells = FilledCells(picture);
  int filled = 0;
  for (uint16_t row : cells) filled += std::popcount(row);
  if (filled > kMostFilled) return "";
  std::string text;
  // One decimal number for each row, from the top: a row with only its two leftmost cells filled
  // is written as 3.
  for (uint16_t row : cells) text += (text.empty() ? "" : " ") + std::to_string(row);
  return text;
}

// Size, borders, gaps and colour come from the picture itself, but the places from the first
// picture with equal texels, so equal pictures can share texels and still differ in the rest.
void Describe(const Picture& picture, const Placed& placed, size_t page, pugi::xml_node index) {
  pugi::xml_node sprite = index.append_child("sprite");
  sprite.append_attribute("name") = picture.name.c_str();
  sprite.append_attribute("page") = unsigned(page);
  sprite.append_attribute("size") = Joined(picture.width, picture.height).c_str();
  const auto& [left, top, right, bottom] = picture.borders;
  if (left + top + right + bottom > 0) {
    sprite.append_attribute("borders") = Joined(left, top, right, bottom).c_str();
  }
  if (auto gaps = Gaps(picture); !gaps.empty()) sprite.append_attribute("filled") = gaps.c_str();
  auto place = [&](const char* attribute, const Place& part) {
    if (part.width > 0) {
      sprite.append_attribute(attribute) = Joined(part.x, part.y, part.width, part.height).c_str();
    }
  };
  place("plain", placed.plain);
  place("tinted", placed.tinted);
  if (placed.tinted.width > 0) sprite.append_attribute("color") = picture.color.c_str();
}

void Pack(const fs::path& out, const std::vector<Picture>& pictures) {
  std::vector<const Picture*> firsts = FindEqual(pictures);
  std::map<std::string, std::vector<const Picture*>> folders;
  for (size_t i = 0; i < pictures.size(); ++i) {
    // Only the first of equal pictures is laid out. Grouping by folder means that each call of
    // LayOut gets pictures of one folder, and the ordered map keeps the sequence of pages steady.
    if (firsts[i] == &pictures[i]) folders[Folder(pictures[i].name)].push_back(&pictures[i]);
  }
  std::vector<Page> pages;
  for (const auto& [folder, members] : folders) {
    auto more = LayOut(members);
    std::move(more.begin(), more.end(), std::back_inserter(pages));
  }

  // Everything in the output folder is deleted, so it must hold nothing but what this tool writes.
  // It comes after drawing and layout, so an exception there leaves the old files alone.
  fs::remove_all(out);
  fs::create_directories(out);
  InParallel(pages.size(), [&](size_t i) {
    // The position in the vector is the page's number throughout: in the file name, in the order
    // of the page elements and in the page attribute of the sprites.
    std::ofstream(out / ("page-" + std::to_string(i)), std::ios::binary) << FileOf(pages[i]);
  });

  pugi::xml_document document;
  pugi::xml_node index = document.append_child("art");
  index.append_attribute("levels") = kLevels;
  // Points into the pages, which must stay unchanged until the last sprite is described.
  std::map<const Picture*, std::pair<size_t, const Placed*>> places;
  for (size_t i = 0; i < pages.size(); ++i) {
    index.append_child("page").append_attribute("size") = Joined(pages[i].width, pages[i].height).c_str();
    for (const Placed& placed : pages[i].pictures) places[placed.picture] = {i, &placed};
  }
  for (size_t i = 0; i < pictures.size(); ++i) {
    // The key is the first equal picture, since a duplicate was never laid out and has no entry of
    // its own.
    const auto& [page, placed] = places.at(firsts[i]);
    Describe(pictures[i], *placed, page, index);
  }
  if (!document.save_file((out / "index.xml").c_str(), " ")) throw std::runtime_error("cannot write " + out.string());
}

}  // namespace

int main(int count, char** arguments) {
  if (count < 3) {
    std::fputs("usage: pack_art OUT FOLDER...\n", stderr);
    return 2;
  }
  try {
    // The arguments are evaluated before Pack runs, so all files are found and drawn before
    // anything is written.
    Pack(arguments[1], DrawAll(FindFiles({arguments + 2, arguments + count})));
  } catch (const std::exception& error) {
    std::fprintf(stderr, "pack_art: %s\n", error.what());
    return 1;
  }
}
