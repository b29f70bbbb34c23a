#pragma once

#include <string>

#include "engine/scene/Template.h"
#include "foundation/QlorLogger.h"
#include "ui/PopUp.h"
#include "webservices/ShowcaseProduct.h"

namespace Tessivar {

// A popup about the publisher's other games. There is at most one of each kind.
class CrossPromoBasePopup : public Engine::Component {
 public:
  virtual void Dismiss() { Close(); }
  // Leads to a page of the web, and to nothing else.
  static void OpenShop(const ShowcaseProduct& product, const std::string& address);
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;
  // A hidden one goes at once, another fades out first.
  void Close();

  // The one that is there, with an error in the log, or a new one.
  template <class T>
  static T& Instantiate(const Engine::Template<Engine::Object>& path, const char* moduleName, const char* alreadyThere);
};

template <class T>
T& CrossPromoBasePopup::Instantiate(const Engine::Template<Engine::Object>& path, const char* moduleName,
                                    const char* alreadyThere) {
  if (auto* found = Engine::World::Current().Find<T>(true)) {
    QlorLogger::Error(moduleName, alreadyThere);
    return *found;
  }
  return Engine::Template<T>(path.Path()).Instantiate();
}

}  // namespace Tessivar
