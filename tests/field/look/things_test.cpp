/*
 * Checks the models of things on the map against the spot table in the master data. Kinds() joins
 * a fixed list of model numbers with those of all spots, and the geometry and outline tests both
 * run over it. The other tests cover the lookups themselves, including numbers that have no model
 * of their own.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <glm/geometric.hpp>

#include "field/look/figure_models.h"
#include "field/look/model_picture.h"
#include "field/look/spot_looks.h"
#include "field/look/thing_models.h"
#include "masterdata/store/folder_source.h"
#include "masterdata/tables/spot_kinds.h"

using namespace field;
using namespace masterdata;

namespace {

TableOf<SpotKind> Spots() { return LoadFile<SpotKind>(FolderSource(MASTERDATA_FOLDER)).value(); }

// The list is built on the first call and then kept, so the table is read once for it and the
// order stays the same. The outline test relies on that order when it names models by index.
const std::vector<int>& Kinds() {
  static const std::vector<int> kinds = [] {
    std::vector<int> all{301000102, 301000202, 301000302, 301000402, 301000502, 300100202, 303000001,
                         303000002, 303000003, 303000004, 409000101, 600001001, 600010001};
    for (const SpotKind& spot : Spots()) all.push_back(spot.modelId);
    return all;
  }();
  return kinds;
}

TEST(SpotLooks, EveryKindHasItsModelAndItsLogo) {
  for (const SpotKind& spot : Spots()) {
    EXPECT_TRUE(SpotModels().contains(spot.modelId)) << spot.modelId;
    // A logo number of 0 stands for no logo, so it needs no entry.
    EXPECT_TRUE(spot.logoId == 0 || SpotLogos().contains(spot.logoId)) << spot.logoId;
  }
}

TEST(ThingModels, FaceOutwardsAndGetSimplerWithTheDistance) {
  for (const int id : Kinds()) {
    // This starts as a limit of 65,536 vertices for the fine model. It then holds the count of the
    // previous detail, so Fine has to come before Plain, and the plain count is what remains after
    // the loop.
    std::size_t before = 1u << 16;
    for (const Detail detail : {Detail::Fine, Detail::Plain}) {
      const auto model = BuildModel(ThingModel(id), detail);
      EXPECT_LE(model.vertices.size(), before) << "model " << id;
      before = model.vertices.size();
      int inwards = 0;
      for (std::size_t i = 0; i < model.triangles.size(); i += 3) {
        const std::uint32_t* t = &model.triangles[i];
        const glm::vec3 a = model.vertices[t[0]];
        const glm::vec3 face = glm::cross(model.vertices[t[1]] - a, model.vertices[t[2]] - a);
        // The small negative limit lets triangles with almost no area pass, whose product may
        // round to just below zero.
        inwards += glm::dot(face, model.normals[t[0]] + model.normals[t[1]] + model.normals[t[2]]) < -1e-4f;
      }
      EXPECT_EQ(inwards, 0) << "model " << id;
    }
    EXPECT_LT(before, 600u) << "model " << id << " across the street";
  }
}

// Players who can't tell the colours apart still find the shrine.
TEST(ThingModels, AreToldApartByTheirOutlines) {
  constexpr int kPixels = 48;
  std::vector<std::vector<bool>> outlines;
  for (const int id : Kinds()) {
    const auto picture = DrawPicture(BuildModel(ThingModel(id)), kPixels);
    std::vector<bool>& outline = outlines.emplace_back();
    // Every fourth byte from the third on is alpha. A pixel belongs to the outline if it is more
    // than half opaque.
    for (std::size_t i = 3; i < picture->pixels.size(); i += 4) outline.push_back(picture->pixels[i] > 127);
  }
  for (std::size_t a = 0; a < outlines.size(); ++a) {
    for (std::size_t b = 0; b < a; ++b) {
      int both = 0, either = 0;
      for (std::size_t i = 0; i < outlines[a].size(); ++i) {
        both += outlines[a][i] && outlines[b][i];
        either += outlines[a][i] || outlines[b][i];
      }
      // The shared pixels must be less than 90% of those that either model covers. Equal outlines
      // fail, and so do two empty ones, as 0 is not less than 0. A model number listed twice would
      // therefore fail as well.
      EXPECT_LT(both, either * .9) << Kinds()[a] << " and " << Kinds()[b];
    }
  }
}

TEST(ThingModels, WhatComesToThePlayerIsAClosedChest) {
  for (const int id :
       {279991000, 600002001, 600003001, 600004001, 600005001, 600005002, 600006001, 600007001, 600008001})
    EXPECT_EQ(ThingModel(id).size(), ThingModel(600001001).size()) << id;
}

TEST(ThingModels, AnUnknownNumberIsShownAsItsNearestKind) {
  // Equal pointers show that both numbers lead to the same stored parts, not just to similar ones.
  EXPECT_EQ(ThingModel(302000999).data(), ThingModel(302000902).data());
  EXPECT_FALSE(ThingModel(-7).empty());
  EXPECT_FALSE(Figure(-7).head.empty());
}

}  // namespace
