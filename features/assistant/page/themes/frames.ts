// The pictures of a film, an animated or a still image, one at a time.

export interface Frame {
  image: HTMLImageElement | HTMLVideoElement | VideoFrame;
  width: number;
  height: number;
  /** Another one for another picture. */
  key: number;
}

export interface FrameProvider {
  readonly ready: boolean;
  /** What shows at a time of the scene, in seconds; null while there is nothing yet. */
  current(time: number): Frame | null;
  setPlaying(isPlaying: boolean): void;
  dispose(): void;
}

const DEFAULT_STEP_S = 0.1;
const SHORTEST_STEP_S = 0.02;

export function createFrames(media: Blob): FrameProvider {
  if (media.type.startsWith('video/')) return createVideoFrames(media);
  const isAnimated = media.type === 'image/gif' && typeof ImageDecoder !== 'undefined';
  return isAnimated ? createGifFrames(media) : createImageFrames(media);
}

function createVideoFrames(media: Blob): FrameProvider {
  const url = URL.createObjectURL(media);
  const video = document.createElement('video');
  video.defaultMuted = video.muted = true;
  Object.assign(video, { loop: true, playsInline: true, preload: 'auto', src: url });
  const isReady = () => video.readyState >= video.HAVE_CURRENT_DATA && video.videoWidth > 0;
  let wasPlaying = false;

  return {
    get ready() {
      return isReady();
    },
    current() {
      if (!isReady()) return null;
      const { videoWidth: width, videoHeight: height, currentTime: key } = video;
      return { image: video, width, height, key };
    },
    setPlaying(isPlaying) {
      if (isPlaying === wasPlaying) return;
      wasPlaying = isPlaying;
      if (isPlaying)
        video.play().catch(() => {}); // it then shows its first picture
      else video.pause();
    },
    dispose() {
      video.pause();
      video.removeAttribute('src');
      video.load(); // lets go of the film
      URL.revokeObjectURL(url);
    },
  };
}

/** It is decoded from its bytes: an image element does not tell which of its pictures shows. */
function createGifFrames(media: Blob): FrameProvider {
  const decoder = new ImageDecoder({ type: media.type, data: media.stream() });
  let shown: VideoFrame | null = null;
  let [count, key, nextStep] = [1, 0, 0];
  let isDecoding = true;
  let isDisposed = false;

  async function decode(frameIndex: number): Promise<void> {
    isDecoding = true;
    try {
      const { image } = await decoder.decode({ frameIndex });
      if (isDisposed) return image.close();
      shown?.close();
      shown = image;
      key = frameIndex;
    } finally {
      isDecoding = false;
    }
  }

  async function start(): Promise<void> {
    await decoder.tracks.ready;
    await decoder.completed; // only then is the number of pictures known
    count = Math.max(1, decoder.tracks.selectedTrack?.frameCount ?? 1);
    await decode(0);
  }
  start().catch(() => {}); // a damaged one never gets ready

  return {
    get ready() {
      return shown !== null;
    },
    current(time) {
      if (!shown) return null;
      if (count > 1 && !isDecoding && time >= nextStep) {
        const duration = shown.duration ? shown.duration / 1e6 : DEFAULT_STEP_S;
        nextStep = time + Math.max(SHORTEST_STEP_S, duration);
        decode((key + 1) % count).catch(() => {}); // the picture before stays
      }
      return { image: shown, width: shown.displayWidth, height: shown.displayHeight, key };
    },
    setPlaying() {},
    dispose() {
      isDisposed = true;
      shown?.close();
      shown = null;
      decoder.close();
    },
  };
}

function createImageFrames(media: Blob): FrameProvider {
  const url = URL.createObjectURL(media);
  const image = new Image();
  image.decoding = 'async';
  image.src = url;
  const isReady = () => image.complete && image.naturalWidth > 0;

  return {
    get ready() {
      return isReady();
    },
    current() {
      if (!isReady()) return null;
      return { image, width: image.naturalWidth, height: image.naturalHeight, key: 0 };
    },
    setPlaying() {},
    dispose() {
      image.removeAttribute('src');
      URL.revokeObjectURL(url);
    },
  };
}
