#include "field/look/prop_models.h"

#include <vector>

#include "field/look/solids.h"

namespace field {

namespace {

using enum Solid::Shape;

const std::vector<Solid> kModels[kPropModels + 1] = {
    /* stone      */ {{Ball, {0, -.5f, 0}, {3, 2, 2.4f}, 0xB9B6AE}},
    /* shrub      */
    {{Ball, {0, -.4f, 0}, {4, 3.6f, 4}, 0x6FAF5E}, {Ball, {1.6f, -.3f, .8f}, {2.6f, 2.4f, 2.6f}, 0x86C26F}},
    /* clover     */
    {{Ball, {-.8f, 0, 0}, {1.8f, 1, 1.8f}, 0x5EA866},
     {Ball, {.8f, 0, .3f}, {1.8f, 1.1f, 1.8f}, 0x70B977},
     {Ball, {0, 0, -1}, {1.8f, 1, 1.8f}, 0x64AE6C}},
    /* flower     */
    {{Post, {0, 0, 0}, {.3f, 2, .3f}, 0x5F9E4F},
     {Ball, {0, 1.6f, 0}, {2, .9f, 2}, 0xF48FA8},
     {Ball, {0, 2.1f, 0}, {.8f, .6f, .8f}, 0xF9D24A}},
    /* bamboo     */
    {{Post, {0, 0, 0}, {.5f, 11, .5f}, 0x9DBE54},
     {Post, {1.2f, 0, .7f}, {.4f, 8.5f, .4f}, 0xAFCB66},
     {Ball, {0, 7, 0}, {2.8f, 5, 2.8f}, 0x86B04B}},
    /* lantern    */
    {{Box, {0, 0, 0}, {1.8f, .6f, 1.8f}, 0xA9A69E},
     {Post, {0, .6f, 0}, {.9f, 2, .9f}, 0xB9B6AE},
     Shining({Box, {0, 2.6f, 0}, {1.4f, 1.2f, 1.4f}, 0xF6DFA4}),
     {Cone, {0, 3.8f, 0}, {3, 1.2f, 3}, 0x98958D}},
    /* bench      */
    {{Box, {0, .9f, 0}, {4, .3f, 1.3f}, 0xB98A5B},
     {Box, {-1.5f, 0, 0}, {.4f, .9f, 1}, 0x7C7872},
     {Box, {1.5f, 0, 0}, {.4f, .9f, 1}, 0x7C7872},
     {Box, {0, 1.6f, -.6f}, {4, .8f, .2f}, 0xC79A6B}},
    /* flower pot */
    {{Post, {0, 0, 0}, {1.8f, 1.4f, 1.8f}, 0xC9714F},
     {Ball, {0, .9f, 0}, {2.4f, 2, 2.4f}, 0x6FAF5E},
     {Ball, {.4f, 2.2f, .3f}, {.9f, .8f, .9f}, 0xF7B7C6}},
    /* wild grass */
    {{Cone, {0, 0, 0}, {.9f, 3, .9f}, 0x9CB765},
     {Cone, {.7f, 0, .3f}, {.7f, 2.2f, .7f}, 0xB3C87A},
     {Cone, {-.5f, 0, -.5f}, {.7f, 2.4f, .7f}, 0x8CA957}},
    /* rice ears  */
    {{Cone, {0, 0, 0}, {.6f, 2.6f, .6f}, 0xA9BE4C},
     {Ball, {.2f, 2, 0}, {.6f, 1.3f, .6f}, 0xE8C95A},
     {Ball, {-.5f, 1.7f, .3f}, {.5f, 1.2f, .5f}, 0xEED372}},
    /* cabbage    */
    {{Cone, {0, 0, 0}, {1.7f, 2.2f, .7f}, 0x5FAE5C, {62, 0, 0}},
     {Cone, {0, 0, 0}, {1.7f, 2.2f, .7f}, 0x72BD68, {62, 72, 0}},
     {Cone, {0, 0, 0}, {1.7f, 2.2f, .7f}, 0x5FAE5C, {62, 144, 0}},
     {Cone, {0, 0, 0}, {1.7f, 2.2f, .7f}, 0x72BD68, {62, 216, 0}},
     {Cone, {0, 0, 0}, {1.7f, 2.2f, .7f}, 0x66B461, {62, 288, 0}},
     {Ball, {0, .1f, 0}, {1.7f, 1.5f, 1.7f}, 0xD3F0B8}},
    /* tea bush   */
    {{Soft, {0, -.6f, 0}, {3, 2.4f, 3}, 0x4F9157},
     {Soft, {.1f, .6f, 0}, {2.5f, 1.7f, 2.5f}, 0x6DAE60},
     {Soft, {-.1f, 1.5f, .1f}, {1.6f, 1.2f, 1.6f}, 0x9CCF6C}},
    /* sunflower  */
    {{Post, {0, 0, 0}, {.4f, 5, .4f}, 0x6EA34F},
     {Ball, {0, 4.4f, 0}, {3.2f, 1, 3.2f}, 0xF8C62E},
     {Ball, {0, 4.9f, 0}, {1.5f, .8f, 1.5f}, 0x7F5230}},
    /* maple      */
    {{Post, {0, 0, 0}, {.9f, 3.4f, .9f}, 0x8A6247},
     {Ball, {0, 2.6f, 0}, {6, 5, 6}, 0xDD6238},
     {Ball, {1.6f, 4.6f, 1}, {3.6f, 3, 3.6f}, 0xF0913F}},
    /* gate       */
    {{Post, {-1.7f, 0, 0}, {.6f, 5, .6f}, 0xD8452F},
     {Post, {1.7f, 0, 0}, {.6f, 5, .6f}, 0xD8452F},
     {Box, {0, 3.6f, 0}, {4.4f, .4f, .5f}, 0xE25A42},
     {Box, {0, 4.9f, 0}, {5.6f, .6f, .8f}, 0x3D3A3E}},
    /* paper lamp */
    {{Post, {0, 0, 0}, {.25f, 3.4f, .25f}, 0x6B5A4A},
     Shining({Ball, {0, 2.6f, 0}, {1.9f, 2.4f, 1.9f}, 0xF2604B}),
     {Post, {0, 4.8f, 0}, {.9f, .3f, .9f}, 0x3D3A3E}},
    /* cherry     */
    {{Post, {0, 0, 0}, {1, 7.5f, 1}, 0x7D5B4C},
     {Soft, {0, 6.4f, 0}, {8.4f, 5.6f, 8.4f}, 0xF7B4C8},
     {Soft, {-3, 6.2f, 1.4f}, {5.2f, 4, 5.2f}, 0xF9C2D2},
     {Soft, {2.8f, 6.6f, -1.8f}, {5.2f, 4, 5.2f}, 0xF4A9C0},
     {Soft, {.8f, 8.8f, 1}, {5.6f, 4, 5.6f}, 0xFACBD9}},
    /* seedling   */
    {{Cone, {.3f, 0, 0}, {.6f, 1.5f, .6f}, 0x7FBF5F}, {Cone, {-.3f, 0, .2f}, {.6f, 1.2f, .6f}, 0x94CE70}},
};

const std::vector<Solid> kStreetLamp = {{Post, {0, 0, 0}, {.9f, .5f, .9f}, 0x5D6B6A},
                                        {Post, {0, .5f, 0}, {.35f, 7.5f, .35f}, 0x5D6B6A},
                                        Shining({Ball, {0, 7.7f, 0}, {1.7f, 1.9f, 1.7f}, 0xFFEFC2}),
                                        {Cone, {0, 9.2f, 0}, {2, .6f, 2}, 0x5D6B6A}};

}  // namespace

PropMesh BuildStreetLamp() { return BuildModel(kStreetLamp, Detail::Plain); }

PropMesh BuildPropModel(int id) {
  return BuildModel(kModels[id > 0 && id <= kPropModels ? id : 0], Detail::Plain);
}

}  // namespace field
