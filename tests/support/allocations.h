#pragma once

#include <cstddef>
#include <cstdlib>
#include <new>

// How often the program has taken memory from the heap. For one source file of a program; the address
// sanitizer brings its own heap, and nothing is counted there.
inline std::size_t allocations = 0;

#ifndef WALKMAP_SANITIZED
void* operator new(std::size_t size) {
  ++allocations;
  if (void* p = std::malloc(size)) return p;
  throw std::bad_alloc();
}
void operator delete(void* p) noexcept { std::free(p); }
void operator delete(void* p, std::size_t) noexcept { std::free(p); }
#endif
