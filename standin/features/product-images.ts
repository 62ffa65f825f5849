import type { FastifyInstance } from 'fastify';
import { Refusal } from '../errors';

const colors: Record<string, string> = {
  black: '#2b2f33',
  red: '#d0312d',
  blue: '#2563c9',
  white: '#f4f5f6',
  green: '#24914d',
  yellow: '#f2c318',
  orange: '#ee7d1b',
  brown: '#7c4d25',
  purple: '#7a4bb0',
  gray: '#949ba2',
  ivory: '#f3ead0',
  'light-almond': '#eee0c4',
  bronze: '#5b4636',
  natural: '#ece9e0',
  copper: '#c8763a',
  pvc: '#a9b0b6',
};
const steel = '#c3cad1';
const dark = '#59636d';

const line = (path: string, color: string, width: number) =>
  `<path d="${path}" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`;
const rect = (x: number, y: number, width: number, height: number, fill: string, radius = 4) =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${radius}" fill="${fill}" stroke="${dark}" stroke-width="2"/>`;
const dot = (x: number, y: number, radius: number, fill: string) =>
  `<circle cx="${x}" cy="${y}" r="${radius}" fill="${fill}" stroke="${dark}" stroke-width="2"/>`;
const shape = (path: string, fill: string) =>
  `<path d="${path}" fill="${fill}" stroke="${dark}" stroke-width="2" stroke-linejoin="round"/>`;
const slots = (y: number) => rect(86, y, 5, 16, dark, 1) + rect(109, y + 2, 5, 13, dark, 1) + dot(100, y + 24, 4, dark);
const coil = (color: string) =>
  dot(100, 100, 70, color) +
  [58, 46]
    .map((radius) => `<circle cx="100" cy="100" r="${radius}" fill="none" stroke="#0003" stroke-width="4"/>`)
    .join('') +
  dot(100, 100, 32, '#fff');
const pipe = (color: string) =>
  line('M40 150 150 40', dark, 38) + line('M40 150 150 40', color, 34) + dot(150, 40, 13, '#47515b');

