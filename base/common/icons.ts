// The line icons of the interface. They take the colour of the text around them.

import { escapeHtml } from './escape-html.ts';

export type UiIcon = keyof typeof UI_ICONS;

const FILE = 'M4 2h5.1l3.2 3.3V14H4zM9 2v3.4h3.3';
const EYE = 'M1.8 8S4 3.9 8 3.9 14.2 8 14.2 8 12 12.1 8 12.1 1.8 8 1.8 8z';

/** The tools of the hub's rail. */
const RAIL_ICONS = {
  dashboard: icon(
    'M3 2h3a1 1 0 0 1 1 1v4.5a1 1 0 0 1-1 1H3a1 1 0 0 1-1-1V3a1 1 0 0 1 1-1z',
    'M10 2h3a1 1 0 0 1 1 1v1.8a1 1 0 0 1-1 1h-3a1 1 0 0 1-1-1V3a1 1 0 0 1 1-1z',
    'M3 10.8h3a1 1 0 0 1 1 1V13a1 1 0 0 1-1 1H3a1 1 0 0 1-1-1v-1.2a1 1 0 0 1 1-1z',
    'M10 8.1h3a1 1 0 0 1 1 1V13a1 1 0 0 1-1 1h-3a1 1 0 0 1-1-1V9.1a1 1 0 0 1 1-1z',
  ),
  today: icon(circle(8, 8, 5.9), 'M8 4.7V8l2.3 1.6'),
  settings: icon(
    circle(8, 8, 2.7),
    'M8 1.7v1.7M8 12.6v1.7M1.7 8h1.7M12.6 8h1.7M3.5 3.5l1.2 1.2M11.3 11.3l1.2 1.2M12.5 3.5l-1.2 1.2M4.7 11.3l-1.2 1.2',
  ),
  cube: icon('M8 1.9 13.5 5v6L8 14.1 2.5 11V5zM2.5 5 8 8.1 13.5 5M8 8.1v6'),
  search: icon(circle(7, 7, 4.4), 'M10.4 10.4 13.9 13.9').replace('"1.4"', '"1.5"'),
  insight: icon(
    'M6.2 11.4c0-1.2-1.6-1.8-1.6-3.9a3.4 3.4 0 0 1 6.8 0c0 2.1-1.6 2.7-1.6 3.9zM6.5 13.8h3M8 1.2v1.2M3 3l.9.9M13 3l-.9.9',
  ),
  edit: icon('M10.9 2.7l2.4 2.4-7.8 7.8-3.1.7.7-3.1zM9.3 4.3l2.4 2.4'),
  lock: icon(
    'M4.5 7h7a1.2 1.2 0 0 1 1.2 1.2v4.3a1.2 1.2 0 0 1-1.2 1.2h-7a1.2 1.2 0 0 1-1.2-1.2V8.2A1.2 1.2 0 0 1 4.5 7zM5.4 7V5a2.6 2.6 0 0 1 5.2 0v2',
  ),
  reset: icon('M3.1 2.9v3.3h3.3M3.4 6A5.3 5.3 0 1 1 2.7 8.8'),
  brain: icon(
    'M7.3 3.7a2 2 0 0 0-3.8.6A2.3 2.3 0 0 0 2.3 8a2.4 2.4 0 0 0 1.3 3.7 2 2 0 0 0 3.7.6z',
    'M8.7 3.7a2 2 0 0 1 3.8.6A2.3 2.3 0 0 1 13.7 8a2.4 2.4 0 0 1-1.3 3.7 2 2 0 0 1-3.7.6z',
  ),
  folder: icon(
    'M1.9 4.3a1 1 0 0 1 1-1h3.2l1.5 1.6h5.5a1 1 0 0 1 1 1v6a1 1 0 0 1-1 1H2.9a1 1 0 0 1-1-1zM1.9 7h12.2',
  ),
  sunrise: icon(
    'M1.9 12.7h12.2M4.5 12.7a3.5 3.5 0 0 1 7 0M8 3.1v2.6M3 6.3l1.6 1.5M13 6.3l-1.6 1.5',
  ),
  tension: icon('M8.9 1.9 3.5 9h3.8l-.5 5.1L12.5 7H8.7z'),
  feedback: icon('M2.3 3.2h11.4v7.7H7.4L4.2 13.5v-2.6H2.3z'),
  plus: icon('M8 3.2v9.6M3.2 8h9.6'),
  capture: icon('M11 2.1l2 2-5.9 5.9-2.7.7.7-2.7zM2.6 13.6h10.8'),
  inbox: icon('M2.2 8.7v4.5h11.6V8.7h-3l-1 1.9H6.2l-1-1.9zM8 2v4.9M5.9 4.9 8 7l2.1-2.1'),
  review: icon(
    'M3.4 5.4h6a1.2 1.2 0 0 1 1.2 1.2v6a1.2 1.2 0 0 1-1.2 1.2h-6a1.2 1.2 0 0 1-1.2-1.2v-6a1.2 1.2 0 0 1 1.2-1.2zM5.4 2.6h7a1.2 1.2 0 0 1 1.2 1.2v7',
  ),
} as const;

