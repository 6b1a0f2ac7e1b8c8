#pragma once
// The settings asset that a match's runtime configuration names. The rules of the match need none of them; they are
// kept whole for the hosts and tools that read them.

#include <string>
#include <vector>

#include "platform/simulation/assets.h"
#include "platform/simulation/vectors.h"

namespace simulation {

enum class SimulationUpdateTime : std::int32_t { Default, EngineDeltaTime, EngineUnscaledDeltaTime };

class CharacterControllerConfig : public AssetOf<CharacterControllerConfig> {};

struct SimulationConfigPhysics {
  FPVector3 gravity;
  std::int32_t solverIterations = 4;
  std::int32_t substeps = 1;
  bool useAngularVelocity = true;
  bool useVerticalTransform = false;
  bool raiseCollisionEventsForStatics = false;
  bool isMultithreaded = false;
  FP penetrationAllowance = FP_0_01;
  FP penetrationCorrection = FP_0_50;
  FP minLinearIntegration;
  bool allowSleeping = false;
  bool useIslandsForSleepDetection = false;
  FP sleepTimeSec = FP_0_50;
  FP linearSleepTolerance = FP_0_01 * 2;
  FP angularSleepToleranceInRad = DegreesToRadians * 2;
  AssetLink<PhysicsMaterial> defaultPhysicsMaterial;
  AssetLink<CharacterControllerConfig> defaultCharacterController3D, defaultCharacterController2D;
  std::vector<std::string> layers;
  std::vector<std::int32_t> layerMatrix;
};

struct SimulationConfigNavMeshAgent {
  FP avoidanceRange = 8;
  std::int32_t updateInterval = 1;
  AssetLink<NavMeshAgentConfig> defaultNavMeshAgent;
  bool isMultithreaded = false;
  bool enableCallbacks = false;
  bool useLegacyAvoidance = true;
};

class SimulationConfig : public AssetOf<SimulationConfig> {
 public:
  std::unique_ptr<SimulationConfigPhysics> physics;            // none until the host sets it
  std::unique_ptr<SimulationConfigNavMeshAgent> navMeshAgent;  // none until the host sets it
  bool autoLoadSceneFromMap = true;
  SimulationUpdateTime deltaTimeType = SimulationUpdateTime::Default;
  bool usePredictionArea = false;
};

}  // namespace simulation
