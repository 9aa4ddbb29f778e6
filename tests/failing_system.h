// A system that refuses: a disk that fails at a chosen moment, and no thread for anybody.
//
//   for (int n = 1;; ++n) {
//     save what must not get lost;
//     { const FailingDisk disk(folder, n, EIO); start, win, save, end;  if (disk.calls() < n) break; }
//     start again, and expect what was saved first;
//   }
#pragma once

#include <string>

// The n-th call in the folder fails that opens, reads, writes, links, syncs or renames something. While one lives, no
// other thread uses the folder.
class FailingDisk {
 public:
  FailingDisk(const std::string& folder, int n, int error);
  ~FailingDisk();
  FailingDisk(const FailingDisk&) = delete;
  int calls() const;  // so far
};

class NoThreads {
 public:
  NoThreads();
  ~NoThreads();
  NoThreads(const NoThreads&) = delete;
  int refused() const;
};
