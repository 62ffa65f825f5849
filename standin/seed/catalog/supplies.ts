/*
 * Describes tools, fasteners and network supplies through three helpers that receive the same
 * `add` and run in turn. Each family passes shared fields, an option table and a builder that
 * makes an item from one chosen value per option. Hand tools, bits and testers differ so little
 * that a local `tool` function builds them all from one formula. Elsewhere `digits` pulls figures
 * out of option text for numbers, prices and order quantities, so the wording of an option
 * matters. Colours go through the imported `code` to become part of a number.
 */
import { code } from './family';
import type { AddFamily } from './family';

const wireColors = ['Black', 'White', 'Red', 'Blue', 'Green', 'Yellow', 'Orange', 'Brown', 'Purple', 'Gray'];
/**
 * Joins all digits and drops what lies between them: 1-1/4" gives 114 and 5/16" gives 516. The
 * result identifies a size but is no measure of it. Text without digits gives an empty string.
 */
const digits = (text: string) => text.replace(/\D/g, '');

export function supplies(add: AddFamily): void {
  tools(add);
  fasteners(add);
  network(add);
}

function tools(add: AddFamily): void {
  // Registers one tool type with a single varying option, whose name comes in as `label`. The
  // order of `values` matters, because each step along the list adds 18 % of the base price.
  const tool = (
    type: string,
    category: [string, string],
    price: number,
    about: string,
    image: string,
    label: string,
    values: string[],
  ) =>
    add(
      { maker: 'GRPL', category: ['Tools & Supplies', ...category], about, unspsc: '27110000', image },
      { Type: [type], [label]: values },
      (chosen) => {
        // `label` was the computed key of the option table, so the same key finds the chosen value
        // here.
        const value = chosen[label];
        // The prefix is the capitals of the type, so two types with the same capitals and a common
        // value would get the same number. The pattern cuts each run of letters after its third,
        // sparing capitals, and drops punctuation and spaces: Digital Clamp becomes DIGCLA.
        // `indexOf` starts at 0, so the first value sells at the base price.
        return {
          number: `G${type.replace(/[^A-Z]/g, '')}-${value.replace(/(?<=[A-Za-z]{3})[a-z]+|\W/g, '').toUpperCase()}`,
          name: `${value} ${type}`,
          price: price * (1 + values.indexOf(value) * 0.18),
        };
      },
    );
  const hand = 'Hand Tools';
  // Gives GLP-7, GLP-8 and GLP-9 at 38, 44.84 and 51.68.
  tool(
    'Lineman Pliers',
    [hand, 'Pliers & Cutters'],
    38,
    'High-leverage pliers with induction-hardened knives.',
    'pliers',
    'Size',
    ['7"', '8"', '9"'],
  );
  tool('Diagonal Cutters', [hand, 'Pliers & Cutters'], 29, 'Angled head for close cuts.', 'pliers', 'Size', [
    '6"',
    '7"',
    '8"',
  ]);
  tool('Long Nose Pliers', [hand, 'Pliers & Cutters'], 27, 'Side cutter and knurled jaws.', 'pliers', 'Size', [
    '6"',
    '7"',
    '8"',
  ]);
  // The price follows the position, not the inches: 7" to 10" is the same step as 12" to 16", and
  // the last costs 24 * 1.54 = 36.96.
  tool('Pump Pliers', [hand, 'Pliers & Cutters'], 24, 'Quick-set tongue and groove.', 'pliers', 'Size', [
    '7"',
    '10"',
    '12"',
    '16"',
  ]);
  // A gauge range keeps its unit in the number, as AWG is just three letters: 10-18 AWG gives
  // GWS-1018AWG.
  tool('Wire Stripper', [hand, 'Pliers & Cutters'], 21, 'Strips and loops solid and stranded wire.', 'pliers', 'Size', [
    '10-18 AWG',
    '12-20 AWG',
    '16-26 AWG',
  ]);
  tool(
    'Slotted Screwdriver',
    [hand, 'Screwdrivers'],
    9.5,
    'Cushioned grip, heat-treated shaft.',
    'screwdriver',
    'Size',
    ['3/16"', '1/4"', '5/16"', '3/8"'],
  );
  tool(
    'Phillips Screwdriver',
    [hand, 'Screwdrivers'],
    9.8,
    'Cushioned grip, heat-treated shaft.',
    'screwdriver',
    'Size',
    ['#1', '#2', '#3'],
  );
  tool('Nut Driver', [hand, 'Screwdrivers'], 10.4, 'Hollow shaft for long studs.', 'screwdriver', 'Size', [
    '1/4"',
    '5/16"',
    '3/8"',
    '7/16"',
    '1/2"',
  ]);
  // Two tip styles share one list, so the style has to stay in the value: #1 Phillips gives
  // GIS-1PHI and 3/16" Slotted gives GIS-316SLO.
  tool('Insulated Screwdriver', [hand, 'Screwdrivers'], 17, 'Tested to 1000 V.', 'screwdriver', 'Size', [
    '#1 Phillips',
    '#2 Phillips',
    '3/16" Slotted',
    '1/4" Slotted',
  ]);
  // The capitals of EMT count too, which makes the prefix GEMTHB.
  tool(
    'EMT Hand Bender',
    ['Conduit Tools', 'Benders'],
    41,
    'Cast head with degree marks and a wide foot.',
    'bender',
    'Size',
    ['1/2"', '3/4"', '1"', '1-1/4"'],
  );
  // Varies by Length instead of Size. `ft` is too short to be cut, so 240 ft gives GFT-240FT at 36
  // * 1.72 = 61.92.
  tool('Fish Tape', ['Conduit Tools', 'Fish Tapes'], 36, 'Laser-etched footage marks.', 'fish-tape', 'Length', [
    '25 ft',
    '50 ft',
    '65 ft',
    '125 ft',
    '240 ft',
  ]);
  tool('Knockout Punch', ['Conduit Tools', 'Knockouts'], 52, 'For mild steel up to 10 gauge.', 'bit', 'Size', [
    '1/2"',
    '3/4"',
    '1"',
    '1-1/4"',
    '1-1/2"',
    '2"',
  ]);
  tool('Step Bit', ['Drill Bits & Blades', 'Drill Bits'], 33, 'Split point, no pilot hole needed.', 'bit', 'Size', [
    '1/2"',
    '3/4"',
    '7/8"',
    '1-1/8"',
    '1-3/8"',
  ]);
  tool('Auger Bit', ['Drill Bits & Blades', 'Drill Bits'], 15, 'Cuts through nails in studs.', 'bit', 'Size', [
    '9/16"',
    '5/8"',
    '3/4"',
    '7/8"',
    '1"',
  ]);
  tool('Masonry Bit', ['Drill Bits & Blades', 'Drill Bits'], 6, 'Carbide tip for rotary hammers.', 'bit', 'Size', [
    '3/16"',
    '1/4"',
    '5/16"',
    '3/8"',
    '1/2"',
  ]);
  tool('Hole Saw', ['Drill Bits & Blades', 'Hole Saws'], 12, 'Bi-metal, for wood and steel.', 'bit', 'Size', [
    '7/8"',
    '1-1/8"',
    '1-3/8"',
    '1-3/4"',
    '2-1/2"',
    '4-1/2"',
  ]);
  // The values are words here, and they come first in the name: Digital Clamp Meter. The second
  // one costs 64 * 1.18 = 75.52.
  tool('Meter', ['Test Equipment', 'Meters'], 64, 'True RMS, CAT III 600 V, with leads.', 'meter', 'Kind', [
    'Digital Clamp',
    'Digital Multi',
    'Insulation Resistance',
  ]);
  // Kinds must differ within the first three letters of some word. Non-Contact Voltage gives
  // GT-NONCONVOL, and GFCI Receptacle gives GT-GFCIREC because capitals are never cut.
  tool('Tester', ['Test Equipment', 'Testers'], 22, 'CAT IV 1000 V.', 'meter', 'Kind', [
    'Non-Contact Voltage',
    'GFCI Receptacle',
    'Voltage and Continuity',
    'Circuit Breaker Finder',
  ]);

  // Width has one value and is not read by the builder; the name and number carry it as fixed
  // text. A second width would need both to change.
  add(
    {
      maker: 'GRPL',
      category: ['Tools & Supplies', 'Tape & Splicing', 'Electrical Tape'],
      about: 'Vinyl tape, 7 mil, 600 V, for phase marking and insulation.',
      unspsc: '31201502',
      image: 'tape',
    },
    { Width: ['3/4"'], Color: wireColors },
    ({ Color: color }) => ({
      number: `GVT7-${code(color)}`,
      name: `3/4" x 66 ft Vinyl Electrical Tape, ${color}`,
      price: color === 'Black' ? 3.1 : 3.9,
      multiple: 1,
    }),
  );
  // Wire range by connector colour. The keys serve as the Color options, and the ranges appear
  // only in the name.
  const nuts: Record<string, string> = {
    Gray: '22-16 AWG',
    Blue: '22-14 AWG',
    Orange: '22-14 AWG',
    Yellow: '18-10 AWG',
    Red: '18-8 AWG',
    Green: '14-10 AWG',
  };
  // The pack text supplies the order quantity: 500 Bag gives a minimum and multiple of 500, so
  // orders come in full packs. The same digits end the number and tell the two packs apart.
  add(
    {
      maker: 'GRPL',
      category: ['Tools & Supplies', 'Tape & Splicing', 'Wire Connectors'],
      about: 'Twist-on connector with a square spring, 600 V.',
      unspsc: '39121409',
      image: 'wire-nut',
      unit: 'C',
    },
    { Color: Object.keys(nuts), Package: ['100 Box', '500 Bag'] },
    ({ Color: color, Package: pack }) => ({
      number: `GWN-${code(color)}${digits(pack)}`,
      name: `Twist-On Wire Connector, ${color}, ${nuts[color]}, ${pack}`,
      price: 9.6,
      minimum: Number(digits(pack)),
      multiple: Number(digits(pack)),
    }),
  );
}

