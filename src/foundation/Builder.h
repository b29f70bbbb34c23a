#pragma once

#include <memory>
#include <string>
#include <vector>

#include "foundation/Either.h"

namespace Tessivar {

struct BuilderErrors {
  std::string badField, reason;
  std::string ToString() const { return "'" + badField + "' field is badly formatted. The reason is '" + reason + "'"; }
};

// Base of the builders of immutable records of type T. A builder has the fields to set and is a friend of T, whose
// constructor takes it.
template <class T>
class Builder {
 public:
  using Result = Either<std::shared_ptr<const T>, std::vector<BuilderErrors>>;

  virtual ~Builder() = default;

  Result Build(bool mustValidate) const {
    if (mustValidate) {
      if (auto errors = Validate(); !errors.empty()) return Result::newWithError(std::move(errors));
    }
    return Result::newWithValue(Create());
  }

 protected:
  virtual std::vector<BuilderErrors> Validate() const = 0;
  virtual std::shared_ptr<const T> Create() const = 0;
};

}  // namespace Tessivar