/** What every component draws on, through `iconHtml`. */
export const UI_ICONS = {
  settings: RAIL_ICONS.settings,
  search: RAIL_ICONS.search,
  lightbulb: RAIL_ICONS.insight,
  brain: RAIL_ICONS.brain,
  edit: RAIL_ICONS.edit,
  reset: RAIL_ICONS.reset,
  folder: RAIL_ICONS.folder,
  sunrise: RAIL_ICONS.sunrise,
  bolt: RAIL_ICONS.tension,
  clock: RAIL_ICONS.today,
  cube: RAIL_ICONS.cube,
  chat: RAIL_ICONS.feedback,
  lock: RAIL_ICONS.lock,
  warn: icon('M8 2.4 14.3 13.4H1.7zM8 6.7v3', dot(8, 11.5, 0.75)),
  target: icon(circle(8, 8, 5.8), circle(8, 8, 3), dot(8, 8, 0.8)),
  crosshair: icon(circle(8, 8, 4.6), 'M8 1.7v3.1M8 11.2v3.1M1.7 8h3.1M11.2 8h3.1', dot(8, 8, 0.8)),
  link: icon(
    'M6.5 9.5l3-3M7.5 4.6l1.2-1.2a2.7 2.7 0 0 1 3.9 3.9l-1.2 1.2M8.5 11.4l-1.2 1.2a2.7 2.7 0 0 1-3.9-3.9l1.2-1.2',
  ),
  files: icon('M5.2 4.5h4.9l2.9 2.7v6.9H5.2zM3 11.5V2h5.8'),
  doc: icon(FILE),
  fileImage: icon(FILE, 'M5.8 12l1.8-2.6 1.2 1.5.8-.9 1 2z'),
  filePdf: icon(FILE, 'M6 8.6h4.3M6 11h2.8'),
  fileSheet: icon(FILE, 'M6 8.1h4.3v3.8H6zM6 10h4.3M8.1 8.1v3.8'),
  fileCode: icon(FILE, 'M7.2 8.3 5.9 10l1.3 1.7M9.1 8.3l1.3 1.7-1.3 1.7'),
  fileWeb: icon(FILE, circle(8.15, 10, 2.1), 'M6.1 10h4.1'),
  fileAudio: icon(FILE, circle(6.8, 11.5, 0.8), 'M7.6 11.5V8.2l2.3.8'),
  fileVideo: icon(FILE, 'M7.1 8.2v3.6l2.9-1.8z'),
  fileOther: icon(FILE, dot(8.15, 10, 1)),
  inbox: RAIL_ICONS.inbox,
  capture: RAIL_ICONS.capture,
  palette: icon(
    'M8 2.1a5.9 5.9 0 1 0 0 11.8c1.2 0 1.5-.9 1.1-1.7-.5-1 .1-1.9 1.2-1.9h1.5c1.2 0 2.1-.9 2.1-2.1C13.9 4.7 11.3 2.1 8 2.1z',
    dot(5.1, 8.2, 0.85),
    dot(6.9, 5.2, 0.85),
    dot(10.2, 5.6, 0.85),
  ),
  pin: icon('M9.6 2.3l4.1 4.1-1.6.5-2 2-.4 3.1-5.7-5.7 3.1-.4 2-2zM6.7 9.3l-4 4'),
  cards: icon(
    'M3.3 4.6h5.4a1 1 0 0 1 1 1v7.2a1 1 0 0 1-1 1H3.3a1 1 0 0 1-1-1V5.6a1 1 0 0 1 1-1z',
    'M6.6 2.2l6.1 1.2a1 1 0 0 1 .8 1.2l-1.3 6.8',
  ),
  web: icon(
    'M8 1.9 13.3 5v6L8 14.1 2.7 11V5zM8 1.9v12.2M2.7 5l10.6 6M13.3 5 2.7 11M8 5l2.6 1.5v3L8 11 5.4 9.5v-3z',
  ),
  flame: icon(
    'M8.2 1.9c.4 2.6 3.9 4 3.9 7.4a4.1 4.1 0 0 1-8.2 0c0-1.5.7-2.6 1.6-3.4.2 1 .6 1.6 1.3 1.8-.3-2.2.1-4.3 1.4-5.8z',
  ),
  handshake: icon(
    'M1.7 4.6l2.4-.8L8 5l3.9-1.2 2.4.8v5.6h-1.7M1.7 4.6v5.6h1.5l3.4 2.8c.8.5 1.5.3 1.8-.3.8.2 1.5-.1 1.6-.8.8.1 1.4-.3 1.4-1.1 0-.3-.1-.5-.4-.8L8.7 7.6 6.9 8.9c-.9.5-1.8-.5-1.1-1.3L8 5',
  ),
  compass: icon(circle(8, 8, 5.9), 'M10.7 5.3 9.2 9.2 5.3 10.7 6.8 6.8z'),
  map: icon('M2 4.2 6 2.7l4 1.6 4-1.5v9l-4 1.5-4-1.6-4 1.5zM6 2.7v9M10 4.3v9'),
  trash: icon('M2.8 4.5h10.4M6 4.5V2.6h4v1.9M4.1 4.5l.6 9.1h6.6l.6-9.1M6.8 7v4M9.2 7v4'),
  chip: icon(
    'M5.2 4.2h5.6a1 1 0 0 1 1 1v5.6a1 1 0 0 1-1 1H5.2a1 1 0 0 1-1-1V5.2a1 1 0 0 1 1-1zM6.4 1.9v2.3M9.6 1.9v2.3M6.4 11.8v2.3M9.6 11.8v2.3M1.9 6.4h2.3M1.9 9.6h2.3M11.8 6.4h2.3M11.8 9.6h2.3',
  ),
  book: icon(
    'M8 4.3C6.6 3.2 4.6 2.9 2.2 3.1v9c2.4-.2 4.4.1 5.8 1.2 1.4-1.1 3.4-1.4 5.8-1.2v-9C11.4 2.9 9.4 3.2 8 4.3zM8 4.3v9',
  ),
  sun: icon(
    circle(8, 8, 2.9),
    'M8 1.6v1.5M8 12.9v1.5M1.6 8h1.5M12.9 8h1.5M3.5 3.5l1 1M11.5 11.5l1 1M12.5 3.5l-1 1M4.5 11.5l-1 1',
  ),
  moon: icon('M13.4 9.7A5.7 5.7 0 0 1 6.3 2.6a5.7 5.7 0 1 0 7.1 7.1z'),
  clipboard: icon('M6 3.2H3.4V14h9.2V3.2H10M6 1.9h4v2.6H6zM5.8 7.6h4.4M5.8 10.4h2.8'),
  spark: icon(
    'M8 1.8c.5 3.9 2.3 5.7 6.2 6.2-3.9.5-5.7 2.3-6.2 6.2-.5-3.9-2.3-5.7-6.2-6.2C5.7 7.5 7.5 5.7 8 1.8z',
  ),
  expand: icon('M9.7 2.6h3.7v3.7M13.2 2.8 9.5 6.5M6.3 13.4H2.6V9.7M2.8 13.2l3.7-3.7'),
  question: icon(
    circle(8, 8, 5.9),
    'M6.2 6.4a1.8 1.8 0 1 1 2.7 1.6c-.6.3-.9.7-.9 1.3',
    dot(8, 11.2, 0.75),
  ),
  shield: icon('M8 1.9l5 1.8v4.2c0 3-2 5.1-5 6.2-3-1.1-5-3.2-5-6.2V3.7z'),
  skull: icon(
    'M5.2 11.2a5.2 5.2 0 1 1 5.6 0v2.4H5.2zM8 11.8v1.8',
    dot(6.1, 7.4, 1),
    dot(9.9, 7.4, 1),
  ),
  rocket: icon(
    'M8 1.7c2.3 1.7 3.1 4.3 2.8 7.7H5.2C4.9 6 5.7 3.4 8 1.7zM5.1 7.2 3.2 9.5v2.3l2-1.3M10.9 7.2l1.9 2.3v2.3l-2-1.3M8 11.8v2.4',
    circle(8, 5.9, 0.9),
  ),
  film: icon('M2.2 3h11.6v10H2.2zM5.2 3v10M10.8 3v10M2.2 6.3h3M2.2 9.7h3M10.8 6.3h3M10.8 9.7h3'),
  chart: icon('M2.2 13.6h11.6M4.4 13.4V9.2M8 13.4V3M11.6 13.4V6.4'),
  chartUp: icon('M2.2 12.3 6 8.3l2.6 2.3 5-5.9M10.2 4.4h3.5v3.5'),
  globe: icon(circle(8, 8, 5.9), ellipse(8, 8, 2.6, 5.9), 'M2.1 8h11.8'),
  galaxy: icon(
    'M8.2 5.3c2.8 0 4.3 1.3 4.3 3.1 0 2.4-2.5 4-5.7 4.2M7.8 10.7C5 10.7 3.5 9.4 3.5 7.6c0-2.4 2.5-4 5.7-4.2',
    dot(8, 8, 1.2),
  ),
  planet: icon(
    circle(8, 8, 3.8),
    'M4.9 6.1C2.7 7.9 1.3 9.7 1.7 10.6c.6 1.1 3.7.4 7.2-1.5s5.9-4.2 5.4-5.3c-.4-.8-2.1-.7-4.4.2',
  ),
  window: icon('M2.2 3h11.6v10H2.2zM2.2 6h11.6'),
  news: icon(
    'M11.4 6h2.3v6.2a1.3 1.3 0 0 1-2.3 0V2.9H2.3v9.3a1.3 1.3 0 0 0 1.3 1.3h9M4.6 5.6h4.5M4.6 8h4.5M4.6 10.4h2.6',
  ),
  coins: icon(
    ellipse(6.3, 4.5, 4.1, 1.8),
    'M2.2 4.5v3.2c0 .9 1.5 1.6 3.5 1.8M2.2 7.7v3.2c0 .9 1.5 1.6 3.5 1.8M10.4 4.5v1.6',
    circle(10.8, 10.3, 3.1),
  ),
  grad: icon('M8 3 14.4 6 8 9 1.6 6zM4.4 7.4v3.4c1.9 1.7 5.3 1.7 7.2 0V7.4M14.4 6v4'),
  scroll: icon(
    'M12.4 2.5H5.2A1.5 1.5 0 0 0 3.7 4v7.3M10.9 5.3V4a1.5 1.5 0 0 1 3 0v1.3zM10.9 5.3V12a1.5 1.5 0 0 1-3 0v-.7H2.1v.7a1.5 1.5 0 0 0 1.5 1.5h5.8M6 5.6h2.7M6 8.2h2.7',
  ),
  door: icon('M3.9 14V2h8.2v12M2.2 14h11.6', dot(9.8, 8.3, 0.8)),
  tools: icon(
    'M9.6 6.5 4.2 11.9a1.3 1.3 0 0 1-1.9-1.9L7.7 4.6a3.1 3.1 0 0 1 4-2.5L9.8 4l.3 1.9 1.9.3 1.9-1.9a3.1 3.1 0 0 1-4.3 2.2z',
  ),
  dice: icon(
    'M4.2 2.5h7.6a1.7 1.7 0 0 1 1.7 1.7v7.6a1.7 1.7 0 0 1-1.7 1.7H4.2a1.7 1.7 0 0 1-1.7-1.7V4.2a1.7 1.7 0 0 1 1.7-1.7z',
    dot(5.5, 5.5, 0.9),
    dot(8, 8, 0.9),
    dot(10.5, 10.5, 0.9),
  ),
  scales: icon(
    'M8 2v11.6M5.4 13.6h5.2M3.2 4.3h9.6M3.2 4.3 1.5 9a1.9 1.9 0 0 0 3.4 0zM12.8 4.3 11.1 9a1.9 1.9 0 0 0 3.4 0z',
  ),
  swords: icon(
    'M2.5 2.5l8.7 8.7M13.5 2.5l-8.7 8.7M9.4 12.9l3.5-3.5M3.1 9.4l3.5 3.5M11.5 11.5l2 2M4.5 11.5l-2 2',
  ),
  dna: icon(
    'M4.4 1.8c0 5 7.2 7.4 7.2 12.4M11.6 1.8c0 5-7.2 7.4-7.2 12.4M4.9 4h6.2M4.9 12h6.2M6.8 6.3h2.4M6.8 9.7h2.4',
  ),
  scissors: icon(circle(4.3, 4.4, 1.9), circle(4.3, 11.6, 1.9), 'M5.9 5.5l7.8 6M5.9 10.5l7.8-6'),
  sprout: icon(
    'M8 14V7.4M8 8.9C8 5.6 5.9 3.8 2.5 3.7 2.6 7.1 4.6 9 8 8.9zM8 7.2c0-2.7 1.9-4.2 5.5-4.4C13.4 5.9 11.6 7.4 8 7.2z',
  ),
  spiral: icon(
    'M8 8.3c-.5-.9.8-1.6 1.5-.7 1 1.3-.2 3.2-2 3-2.3-.2-3.3-2.8-2-4.8 1.6-2.4 5.2-2.1 6.5.5 1.5 3.1-.9 6.7-4.4 6.7-3.7 0-6-3.3-5.4-6.7',
  ),
  pawn: icon(
    circle(8, 4.3, 2.2),
    'M6.8 6.3c0 2.5-.5 4-2 5.4h6.4c-1.5-1.4-2-2.9-2-5.4M4 14h8M4.8 11.7 4 14M11.2 11.7 12 14',
  ),
  headphones: icon(
    'M2.6 9.2V8a5.4 5.4 0 0 1 10.8 0v1.2M2.6 9.2h2.2v4H3.6a1 1 0 0 1-1-1zM13.4 9.2h-2.2v4h1.2a1 1 0 0 0 1-1z',
  ),
  music: icon(circle(4.4, 12, 1.7), circle(11.4, 10.6, 1.7), 'M6.1 12V3.7l7-1.4v8.3'),
  hourglass: icon(
    'M4 2h8M4 14h8M4.9 2v2.2C4.9 6.3 8 6.9 8 8s-3.1 1.7-3.1 3.8V14M11.1 2v2.2C11.1 6.3 8 6.9 8 8s3.1 1.7 3.1 3.8V14',
  ),
  stop: icon('M3.9 3.9h8.2v8.2H3.9z'),
  mountain: icon('M1.6 13 6 4.4l2.9 5.2 1.6-2.4 3.9 5.8z'),
  columns: icon('M2.4 3.2h11.2v9.6H2.4zM8 3.2v9.6M10.1 6h1.4M10.1 8.2h1.4M10.1 10.4h1.4'),
  tie: icon('M6.2 2h3.6L9 4.7l1.8 6L8 14l-2.8-3.3 1.8-6zM7 4.7h2'),
  hand: icon(
    'M5.3 8.6V4a1 1 0 0 1 2 0v3.2-4.3a1 1 0 0 1 2 0v4.3-3.5a1 1 0 0 1 2 0v4.6-2.5a1 1 0 0 1 2 0v3.7c0 2.7-1.8 4.4-4.2 4.4-2 0-3.1-.8-3.9-2.3L3 8.8a1 1 0 0 1 1.7-1.1z',
  ),
  play: icon('M5 3.2v9.6L12.6 8z'),
  pause: icon('M5.6 3.4v9.2M10.4 3.4v9.2'),
  rewind: icon('M7.6 4.2v7.6L2.2 8zM13.6 4.2v7.6L8.2 8z'),
  forward: icon('M8.4 4.2v7.6L13.8 8zM2.4 4.2v7.6L7.8 8z'),
  naive: icon(
    circle(8, 8, 5.9),
    'M5.5 9.5c1.2 1.7 3.8 1.7 5 0',
    dot(6, 6.6, 0.85),
    dot(10, 6.6, 0.85),
  ),
  robot: icon(
    'M4.6 5h6.8a1.8 1.8 0 0 1 1.8 1.8v4.4a1.8 1.8 0 0 1-1.8 1.8H4.6a1.8 1.8 0 0 1-1.8-1.8V6.8A1.8 1.8 0 0 1 4.6 5zM8 2.3V5M6.2 10.6h3.6',
    dot(5.9, 8.1, 0.9),
    dot(10.1, 8.1, 0.9),
  ),
  eye: icon(EYE, circle(8, 8, 1.9)),
  eyeOff: icon(EYE, 'M2.8 13.2 13.2 2.8'),
  snowflake: icon(
    'M8 1.9v12.2M2.7 5l10.6 6M13.3 5 2.7 11M6.3 2.9 8 4.5l1.7-1.6M6.3 13.1 8 11.5l1.7 1.6',
  ),
  mirror: icon(ellipse(8, 6, 3.7, 4.2), 'M8 10.2v3.9M6.5 5.8l1.7-1.9'),
  archive: icon('M2 3h12v3.2H2zM3.2 6.2v7h9.6v-7M6.4 8.8h3.2'),
  close: icon('M4.2 4.2l7.6 7.6M11.8 4.2l-7.6 7.6'),
  plus: RAIL_ICONS.plus,
  hat: icon('M4.9 11.4 5 3.3h6l.1 8.1M1.8 10.6c2.6 2.5 9.8 2.5 12.4 0M4.9 8.7h6.2'),
  arrowUp: icon('M8 13V3.5M4.1 7.2 8 3.3l3.9 3.9'),
  copy: icon(
    'M6.6 5.4h5.8a1.2 1.2 0 0 1 1.2 1.2v5.8a1.2 1.2 0 0 1-1.2 1.2H6.6a1.2 1.2 0 0 1-1.2-1.2V6.6a1.2 1.2 0 0 1 1.2-1.2zM10.6 3.5a1.1 1.1 0 0 0-1.1-1.1H3.6a1.2 1.2 0 0 0-1.2 1.2v5.9a1.1 1.1 0 0 0 1.1 1.1',
  ),
  check: icon('M3.1 8.5l3.1 3.1 6.7-7'),
  more: icon(dot(3.4, 8, 1.1), dot(8, 8, 1.1), dot(12.6, 8, 1.1)),
  revue: icon('M3.2 2.4h9.6v11.2H3.2zM5.5 5.4h5M5.5 8h5M5.5 10.6h2.8'),
} as const;

