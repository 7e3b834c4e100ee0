// The scene before it holds any note: sky, camera, controls and the core object, in the theme of the
// page. One for a page, for as long as it lives.

import { Color, FogExp2, PerspectiveCamera, Scene } from 'three';
import { OrbitControls } from 'three/addons/controls/OrbitControls.js';
import { onThemeChange, watchThemeAttribute } from '#base/page/theme.ts';
import { SCENE_CONSTANTS } from './constants.ts';
import { createTryskCore } from './effects/core-object.ts';
import { createSceneBackdrop } from './light/backdrop.ts';
import { updateFog } from './light/fog.ts';
import { createInks } from './light/inks.ts';
import { createShading } from './light/shading.ts';
import { createRenderer, scenePixelRatio } from './renderer.ts';
import './stage.css';

export type SceneSetup = ReturnType<typeof createScene>;

const { BACKGROUND_DARK, BACKGROUND_LIGHT, FOG_DARK, FOG_DENSITY } = SCENE_CONSTANTS;
/** Air between camera and notes for each unit of fog density. */
const AIR = 0.0005 / FOG_DENSITY;

export function createScene() {
  const stage = document.getElementById('stage')!;
  const scene = new Scene();
  const background = new Color();
  const fog = new FogExp2(FOG_DARK, FOG_DENSITY);
  scene.background = background;
  scene.fog = fog;
  scene.userData.fogMul = 1;

  const camera = new PerspectiveCamera(50, innerWidth / innerHeight, 1, 4000);
  camera.position.set(0, 80, 780);
  const renderer = createRenderer();
  stage.append(renderer.domElement);
  const controls = new OrbitControls(camera, renderer.domElement);
  Object.assign(controls, {
    enableDamping: true,
    dampingFactor: 0.08,
    minDistance: 80,
    maxDistance: 1800,
    panSpeed: -1,
    autoRotateSpeed: 0,
    zoomToCursor: true,
  });

  watchThemeAttribute();
  const inks = createInks();
  const shading = createShading(inks.texture);
  const { uniforms } = shading;
  onThemeChange((theme) => {
    const isLight = theme === 'light';
    background.set(isLight ? BACKGROUND_LIGHT : BACKGROUND_DARK);
    fog.color.set(isLight ? BACKGROUND_LIGHT : FOG_DARK);
    updateFog(scene);
    uniforms.uGlow.value = isLight ? 0 : 1;
  });
  const backdrop = createSceneBackdrop({ scene, shading });
  const trysk = createTryskCore({ scene, shading, inks });
  /** A canvas that nothing was drawn on since its last change of size is black, in either theme. */
  let isDrawn = false;
  resize();

  return {
    scene,
    camera,
    renderer,
    controls,
    inks,
    shading,
    backdrop,
    trysk,
    resize,
    /** Resolves when everything in the scene can be drawn at once. */
    async prepare(): Promise<void> {
      await renderer.compileAsync(scene, camera).catch((error) => console.warn('[scene]', error));
    },
    /** Draws one frame as the camera sees it now. */
    draw(): void {
      uniforms.uEye.value.copy(camera.position);
      uniforms.uFocal.value = (uniforms.uSize.value.y / 2) * camera.projectionMatrix.elements[5]!;
      uniforms.uAir.value = fog.density * AIR;
      backdrop.update(camera);
      camera.updateMatrixWorld();
      uniforms.uClip.value.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse);
      renderer.render(scene, camera);
      if (!isDrawn) showCanvas(true);
    },
  };

  /** Fits the canvas to the window. */
  function resize(): void {
    const ratio = scenePixelRatio();
    camera.aspect = innerWidth / innerHeight;
    camera.updateProjectionMatrix();
    renderer.setPixelRatio(ratio);
    renderer.setSize(innerWidth, innerHeight);
    showCanvas(false);
    uniforms.uRatio.value = ratio;
    uniforms.uSize.value.set(innerWidth * ratio, innerHeight * ratio);
  }

  function showCanvas(isShown: boolean): void {
    isDrawn = isShown;
    renderer.domElement.style.opacity = isShown ? '' : '0';
  }
}
