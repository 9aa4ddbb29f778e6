// The matches that were played on the table, four to a page.
#pragma once

#include <array>
#include <functional>

#include "app/companion/companion_log_file.h"
#include "runtime/object.h"
#include "runtime/widgets.h"

// One match: the winner stands on the left. "CompanionLogContent".
class CompanionLogContent : public runtime::Component {
 public:
  struct Parts {
    runtime::Given<runtime::Picture> winner, loser;
    runtime::Given<runtime::Text> winnersName, losersName;
    runtime::Given<runtime::Slider> balance;
    std::array<runtime::Ref<runtime::Picture>, 5> stars;
    runtime::Given<runtime::Button> clear;
  };
  explicit CompanionLogContent(Parts parts) : parts_(std::move(parts)) {}
  void PopulateData(const CompanionLogData&, std::function<void()> clear);

 private:
  Parts parts_;
};

class CompanionLog : public runtime::Component {
 public:
  struct Parts {
    std::array<runtime::Ref<runtime::Object>, 4> slots;
    runtime::Given<runtime::Text> page;
    runtime::Given<runtime::Picture> empty;  // says that there is no match yet
    runtime::Given<runtime::Button> next, previous, log, back;
    runtime::Ref<runtime::Button> deleteAll;  // for developers: it doesn't ask
  };
  explicit CompanionLog(Parts parts) : parts_(std::move(parts)) {}

  void begin() override;  // opens the page of the latest matches
  void SetPage(int page);
  void BackPressed();
  void LogPressed();
  void ClearLogPressed();  // the whole log

 private:
  int lastPage() const { return _record.data.empty() ? 0 : int(_record.data.size() - 1) / 4; }
  void turnPage(int by);
  void read();
  void ask(std::size_t place);
  void ClearLog(std::size_t place, const CompanionLogData&);
  void change(const std::function<void()>& change);
  Parts parts_;
  CompanionLogRecord _record;
  int page_ = 0;
};
