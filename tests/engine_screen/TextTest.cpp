/*
 * Follows text from its tags to the screen: TaggedText reads tags into characters and styled
 * spans, TextLayout breaks and places them, TextPainter makes vertices of them, and GlyphPages
 * keeps the images of the glyphs. Place() sets a text and lays it out with the fixture's style, so
 * the style has to be changed before the call. Positions are byte offsets into the characters
 * shown, not into the source with its tags.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <random>

#include "engine/core/Utf8.h"
#include "engine/core/WithoutTags.h"
#include "engine/drawing/Sprite.h"
#include "engine/text/GlyphPages.h"
#include "engine/text/TextPainter.h"

using namespace Engine;

namespace {

// A card twice as wide as high; there are no other pictures.
const Sprite* FindPicture(std::string_view name) {
  // Static, so the pointer handed out stays good. A null answer leaves the sprite's tag standing
  // as plain text.
  static const Sprite card(std::make_shared<Texture>(20, 10));
  return name == "text/G5" || name == "smileys/smile" || name == "text/ornament_0" ? &card : nullptr;
}

// The character that takes a picture's place in the text, three bytes long in UTF-8.
constexpr const char* kPicture = "\uFFFC";

TEST(TaggedText, ReadsItsTagsAndShowsAllElseAsItStands) {
  std::string picture = kPicture;
  std::pair<std::string_view, std::string> cases[] = {
      {"<size=150%><sprite name=G5><size=100%> > Juno", picture + " > Juno"},
      {R"(<sprite="ornament" index=0>Title<sprite name="smile"> )", picture + "Title" + picture + " "},
      {"<u>a</u><link=x>b</link><link=\"https://a.b/?c\">c", "abc"},
      {"a < b, <3, 1<2>, <>", "a < b, <3, 1<2>, <>"},
      {"<sprite name=Nobody>", "<sprite name=Nobody>"},
      {"<size=x><size=><size=-1><color=red><color=#12345><u=1></b></u>",
       "<size=x><size=><size=-1><color=red><color=#12345><u=1></b></u>"},
      {"<size=150%", "<size=150%"},
      {"<link=\"open", "<link=\"open"},
      {R"(<font="Vollkorn Black">a</font><pos=2.5>b<pos=left><pos=nan>)", "a\tb<pos=left><pos=nan>"},
      {"a\xFF", "a\uFFFD"},
  };
  // Known tags vanish, pictures turn into kPicture and a column into a tab. A tag with a bad
  // value, an unknown one or one left open stays as written, and a stray byte becomes U+FFFD.
  for (auto& [text, shown] : cases) EXPECT_EQ(TaggedText::Read(text, FindPicture).characters, shown) << text;
}

TEST(TaggedText, AClosedTagGivesBackWhatWasBefore) {
  auto text = TaggedText::Read("a<color=#FF0000>b<size=24>c<color=#00FF00>d</color>e</size>f</color>g", FindPicture);
  ASSERT_EQ(text.spans.size(), 7u);
  Color red{1, 0, 0, 1}, green{0, 1, 0, 1};
  // One entry for each letter from a to g. Closing green at e gives back red, not the default;
  // closing the size at f gives back 10, the label's own, while red goes on.
  std::optional<Color> colors[] = {{}, red, red, green, red, red, {}};
  float sizes[] = {10, 10, 24, 24, 24, 10, 10};
  for (int i = 0; i < 7; ++i) {
    EXPECT_EQ(text.spans[i].style.color, colors[i]) << i;
    EXPECT_EQ(text.spans[i].style.SizeFor(10), sizes[i]) << i;
  }
}

TEST(TaggedText, WhatOtherPeopleWroteIsNoTag) {
  for (std::string name : {"<size=900%>Bo", "</u><color=#FFFFFF>", "<u", "Bo<", "<3 a<b", "<<u>>"}) {
    // The "u>" behind the name would complete a tag if a "<" at its end were left bare.
    auto text = TaggedText::Read("<u>" + WithoutTags(name) + "u>", FindPicture);
    // WithoutTags() breaks up tags with an unseen U+2060, three bytes in UTF-8; these are taken
    // out to compare what readers see.
    for (size_t at; (at = text.characters.find("\u2060")) != std::string::npos;) text.characters.erase(at, 3);
    EXPECT_EQ(text.characters, name + "u>");
    // One span, since nothing in the name ended the underline or changed the style.
    EXPECT_EQ(text.spans.size(), 1u);
  }
}

class TextLayoutTest : public testing::Test {
 protected:
  void Place(std::string_view text, float width, float height = 1000) {
    layout.SetText(text, TextLayout::Tags::Read, font, FindPicture);
    layout.Place(style, {0, 0, width, height});
  }
  // The lines as they were broken, joined by "|".
  std::string Lines() {
    std::string lines;
    auto& text = layout.Text().characters;
    float y = layout.CaretAt(0).y;
    // Goes by caret steps, not bytes, so a letter and its accent stay in one piece.
    for (size_t at = 0; at < text.size(); at = layout.NextCaret(at, 1)) {
      // y grows upwards, so a lower caret means a new line.
      if (layout.CaretAt(at).y < y) lines += '|';
      y = layout.CaretAt(at).y;
      lines += text.substr(at, layout.NextCaret(at, 1) - at);
    }
    return lines;
  }

  const Font& font = Font::Named("Lato Bold");
  TextStyle style{.size = 20};
  TextLayout layout;
};

TEST_F(TextLayoutTest, BreaksLinesWhereReadersExpectIt) {
  struct Case {
    std::string text;
    float width;
    std::string lines;
  } cases[] = {
      {"one two three", 75, "one two |three"},
      {"one two three", 1000, "one two three"},
      {"a\nb\n", 1000, "a\n|b\n"},
      {"unbreakable", 60, "unbre|akable"},
      {"half-hearted", 80, "half-|hearted"},
      {"Bravo Bo !", 80, "Bravo |Bo !"},
      {"你好，世界！", 50, "你|好，|世|界！"},
      {"e\u0301e\u0301e\u0301", 13, "e\u0301|e\u0301|e\u0301"},
  };
  // Blanks stay at the end of their line, and a hyphen may end one. No line starts with a closing
  // mark, be it "!" or a Chinese comma, and a word wider than the line is cut between letters,
  // though not before an accent.
  for (auto& test : cases) {
    Place(test.text, test.width);
    EXPECT_EQ(Lines(), test.lines);
  }
}

TEST_F(TextLayoutTest, NeverBreaksOtherwiseAtAnotherScale) {
  std::string text = "Whoever empties his hand first may rest his feet on the rail and watch the others sink.";
  Place(text, 200);
  auto lines = Lines();
  float height = layout.PreferredSize(style, 200).y;
  for (float scale : {0.37f, 0.8f, 1.21f, 2.0f, 3.3f}) {
    style.size = 20 * scale;
    // Size and width grow alike, so the breaks must stay. Letter widths rounded to whole pixels
    // would shift them at some scales.
    Place(text, 200 * scale);
    EXPECT_EQ(Lines(), lines);
    EXPECT_NEAR(layout.PreferredSize(style, 200 * scale).y, height * scale, 0.01f);
  }
  // A label as wide as it wishes to be needs one line.
  Vec2 wish = layout.PreferredSize(style);
  EXPECT_EQ(layout.PreferredSize(style, wish.x), wish);
}

TEST_F(TextLayoutTest, FindsTheLargestSizeThatFits) {
  layout.SetText("Captain Bo", TextLayout::Tags::Ignored, font);
  EXPECT_EQ(layout.FittingSize(style, {1000, 1000}, 10, 40), 40);
  // Even the smallest size is too large here; the lower bound comes back nonetheless.
  EXPECT_EQ(layout.FittingSize(style, {5, 5}, 10, 40), 10);
  float size = layout.FittingSize(style, {70, 30}, 10, 40);
  style.size = size;
  EXPECT_LE(layout.PreferredSize(style, 70).y, 30);
  // Half a unit more must not fit, so the answer is at most that far from the best.
  style.size = size + 0.5f;
  Vec2 larger = layout.PreferredSize(style, 70);
  EXPECT_TRUE(larger.x > 70 || larger.y > 30);
}

TEST_F(TextLayoutTest, ShortensWhatDoesNotFit) {
  style.overflow = TextOverflow::Ellipsis;
  for (bool isWrapped : {true, false}) {
    style.isWrapped = isWrapped;
    Place("A long name that nobody can read to its end", 120, 30);
    auto ellipsis = font.GlyphFor(U'…');
    EXPECT_EQ(layout.Glyphs().back().id, ellipsis.id);
    // A glyph's advance is given for size 1, hence the product; the 0.01 allows for rounding.
    EXPECT_LE(layout.Glyphs().back().origin.x + ellipsis.advance * style.size, 120.01f);
  }
  Place("Bo", 120, 30);
  EXPECT_EQ(layout.Glyphs().size(), 2u);
}

TEST_F(TextLayoutTest, KnowsWhatIsUnderAPoint) {
  style.alignment = Alignment::Center;
  Place("See <link=rules>the rules</link> or <link=\"a b\"><sprite name=G5></link>", 400, 40);
  auto& text = layout.Text();
  // A caret stands at the left edge of its character, so one unit to the right is within it.
  auto linkAt = [&](size_t position) { return layout.LinkAt(layout.CaretAt(position).Center() + Vec2(1, 0)); };
  EXPECT_EQ(linkAt(0), "");
  EXPECT_EQ(linkAt(text.characters.find("rules")), "rules");
  EXPECT_EQ(linkAt(text.characters.find(kPicture)), "a b");
  // Centred text leaves the left edge empty, and there is no link there.
  EXPECT_EQ(layout.LinkAt({1, 20}), "");
  for (size_t at : {size_t(0), size_t(5), text.characters.size()}) {
    EXPECT_EQ(layout.PositionAt(layout.CaretAt(at).Center()), at);
    // The way to the source, with its tags, and back has to end where it began.
    EXPECT_EQ(text.FromSource(text.ToSource(at)), at);
  }
  ASSERT_EQ(layout.Pictures().size(), 1u);
  EXPECT_FLOAT_EQ(layout.Pictures()[0].rect.width, layout.Pictures()[0].rect.height * 2);
}

TEST_F(TextLayoutTest, PutsColumnsAtTheSamePlaceWhateverStandsBeforeThem) {
  Place("One<pos=5>a\n<size=50%>Seven</size> and<pos=5>b\nLonger than that<pos=5>c", 400);
  auto& text = layout.Text().characters;
  // Columns are measured in the label's own size, 5 * 20 = 100, although the second line has
  // half-sized text before its column.
  EXPECT_NEAR(layout.CaretAt(text.find("a\n")).x, 100, 0.01f);
  EXPECT_NEAR(layout.CaretAt(text.find("b\n")).x, 100, 0.01f);
  // This line is already past 100, so its tab takes no width and the c follows at once.
  EXPECT_NEAR(layout.CaretAt(text.size() - 1).x, layout.CaretAt(text.size() - 2).x, 0.01f);
  Place("<sprite name=G5><pos=0.5><sprite name=G5>", 400);  // only pictures may be covered
  ASSERT_EQ(layout.Pictures().size(), 2u);
  EXPECT_NEAR(layout.Pictures()[1].rect.x, layout.Pictures()[0].rect.x + 10, 0.01f);
}

TEST_F(TextLayoutTest, ShowsWhatPlayersWrite) {
  for (char32_t character : std::u32string_view(U"éЖשش你한❤👍🙂🎉")) {
    EXPECT_TRUE(font.For(character).Has(character)) << "U+" << std::hex << static_cast<uint32_t>(character);
  }
  // Two code points, the hand and its colour, must melt into one glyph.
  Place("👍🏽", 1000);
  EXPECT_EQ(layout.Glyphs().size(), 1u) << "no sign of its own for the colour of the skin";
}

// Capitals stand for Hebrew letters, and for Arabic ones, which look different in each word; blanks aren't seen.
TEST_F(TextLayoutTest, RunsInTheDirectionOfItsScript) {
  std::map<std::pair<const Font*, uint32_t>, std::string> names;
  // Lays out each character alone to learn which glyph belongs to it, then the whole text, and
  // reads the names off from left to right. Blanks have no glyph and so are missing from the
  // result.
  auto seen = [&](std::string_view text) {
    std::string written;
    for (size_t at = 0; at < text.size();) {
      size_t start = at;
      char32_t character = Utf8::Next(text, at);
      std::string name(text.substr(start, at - start)), letter = name;
      // The two bytes of a Hebrew letter in UTF-8: A gives D7 90, the first of the alphabet.
      if (character >= 'A' && character <= 'Z') letter = {'\xD7', static_cast<char>(0x90 + character - 'A')};
      Place(letter, 1000);
      for (auto& glyph : layout.Glyphs()) names[{glyph.font, glyph.id}] = name;
      written += letter;
    }
    Place(written, 1000);
    auto glyphs = layout.Glyphs();
    std::stable_sort(glyphs.begin(), glyphs.end(), [](auto& a, auto& b) { return a.origin.x < b.origin.x; });
    std::string order;
    for (auto& glyph : glyphs) order += names[{glyph.font, glyph.id}];
    return order;
  };
  const std::pair<const char*, const char*> cases[] = {
      {"say: ABC DE, now", "say:EDCBA,now"}, {"ABC؟", "؟CBA"},     {"A، B؛ C", "C؛B،A"},
      {"A 12.5 B 20:15 C", "C20:15B12.5A"},  {"A. 1, 2", "2,1.A"}, {"A ٣٫٥ B ۲۰", "۲۰B٣٫٥A"},
      {"won ٣٤ to ۲۰", "won٣٤to۲۰"},
  };
  // Hebrew and Arabic run from the right, but numbers within them keep their own order: "A 12.5 B"
  // is seen as "B12.5A".
  for (auto& [text, order] : cases) EXPECT_EQ(seen(text), order);
  EXPECT_EQ(ShapedText(TaggedText::Plain("شكراً"), font).Runs().size(), 1u) << "an accent stays with its letter";
}

TEST_F(TextLayoutTest, TakesAnyBytes) {
  std::mt19937 random(7);
  // A fixed seed, so a failure comes back in the next run.
  std::string_view parts[] = {"<size=150%>", "</u>", "<u>", "<sprite name=G5>", "שלום", "مرحبا",    "12",
                              "\xF0\x9F",    "\n",   "\t",  "\uFFFC",           " ",    "👍🏽", "\u0301",
                              "«",           "\0"};
  DrawList frame;
  TextPainter painter;
  for (int i = 0; i < 300; ++i) {
    std::string text;
    for (int k = random() % 12; k > 0; --k) text += parts[random() % std::size(parts)];
    // One more byte of any value, often not valid UTF-8.
    text += static_cast<char>(random());
    style.overflow = i % 2 ? TextOverflow::Ellipsis : TextOverflow::Overflow;
    Place(text, random() % 100, random() % 60);
    layout.FittingSize(style, {50, 20}, 5, 30);
    // The end of the text is a caret position too, hence <=.
    for (size_t at = 0; at <= layout.Text().characters.size(); ++at) layout.PositionAt(layout.CaretAt(at).Center());
    painter.Paint(frame, layout, [](const std::optional<Color>&) { return kWhite; }, {});
  }
}

// Within a pixel, letters keep their distances; up and down, they stand on whole ones.
TEST_F(TextLayoutTest, LettersLieOnTheScreensPixels) {
  Place("Hill", 100, 31);
  DrawList frame;
  frame.SetScreen({200, 200});
  Mat4 toClip(1);
  // Clip space is 2 wide, so 133 units fill the 200 pixels; the last column then moves the origin
  // to the lower left corner.
  toClip[0][0] = toClip[1][1] = 2 / 133.0f;  // one and a half pixels a unit
  toClip[3] = {-1, -1, 0, 1};
  frame.SetView(toClip);
  TextPainter painter;
  painter.Paint(frame, layout, [](const std::optional<Color>&) { return kWhite; }, {});
  // Four corners for each of the four letters.
  ASSERT_EQ(frame.Vertices().size(), 16u);
  for (auto& vertex : frame.Vertices()) {
    // From units back to pixels. At this scale, corners placed without regard to the screen would
    // fall between pixels.
    Vec2 pixel = Vec2(vertex.position) * 200.0f / 133.0f;
    EXPECT_NEAR(pixel.x, std::round(pixel.x), 0.01f);
    EXPECT_NEAR(pixel.y, std::round(pixel.y), 0.01f);
  }
}

TEST(GlyphPages, EmptyThePageNotSeenForLongest) {
  GlyphPages pages;
  auto& font = Font::Named("Lato Black");
  uint32_t letter = font.GlyphFor('W').id;
  uint64_t frame = 1;
  int first = pages.Find(font, letter, 200, 0).page;
  // 600 sizes, one a frame, are more than the pages hold, so some have to be emptied. The first is
  // used in each frame and must be spared.
  for (float size = 100; size < 250; size += 0.25f) {
    pages.SetFrame(++frame);
    pages.Use(first);
    pages.Find(font, letter, size, 0);
  }
  EXPECT_GT(pages.Version(), 0u);
  EXPECT_LE(pages.PageCount(), 6u);
  // Found where it was: its page was never the one unseen for longest.
  EXPECT_EQ(pages.Find(font, letter, 200, 0).page, first);
}

}  // namespace
