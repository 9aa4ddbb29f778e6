#include "runtime/post.h"

namespace runtime {

std::string Kept::account() const {
  const std::size_t begin = shelf.starts_with("save/") ? 5 : shelf.rfind('/') + 1;
  return shelf.substr(begin, shelf.find('/', begin) - begin);
}

}  // namespace runtime