function fasteners(add: AddFamily): void {
  const fastening = { maker: 'ANKB', unspsc: '31160000', unit: 'C' } as const;
  // Spread into items that are ordered in lots of one hundred.
  const byHundred = { minimum: 100, multiple: 100 };
  // 6-32 by 1/2" gives AMS-632-12, and the price uses the joined thread digits: 3.4 + 632 * 0.002
  // = 4.664.
  add(
    {
      ...fastening,
      category: ['Fasteners & Strut', 'Screws & Bolts', 'Machine Screws'],
      about: 'Zinc-plated combination-head screw.',
      image: 'screw',
    },
    { Thread: ['6-32', '8-32', '10-24', '10-32', '1/4-20'], Length: ['1/2"', '3/4"', '1"', '1-1/2"', '2"', '3"'] },
    ({ Thread: thread, Length: length }) => ({
      number: `AMS-${digits(thread)}-${digits(length)}`,
      name: `${thread} x ${length} Machine Screw, Zinc`,
      price: 3.4 + Number(digits(thread)) * 0.002,
      ...byHundred,
    }),
  );
  // Size and length change only the number and the name: #10 by 3/4" is ASD-10-34, at the one
  // price for the family.
  add(
    {
      ...fastening,
      category: ['Fasteners & Strut', 'Screws & Bolts', 'Self-Drilling Screws'],
      about: 'Hex washer head, drills its own hole in sheet steel.',
      image: 'screw',
    },
    { Size: ['#8', '#10', '#12', '#14'], Length: ['1/2"', '3/4"', '1"', '1-1/2"', '2"'] },
    ({ Size: size, Length: length }) => ({
      number: `ASD-${digits(size)}-${digits(length)}`,
      name: `${size} x ${length} Self-Drilling Screw, Hex Head`,
      price: 4.9,
      ...byHundred,
    }),
  );
  // The number joins the capitals of the type with its second letter, so Drop-In Anchor gives DIAR
  // and a 1/4" one is ADIAR-14. Lots are 25 here, so `byHundred` is not used.
  add(
    {
      ...fastening,
      category: ['Fasteners & Strut', 'Anchors', 'Concrete & Wall Anchors'],
      about: 'Holds boxes, strut and straps in masonry and drywall.',
      image: 'anchor',
    },
    {
      Type: ['Concrete Screw', 'Wedge Anchor', 'Drop-In Anchor', 'Toggle Bolt', 'Plastic Anchor'],
      Size: ['3/16"', '1/4"', '3/8"', '1/2"'],
    },
    ({ Type: type, Size: size }) => ({
      number: `A${type.replace(/[^A-Z]/g, '')}${type[1].toUpperCase()}-${digits(size)}`,
      name: `${size} ${type}`,
      price: 18 + Number(digits(size)) * 0.4,
      minimum: 25,
      multiple: 25,
    }),
  );
  // Solid and Slotted share their first letter, so the number takes two. The finish test looks for
  // Hot because Galvanized occurs in two finishes; Pre-Galvanized and Green Painted keep factor 1.
  // 1-5/8", Slotted, Hot-Dip, 20 ft gives AST158SLH-20 at 290 * 1.3 * 1.5 = 565.5, ordered in
  // steps of 20.
  add(
    {
      ...fastening,
      category: ['Fasteners & Strut', 'Strut', 'Strut Channel'],
      about: '12 gauge channel, 1-5/8" wide.',
      image: 'strut',
      unit: 'C',
    },
    {
      Depth: ['13/16"', '1-5/8"'],
      Holes: ['Solid', 'Slotted'],
      Finish: ['Pre-Galvanized', 'Hot-Dip Galvanized', 'Green Painted', 'Stainless Steel'],
      Length: ['10 ft', '20 ft'],
    },
    ({ Depth: depth, Holes: holes, Finish: finish, Length: length }) => ({
      number: `AST${digits(depth)}${holes.slice(0, 2).toUpperCase()}${finish[0]}-${digits(length)}`,
      name: `${depth} Strut Channel, ${holes}, ${finish}, ${length}`,
      price: 290 * (depth === '1-5/8"' ? 1.3 : 1) * (/Hot/.test(finish) ? 1.5 : /Stainless/.test(finish) ? 5 : 1),
      minimum: Number(digits(length)),
      multiple: Number(digits(length)),
    }),
  );
  // The pattern removes quotes, slashes and hyphens, so 1-1/4" for EMT gives ASCE-114.
  add(
    {
      ...fastening,
      category: ['Fasteners & Strut', 'Strut', 'Strut Clamps'],
      about: 'Two-piece clamp, screw included.',
      image: 'strap',
    },
    { For: ['EMT', 'Rigid'], 'Trade Size': ['1/2"', '3/4"', '1"', '1-1/4"', '1-1/2"', '2"', '2-1/2"', '3"', '4"'] },
    ({ For: pipe, 'Trade Size': size }) => ({
      number: `ASC${pipe[0]}-${size.replace(/\W/g, '')}`,
      name: `${size} ${pipe} Strut Clamp`,
      price: 74 + Number.parseInt(size) * 31,
      minimum: 10,
      multiple: 10,
    }),
  );
  // Price and lot size hang on the first letter of the type. A new type needs a letter of its own
  // and an entry in the price table; the `!` only quiets the compiler, and a missing letter would
  // leave the price undefined. Digits stay in the number, so the rod gives AHTR10, and rod is the
  // one type sold singly.
  add(
    {
      ...fastening,
      category: ['Fasteners & Strut', 'Hanging Hardware', 'Threaded Rod & Clamps'],
      about: 'Zinc-plated hardware for hung conduit and fixtures.',
      image: 'rod',
    },
    {
      Type: ['Threaded Rod, 10 ft', 'Beam Clamp', 'Rod Coupling', 'Hex Nut', 'Flat Washer', 'Strut Nut with Spring'],
      Size: ['1/4"', '3/8"', '1/2"'],
    },
    ({ Type: type, Size: size }) => ({
      number: `AH${type.replace(/[^A-Z0-9]/g, '')}-${digits(size)}`,
      name: `${size} ${type}`,
      price: { T: 310, B: 185, R: 62, H: 5, F: 4, S: 88 }[type[0]]!,
      minimum: type[0] === 'T' ? 1 : 25,
      multiple: type[0] === 'T' ? 1 : 25,
    }),
  );
  // 120 lb ties start at 11", so the 4" and 8" lengths return undefined at that strength. 11", 120
  // lb, Black gives ACT11-120B at 6.05 + 7.2 = 13.25.
  add(
    {
      ...fastening,
      category: ['Fasteners & Strut', 'Cable Ties', 'Nylon Cable Ties'],
      about: 'Self-locking nylon tie; black ones stand sunlight.',
      image: 'cable-tie',
    },
    { Length: ['4"', '8"', '11"', '14"', '24"'], Strength: ['18 lb', '50 lb', '120 lb'], Color: ['Natural', 'Black'] },
    ({ Length: length, Strength: strength, Color: color }) =>
      Number(digits(strength)) > 50 && Number(digits(length)) < 11
        ? undefined
        : {
            number: `ACT${digits(length)}-${digits(strength)}${color[0]}`,
            name: `${length} Cable Tie, ${strength}, ${color}`,
            price: Number(digits(length)) * 0.55 + Number(digits(strength)) * 0.06,
            ...byHundred,
          },
  );
}

