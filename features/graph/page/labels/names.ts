// Names what one looks at: the regions ahead, the islets and notes of the one that is near, the chosen
// note and its neighbours. Larger things choose their place first, and no two names touch.

import { type PerspectiveCamera, Vector3 } from 'three';
import { onUiFontChange } from '#base/page/appearance.ts';
import { translate } from '#base/page/i18n.ts';
import { registerRelocalizer } from '#base/page/relocalize.ts';
import { createElement } from '#base/ui/markup.ts';
import { baseName, parentPath } from '#vault/common/paths/entries.ts';
import { isIndexInfra } from '#vault/common/paths/index-infra.ts';
import { stripNamePrefix } from '#vault/common/structure/system-notes.ts';
import { SCENE_CONSTANTS } from '../constants.ts';
import type { Vec3 } from '../layout/geometry.ts';
import { scale, tangentBasis } from '../layout/geometry.ts';
import type { Planet } from '../layout/planet-body.ts';
import { circlePoints } from '../light/ribbons.ts';
import type { NoteNode } from '../nodes/note-node.ts';
import './labels.css';
import { createBoard, SQUARE, TOP_EDGE } from './board.ts';
import { createLabelPool, createTag, forgetLabelFont, type Tag } from './pool.ts';
import {
  figure,
  isletCountLine,
  type RegionRecord,
  regionCountLine,
  regionIsletCount,
} from './regions.ts';
import { rimPoint } from './rim-point.ts';

export interface NamesOptions {
  layer: HTMLElement;
  camera: PerspectiveCamera;
  /** On a double click on the name of a planet. */
  onFocusPlanet?: ((key: string) => void) | undefined;
}

/** What is named in a frame. */
export interface NamedView {
  /** 0 to 1: how much the planetary layout holds; regions have names only there. */
  factor: number;
  selectedId: string | null;
}

const { BODY_SHELL_R } = SCENE_CONSTANTS;
/** A vault that is named in full from the start. */
const FEW_NOTES = 120;
const MOST_NAMED = 16;
/** Loose notes that are named behind the core as well. */
const SO_FEW = 12;
const MOST_NAMED_FEW = 40;
const MOST_NEIGHBOURS = 18;
/** Notes of a region that may be named at all. */
const MOST_NOTABLE = 400;
const RIM_POINTS = 20;
/** Regions whose middle is this far behind the core have no name; those beside it cover no notes. */
const LEAST_FACING = -0.12;
const CLEAR_FACING = 0.25;
const ANY_NUMBER = 9999;
const ROW_HEIGHT = 44;
/**
 * Where the name of a region may stand, the best place first: above its rim or below it; among few
 * notes also farther away and beside it.
 */
const PLACES = [
  { side: 0, row: -1 },
  { side: 0, row: 1 },
  { side: 0, row: -1.5 },
  { side: 1, row: 0 },
  { side: -1, row: 0 },
  { side: 0, row: 2 },
] as const;
/** The name of a planet stands clear of its highest notes, those of its moons included. */
const PLANET_RIM = 1.35;
/** A fainter note is masked: it has no name. */
const LEAST_OPACITY = 0.3;

interface NamedIslet {
  /** With the number of its notes, and without. */
  whole: Tag;
  short: Tag;
  isShort: boolean;
  rim: Vec3;
}

interface NamedRegion extends RegionRecord {
  tag: Tag;
  /** Points around the region: its name stands above or below all of them. */
  edge: ArrayLike<number>;
  middle: Vec3;
  /** Which of the places its name had last; -1 before the first. */
  place: number;
  isletTags: NamedIslet[];
  /** Its notes, the best linked first; null until somebody comes near. */
  notable: NoteNode[] | null;
}