/** Signs of the frame itself: where something opens, folds or leads. */
export const FRAME_ICONS = {
  calendar: icon('M2.6 3.6h10.8v10H2.6zM2.6 6.8h10.8M5.4 2v3M10.6 2v3'),
  camera: icon(
    'M5 2.4h6A2.6 2.6 0 0 1 13.6 5v6a2.6 2.6 0 0 1-2.6 2.6H5A2.6 2.6 0 0 1 2.4 11V5A2.6 2.6 0 0 1 5 2.4z',
    circle(8, 8, 2.5),
    dot(11, 5, 0.8),
  ),
  mail: icon('M2 3.6h12v8.8H2zM2.2 4.2 8 8.8l5.8-4.6'),
  receipt: icon('M3.6 2h8.8v12l-1.8-1.2L8.8 14 8 13.3l-.8.7-1.8-1.2L3.6 14zM5.8 5.2h4.4M5.8 8h4.4'),
  back: icon('M9.9 3.6 5.5 8l4.4 4.4'),
  chevron: icon('M6 3.6 10.4 8 6 12.4'),
  chevrons: icon('M8 3.8 3.8 8 8 12.2M12.6 3.8 8.4 8l4.2 4.2'),
  dashboard: RAIL_ICONS.dashboard,
  down: icon('M3.6 6 8 10.4 12.4 6'),
  export: icon('M8 10V2.9M4.9 5.8 8 2.7l3.1 3.1M2.8 9.4v3.8h10.4V9.4'),
  filter: icon('M2.3 4.2h11.4M4.5 8h7M6.7 11.8h2.6'),
  grid: icon('M2.4 6.2h11.2M2.4 9.8h11.2M6.2 2.4v11.2M9.8 2.4v11.2'),
  info: icon(circle(8, 8, 5.9), 'M8 7.3v3.6', dot(8, 5.1, 0.8)),
  layers: icon('M8 2.3 14 5.5 8 8.7 2 5.5zM2.3 8.6 8 11.6l5.7-3'),
  panel: icon('M2 3h12v10H2zM6.3 3v10'),
  slide: icon('M2.4 3v10M13.6 8H6M9 4.8 5.8 8 9 11.2'),
  star: icon('M8 2.2l1.7 3.6 4 .5-2.9 2.7.7 3.9L8 11l-3.5 1.9.7-3.9-2.9-2.7 4-.5z'),
  tag: icon('M2.4 2.6h5.2l6 6-5.1 5.1-6.1-6z', dot(5.2, 5.4, 0.9)),
  undo: icon('M3 6.4h6.7a3.6 3.6 0 0 1 0 7.2H5.2M5.9 3.4 2.9 6.4l3 3'),
} as const;

