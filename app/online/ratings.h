// The best players by rating, and where this one stands among them.
#pragma once

#include <string>
#include <vector>

#include "match/services/scores.h"
#include "runtime/widgets.h"

struct Standing {
  int rank;  // 0: a gap in the list
  std::string name;
  int rating = 0;
  bool own = false;
};
// The best hundred; who is further down sees the ten around him, too.
std::vector<Standing> standings(std::vector<Score>, const std::string& ownAccount);

class Ratings : public runtime::Component {
 public:
  struct Parts {
    runtime::Given<runtime::Text> message;  // instead of a list
    runtime::Given<runtime::Box> list;
    runtime::Given<runtime::ScrollView> view;
  };
  explicit Ratings(Parts parts) : p(std::move(parts)) {}
  void begin() override;

 private:
  void show(const std::vector<Standing>&);
  Parts p;
};