export function createUniverseNames({ layer, camera, onFocusPlanet }: NamesOptions) {
  const board = createBoard();
  const { spot } = board;
  const labelMap = new Map<string, HTMLElement>();
  const pool = (size: number, kind: string, title = `lbl-${kind}-name`, detail = '') =>
    createLabelPool({ layer, board, size, kind, lines: [title, detail], shown: labelMap });
  const here = pool(1, 'here');
  const regionPool = pool(15, 'region', 'lbl-region-name', 'lbl-region-meta');
  const isletPool = pool(24, 'islet', 'lbl-islet-name', 'lbl-islet-count');
  const notePool = pool(MOST_NAMED_FEW, 'key');
  const pools = [here, regionPool, isletPool, notePool];
  const reticle = createElement(
    '<svg id="reticle" viewBox="-20 -20 40 40"><circle r="12"/><path d="M0-12v-5M0 12v5M-12 0h-5M12 0h5"/></svg>',
  );
  layer.append(reticle);

  let given: readonly RegionRecord[] = [];
  let regions: NamedRegion[] = [];
  /** Of a small vault: the notes that belong to no region. Indexes are not the user's own. */
  let looseNotes: NoteNode[] = [];
  let nodes: ReadonlyMap<string, NoteNode> = new Map();
  let allNodes: readonly NoteNode[] = [];
  let neighboursOf: (id: string) => Iterable<string> = () => [];
  let nearest: NamedRegion | null = null;
  let noteTags = new Map<string, Tag>();
  let hereTag: Tag | null = null;
  /** What a universe without notes says. */
  let emptyTag: Tag | null = null;
  /** The neighbours of the chosen note; null until somebody asks. */
  let near: readonly NoteNode[] | null = null;
  let isHidden = false;
  /** While the camera moves, names keep their places as long as they can. */
  let isMoving = false;
  const lastEye = new Vector3();

  const renew = () => {
    noteTags = new Map();
    hereTag = null;
    setRegions(given);
  };
  const ends = [
    registerRelocalizer(renew),
    onUiFontChange(() => {
      forgetLabelFont();
      renew();
    }),
  ];
  bindPlanetLabels();

  return {
    labelMap,
    stats: { regions: regionPool.stats, islets: isletPool.stats, notes: notePool.stats },
    setNodes(
      next: ReadonlyMap<string, NoteNode>,
      list: readonly NoteNode[],
      neighbours: (id: string) => Iterable<string>,
    ): void {
      nodes = next;
      allNodes = list;
      neighboursOf = neighbours;
      near = null;
      noteTags = new Map();
    },
    setRegions,
    /** Names keep out of what panels cover at the left and at the right. */
    setFree: board.setFree,
    /** A note has another title now. */
    setText(id: string, title: string): void {
      const node = nodes.get(id)?.userData.node;
      if (node) node.title = title;
      noteTags.delete(id);
      if (hereTag?.id === id) hereTag = null;
    },
    render,
    destroy(): void {
      for (const end of ends) end();
      for (const { slots } of pools) for (const { element } of slots) element.remove();
      reticle.remove();
    },
  };

  function setRegions(next: readonly RegionRecord[]): void {
    given = next;
    nearest = null;
    emptyTag = createTag('key', { title: translate('armillary.empty') });
    regions = next
      .map((region): NamedRegion => {
        const { planet, dir, capAngle, islets, notes, fringe } = region;
        const middle = planet?.center ?? scale(dir, BODY_SHELL_R);
        const counts = regionCountLine({
          notes,
          fringe,
          islets: regionIsletCount(region),
          moons: planet?.moons ?? 0,
        });
        const detail = [folderAround(region, next), counts].filter(Boolean).join(' · ');
        // What stands in no folder, or in too small a one, is a domain whose label is only a slash.
        const label = region.label === '/' ? translate('armillary.region.root') : region.label;
        const tag = createTag('region', { title: label, detail });
        if (planet && onFocusPlanet) tag.hint = translate('armillary.planet.focusHint');
        return {
          ...region,
          label,
          middle,
          tag,
          place: -1,
          edge: planet ? planetEdge(planet) : capEdge(dir, capAngle + 0.05),
          isletTags: islets
            .filter(({ body }) => !body?.sole)
            .sort((a, b) => b.count - a.count)
            .map((islet) => ({
              whole: createTag('islet', { title: islet.name, detail: isletCountLine(islet) }),
              short: createTag('islet', { title: islet.name }),
              isShort: false,
              rim: rimPoint(islet, dir),
            })),
          notable: null,
        };
      })
      .sort((a, b) => b.weight - a.weight);
    const housed = new Set(
      next.flatMap(({ hubId, bodyIds, fringeIds }) => [hubId, ...bodyIds, ...fringeIds]),
    );
    looseNotes =
      nodes.size > FEW_NOTES
        ? []
        : allNodes.filter(({ userData: { id } }) => !housed.has(id) && !isIndexInfra(id));
  }

  /** The best linked first, without the notes whose names the region or an islet bears. */
  function notableNotes({ label, hubId, islets, bodyIds, fringeIds }: RegionRecord): NoteNode[] {
    const names = new Set([label, ...islets.map(({ name }) => name)]);
    const links = (id: string) => nodes.get(id)?.userData.node.connections ?? 0;
    const ids = [...(hubId ? [hubId] : []), ...bodyIds, ...fringeIds];
    return ids
      .sort((a, b) => links(b) - links(a))
      .slice(0, MOST_NOTABLE)
      .flatMap((id) => nodes.get(id) ?? [])
      .filter((node) => !names.has(titleOf(node)));
  }

  function render({ factor, selectedId }: NamedView): void {
    const showsRegions = factor > 0.5;
    if (!showsRegions && selectedId === null) {
      if (!isHidden) clear();
      isHidden = true;
      return;
    }
    isHidden = false;
    board.clear(camera);
    isMoving = !camera.position.equals(lastEye);
    lastEye.copy(camera.position);
    for (const each of pools) each.begin();
    nameChosen(selectedId);
    if (selectedId === null) nameRegions();
    for (const each of pools) each.end();
  }

  function clear(): void {
    for (const each of pools) {
      each.begin();
      each.end();
    }
    reticle.classList.remove('on');
  }

  function nameChosen(id: string | null): void {
    const node = id === null ? undefined : nodes.get(id);
    const isShown = node?.visible === true && findNote(node);
    reticle.classList.toggle('on', isShown);
    if (id === null) hereTag = null;
    if (!isShown || id === null) return;
    const { x, y } = spot;
    reticle.style.transform = `translate(${x.toFixed(1)}px, ${y.toFixed(1)}px)`;
    if (hereTag?.id !== id) {
      near = null;
      hereTag = createTag('here', { title: titleOf(node), detail: detailOf(node), id });
    }
    board.claim(x - 18, y - 18, x + 10, y + 18);
    if (!here.place(hereTag, x + 23, y - 8)) here.place(hereTag, x - 23 - hereTag.wide, y - 8);
    near ??= [...neighboursOf(id)].flatMap((other) => nodes.get(other) ?? []);
    // Among hundreds no name has room for itself.
    if (near.length <= MOST_NEIGHBOURS * 10) {
      for (const note of near) if (note.visible && findNote(note)) board.countNote();
    }
    let shown = 0;
    for (const note of near) {
      if (!note.visible || !findNote(note)) continue;
      if (nameNote(note, ANY_NUMBER) && ++shown === MOST_NEIGHBOURS) break;
    }
  }

  function nameRegions(): void {
    const isSmall = nodes.size <= FEW_NOTES;
    claimCore();
    nearest = findNearest();
    for (const node of allNodes) if (findNote(node)) board.countNote();
    for (const region of regions) {
      const facing = facingOf(region);
      if (facing < LEAST_FACING) continue;
      const isClear = nearest ? nearest === region : facing > CLEAR_FACING;
      // Among few notes there is room for a name that covers none.
      if (isSmall) nameRegion(region, 0, isClear ? PLACES.length : 3);
      else nameRegion(region, isClear ? ANY_NUMBER : nearest ? 0 : 3, 2);
    }
    if (nearest) for (const islet of nearest.isletTags) nameIslet(islet);
    if (isSmall) {
      nameLoose(true);
      for (const region of regions) {
        if (facingOf(region) > LEAST_FACING) nameNotes(region, MOST_NAMED_FEW, 6);
      }
      if (looseNotes.length <= SO_FEW) nameLoose(false);
    } else if (nearest) nameNotes(nearest, MOST_NAMED, 4);
  }

  /** Those before the core, which are near the camera, or those behind it. */
  function nameLoose(ahead: boolean): void {
    for (const node of looseNotes) {
      const isAhead = node.position.dot(camera.position) > 0;
      if (isAhead === ahead && isSeen(node) && findNote(node)) nameNote(node, 3);
    }
  }

  /** No name covers the heart of the universe. */
  function claimCore(): void {
    if (!board.find(0, 0, 0)) return;
    const { x, y, depth } = spot;
    const reach = (70 * board.height) / depth;
    board.claim(x - 1.8 * reach, y - reach, x + 1.8 * reach, y + reach);
    // Among few notes the one that lies in it would be missed.
    const inside = looseNotes.find((node) => node.position.lengthSq() < 1 && isSeen(node));
    const isEmpty = nodes.size <= FEW_NOTES && looseNotes.length + regions.length === 0;
    const tag = inside ? noteTagOf(inside) : isEmpty ? emptyTag : null;
    if (tag) notePool.place(tag, x - tag.wide / 2, y + reach + 5);
  }

  /** The region to which the camera has come near. */
  function findNearest(): NamedRegion | null {
    let found: NamedRegion | null = null;
    let least = Number.POSITIVE_INFINITY;
    const { x, y, z } = camera.position;
    for (const region of regions) {
      const { middle } = region;
      const away = Math.sqrt((middle[0] - x) ** 2 + (middle[1] - y) ** 2 + (middle[2] - z) ** 2);
      if (away >= least || away > 260 + 850 * region.capAngle) continue;
      least = away;
      found = region;
    }
    return found;
  }

  /** 1 when it lies between the core and the camera, -1 behind the core. */
  function facingOf({ dir }: NamedRegion): number {
    const { x, y, z } = camera.position;
    return (dir[0] * x + dir[1] * y + dir[2] * z) / (Math.hypot(x, y, z) || 1);
  }

  /** At the first of so many places where it covers few notes and touches no other name. */
  function nameRegion(region: NamedRegion, mostCovered: number, places: number): void {
    const { tag, middle, edge } = region;
    if (!board.find(middle[0], middle[1], middle[2])) return;
    const centre = spot.x - tag.wide / 2;
    const level = spot.y - 16;
    let left = board.width;
    let right = 0;
    let top = board.height;
    let foot = 0;
    for (let i = 0; i < edge.length; i += 3) {
      if (!board.find(edge[i]!, edge[i + 1]!, edge[i + 2]!) && spot.depth <= 1) continue;
      left = Math.min(left, spot.x);
      right = Math.max(right, spot.x);
      top = Math.min(top, spot.y);
      foot = Math.max(foot, spot.y);
    }
    // Where hardly a note is linked yet, the middle of the region is free.
    const hasRoom = right - left > tag.wide + 24 && foot - top > 80;
    const isFree = hasRoom && region.notes < region.fringe;
    if (isFree && board.notesUnder(centre, level, centre + tag.wide, level + 34) === 0) {
      if (regionPool.place(tag, centre, level)) return;
    }
    // Above a small region that touches the upper edge the name would cover it.
    const isBelowFirst = top - 39 < TOP_EDGE - 8 && foot - top < board.height / 3;
    top = Math.max(top - 39, TOP_EDGE);
    for (let i = 0; i < places; i++) {
      const place = isBelowFirst && i < 2 ? 1 - i : i;
      const { side, row } = PLACES[place]!;
      const x = side === 0 ? centre : side > 0 ? right + 10 : left - 10 - tag.wide;
      let y = level;
      if (row < 0) y = top + (row + 1) * ROW_HEIGHT;
      else if (row > 0) y = foot + 7 + (row - 1) * ROW_HEIGHT;
      const covered = board.notesUnder(x, y + 4, x + tag.wide, y + 30);
      const isKept = isMoving && place === region.place;
      if ((covered > mostCovered && !isKept) || !regionPool.place(tag, x, y)) continue;
      region.place = place;
      if (places > 2) board.claim(x, y - 10, x + tag.wide, y + 43); // two of them are not read as one
      return;
    }
  }

  /** In a crowd of notes without their number: it could not be read. */
  function nameIslet(islet: NamedIslet): void {
    const { whole, short, rim } = islet;
    if (!board.find(rim[0], rim[1], rim[2])) return;
    const { x, y } = spot;
    const left = x - whole.wide / 2;
    if (!isMoving) islet.isShort = board.notesUnder(left, y + 4, left + whole.wide, y + 14) > 2;
    if (islet.isShort) isletPool.place(short, x - short.wide / 2, y - 16);
    else isletPool.place(whole, left, y - 16);
  }

  function nameNotes(region: NamedRegion, most: number, mostCovered: number): void {
    region.notable ??= notableNotes(region);
    let shown = 0;
    for (const node of region.notable) {
      if (shown === most) return;
      if (isSeen(node) && findNote(node) && nameNote(node, mostCovered)) shown++;
    }
  }

  /** Right or left of the note at the spot found last, where the text covers few others. */
  function nameNote(node: NoteNode, mostCovered: number): boolean {
    const tag = noteTagOf(node);
    const { x, y, depth } = spot;
    const radius = (node.scale * board.height) / depth;
    const gap = radius / (1 + radius / 13) + 7;
    const level = y > TOP_EDGE ? Math.max(y - 8, TOP_EDGE) : y - 8;
    const right = x + gap;
    const left = x - gap - tag.wide;
    // Its own square does not count.
    const coveredRight = board.notesUnder(x + SQUARE, y, right + tag.wide);
    const coveredLeft = board.notesUnder(left, y, x - SQUARE);
    const isLeftFirst = standsLeft(tag, coveredLeft, coveredRight);
    const isPlaced = (isLeft: boolean) =>
      (isLeft ? coveredLeft : coveredRight) <= mostCovered &&
      notePool.place(tag, isLeft ? left : right, level);
    tag.isLeft = isPlaced(isLeftFirst) ? isLeftFirst : !isLeftFirst;
    return tag.isLeft === isLeftFirst || isPlaced(!isLeftFirst);
  }

  function noteTagOf(node: NoteNode): Tag {
    const { id } = node.userData;
    let tag = noteTags.get(id);
    if (!tag) noteTags.set(id, (tag = createTag('key', { title: titleOf(node), id })));
    return tag;
  }

  /** Beside a chosen note the others never rest: a name changes sides only for one that covers none. */
  function standsLeft({ isLeft = false }: Tag, left: number, right: number): boolean {
    if (isMoving) return isLeft;
    if (hereTag === null) return left < right;
    return isLeft ? left === 0 || right > 0 : right > 0 && left === 0;
  }

  function findNote({ position: { x, y, z } }: NoteNode): boolean {
    return board.find(x, y, z);
  }

  function detailOf({ userData: { id, node } }: NoteNode): string {
    const region = regions.find(
      ({ hubId, bodyIds, fringeIds }) =>
        hubId === id || bodyIds.includes(id) || fringeIds.includes(id),
    );
    const links = node.connections ?? 0;
    const key = links === 1 ? 'armillary.count.links.one' : 'armillary.count.links.many';
    const count = translate(key, { n: figure(links) });
    return region ? `${region.label} · ${count}` : count;
  }

  /** Planets are reached by a double click on their names, so these take the pointer. */
  function bindPlanetLabels(): void {
    if (!onFocusPlanet) return;
    for (const slot of regionPool.slots) {
      slot.element.addEventListener('dblclick', (event) => {
        const region = regions.find(({ tag }) => tag === slot.tag);
        if (!region?.planet) return;
        event.stopPropagation();
        onFocusPlanet(region.key);
      });
    }
  }
}

