#pragma once

namespace masterdata {

// A column that nobody reads: it travels with its table, but people who edit the table needn't fill it.
// Whoever begins to read it makes it a plain member; from then on the packer asks for it.
template <class Value>
struct Unread {
  Value unread{};
};

}  // namespace masterdata
