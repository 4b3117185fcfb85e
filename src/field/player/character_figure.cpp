#include "field/player/character_figure.h"

#include <cmath>
#include <glm/gtc/constants.hpp>
#include <glm/trigonometric.hpp>

#include "engine/render/drawable.h"
#include "engine/scene/curve.h"
#include "engine/scene/maths.h"
#include "field/look/colours.h"
#include "field/look/figure_models.h"
#include "field/look/shadows.h"

namespace field {

using engine::Object;
using glm::vec3;

namespace {

constexpr float kShadowRadius = 1.45f;

// Its bow points where the figure looks.
const std::vector<Solid> kBoat = {{Solid::Box, {0, 0, -.6f}, {3.6f, .3f, 6}, kBark},
                                  {Solid::Box, {0, .15f, 2.4f}, {3.6f, 2.5f, .3f}, kBark, {90, 0, 0}, {0, 1}},
                                  {Solid::Box, {0, 0, -3.5f}, {4.2f, 1.4f, .4f}, kWood},
                                  {Solid::Box, {1.9f, 0, -.6f}, {.4f, 1.4f, 6.2f}, kWood},
                                  {Solid::Box, {-1.9f, 0, -.6f}, {.4f, 1.4f, 6.2f}, kWood},
                                  {Solid::Box, {.95f, 0, 3.7f}, {.4f, 1.4f, 3.4f}, kWood, {0, -35, 0}},
                                  {Solid::Box, {-.95f, 0, 3.7f}, {.4f, 1.4f, 3.4f}, kWood, {0, 35, 0}},
                                  {Solid::Box, {0, 0, 5.05f}, {.6f, 1.55f, .6f}, kBark, {0, 45, 0}}};

Object& AddPart(Object& parent, const char* name, const vec3& joint, const std::vector<Solid>& solids) {
  Object& part = Object::Create(name, &parent);
  part.SetLocalPosition(joint);
  if (!solids.empty()) AddModel(part, BuildModel(solids));
  return part;
}

// Keeps the joints of a figure, which are needed in every frame.
struct Joints : engine::Component {
  Object *leftLeg = nullptr, *rightLeg = nullptr, *body = nullptr, *leftArm = nullptr, *rightArm = nullptr,
         *neck = nullptr, *head = nullptr, *eyes = nullptr;
  engine::Animator* animator = nullptr;
};

void Turn(Object& joint, const vec3& degrees) { joint.SetLocalRotation(engine::FromEuler(degrees)); }

// Returns the position of a foot in a cycle of two steps: 1 in front, -1 behind. During half of the cycle,
// the foot is on the ground and moves back evenly; then it swings forward.
float Sole(float round) {
  constexpr float kBack = -4;  // speed of a foot on the ground, per cycle
  static const engine::Curve curve({{0, 1, kBack, kBack}, {.5f, -1, kBack, kBack}, {1, 1, kBack, kBack}});
  return curve(round - std::floor(round));
}

// Poses a figure that stands at speed 0, walks at 1, or does something between. A running figure leans
// forward, bends its arms and leaves the ground between the steps.
void PoseMove(Object& root, float time) {
  const Joints& j = *root.Get<Joints>();
  const float speed = j.animator->GetFloat("Speed"), run = speed * j.animator->GetFloat("Run");
  const float round = j.animator->GetFloat("Round"), angle = round * glm::two_pi<float>();
  const float reach = speed * j.animator->GetFloat("Step") / 2;
  const float step = std::cos(angle), middle = std::abs(std::sin(angle)),
              flight = .35f * run * std::abs(step);
  const float swing = 1.3f * glm::degrees(reach / kLegJoint.y) * step,
              breath = std::sin(time * glm::pi<float>());
  for (const auto& [leg, at] : {std::pair(j.leftLeg, round), std::pair(j.rightLeg, round + .5f)}) {
    const float back = -std::asin(reach * Sole(at) / kLegJoint.y);
    const float lift = .35f * speed * std::max(0.f, -std::sin(at * glm::two_pi<float>()));
    Turn(*leg, {glm::degrees(back), 0, 0});
    leg->SetLocalPosition({leg->localPosition().x, kLegJoint.y * std::cos(back) + lift + flight, 0});
  }
  Turn(*j.leftArm, {swing - 34 * run, 0, -8 - 2 * breath * (1 - speed) - 8 * run});
  Turn(*j.rightArm, {-swing - 34 * run, 0, 8 + 2 * breath * (1 - speed) + 8 * run});
  Turn(*j.body, {4 * speed + 10 * run, 5 * step * speed, 0});
  Turn(*j.neck, {0, 0, 0});
  Turn(*j.head, {-4 * speed - 9 * run + breath * (1 - speed), -5 * step * speed, 0});
  const float bounce = .2f * middle * speed + flight + .04f * breath * (1 - speed);
  j.body->SetLocalPosition({0, kBodyJoint.y + bounce, 0});
}

// Returns a value that rises from 0 to 1 and falls back within two seconds.
float Raised(float time) { return engine::Lerp(0.f, 1.f, std::min(time, 2 - time) * 4); }

void PoseWave(Object& root, float time) {
  PoseMove(root, time);
  const Joints& j = *root.Get<Joints>();
  Turn(*j.rightArm, {0, 0, 8 + Raised(time) * (142 + 18 * std::sin(time * 14))});
  Turn(*j.head, {0, 0, -8 * Raised(time)});
}

void PoseJump(Object& root, float time) {
  PoseMove(root, time);
  const Joints& j = *root.Get<Joints>();
  const float raised = Raised(time), up = raised * 1.3f * std::abs(std::sin(time * glm::two_pi<float>()));
  Turn(*j.leftArm, {0, 0, -8 - 150 * raised});
  Turn(*j.rightArm, {0, 0, 8 + 150 * raised});
  j.body->SetLocalPosition({0, 2.2f + up, 0});
  for (Object* leg : {j.leftLeg, j.rightLeg}) {
    const float side = leg->localPosition().x;
    leg->SetLocalPosition({side, 2.1f + up, 0});
    Turn(*leg, {0, 0, std::copysign(12 * up, side)});
  }
}

void PoseStretch(Object& root, float time) {
  PoseMove(root, time);
  const Joints& j = *root.Get<Joints>();
  const float raised = Raised(time), sway = raised * 16 * std::sin(time * glm::pi<float>() * 2);
  Turn(*j.body, {-6 * raised, 0, sway});
  Turn(*j.leftArm, {0, 0, -8 - 158 * raised});
  Turn(*j.rightArm, {0, 0, 8 + 158 * raised});
  Turn(*j.head, {-12 * raised, 0, 0});
}

std::shared_ptr<const engine::AnimatorPlan> Plan() {
  static const auto plan = [] {
    engine::AnimatorPlan made;
    made.clips = {{.state = kFigureMoves, .length = 2, .loop = true, .pose = PoseMove, .onEnd = nullptr}};
    made.parameters = {{"Speed", 0.f}, {"Run", 0.f}, {"Round", 0.f}, {"Step", 0.f}};
    const struct {
      const char *parameter, *state;
      void (*pose)(Object&, float);
    } appeals[] = {{"FieldAppeal_1", "Base Layer.Greet", PoseWave},
                   {"ViewAppeal_0", "Base Layer.Wave", PoseWave},
                   {"ViewAppeal_1", "Base Layer.Jump", PoseJump},
                   {"ViewAppeal_2", "Base Layer.Stretch", PoseStretch}};
    for (const auto& a : appeals) {
      made.clips.push_back({.state = a.state, .length = 2, .loop = false, .pose = a.pose, .onEnd = nullptr});
      made.changes.push_back({"", a.parameter, a.state});
      made.changes.push_back({a.state, "", kFigureMoves});
      made.parameters.emplace(a.parameter, false);
    }
    return std::make_shared<const engine::AnimatorPlan>(std::move(made));
  }();
  return plan;
}

// The face has a separate animator, so that it blinks whatever the body does.
std::shared_ptr<const engine::AnimatorPlan> FacePlan() {
  static const auto plan = std::make_shared<const engine::AnimatorPlan>(engine::AnimatorPlan{
      .clips = {{.state = "Open", .length = 1, .loop = true, .pose = nullptr, .onEnd = nullptr},
                {.state = "Closed",
                 .length = .16f,
                 .loop = false,
                 .pose =
                     [](Object& eyes, float time) {
                       const float open = std::abs(time / .08f - 1);
                       eyes.SetLocalScale({1, std::max(.12f, open), 1});
                     },
                 .onEnd = [](Object& eyes) { eyes.SetLocalScale(vec3(1)); }}},
      .changes = {{"", "Close", "Closed"}, {"Closed", "", "Open"}},
      .parameters = {{"Close", false}}});
  return plan;
}

}  // namespace

engine::Animator& BuildCharacterFigure(Object& object, int skinModelId) {
  const FigureModel model = Figure(skinModelId);
  Joints& joints = object.Add<Joints>();
  joints.leftLeg = &AddPart(object, "LeftLeg", LeftOf(kLegJoint), Mirrored(model.leg));
  joints.rightLeg = &AddPart(object, "RightLeg", kLegJoint, model.leg);
  joints.body = &AddPart(object, "Body", kBodyJoint, model.body);
  joints.leftArm = &AddPart(*joints.body, "LeftArm", LeftOf(kArmJoint), Mirrored(model.arm));
  joints.rightArm = &AddPart(*joints.body, "RightArm", kArmJoint, model.arm);
  joints.neck = &AddPart(*joints.body, "neck", kNeck, {});
  joints.head = &AddPart(*joints.neck, "head", {0, 0, 0}, model.head);
  joints.eyes = &AddPart(*joints.head, "Eyes", kEyes, model.eyes);
  joints.eyes->Add<engine::Animator>(FacePlan());
  object.Add<engine::MeshView>(ShadowMesh(kShadowRadius), ShadowMaterial(true));
  joints.animator = &object.Add<engine::Animator>(Plan());
  return *joints.animator;
}

Object& AddBoat(Object& figure) { return AddPart(figure, "Boat", {0, 0, 0}, kBoat); }

}  // namespace field