/** Of folders that are called alike: in which one each of them lies. */
function folderAround({ key, label }: RegionRecord, all: readonly RegionRecord[]): string {
  const isUnique = all.every((other) => other.key === key || other.label !== label);
  return isUnique ? '' : stripNamePrefix(baseName(parentPath(key)));
}

/** Neither hidden nor masked. */
function isSeen({ visible, userData }: NoteNode): boolean {
  return visible && userData.targetOpacity > LEAST_OPACITY;
}

function titleOf({ userData: { id, node } }: NoteNode): string {
  return node.title || id;
}

function capEdge(dir: Vec3, angle: number): ArrayLike<number> {
  const radius = BODY_SHELL_R + 30;
  const centre = scale(dir, radius * Math.cos(angle));
  return circlePoints(centre, ...tangentBasis(dir), radius * Math.sin(angle), RIM_POINTS);
}

/** Its highest and lowest points: enough to stand above or below a ball. */
function planetEdge({ center, radius, calottes }: Planet): ArrayLike<number> {
  const moons = calottes.flatMap(({ moon }) => moon ?? []);
  return [{ center, radius }, ...moons].flatMap(({ center: [x, y, z], radius }) => {
    const reach = radius * PLANET_RIM;
    return [x, y + reach, z, x, y - reach, z];
  });
}
