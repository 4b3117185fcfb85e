#pragma once

#include "engine/scene/object.h"
#include "masterdata/store/database.h"

// Creates tables that exist as long as the engine.
inline masterdata::Database& AddDatabase(masterdata::DatabaseSources sources) {
  struct Owner : engine::Component {
    explicit Owner(masterdata::DatabaseSources from) : tables(std::move(from)) {}
    masterdata::Database tables;
  };
  masterdata::Database& tables = engine::Object::Create("Tables").Add<Owner>(std::move(sources)).tables;
  tables.LoadLocal();
  return tables;
}
