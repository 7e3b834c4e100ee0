// An icon beside the system's clock, with a menu.

import { inflateSync } from 'node:zlib';
import type { MenuItem, Tray, TrayOptions } from '../types.ts';
import { type DesktopBus, openDesktopBus, type Variant } from './desktop-bus.ts';
import { createTrayProgram } from './tray-program.ts';

/** Undefined where the desktop has no place for icons. */
export async function createTray(name: string, options: TrayOptions): Promise<Tray | undefined> {
  if (process.platform !== 'linux') return createTrayProgram(options);
  const bus = await openDesktopBus();
  if (!bus) return undefined;
  if (!(await hasPlace(bus))) {
    bus.close();
    return undefined;
  }
  return showItem(bus, name, options);
}

const WATCHER = {
  destination: 'org.kde.StatusNotifierWatcher',
  path: '/StatusNotifierWatcher',
  interface: 'org.kde.StatusNotifierWatcher',
};
const ITEM = 'org.kde.StatusNotifierItem';
const ITEM_PATH = '/StatusNotifierItem';
const MENU = 'com.canonical.dbusmenu';
const MENU_PATH = '/Menu';

let lastItem = 0;

async function hasPlace(bus: DesktopBus): Promise<boolean> {
  try {
    return (await bus.property(WATCHER, 'IsStatusNotifierHostRegistered')) === true;
  } catch {
    return false;
  }
}

async function showItem(bus: DesktopBus, name: string, options: TrayOptions): Promise<Tray> {
  const { tooltip, icons, onChoose } = options;
  let entries = numbered(options.items);
  let revision = 1;
  const pixmaps = icons.map(pixmapOf);

  bus.export(
    ITEM_PATH,
    {
      name: ITEM,
      methods: {
        Activate: ['ii', ''],
        SecondaryActivate: ['ii', ''],
        ContextMenu: ['ii', ''],
        Scroll: ['is', ''],
      },
      signals: {},
      properties: {
        Category: 's',
        Id: 's',
        Title: 's',
        Status: 's',
        IconName: 's',
        ItemIsMenu: 'b',
        Menu: 'o',
        IconPixmap: 'a(iiay)',
        ToolTip: '(sa(iiay)ss)',
        WindowId: 'i',
      },
    },
    {
      Category: 'ApplicationStatus',
      Id: name,
      Title: name,
      Status: 'Active',
      IconName: '',
      ItemIsMenu: false,
      Menu: MENU_PATH,
      IconPixmap: pixmaps,
      WindowId: 0,
      ToolTip: ['', [], tooltip, ''],
      Activate: () => onChoose(),
      SecondaryActivate: () => onChoose(),
      ContextMenu() {},
      Scroll() {},
    },
  );
  bus.export(
    MENU_PATH,
    {
      name: MENU,
      methods: {
        GetLayout: ['iias', 'u(ia{sv}av)'],
        GetGroupProperties: ['aias', 'a(ia{sv})'],
        GetProperty: ['is', 'v'],
        Event: ['isvu', ''],
        AboutToShow: ['i', 'b'],
      },
      signals: { LayoutUpdated: ['ui'] },
      properties: { Version: 'u', Status: 's', TextDirection: 's', IconThemePath: 'as' },
    },
    {
      Version: 3,
      Status: 'normal',
      TextDirection: 'ltr',
      IconThemePath: [],
      GetLayout: () => [revision, [0, [['children-display', ['s', 'submenu']]], layout(entries)]],
      GetGroupProperties: (ids: number[]) => [
        entries.flatMap(({ id, item }) =>
          ids.length === 0 || ids.includes(id) ? [[id, propertiesOf(item)]] : [],
        ),
      ],
      GetProperty(id: number, property: string): Variant {
        const entry = entries.find((entry) => entry.id === id);
        const known = entry && propertiesOf(entry.item).find(([key]) => key === property);
        return known ? known[1] : ['s', ''];
      },
      Event(id: number, event: string) {
        const entry = entries.find((entry) => entry.id === id);
        if (event === 'clicked' && entry) onChoose(entry.item.id);
      },
      AboutToShow: () => false,
    },
  );

  const own = `${ITEM}-${process.pid}-${++lastItem}`;
  const daemon = {
    destination: 'org.freedesktop.DBus',
    path: '/org/freedesktop/DBus',
    interface: 'org.freedesktop.DBus',
  };
  await bus.call(daemon, 'RequestName', 'su', own, 0);
  await bus.call(WATCHER, 'RegisterStatusNotifierItem', 's', own);

  return {
    setItems(items) {
      entries = numbered(items);
      bus.signal(MENU_PATH, MENU, 'LayoutUpdated', 'ui', ++revision, 0);
    },
    destroy: bus.close, // the desktop removes the icon of whoever leaves the bus
  };
}

