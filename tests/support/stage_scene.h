/*
 * Builds a camera, a ground plane, a ball and any number of jointed figures from simple shapes,
 * and poses them for a given time. The constructor creates everything once; Animate then only
 * turns and shifts the objects it finds through the stored pointers. What is visible goes through
 * Body, which shares one material for each shader and keeps the colour in the block of the single
 * renderer.
 */
#pragma once
// A field with units that run, built by hand: for measuring and for looking at pictures.

#include <cmath>
#include <vector>

#include "platform/engine/core/frame.h"
#include "platform/engine/draw/camera.h"
#include "platform/engine/draw/renderers.h"

namespace engine {

class StageScene {
 public:
  explicit StageScene(int units, Asset<Texture> digits = nullptr) {
    auto& camera = CreateObject("camera").Add<Camera>();
    camera.GetObject().tag = "MainCamera";
    camera.GetObject().SetPosition({0, 37, -23});
    camera.GetObject().SetEuler({62, 0, 0});
    Body(CreateObject("field"), "plane", "ground", {0, 0, 0}, {12, 1, 24}, {1, 1, 1, 1});
    ball = &CreateObject("ball");
    Body(*ball, "ball", "lit", {0, 0.5f, 0}, {0.5f, 0.5f, 0.5f}, {1, 1, 1, 1});
    for (int i = 0; i < units; ++i) {
      Colour shirt = i % 2 ? Colour{0.17f, 0.39f, 0.81f, 1} : Colour{0.85f, 0.25f, 0.2f, 1};
      // Rows of five, centred on x = 0 and going on towards growing z. Unit 7 is in column 2 of
      // row 1: x = 2 * 2.1 - 4.2 = 0, z = 3 - 6 = -3; its number is 7 + 7 * 4 = 35.
      Vec3 place(static_cast<float>(i % 5) * 2.1f - 4.2f, 0, static_cast<float>(i / 5) * 3.0f - 6);
      figures.push_back(Unit(place, i % 2 ? 180.0f : 0.0f, shirt, digits, 7 + i * 4));
    }
  }

  // As an animator would move them.
  void Animate(float time) {
    for (std::size_t i = 0; i < figures.size(); ++i) {
      Figure& figure = figures[i];
      // The pose depends on the time alone, not on the last one, so times may come in any order.
      // The index shifts the phase by one radian a figure. Each arm swings with the leg of the
      // other side, up to 45 degrees.
      float swing = std::sin(time * 9 + static_cast<float>(i)) * 45;
      figure.limbs[0]->SetLocalEuler({swing, 0, 8});
      figure.limbs[1]->SetLocalEuler({-swing, 0, -8});
      figure.limbs[2]->SetLocalEuler({-swing, 0, 0});
      figure.limbs[3]->SetLocalEuler({swing, 0, 0});
      // 0.55 is the height at rest that Unit sets. Two rises fall into one full swing, because the
      // sine is taken without its sign.
      figure.hips->SetLocalPosition({0, 0.55f + 0.03f * std::abs(std::sin(time * 9)), 0});
    }
    ball->SetLocalEuler({0, time * 90, 20});
  }

  struct Figure {
    Object* root;
    Object* hips;
    // The arms at -x and +x, then the legs at -x and +x; Animate relies on this order.
    std::array<Object*, 4> limbs;
    std::vector<MeshRenderer*> bodies;
  };
  std::vector<Figure> figures;
  Object* ball;

  static MeshRenderer& Body(Object& object, std::string shape, std::string shader, Vec3 place, Vec3 size,
                            Colour colour) {
    object.SetLocalPosition(place);
    object.SetLocalScale(size);
    auto& body = object.Add<MeshRenderer>();
    body.shape = std::move(shape);
    // Kept across scenes until the program ends. As renderers with the same shader share the
    // material, a colour set on it would change them all.
    static std::map<std::string, Asset<Material>> materials;
    auto& material = materials[shader];
    if (!material) {
      material = std::make_shared<Material>();
      material->shader = shader;
    }
    body.materials = {material};
    MaterialBlock block;
    block.SetColour("_Color", colour);
    body.SetBlock(block);
    return body;
  }

 private:
  static Figure Unit(Vec3 place, float turn, Colour shirt, const Asset<Texture>& digits, int number) {
    Figure figure{&CreateObject("unit"), nullptr, {}, {}};
    figure.root->SetPosition(place);
    figure.root->SetEuler({0, turn, 0});
    figure.hips = &CreateObject("hips", *figure.root);
    figure.hips->SetLocalPosition({0, 0.55f, 0});
    auto part = [&](std::string name, Object& above, std::string shape, Vec3 at, Vec3 size, Colour colour) {
      auto& body = Body(CreateObject(std::move(name), above), std::move(shape), "unit", at, size, colour);
      MaterialBlock block;
      // Starts from the block that Body has filled, so that the colour stays when the outline is
      // added.
      body.GetBlock(block);
      block.SetFloat("_Outline", 0.018f);
      block.SetColour("_OutlineColor", {0.03f, 0.05f, 0.09f, 1});
      body.SetBlock(block);
      figure.bodies.push_back(&body);
      return &body;
    };
    Colour trousers{0.92f, 0.93f, 0.95f, 1}, skin{0.62f, 0.42f, 0.3f, 1};
    part("pelvis", *figure.hips, "sphere", {0, 0, 0}, {0.32f, 0.22f, 0.24f}, trousers);
    auto* torso = part("torso", *figure.hips, "torso", {0, 0.28f, 0}, {0.5f, 0.44f, 0.3f}, shirt);
    MaterialBlock block;
    torso->GetBlock(block);
    // The last two digits as tenths: 35 gives units 0.5 and tens 0.3, and a number below ten gets
    // tens 0.
    float units = static_cast<float>(number % 10) / 10, tens = static_cast<float>(number / 10 % 10) / 10;
    if (digits) block.SetTexture("_NumTex", digits);
    block.SetVector("_NumTexOffset", {units, tens, 0, 0});
    torso->SetBlock(block);
    part("helmet", *figure.hips, "sphere", {0, 0.6f, 0.02f}, {0.28f, 0.28f, 0.3f}, shirt);
    for (int i = 0; i < 4; ++i) {
      bool arm = i < 2;
      float side = i % 2 ? 1.0f : -1.0f;
      // The joint sits at the shoulder or the hip and both parts hang below it, so turning it
      // swings the whole limb.
      Object& joint = CreateObject("limb", *figure.hips);
      joint.SetLocalPosition(arm ? Vec3(side * 0.24f, 0.38f, 0) : Vec3(side * 0.09f, -0.05f, 0));
      figure.limbs[static_cast<std::size_t>(i)] = &joint;
      part("upper", joint, "capsule", {0, arm ? -0.1f : -0.12f, 0},
           arm ? Vec3(0.13f, 0.24f, 0.13f) : Vec3(0.15f, 0.28f, 0.15f), arm ? shirt : trousers);
      part("lower", joint, "capsule", {0, arm ? -0.27f : -0.36f, arm ? 0.05f : 0},
           arm ? Vec3(0.1f, 0.22f, 0.1f) : Vec3(0.12f, 0.26f, 0.12f), arm ? skin : shirt);
    }
    return figure;
  }
};

}  // namespace engine
