#pragma once

#include "engine/core/EnumNames.h"
#include "engine/scene/Component.h"

namespace Tessivar {

// Gives a banner its size, and its place at the upper or lower edge of the screen.
class BannerImageFitter : public Engine::Component {
 public:
  enum class BannerPosition : int32_t { Top, Bottom };

  BannerPosition Position() const { return _position; }
  void SetPosition(BannerPosition position);
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override;

 private:
  void RefreshUI();
  BannerPosition _position = BannerPosition::Top;
};

}  // namespace Tessivar

template <>
struct Engine::EnumNames<Tessivar::BannerImageFitter::BannerPosition> {
  using Position = Tessivar::BannerImageFitter::BannerPosition;
  static constexpr std::pair<std::string_view, Position> kNames[] = {{"Top", Position::Top},
                                                                     {"Bottom", Position::Bottom}};
};
