/*
 * Registers boxes, enclosures and wiring devices through the add callback it is given. Each call
 * passes what a family shares, lists of choices, and a function that turns one combination into a
 * number, a name and a price. The numbers are built from pieces of the chosen values, so those
 * pieces have to differ between the values of a choice and between families.
 */
import { code } from './family';
import type { AddFamily } from './family';

/**
 * Order matters: toggle switches take the first five and dimmers the first three, so a color added
 * at the end reaches neither. Each color also needs an entry in colorCodes, or its numbers end in
 * "undefined".
 */
const colors = ['White', 'Ivory', 'Light Almond', 'Gray', 'Brown', 'Black'];

export function boxesAndDevices(add: AddFamily): void {
  // as const keeps the maker and the unit as literal types; widened to string they would not fit
  // the family's type.
  const steelBox = {
    maker: 'BXWR',
    about: 'Galvanized steel box with pry-out knockouts and a ground screw hole.',
    unspsc: '39121303',
    image: 'box',
    unit: 'C',
  } as const;
  // The number takes the first digit of the depth and all digits of the knockouts. A 4-11/16" box,
  // 2-1/8" deep, with 1/2" and 3/4" knockouts is SQ52-1234. The larger size is written 5, because
  // both sizes begin with 4.
  add(
    { ...steelBox, category: ['Boxes & Enclosures', 'Steel Boxes', 'Square Boxes'] },
    { Size: ['4"', '4-11/16"'], Depth: ['1-1/2"', '2-1/8"'], Knockouts: ['1/2"', '3/4"', '1/2" and 3/4"', '1"'] },
    ({ Size: size, Depth: depth, Knockouts: knockouts }) => ({
      number: `SQ${size === '4"' ? 4 : 5}${depth[0]}-${knockouts.replace(/\D/g, '')}`,
      name: `${size} Square Box, ${depth} Deep, ${knockouts} Knockouts`,
      price: size === '4"' ? 265 : 430,
      minimum: 25,
      multiple: 25,
    }),
  );
  // First characters are enough here, since sizes, depths and brackets all differ in them: 3-1/2",
  // 2-1/8" and Bar Hanger give OC32-B. Any bracket costs the same.
  add(
    { ...steelBox, category: ['Boxes & Enclosures', 'Steel Boxes', 'Octagon Boxes'] },
    { Size: ['4"', '3-1/2"'], Depth: ['1-1/2"', '2-1/8"'], Bracket: ['None', 'Flat', 'Bar Hanger'] },
    ({ Size: size, Depth: depth, Bracket: bracket }) => ({
      number: `OC${size[0]}${depth[0]}-${bracket[0]}`,
      name: `${size} Octagon Box, ${depth} Deep${bracket === 'None' ? '' : `, ${bracket} Bracket`}`,
      price: bracket === 'None' ? 240 : 465,
      minimum: 25,
      multiple: 25,
    }),
  );
  // The spread comes first so that this family's text and image replace those of the steel boxes.
  // Two gangs cost 150 * 1.3 = 195; size and rise do not change the price.
  add(
    {
      ...steelBox,
      category: ['Boxes & Enclosures', 'Steel Boxes', 'Device Covers'],
      about: 'Brings a device flush with the finished wall.',
      image: 'plate',
    },
    { Size: ['4"', '4-11/16"'], Gangs: ['1 Gang', '2 Gang'], Rise: ['1/2"', '5/8"', '3/4"', '1"', '1-1/4"'] },
    ({ Size: size, Gangs: gangs, Rise: rise }) => ({
      number: `MR${size === '4"' ? 4 : 5}${gangs[0]}-${rise.replace(/\D/g, '')}`,
      name: `${size} Square ${gangs} Device Cover, ${rise} Raised`,
      price: 150 * (gangs[0] === '2' ? 1.3 : 1),
      minimum: 25,
      multiple: 25,
    }),
  );
  // The price grows with the gangs: 2 Gang, Old Work, Deep is NB2OD at 2 * 0.85 * 1.2 = 2.04.
  add(
    {
      maker: 'BXWR',
      category: ['Boxes & Enclosures', 'Device Boxes', 'Non-Metallic Boxes'],
      about: 'Nail-on box for wood studs, with cable clamps.',
      unspsc: '39121303',
      image: 'box-blue',
    },
    {
      Gangs: ['1 Gang', '2 Gang', '3 Gang', '4 Gang'],
      Installation: ['New Work', 'Old Work'],
      Volume: ['Standard', 'Deep'],
    },
    ({ Gangs: gangs, Installation: installation, Volume: volume }) => ({
      number: `NB${gangs[0]}${installation[0]}${volume[0]}`,
      name: `${gangs} Non-Metallic ${installation} Box, ${volume}`,
      price: Number(gangs[0]) * 0.85 * (volume === 'Deep' ? 1.2 : 1),
    }),
  );
  // These numbers share the WP prefix with the wall plates below. The character after the gang
  // digit keeps them apart: a digit for outlets here, a letter for the opening there. Two gangs
  // with three 3/4" outlets in Bronze give WP23-34B at 12.8 + 1.8 = 14.6.
  add(
    {
      maker: 'BXWR',
      category: ['Boxes & Enclosures', 'Device Boxes', 'Weatherproof Boxes'],
      about: 'Die-cast box with threaded outlets and closure plugs.',
      unspsc: '39121303',
      image: 'box',
    },
    {
      Gangs: ['1 Gang', '2 Gang'],
      Outlets: ['3', '4', '5', '7'],
      'Trade Size': ['1/2"', '3/4"', '1"'],
      Color: ['Gray', 'Bronze', 'White'],
    },
    ({ Gangs: gangs, Outlets: outlets, 'Trade Size': size, Color: color }) => ({
      number: `WP${gangs[0]}${outlets}-${size.replace(/\D/g, '')}${color[0]}`,
      name: `${gangs} Weatherproof Box, ${outlets} Outlets ${size}, ${color}`,
      price: Number(gangs[0]) * 6.4 + Number(outlets) * 0.6,
    }),
  );
  // The reduce starts at 0.055, so it yields the volume times that rate; the rating multiplies it,
  // and the 9 is added afterwards. 12x12x6, NEMA 4X, Hinged is 12126H4X at 0.055 * 864 * 4 + 9 =
  // 199.08. A new rating needs its own factor in the map, or the price becomes NaN.
  add(
    {
      maker: 'BXWR',
      category: ['Boxes & Enclosures', 'Enclosures', 'Junction Boxes'],
      about: 'Enclosure for splices and controls, with mounting holes.',
      unspsc: '39121303',
      image: 'enclosure',
    },
    {
      Size: ['4x4x4', '6x6x4', '8x8x4', '10x8x4', '12x12x6', '16x12x6', '18x18x6', '24x24x8'],
      Rating: ['NEMA 1', 'NEMA 3R', 'NEMA 4X'],
      Cover: ['Screw', 'Hinged'],
    },
    ({ Size: size, Rating: rating, Cover: cover }) => ({
      number: `${size.replace(/x/g, '')}${cover[0]}${rating.slice(5)}`,
      name: `${size} ${rating} Junction Box, ${cover} Cover`,
      price:
        size.split('x').reduce((product, side) => product * Number(side), 0.055) *
          { 'NEMA 1': 1, 'NEMA 3R': 1.3, 'NEMA 4X': 4 }[rating]! +
        9,
    }),
  );

  const device = { maker: 'HRTS', unspsc: '39121406', image: 'receptacle' } as const;
  // Prices by grade, used by both the duplex receptacles and the toggle switches, so a change here
  // moves both families.
  const grades: Record<string, number> = { Residential: 0.9, Commercial: 2.6, Industrial: 7.4, Hospital: 13.5 };
  // Residential has no 20 A version, and undefined makes add skip it. Commercial at 20 A in White
  // gives CO520-WHT at 2.6 * 1.25 = 3.25, a number the cart seed looks up, so changing the pattern
  // breaks that lookup.
  add(
    {
      ...device,
      category: ['Wiring Devices', 'Receptacles', 'Duplex Receptacles'],
      about: 'Duplex receptacle, 125 V, side and back wired.',
    },
    { Amperage: ['15 A', '20 A'], Grade: Object.keys(grades), Color: colors },
    ({ Amperage: amperage, Grade: grade, Color: color }) =>
      grade === 'Residential' && amperage === '20 A'
        ? undefined
        : {
            number: `${grade.slice(0, 2).toUpperCase()}5${amperage.slice(0, 2)}-${code(color)}`,
            name: `${amperage} Duplex Receptacle, ${grade} Grade, ${color}`,
            price: grades[grade] * (amperage === '20 A' ? 1.25 : 1),
          },
  );
  // The surcharges add up: 20 A and Weather-Resistant cost 16.8 + 2.6 + 3.1 = 22.5.
  add(
    {
      ...device,
      category: ['Wiring Devices', 'Receptacles', 'GFCI Receptacles'],
      about: 'Self-testing ground-fault receptacle, 125 V, with an end-of-life light.',
    },
    { Amperage: ['15 A', '20 A'], Resistance: ['Tamper-Resistant', 'Weather-Resistant'], Color: colors },
    ({ Amperage: amperage, Resistance: resistance, Color: color }) => ({
      number: `GF${amperage.slice(0, 2)}${resistance[0]}R-${code(color)}`,
      name: `${amperage} GFCI Receptacle, ${resistance}, ${color}`,
      price: 16.8 + (amperage === '20 A' ? 2.6 : 0) + (resistance[0] === 'W' ? 3.1 : 0),
    }),
  );
  // The first character of the type picks the price factor, so a new type needs a key of its own.
  // A Commercial 3-Way costs 2.6 * 1.5 = 3.9 at either amperage.
  add(
    {
      ...device,
      category: ['Wiring Devices', 'Switches', 'Toggle Switches'],
      about: 'Quiet toggle switch, 120/277 V AC, with a ground screw.',
      image: 'switch',
    },
    {
      Type: ['Single Pole', '3-Way', '4-Way'],
      Amperage: ['15 A', '20 A'],
      Grade: ['Residential', 'Commercial'],
      Color: colors.slice(0, 5),
    },
    ({ Type: type, Amperage: amperage, Grade: grade, Color: color }) => ({
      number: `SW${type[0]}${amperage.slice(0, 2)}${grade[0]}-${code(color)}`,
      name: `${amperage} ${type} Toggle Switch, ${grade} Grade, ${color}`,
      price: grades[grade] * { S: 1, '3': 1.5, '4': 4 }[type[0]]!,
    }),
  );
  // The capitals of the type and the digits of the voltage make the number: an Ivory Occupancy
  // Sensor for 120/277 V is OS120277-IVY.
  add(
    {
      ...device,
      category: ['Wiring Devices', 'Switches', 'Dimmers & Sensors'],
      about: 'For LED, incandescent and halogen loads, single pole or 3-way.',
      image: 'switch',
    },
    {
      Type: ['Slide Dimmer', 'Occupancy Sensor', 'Vacancy Sensor', 'Countdown Timer'],
      Voltage: ['120 V', '120/277 V'],
      Color: colors.slice(0, 3),
    },
    ({ Type: type, Voltage: voltage, Color: color }) => ({
      number: `${type.replace(/[^A-Z]/g, '')}${voltage.replace(/\D/g, '')}-${code(color)}`,
      name: `${type}, ${voltage}, ${color}`,
      price: type === 'Slide Dimmer' ? 24.5 : 41,
    }),
  );
  // Two letters of the opening are needed because Duplex and Decorator both start with D: DU and
  // DE. The power applies before the multiplication, so the price rises faster than the gangs,
  // from 0.62 for one to about 1.53 for two.
  add(
    {
      ...device,
      category: ['Wiring Devices', 'Wall Plates', 'Nylon Wall Plates'],
      about: 'Unbreakable nylon plate with matching screws.',
      image: 'plate',
    },
    {
      Gangs: ['1 Gang', '2 Gang', '3 Gang', '4 Gang'],
      Opening: ['Toggle', 'Duplex', 'Decorator', 'Blank'],
      Color: colors,
    },
    ({ Gangs: gangs, Opening: opening, Color: color }) => ({
      number: `WP${gangs[0]}${opening[0]}${opening[1].toUpperCase()}-${code(color)}`,
      name: `${gangs} ${opening} Wall Plate, Nylon, ${color}`,
      price: 0.62 * Number(gangs[0]) ** 1.3,
    }),
  );
  // The last two characters of the configuration are read as a number for the price, so a new one
  // must end in two digits. An L14-30 Connector is L1430C at 14 + 15 + 9 = 38.
  add(
    {
      ...device,
      category: ['Wiring Devices', 'Plugs & Connectors', 'Locking Devices'],
      about: 'Twist-locking, with a strain relief that needs one screwdriver.',
      image: 'plug',
    },
    {
      Configuration: ['L5-20', 'L5-30', 'L6-20', 'L6-30', 'L14-20', 'L14-30', 'L21-30'],
      Type: ['Plug', 'Connector', 'Receptacle'],
    },
    ({ Configuration: configuration, Type: type }) => ({
      number: `${configuration.replace('-', '')}${type[0]}`,
      name: `${configuration} Locking ${type}`,
      price: 14 + Number(configuration.slice(-2)) * 0.5 + (type === 'Connector' ? 9 : 0),
    }),
  );
}