interface Entry {
  id: number;
  item: MenuItem;
}

/** The desktop knows items by number; 0 is the menu itself. */
function numbered(items: readonly MenuItem[]): Entry[] {
  return items.map((item, at) => ({ id: at + 1, item }));
}

function layout(entries: Entry[]): Variant[] {
  return entries.map(({ id, item }) => ['(ia{sv}av)', [id, propertiesOf(item), []]]);
}

function propertiesOf({
  label = '',
  kind,
  enabled = true,
  checked,
}: MenuItem): [string, Variant][] {
  if (kind === 'separator') return [['type', ['s', 'separator']]];
  return [
    ['label', ['s', label.replaceAll('_', '__')]], // one underlines the next letter
    ['enabled', ['b', enabled]],
    ...(checked === undefined
      ? []
      : ([
          ['toggle-type', ['s', 'checkmark']],
          ['toggle-state', ['i', Number(checked)]],
        ] satisfies [string, Variant][])),
  ];
}

/** An image as the desktop wants it: width, height, and each pixel as alpha, red, green, blue. */
function pixmapOf(png: Uint8Array): [number, number, Buffer] {
  const file = Buffer.from(png.buffer, png.byteOffset, png.length);
  const [width, height] = [file.readUInt32BE(16), file.readUInt32BE(20)];
  const packed: Buffer[] = [];
  for (let at = 8; at < file.length; at += 12 + file.readUInt32BE(at)) {
    if (file.toString('latin1', at + 4, at + 8) !== 'IDAT') continue;
    packed.push(file.subarray(at + 8, at + 8 + file.readUInt32BE(at)));
  }
  const lines = inflateSync(Buffer.concat(packed));
  const stride = width * 4;
  const pixels = Buffer.alloc(height * stride);
  for (let row = 0; row < height; row++) {
    const start = row * (stride + 1);
    const line = pixels.subarray(row * stride, (row + 1) * stride);
    const above =
      row === 0 ? Buffer.alloc(stride) : pixels.subarray((row - 1) * stride, row * stride);
    unfilter(lines[start]!, lines.subarray(start + 1, start + 1 + stride), line, above);
  }
  for (let at = 0; at < pixels.length; at += 4) {
    pixels.writeUInt32BE(((pixels.readUInt32BE(at) >>> 8) | (pixels[at + 3]! << 24)) >>> 0, at);
  }
  return [width, height, pixels];
}

/** Undoes the filter of one line: each byte was stored as the difference to its neighbours. */
function unfilter(kind: number, stored: Buffer, line: Buffer, above: Buffer): void {
  for (let at = 0; at < stored.length; at++) {
    const left = at < 4 ? 0 : line[at - 4]!;
    const up = above[at]!;
    const corner = at < 4 ? 0 : above[at - 4]!;
    const guesses = [0, left, up, (left + up) >> 1, nearest(left, up, corner)];
    line[at] = stored[at]! + guesses[kind]!;
  }
}

function nearest(left: number, up: number, corner: number): number {
  const guess = left + up - corner;
  const [a, b, c] = [left, up, corner].map((value) => Math.abs(guess - value)) as [
    number,
    number,
    number,
  ];
  if (a <= b && a <= c) return left;
  return b <= c ? up : corner;
}
