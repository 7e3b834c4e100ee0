// What draws the scene. Without WebGL nothing is drawn, and everything else goes on.

import { type Camera, type Scene, WebGLRenderer } from 'three';

export interface SceneRenderer {
  readonly domElement: HTMLCanvasElement;
  readonly info: Pick<WebGLRenderer['info'], 'autoReset' | 'reset' | 'render' | 'programs'>;
  /** Null where nothing can be drawn. */
  getContext(): WebGL2RenderingContext | null;
  setPixelRatio(ratio: number): void;
  setSize(width: number, height: number): void;
  render(scene: Scene, camera: Camera): void;
  /** Gets the shaders of the scene ready beside other work. */
  compileAsync(scene: Scene, camera: Camera): Promise<unknown>;
}

/** Sharper than this costs more than it shows. */
const MOST_PIXEL_RATIO = 1.25;

export function scenePixelRatio(): number {
  return Math.min(devicePixelRatio, MOST_PIXEL_RATIO);
}

export function createRenderer(): SceneRenderer {
  const canvas = document.createElement('canvas');
  const context = canvas.getContext('webgl2', {
    alpha: false,
    antialias: false,
    stencil: false,
    powerPreference: 'high-performance',
  });
  if (!context) {
    console.warn('[orvane] no WebGL: the universe is not drawn');
    return createInertRenderer(canvas);
  }
  const renderer = new WebGLRenderer({ canvas, context });
  renderer.debug.checkShaderErrors = false; // each check waits for all frames on their way
  if (!context.getExtension('KHR_parallel_shader_compile')) {
    renderer.compileAsync = async (scene, camera) => {
      renderer.compile(scene, camera);
      return scene;
    };
  }
  return renderer as SceneRenderer;
}

function createInertRenderer(domElement: HTMLCanvasElement): SceneRenderer {
  const nothing = () => {};
  return {
    domElement,
    info: {
      autoReset: true,
      reset: nothing,
      render: { frame: 0, calls: 0, triangles: 0, points: 0, lines: 0 },
      programs: [],
    },
    getContext: () => null,
    setPixelRatio: nothing,
    setSize: nothing,
    render: nothing,
    compileAsync: async () => {},
  };
}
