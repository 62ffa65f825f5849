/*
 * Describes wire and cable, with prices derived from one table of copper cost per conductor size.
 * The order of that table is part of the logic: `sizes` takes its keys, and families select their
 * range by position in it. Single conductors scale the table price directly, while multi-conductor
 * cables go through `cablePrice`. `short` and `feet` turn size and length text into number parts
 * and order quantities.
 */
import { code } from './family';
import type { AddFamily } from './family';

/** Price of a thousand feet of one copper conductor. */
const copper: Record<string, number> = {
  '14 AWG': 98,
  '12 AWG': 148,
  '10 AWG': 236,
  '8 AWG': 398,
  '6 AWG': 622,
  '4 AWG': 975,
  '3 AWG': 1210,
  '2 AWG': 1515,
  '1 AWG': 1960,
  '1/0 AWG': 2390,
  '2/0 AWG': 2985,
  '3/0 AWG': 3720,
  '4/0 AWG': 4650,
  '250 MCM': 5520,
  '350 MCM': 7640,
  '500 MCM': 10_750,
};
/**
 * Keeps the order in which the table is written, smallest conductor first. Inserting a size shifts
 * the slices below and the index test for bare wire.
 */
const sizes = Object.keys(copper);
const phases = ['Black', 'Red', 'Blue', 'White', 'Green'];
const colors = [...phases, 'Yellow', 'Orange', 'Brown', 'Purple', 'Gray'];

/**
 * Drops the unit and replaces the slash: 4/0 AWG gives 4OT, which keeps 1/0 (1OT) distinct from 1.
 */
const short = (size: string) => size.replace(/ (AWG|MCM)/, '').replace('/0', 'OT');
/**
 * Text without digits gives 0, because `Number('')` is 0; the cut-to-length wire relies on this.
 */
const feet = (length: string) => Number(length.replace(/\D/g, ''));

