// The covers as the graph draws them: a picture each, made once with its shadow, since a shadow costs
// more than all the rest of a frame.

import { createLruMap } from './lru-map.ts';

export interface CoverLook {
  /** Where the picture is; without one its first letter stands for it. */
  url: string | undefined;
  label: string;
  colour: string;
  width: number;
  height: number;
  isSelected: boolean;
}

interface Picture {
  image: HTMLImageElement;
  isReady: boolean;
}

const KEPT = 256;
/** Around a cover, for its shadow. */
export const SHADOW_ROOM = 24;
/** Sharp up to this zoom. */
const RESOLUTION = 2;

/** `onLoad` hears of each picture that has come. */
export function createCovers(onLoad: () => void) {
  const pictures = createLruMap<Picture>(KEPT);
  const sprites = createLruMap<HTMLCanvasElement>(KEPT);

  function pictureOf(url: string): Picture {
    const known = pictures.get(url);
    if (known) return known;
    const picture: Picture = { image: new Image(), isReady: false };
    const ready = async () => {
      await picture.image.decode().catch(() => {});
      picture.isReady = true;
      onLoad();
    };
    picture.image.addEventListener('load', () => void ready());
    picture.image.src = url;
    pictures.set(url, picture);
    return picture;
  }

  return {
    /** `SHADOW_ROOM` wider on each side than the cover. */
    draw(look: CoverLook, ink: string, font: string): HTMLCanvasElement {
      const picture = look.url === undefined ? undefined : pictureOf(look.url);
      const image = picture?.isReady ? picture.image : undefined;
      const key = JSON.stringify([look, image !== undefined, ink, font]);
      const known = sprites.get(key);
      if (known) return known;
      const sprite = drawSprite(look, image, ink, font);
      sprites.set(key, sprite);
      return sprite;
    },
  };
}

function drawSprite(
  { label, colour, width, height, isSelected }: CoverLook,
  image: HTMLImageElement | undefined,
  ink: string,
  font: string,
): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  const scale = RESOLUTION * devicePixelRatio;
  canvas.width = Math.ceil((width + 2 * SHADOW_ROOM) * scale);
  canvas.height = Math.ceil((height + 2 * SHADOW_ROOM) * scale);
  const context = canvas.getContext('2d')!;
  context.scale(scale, scale);
  context.translate(SHADOW_ROOM, SHADOW_ROOM);
  const shape = new Path2D();
  shape.roundRect(0, 0, width, height, Math.min(6, 0.18 * width));

  context.save();
  context.shadowColor = colour;
  context.shadowBlur = (isSelected ? 16 : 9) * scale;
  context.fillStyle = '#15121f';
  context.fill(shape);
  context.restore();
  context.save();
  context.clip(shape);
  if (image) {
    const fill = Math.max(width / image.naturalWidth, height / image.naturalHeight);
    const [shownWidth, shownHeight] = [image.naturalWidth * fill, image.naturalHeight * fill];
    const [left, top] = [(width - shownWidth) / 2, (height - shownHeight) / 2];
    context.drawImage(image, left, top, shownWidth, shownHeight);
  } else {
    const ground = context.createLinearGradient(0, 0, width, height);
    ground.addColorStop(0, colour);
    ground.addColorStop(1, shadeHex(colour, -0.45));
    context.fillStyle = ground;
    context.fillRect(0, 0, width, height);
    context.fillStyle = 'rgba(255, 255, 255, 0.92)';
    context.font = `600 ${Math.round(0.42 * height)}px ${font}`;
    context.textAlign = 'center';
    context.textBaseline = 'middle';
    const [letter = '?'] = label;
    context.fillText(letter.toUpperCase(), width / 2, height / 2);
  }
  context.restore();
  context.strokeStyle = isSelected ? ink : colour;
  context.lineWidth = isSelected ? 2 : 1.2;
  context.stroke(shape);
  return canvas;
}

/** Lighter or darker; a colour that is none becomes a shadow. */
function shadeHex(colour: string, amount: number): string {
  const digits = /^#?([\da-f]{6})$/i.exec(colour)?.[1];
  if (!digits) return 'rgba(0,0,0,0.4)';
  const channels = digits.match(/../g)!.map((hex) => {
    const value = Math.round(Number.parseInt(hex, 16) + amount * 255);
    return Math.min(255, Math.max(0, value)).toString(16).padStart(2, '0');
  });
  return `#${channels.join('')}`;
}
