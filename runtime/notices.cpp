#include "runtime/notices.h"

#include <spawn.h>
#include <sys/wait.h>

#include "runtime/app.h"

extern char** environ;

namespace runtime {

void Notices::awaken() {
  if (!show) show = [this](const std::string& title, const std::string& text) { showOnDesktop(title, text); };
}

int Notices::schedule(double seconds, std::string title, std::string text) {
  waiting_.push_back(
      {++last_, app().clock.utcMilliseconds() + std::int64_t(seconds * 1000), std::move(title), std::move(text)});
  return last_;
}

void Notices::cancel(int notice) {
  std::erase_if(waiting_, [&](const Notice& n) { return n.number == notice; });
}

void Notices::frameStep() {
  std::erase_if(processes_, [](int process) { return waitpid(process, nullptr, WNOHANG) != 0; });
  if (waiting_.empty()) return;
  const std::int64_t now = app().clock.utcMilliseconds();
  std::erase_if(waiting_, [&](const Notice& n) {
    if (n.due > now) return false;
    show(n.title, n.text);
    return true;
  });
}

// By the desktop's own tool, which may take its time or be missing.
void Notices::showOnDesktop(const std::string& title, const std::string& text) {
  std::string words[] = {"notify-send", "--app-name=" + title.substr(0, title.find(' ')), "--", title, text};
  char* arguments[] = {words[0].data(), words[1].data(), words[2].data(), words[3].data(), words[4].data(), nullptr};
  pid_t process = 0;
  if (posix_spawnp(&process, arguments[0], nullptr, nullptr, arguments, environ) == 0)
    processes_.push_back(process);
  else
    app().log("notice: " + title + ": " + text);
}

}  // namespace runtime
