// The measures of the universe, in scene units and radians, and the colours of its sky.

const DEGREE = Math.PI / 180;

export const SCENE_CONSTANTS = {
  /** The height of each layer in the free layout, by `layer_index`. */
  LAYER_SHELVES: [
    { name: 'Resources', z: -260 },
    { name: 'Technical', z: -90 },
    { name: 'Concepts', z: 90 },
    { name: 'Ideas', z: 260 },
  ],

  // Distances from the core.
  ANCHOR_SHELL_R: 300,
  BODY_SHELL_R: 430,
  FRINGE_SHELL_R: 580,
  TERRA_SHELL_R: 604,
  SPHERE_R: 620,

  /** How wide a domain spreads, seen from the core: half the angle of its cap. */
  CAP_MAX: 75 * DEGREE,
  CAP_MIN: 3.5 * DEGREE,
  /** Share of the sphere that all caps together would cover. */
  CAP_AREA_SCALE: 0.85,
  FRINGE_CAP_RATIO: 0.5,
  TERRA_CAP: 30 * DEGREE,

  /** Well linked notes stand further out and are larger: by tier, 1 to 3. */
  TIER_OFFSETS: [0, 18, 36],
  TIER_SIZES: [2.4, 3.4, 4.8],
  /** A smaller domain is not divided into islets. */
  MIN_DOMAIN_NOTES: 20,

  /** Distances from the camera to its target at which names and links change. */
  ZOOM_FAR: 900,
  ZOOM_CLOSE: 330,

  BELT_SPIN_RATE: (2 * Math.PI) / 480,

  // Arcs between notes.
  EDGE_ARC_HEIGHT: 0.32,
  EDGE_ARC_CLEARANCE: 1.06,
  EDGE_ARC_BUNDLE: 0.35,
  EDGE_SPREAD_MAX: 0.25,
  EDGE_TWIST_MAX: 0.35,
  EDGE_FADE_NEAR: 160,
  EDGE_FADE_FAR: 1000,
  EDGE_FADE_MIN: 0.35,

  BACKGROUND_DARK: 0x070410,
  FOG_DARK: 0x0e0a18,
  BACKGROUND_LIGHT: 0xe5e5f0,
  FOG_DENSITY: 0.00065,
} as const;

/** When a domain leaves the sphere for a body of its own, and the shape of that body. */
export const PLANET_POLICY = Object.freeze({
  promoteAt: 50,
  /** What was promoted stays so down to this share of a threshold. */
  holdRatio: 0.7,
  minLinksPerNote: 3,
  minSigFolders: 2,
  moonAt: 25,
  moonMaxShare: 0.5,
  radiusK: 7,
  orbitR: 870,
  moonGap: 24,
  sphereGap: 40,
});

export type PlanetPolicy = Readonly<Record<keyof typeof PLANET_POLICY, number>>;

/** The tilted ring of notes that belong to no domain. */
export const BELT_POLICY = Object.freeze({
  rMin: 700,
  planetGap: 50,
  tilt: 20 * DEGREE,
  nodeAz: 135 * DEGREE,
  halfWidth: 22,
  halfHeight: 9,
  /** Length of ring that a single note takes. */
  slot: 14,
  /** A fuller lane opens another. */
  maxLoad: 0.6,
  laneGap: 52,
  clusterSpacing: 9,
  ringGap: 74,
  infraSpacing: 16,
});

export type BeltPolicy = Readonly<Record<keyof typeof BELT_POLICY, number>>;
