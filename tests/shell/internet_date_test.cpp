// The date that a web server says, from a real one on this machine.
#include "app/shell/internet_date.h"

#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <thread>

#include "runtime/store.h"
#include "tests/test_server.h"

namespace {

TEST(InternetDate, IsKeptInTheDevicesOwnTime) {
  const struct {
    const char *header, *entry;
  } cases[] = {{"Date: Fri, 18 Dec 2026 23:28:36 GMT\r\n", "19/12/2026"}, {"", "01/01/01"}, {"Date: soon\r\n", ""}};
  const std::filesystem::path folder = testing::TempDir() + "date" + std::to_string(getpid());
  for (const auto& c : cases) {
    runtime::TestServer server([&](int caller) {
      char request[1000];
      recv(caller, request, sizeof request, 0);
      const std::string answer = std::string("HTTP/1.1 204 No Content\r\n") + c.header + "\r\n";
      send(caller, answer.data(), answer.size(), MSG_NOSIGNAL);
    });
    std::filesystem::create_directories(folder);
    std::ofstream(folder / "services.cfg") << "date.server = http://localhost:" << server.port();
    {
      runtime::App app({.dataFolder = folder.string()});
      app.clock.localOffset = [] { return 120; };
      app.addScene("MainMenu", [](runtime::App& a) { a.create("InternetDate").add<InternetDate>().GetInternetTime(); });
      app.loadScene("MainMenu");
      app.frame(0.01);
      const auto asked = app.logLines().size();
      for (int i = 0; i < 3000 && app.logLines().size() == asked; ++i) {
        app.frame(0.01);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
      }
      app.frame(0.01);
      EXPECT_EQ(app.store().text("InternetTime"), c.entry) << c.header;
    }
    std::filesystem::remove_all(folder);
  }
}

}  // namespace