/** One drawing for each kind of product, 200 by 200, in the colour the product has. */
const drawings: Record<string, (color: string | undefined) => string> = {
  wire: (color = steel) =>
    rect(46, 36, 108, 16, '#b98b56') +
    rect(46, 148, 108, 16, '#b98b56') +
    rect(60, 52, 80, 96, color, 2) +
    [68, 84, 100, 116, 132].map((y) => line(`M60 ${y}H140`, '#0003', 3)).join('') +
    line('M140 132q28 6 26 34', color, 7),
  cable: (color = '#f2c318') => coil(color) + line('M160 130q14 24 4 46', color, 11),
  'armored-cable': () => coil(steel) + line('M160 130q14 24 4 46', steel, 11),
  pipe: (color = steel) => pipe(color),
  flex: () =>
    line('M34 140C60 40 110 180 166 60', dark, 30) +
    line('M34 140C60 40 110 180 166 60', steel, 25) +
    `<path d="M34 140C60 40 110 180 166 60" fill="none" stroke="#0004" stroke-width="25" stroke-dasharray="3 7"/>`,
  fitting: () =>
    rect(40, 70, 60, 60, steel) +
    rect(100, 62, 22, 76, '#dde2e7') +
    rect(122, 76, 38, 48, steel) +
    dot(70, 84, 8, dark),
  elbow: () => line('M50 160V110Q50 50 110 50H160', dark, 34) + line('M50 160V110Q50 50 110 50H160', steel, 30),
  strap: () =>
    shape('M24 140V124H56V100a44 44 0 0 1 88 0V124h32v16h-48V100a28 28 0 0 0-56 0v40z', steel) +
    dot(40, 132, 4, dark) +
    dot(160, 132, 4, dark),
  'conduit-body': () =>
    rect(50, 40, 52, 120, steel, 14) +
    rect(100, 116, 52, 32, steel) +
    rect(60, 56, 32, 82, '#dde2e7', 8) +
    dot(76, 66, 4, dark) +
    dot(76, 128, 4, dark),
  box: (color = steel) =>
    rect(44, 44, 112, 112, color, 8) +
    rect(58, 58, 84, 84, '#0002', 4) +
    dot(100, 100, 13, '#fff5') +
    dot(78, 78, 7, '#fff5') +
    dot(122, 122, 7, '#fff5'),
  plate: (color = steel) =>
    rect(56, 32, 88, 136, color, 8) + rect(80, 66, 40, 68, '#0002', 4) + dot(100, 48, 4, dark) + dot(100, 152, 4, dark),
  enclosure: () =>
    rect(38, 34, 124, 132, steel, 4) + rect(48, 44, 104, 112, '#dde2e7', 2) + rect(136, 92, 10, 20, dark, 2),
  receptacle: (color = '#f4f5f6') =>
    rect(62, 26, 76, 148, color, 10) +
    rect(74, 44, 52, 46, '#fff4', 16) +
    slots(52) +
    rect(74, 110, 52, 46, '#fff4', 16) +
    slots(118),
  switch: (color = '#f4f5f6') =>
    rect(58, 28, 84, 144, color, 8) +
    rect(84, 74, 32, 52, '#0001', 3) +
    rect(90, 66, 20, 34, color, 4) +
    dot(100, 46, 4, dark) +
    dot(100, 154, 4, dark),
  plug: () =>
    rect(50, 66, 70, 68, '#2b2f33', 14) +
    rect(120, 74, 26, 9, '#d9b04a', 1) +
    rect(120, 96, 30, 9, '#d9b04a', 1) +
    rect(120, 118, 26, 9, '#d9b04a', 1) +
    line('M50 100H18', '#2b2f33', 18),
  breaker: () =>
    rect(58, 30, 84, 140, '#2b2f33', 6) +
    rect(82, 78, 36, 44, '#4a5157', 4) +
    rect(90, 82, 20, 22, '#f4f5f6', 3) +
    rect(70, 134, 60, 20, '#f4f5f6', 2),
  panel: () =>
    rect(52, 20, 96, 160, steel, 4) +
    rect(70, 44, 60, 112, '#6d7780', 2) +
    [54, 70, 86, 102, 118, 134]
      .map((y) => rect(76, y, 22, 12, '#2b2f33', 1) + rect(102, y, 22, 12, '#2b2f33', 1))
      .join(''),
  disconnect: () =>
    rect(54, 30, 84, 140, steel, 4) + rect(66, 50, 60, 44, '#f4f5f6', 2) + rect(138, 62, 14, 60, '#d0312d', 5),
  fuse: () => rect(34, 80, 132, 40, '#e9dfc6', 4) + rect(30, 76, 34, 48, '#c8763a') + rect(136, 76, 34, 48, '#c8763a'),
  contactor: () =>
    rect(52, 40, 96, 120, '#4a5157', 6) +
    rect(66, 78, 68, 44, '#f4f5f6', 3) +
    [72, 100, 128].map((x) => dot(x, 56, 7, steel) + dot(x, 144, 7, steel)).join(''),
  drive: () =>
    rect(56, 24, 88, 152, '#4a5157', 8) +
    rect(70, 42, 60, 30, '#b9e0c0', 3) +
    [86, 104].map((y) => [80, 100, 120].map((x) => dot(x, y, 6, '#f4f5f6')).join('')).join(''),
  button: (color = '#24914d') =>
    dot(100, 100, 62, steel) + dot(100, 100, 44, color) + `<circle cx="88" cy="86" r="12" fill="#fff5"/>`,
  'panel-light': () => shape('M30 130 76 60H170L124 130z', '#fffbe6') + line('M30 130H124L170 60', steel, 7),
  'strip-light': () => shape('M22 126 148 52l30 14L52 140z', '#fffbe6') + line('M52 140 178 66', steel, 8),
  'high-bay': () =>
    rect(84, 34, 32, 34, '#4a5157') +
    shape('M50 68H150L170 118H30z', '#2b2f33') +
    `<ellipse cx="100" cy="120" rx="66" ry="14" fill="#fff3b8"/>` +
    line('M100 34V16', dark, 5),
  downlight: (color = '#f4f5f6') => dot(100, 100, 68, color) + dot(100, 100, 50, '#fff6cf'),
  'wall-pack': () => shape('M46 50H154V94L128 146H46z', '#5b4636') + shape('M130 146 154 94V146z', '#fff3b8'),
  'exit-sign': (color = '#d0312d') =>
    rect(28, 56, 144, 84, '#f4f5f6', 6) +
    `<text x="100" y="114" text-anchor="middle" font-family="sans-serif" font-weight="700" font-size="46" fill="${color}">EXIT</text>`,
  lamp: () =>
    shape('M100 28c38 0 56 26 56 52 0 30-28 36-32 60H76C72 116 44 110 44 80c0-26 18-52 56-52z', '#fffbe6') +
    rect(78, 140, 44, 30, steel, 6),
  pliers: () =>
    line('M86 96 58 174M114 96 142 174', '#d0312d', 18) + shape('M80 100 92 28H98V70l2 8 2-8V28h6l12 72-20 12z', steel),
  screwdriver: () => rect(84, 26, 32, 72, '#f2c318', 12) + rect(95, 98, 10, 72, steel, 1),
  bender: () => line('M150 28 96 128', steel, 12) + shape('M40 128H150a56 56 0 0 1-110 0z', '#2563c9'),
  bit: () =>
    line('M100 30V64', steel, 20) + shape('M78 64H122L118 92H82zM84 92h32l-4 28H88zM90 120h20l-10 48z', '#d9b04a'),
  meter: () =>
    rect(62, 24, 76, 152, '#f2c318', 14) +
    rect(74, 40, 52, 36, '#c9d8c5', 3) +
    dot(100, 112, 22, '#2b2f33') +
    line('M100 112V96', '#fff', 4) +
    dot(84, 156, 5, '#d0312d') +
    dot(116, 156, 5, '#2b2f33'),
  tape: (color = '#2b2f33') => dot(100, 100, 66, color) + dot(100, 100, 40, '#f4f5f6') + dot(100, 100, 34, '#fff'),
  'wire-nut': (color = '#f2c318') =>
    shape('M84 34H116L142 150a42 14 0 0 1-84 0z', color) +
    [84, 100, 116].map((x) => line(`M${x} 54V134`, '#0003', 5)).join(''),
  screw: () =>
    shape('M66 36H134V58H66zM90 58h20v92l-10 20-10-20z', steel) +
    [72, 88, 104, 120, 136].map((y) => line(`M86 ${y + 6}l28-8`, dark, 3)).join(''),
  strut: () =>
    shape('M30 138 136 32h34L64 138z', steel) +
    shape('M30 138H64V160H30z', '#dde2e7') +
    [66, 92, 118].map((x) => line(`M${x} ${185 - x}l12-12`, dark, 8)).join(''),
  'cable-tie': (color = '#ece9e0') =>
    line('M60 150C-10 40 190 10 150 120c-14 36-50 40-70 32', dark, 13) +
    line('M60 150C-10 40 190 10 150 120c-14 36-50 40-70 32', color, 9) +
    rect(50, 138, 30, 26, color),
  jack: (color = '#f4f5f6') =>
    rect(52, 52, 96, 96, color, 8) +
    rect(72, 70, 56, 52, '#2b2f33', 3) +
    [80, 88, 96, 104, 112, 120].map((x) => line(`M${x} 74v12`, '#d9b04a', 3)).join(''),
  'patch-panel': () =>
    rect(14, 74, 172, 52, '#2b2f33', 3) +
    [36, 56, 76, 96, 116, 136, 156].map((x) => rect(x - 7, 90, 15, 16, steel, 1)).join(''),
};
const alike: Record<string, string> = {
  'patch-cord': 'cable',
  'fish-tape': 'cable',
  anchor: 'screw',
  rod: 'screw',
  relay: 'contactor',
};

/** A product's drawing, 200 by 200, to be put into a picture; nothing for an unknown kind. */
export function drawingOf(kind: string, color?: string): string | undefined {
  return drawings[alike[kind] ?? kind]?.(color && colors[color]);
}

/** The catalog's pictures, drawn on request: `/images/products/wire-red.svg`. */
export default function (app: FastifyInstance): void {
  app.get<{ Params: { name: string } }>('/images/products/:name.svg', async ({ params: { name } }, reply) => {
    const color = Object.keys(colors).find((each) => name.endsWith(`-${each}`));
    const kind = color ? name.slice(0, -color.length - 1) : name;
    const drawing = drawingOf(kind, color);
    if (!drawing) throw new Refusal(404, 'NOT_FOUND', `There is no picture ${name}`);
    const picture = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 200 200" width="400" height="400"><rect width="200" height="200" fill="#fff"/>${drawing}</svg>`;
    return reply.header('cache-control', 'public, max-age=86400').type('image/svg+xml').send(picture);
  });
}