function network(add: AddFamily): void {
  const data = { maker: 'PTCH', unspsc: '26121609' } as const;
  // `slice(3)` cuts Cat, and upper case turns 5e into 5E. The price table must name every Category
  // value, since `!` hides a miss from the compiler. Cat6A Plenum costs 305 * 1.7 = 518.5, and
  // orders go by the full 1000 ft box.
  add(
    {
      ...data,
      category: ['Data & Low Voltage', 'Network Cable', 'Category Cable'],
      about: 'Four-pair unshielded cable in a pull box with footage marks.',
      image: 'cable',
      unit: 'M',
    },
    {
      Category: ['Cat5e', 'Cat6', 'Cat6A'],
      Jacket: ['Riser', 'Plenum'],
      Color: ['Blue', 'White', 'Gray', 'Green', 'Yellow', 'Black'],
    },
    ({ Category: category, Jacket: jacket, Color: color }) => ({
      number: `P${category.slice(3).toUpperCase()}${jacket[0]}-${code(color)}`,
      name: `${category} ${jacket} Cable, ${color}, 1000 ft Box`,
      price: { Cat5e: 118, Cat6: 172, Cat6A: 305 }[category]! * (jacket === 'Plenum' ? 1.7 : 1),
      minimum: 1000,
      multiple: 1000,
    }),
  );
  // Only the category sets the price, from a table that has to match the option values.
  add(
    {
      ...data,
      category: ['Data & Low Voltage', 'Connectivity', 'Jacks'],
      about: 'Snap-in jack with a 110 punch-down and both colour codes.',
      image: 'jack',
    },
    { Category: ['Cat5e', 'Cat6', 'Cat6A'], Color: ['Blue', 'White', 'Ivory', 'Black', 'Orange', 'Red'] },
    ({ Category: category, Color: color }) => ({
      number: `PJ${category.slice(3).toUpperCase()}-${code(color)}`,
      name: `${category} Jack, ${color}`,
      price: { Cat5e: 3.1, Cat6: 4.7, Cat6A: 8.6 }[category]!,
    }),
  );
  // Neither category here has a small letter after Cat, so the number needs no upper-casing. Cat6A
  // at 25 ft costs 2.2 + 8.75 + 2 = 12.95.
  add(
    {
      ...data,
      category: ['Data & Low Voltage', 'Connectivity', 'Patch Cords'],
      about: 'Snagless patch cord, tested end to end.',
      image: 'patch-cord',
    },
    {
      Category: ['Cat6', 'Cat6A'],
      Length: ['1 ft', '3 ft', '5 ft', '7 ft', '10 ft', '25 ft'],
      Color: ['Blue', 'White', 'Black', 'Yellow', 'Red'],
    },
    ({ Category: category, Length: length, Color: color }) => ({
      number: `PC${category.slice(3)}-${digits(length)}${code(color)}`,
      name: `${category} Patch Cord, ${length}, ${color}`,
      price: 2.2 + Number(digits(length)) * 0.35 + (category === 'Cat6A' ? 2 : 0),
    }),
  );
  // The price follows the ports alone: 48 ports cost 139.2 + 18 = 157.2 in any category.
  add(
    {
      ...data,
      category: ['Data & Low Voltage', 'Racks & Panels', 'Patch Panels'],
      about: 'For 19" racks, with a cable bar.',
      image: 'patch-panel',
    },
    { Ports: ['12', '24', '48'], Category: ['Cat5e', 'Cat6', 'Cat6A'] },
    ({ Ports: ports, Category: category }) => ({
      number: `PP${ports}-${category.slice(3).toUpperCase()}`,
      name: `${ports}-Port ${category} Patch Panel`,
      price: Number(ports) * 2.9 + 18,
    }),
  );
  // The figure after the slash is the conductor count and sets the price: 18/5 costs 44 * 5 = 220,
  // whatever the gauge or length. Its 250 ft item is PT185-250, ordered in steps of 250.
  add(
    {
      ...data,
      category: ['Data & Low Voltage', 'Low Voltage Wire', 'Thermostat & Alarm Wire'],
      about: 'Solid copper wire for thermostats, doorbells and alarms.',
      image: 'cable',
      unit: 'M',
    },
    { Conductors: ['18/2', '18/3', '18/5', '18/8', '22/2', '22/4'], Length: ['250 ft', '500 ft'] },
    ({ Conductors: conductors, Length: length }) => ({
      number: `PT${digits(conductors)}-${digits(length)}`,
      name: `${conductors} Low Voltage Cable, ${length}`,
      price: 44 * Number(conductors.split('/')[1]),
      minimum: Number(digits(length)),
      multiple: Number(digits(length)),
    }),
  );
  add(
    {
      ...data,
      category: ['Data & Low Voltage', 'Connectivity', 'Faceplates'],
      about: 'Takes snap-in jacks, with label windows.',
      image: 'plate',
    },
    { Ports: ['1', '2', '3', '4', '6'], Color: ['White', 'Ivory', 'Black'] },
    ({ Ports: ports, Color: color }) => ({
      number: `PF${ports}-${code(color)}`,
      name: `${ports}-Port Faceplate, ${color}`,
      price: 1.9,
    }),
  );
}