export function wire(add: AddFamily): void {
  // `as const` makes the category a readonly tuple, so both uses spread it into a new array.
  const thhn = {
    maker: 'CRVN',
    category: ['Wire & Cable', 'Building Wire', 'THHN Wire'],
    about: 'Nylon-jacketed building wire for conduit and raceway in dry and wet locations, 600 V, 90 °C.',
    unspsc: '26121616',
    image: 'wire',
    unit: 'M',
  } as const;
  // 14, 12 and 10 AWG, sold by the full reel. Solid costs 5 % less: 12 AWG is 148 * 0.95 = 140.6.
  add(
    { ...thhn, category: [...thhn.category] },
    { 'Wire Size': sizes.slice(0, 3), Conductor: ['Stranded', 'Solid'], Color: colors, Length: ['500 ft', '2500 ft'] },
    ({ 'Wire Size': size, Conductor: conductor, Color: color, Length: length }) => ({
      number: `THHN-${short(size)}${conductor === 'Solid' ? 'SOL' : 'STR'}-${code(color)}-${feet(length)}`,
      name: `${size} THHN ${conductor} Copper Wire, ${color}, ${length} Reel`,
      price: copper[size] * (conductor === 'Solid' ? 0.95 : 1),
      minimum: feet(length),
      multiple: feet(length),
    }),
  );
  // 8 AWG and larger. Cut to Length makes `feet` 0, and that falsy value switches every field: CUT
  // in the number, 8 % on the price, at least 10 and then any whole quantity. For 8 AWG that is
  // 429.84, against 398 on the reel.
  add(
    { ...thhn, category: [...thhn.category] },
    { 'Wire Size': sizes.slice(3), Conductor: ['Stranded'], Color: phases, Length: ['Cut to Length', '1000 ft'] },
    ({ 'Wire Size': size, Color: color, Length: length }) => ({
      number: `THHN-${short(size)}STR-${code(color)}-${feet(length) || 'CUT'}`,
      name: `${size} THHN Stranded Copper Wire, ${color}, ${feet(length) ? `${length} Reel` : length}`,
      price: copper[size] * (feet(length) ? 1 : 1.08),
      minimum: feet(length) || 10,
      multiple: feet(length) || 1,
    }),
  );
  // Starts at 2 AWG and takes 24 % of the copper price, so 2 AWG costs 363.6. The AL follows the
  // size directly, as in XHHW-4OTAL.
  add(
    {
      maker: 'CRVN',
      category: ['Wire & Cable', 'Building Wire', 'XHHW Aluminum Wire'],
      about: 'Aluminum alloy feeder conductor with cross-linked insulation, 600 V, for wet and dry locations.',
      unspsc: '26121616',
      image: 'wire',
      unit: 'M',
    },
    { 'Wire Size': sizes.slice(7), Conductor: ['Stranded'], Color: ['Black', 'Green'] },
    ({ 'Wire Size': size, Color: color }) => ({
      number: `XHHW-${short(size)}AL-${code(color)}`,
      name: `${size} XHHW-2 Aluminum Wire, ${color}, Cut to Length`,
      price: copper[size] * 0.24,
      minimum: 25,
    }),
  );
  // Length sets the order step but not the price, which is per thousand feet as in `copper`.
  add(
    {
      maker: 'CRVN',
      category: ['Wire & Cable', 'Cable', 'NM-B Cable'],
      about: 'Non-metallic sheathed cable with ground for branch circuits in dwellings, 600 V.',
      unspsc: '26121634',
      image: 'cable',
      unit: 'M',
    },
    {
      Conductors: ['14/2', '14/3', '12/2', '12/3', '10/2', '10/3', '8/3', '6/3'],
      Length: ['50 ft', '250 ft', '1000 ft'],
    },
    ({ Conductors: conductors, Length: length }) => ({
      number: `NMB-${conductors.replace('/', '')}-${feet(length)}`,
      name: `${conductors} NM-B Cable with Ground, ${length}`,
      price: cablePrice(conductors),
      minimum: feet(length),
      multiple: feet(length),
    }),
  );
  // The armor multiplies the plain cable price: 12/2 in Steel is 472.12 * 1.5 = 708.18.
  add(
    {
      maker: 'CRVN',
      category: ['Wire & Cable', 'Cable', 'MC Cable'],
      about: 'Metal-clad cable with THHN conductors and a green ground, for exposed and concealed runs, 600 V.',
      unspsc: '26121634',
      image: 'armored-cable',
      unit: 'M',
    },
    {
      Conductors: ['14/2', '14/3', '12/2', '12/3', '12/4', '10/2', '10/3', '10/4'],
      Armor: ['Aluminum', 'Steel'],
      Length: ['250 ft', '1000 ft'],
    },
    ({ Conductors: conductors, Armor: armor, Length: length }) => ({
      number: `MC${armor[0]}-${conductors.replace('/', '')}-${feet(length)}`,
      name: `${conductors} MC Cable, ${armor} Armor, ${length}`,
      price: cablePrice(conductors) * (armor === 'Steel' ? 1.5 : 1.38),
      minimum: feet(length),
      multiple: feet(length),
    }),
  );
  // 16/3 is the one entry whose gauge is not in `copper`, so `cablePrice` uses its fallback. The
  // single Length is not read; orders go in steps of 25.
  add(
    {
      maker: 'CRVN',
      category: ['Wire & Cable', 'Cable', 'Portable Cord'],
      about: 'Oil-resistant SOOW cord for portable tools and equipment, 600 V.',
      unspsc: '26121630',
      image: 'cable',
      unit: 'M',
    },
    { Conductors: ['16/3', '14/2', '14/3', '14/4', '12/3', '12/4', '10/3', '10/4', '8/4', '6/4'], Length: ['250 ft'] },
    ({ Conductors: conductors }) => ({
      number: `SOOW-${conductors.replace('/', '')}`,
      name: `${conductors} SOOW Portable Cord, Black, 250 ft`,
      price: cablePrice(conductors) * 2.3,
      minimum: 25,
      multiple: 25,
    }),
  );
  // The slice covers 10 AWG to 4/0. Solid ends at 4 AWG, index 5 in the full `sizes` list and not
  // in the slice.
  add(
    {
      maker: 'CRVN',
      category: ['Wire & Cable', 'Grounding', 'Bare Copper Wire'],
      about: 'Soft-drawn bare copper for equipment and system grounding.',
      unspsc: '26121607',
      image: 'wire-copper',
      unit: 'M',
    },
    { 'Wire Size': sizes.slice(2, 13), Conductor: ['Solid', 'Stranded'] },
    ({ 'Wire Size': size, Conductor: conductor }) =>
      conductor === 'Solid' && sizes.indexOf(size) > 5
        ? undefined
        : {
            number: `BARE-${short(size)}${conductor === 'Solid' ? 'SOL' : 'STR'}`,
            name: `${size} Bare ${conductor} Copper Wire`,
            price: copper[size] * 0.9,
            minimum: 25,
          },
  );
}

/**
 * Takes text such as 12/2, gauge before the slash and conductor count after it, so a size like 1/0
 * cannot be passed. The 0.9 adds most of another conductor to the count: 12/2 gives 148 * 2.9 *
 * 1.1 = 472.12. A gauge without a copper price counts as 70.
 */
function cablePrice(conductors: string): number {
  const [size, count] = conductors.split('/');
  return (copper[`${size} AWG`] ?? 70) * (Number(count) + 0.9) * 1.1;
}
