import { drawingOf } from '../features/product-images';

export interface Slide {
  name: string;
  /** An SVG document, 1198 by 632. */
  picture: string;
  /** Kept as an attachment of the slide, not under an address of its own. */
  uploaded?: boolean;
  tabletOnly?: boolean;
}

/** A product's drawing at a place and size, for a slide. */
const product = (x: number, y: number, size: number, kind: string, color?: string) =>
  `<g transform="translate(${x} ${y}) scale(${size / 200})">${drawingOf(kind, color)}</g>`;

function draw(from: string, to: string, title: string[], text: string[], art: string): string {
  const lines = (texts: string[], top: number, step: number, look: string) =>
    texts.map((line, at) => `<text x="72" y="${top + at * step}" ${look}>${line}</text>`).join('');
  const textTop = 210 + title.length * 88;
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1198 632" width="1198" height="632" font-family="'Segoe UI', Roboto, 'Helvetica Neue', Arial, sans-serif">
<linearGradient id="ground" x2="1" y2="1"><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient>
<rect width="1198" height="632" fill="url(#ground)"/>
<circle cx="930" cy="310" r="380" fill="#fff" opacity=".08"/><circle cx="930" cy="310" r="262" fill="#fff" opacity=".94"/>
${lines(title, 210, 88, 'font-size="82" font-weight="700" fill="#fff"')}
${lines(text, textTop, 52, 'font-size="40" fill="#fff" fill-opacity=".92"')}
${art}</svg>`;
}

const van = `<g stroke="#0b2d52" stroke-width="7" stroke-linejoin="round">
<path d="M726 232h232v166H726z" fill="#f4f6f8"/><path d="M958 270h82l70 68v60H958z" fill="#f2b705"/>
<path d="M978 290h54l48 48H978z" fill="#cfe4f7"/>
<circle cx="800" cy="404" r="36" fill="#2b2f33"/><circle cx="1034" cy="404" r="36" fill="#2b2f33"/></g>
<circle cx="800" cy="404" r="13" fill="#c3cad1"/><circle cx="1034" cy="404" r="13" fill="#c3cad1"/>
<path d="M852 262l-44 62h32l-12 48 48-64h-34z" fill="#f2b705"/>
<path d="M694 276h-44M694 322h-84M694 368h-44" stroke="#fff" stroke-width="9" stroke-linecap="round" opacity=".75"/>`;

/** What the website tells its customers, in this order. */
export const slides: Slide[] = [
  {
    name: 'wire-by-the-reel',
    picture: draw(
      '#0a3d7a',
      '#1673c9',
      ['Wire by', 'the reel'],
      ['THHN in nine colors,', 'on the shelf in Bellhaven'],
      product(700, 190, 250, 'wire', 'red') +
        product(920, 190, 250, 'wire', 'blue') +
        product(810, 300, 250, 'wire', 'green'),
    ),
  },
  {
    name: 'morning-delivery',
    uploaded: true,
    picture: draw(
      '#0d5b3c',
      '#1f9464',
      ['Order by five,', 'on site by', 'seven'],
      ['Next-morning delivery', 'on stock items'],
      van,
    ),
  },
  {
    name: 'led-high-bays',
    picture: draw(
      '#3b2a63',
      '#7a4bb0',
      ['Light up', 'the shop'],
      ['Lumenfell LED high bays:', '150 W does the work of 400'],
      product(730, 110, 400, 'high-bay'),
    ),
  },
  {
    name: 'panels-to-order',
    tabletOnly: true,
    picture: draw(
      '#7a2e12',
      '#cf5a1f',
      ['Panels, built', 'to order'],
      ['Pick the breakers,', 'we mount them'],
      product(690, 130, 360, 'panel') + product(950, 230, 200, 'breaker'),
    ),
  },
];