/** An icon as markup; screen readers pass it over. */
export function iconHtml(name: UiIcon | keyof typeof FRAME_ICONS): string {
  const svg = name in UI_ICONS ? UI_ICONS[name as UiIcon] : FRAME_ICONS[name as 'back'];
  return `<span class="tx-ic" aria-hidden="true">${svg}</span>`;
}

/** For labels that people or data choose: the icon of that name, else the text itself. */
export function iconOrGlyph(value: string): string {
  return Object.hasOwn(UI_ICONS, value) ? iconHtml(value as UiIcon) : escapeHtml(value);
}

/** Shapes are path data, or elements made by the functions below. */
function icon(...shapes: string[]): string {
  const drawn = shapes.map((shape) => (shape.startsWith('<') ? shape : `<path d="${shape}"/>`));
  return `<svg xmlns="http://www.w3.org/2000/svg" width="16" height="16" viewBox="0 0 16 16" fill="none" stroke="currentColor" stroke-width="1.4" stroke-linecap="round" stroke-linejoin="round">${drawn.join('')}</svg>`;
}

function circle(x: number, y: number, radius: number): string {
  return `<circle cx="${x}" cy="${y}" r="${radius}"/>`;
}

function ellipse(x: number, y: number, width: number, height: number): string {
  return `<ellipse cx="${x}" cy="${y}" rx="${width}" ry="${height}"/>`;
}

function dot(x: number, y: number, radius: number): string {
  return `<circle cx="${x}" cy="${y}" r="${radius}" fill="currentColor" stroke="none"/>`;
}
