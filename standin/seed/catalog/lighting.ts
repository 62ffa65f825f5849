/*
 * Describes the light fixtures and lamps of the catalog by handing `add` one product family after
 * another. A family has three parts: the fields its items share, a table of options with their
 * values, and a builder that turns one chosen value per option into a number, a name and a price.
 * The builders cut characters straight out of the option text, so the spelling of a value feeds
 * the number and often the price. `whites` runs in ascending order, and some families take a tail
 * of it by position.
 */
import type { AddFamily } from './family';

const whites = ['3000K', '3500K', '4000K', '5000K'];

export function lighting(add: AddFamily): void {
  // Spread first in every family below, so an `image` written after it wins; only the flat panels
  // keep `panel-light`.
  const fixture = { maker: 'LMNF', unspsc: '39111500', image: 'panel-light' } as const;
  // 2x4, 4000 lm and 3500K give LP24-40-35 at 38 + 4 * 6.5 = 64. Only the first digit of the
  // lumens is read, which works for whole thousands below 10,000.
  add(
    {
      ...fixture,
      category: ['Lighting', 'Indoor Fixtures', 'Troffers & Panels'],
      about: 'Edge-lit LED panel for grid ceilings, 0-10 V dimming, 120-277 V.',
    },
    { Size: ['1x4', '2x2', '2x4'], 'Color Temperature': whites.slice(1), Lumens: ['3000 lm', '4000 lm', '5000 lm'] },
    ({ Size: size, 'Color Temperature': white, Lumens: lumens }) => ({
      number: `LP${size.replace('x', '')}-${lumens[0]}0-${white.slice(0, 2)}`,
      name: `${size} LED Flat Panel, ${lumens}, ${white}`,
      price: 38 + Number(lumens[0]) * 6.5,
    }),
  );
  // The length is read from one character, so it has to stay a single digit. 4 ft, 4000K with a
  // motion sensor gives LS4-40M at 22 + 24 + 24 = 70.
  add(
    {
      ...fixture,
      category: ['Lighting', 'Indoor Fixtures', 'Strip Lights'],
      about: 'Linear LED strip for shops and back rooms, surface or chain hung.',
      image: 'strip-light',
    },
    { Length: ['2 ft', '4 ft', '8 ft'], 'Color Temperature': whites.slice(1), Sensor: ['No Sensor', 'Motion Sensor'] },
    ({ Length: length, 'Color Temperature': white, Sensor: sensor }) => ({
      number: `LS${length[0]}-${white.slice(0, 2)}${sensor[0]}`,
      name: `${length} LED Strip Light, ${white}${sensor[0] === 'M' ? ', Motion Sensor' : ''}`,
      price: 22 + Number(length[0]) * 6 + (sensor[0] === 'M' ? 24 : 0),
    }),
  );
  // The first digit of the voltage, 1 or 3, ends the number and decides the surcharge: 150 W,
  // 4000K, 347-480 V gives LH150-403 at 54 + 63 + 26 = 143.
  add(
    {
      ...fixture,
      category: ['Lighting', 'Indoor Fixtures', 'High Bays'],
      about: 'Round LED high bay with a hook and a 6 ft cord.',
      image: 'high-bay',
    },
    {
      Wattage: ['100 W', '150 W', '200 W', '240 W'],
      'Color Temperature': whites.slice(2),
      Voltage: ['120-277 V', '347-480 V'],
    },
    ({ Wattage: wattage, 'Color Temperature': white, Voltage: voltage }) => ({
      number: `LH${Number.parseInt(wattage)}-${white.slice(0, 2)}${voltage[0]}`,
      name: `${wattage} LED High Bay, ${white}, ${voltage}`,
      price: 54 + Number.parseInt(wattage) * 0.42 + (voltage[0] === '3' ? 26 : 0),
    }),
  );
  // Two letters of the trim go into the number because Black and Bronze share their first. 6"
  // Selectable in Black gives LD6-SEBL at 9 + 8.4 + 4 = 21.4.
  add(
    {
      ...fixture,
      category: ['Lighting', 'Indoor Fixtures', 'Downlights'],
      about: 'Canless wafer downlight with a junction box, wet rated.',
      image: 'downlight',
    },
    { Size: ['4"', '6"', '8"'], 'Color Temperature': [...whites, 'Selectable'], Color: ['White', 'Black', 'Bronze'] },
    ({ Size: size, 'Color Temperature': white, Color: trim }) => ({
      number: `LD${size[0]}-${white.slice(0, 2).toUpperCase()}${trim[0]}${trim[1].toUpperCase()}`,
      name: `${size} LED Wafer Downlight, ${white}, ${trim} Trim`,
      price: 9 + Number(size[0]) * 1.4 + (white === 'Selectable' ? 4 : 0),
    }),
  );
  add(
    {
      ...fixture,
      category: ['Lighting', 'Outdoor Fixtures', 'Wall Packs & Floods'],
      about: 'Die-cast LED fixture with a photocell, IP65.',
      image: 'wall-pack',
    },
    {
      Type: ['Wall Pack', 'Flood Light', 'Area Light'],
      Wattage: ['30 W', '60 W', '100 W', '150 W'],
      'Color Temperature': ['3000K', '4000K', '5000K'],
    },
    ({ Type: type, Wattage: wattage, 'Color Temperature': white }) => ({
      number: `L${type
        .split(' ')
        .map(([letter]) => letter)
        .join('')}${Number.parseInt(wattage)}-${white.slice(0, 2)}`,
      name: `${wattage} LED ${type}, ${white}, Bronze`,
      price: 48 + Number.parseInt(wattage) * (type === 'Area Light' ? 1.4 : 0.8),
    }),
  );
  // Emergency lights have no letter colour in their name, so Green returns undefined and Red
  // stands for both. The number takes the initial of the second word, since the first starts with
  // E in all three types: a red Exit Combo in black is LXCRB.
  add(
    {
      ...fixture,
      category: ['Lighting', 'Emergency', 'Exit & Emergency Lights'],
      about: '90 minutes on battery, 120/277 V, with a test switch.',
      image: 'exit-sign',
    },
    { Type: ['Exit Sign', 'Exit Combo', 'Emergency Light'], Color: ['Red', 'Green'], Housing: ['White', 'Black'] },
    ({ Type: type, Color: color, Housing: housing }) =>
      type === 'Emergency Light' && color === 'Green'
        ? undefined
        : {
            number: `LX${type.split(' ')[1][0]}${color[0]}${housing[0]}`,
            name:
              type === 'Emergency Light'
                ? `LED Emergency Light, Two Heads, ${housing}`
                : `LED ${type}, ${color} Letters, ${housing}`,
            price: type === 'Exit Combo' ? 46 : 24,
          },
  );
  // The keys double as the Shape options and the values as prices, so a new lamp needs just one
  // entry here.
  const lamps: Record<string, number> = {
    A19: 2.1,
    A21: 4.4,
    BR30: 4.2,
    BR40: 6.3,
    PAR20: 5.8,
    PAR30: 7.6,
    PAR38: 9.2,
    MR16: 4.9,
    'T8 4 ft': 5.2,
    'T5 4 ft': 8.8,
  };
  // Shapes starting with T sell in lots of 25, the others singly. The replace drops the length
  // from the number: T8 4 ft in 4000K is LT8-40.
  add(
    {
      ...fixture,
      category: ['Lighting', 'Lamps', 'LED Lamps'],
      about: 'LED replacement lamp, 25,000 hours.',
      image: 'lamp',
    },
    { Shape: Object.keys(lamps), 'Color Temperature': ['2700K', ...whites] },
    ({ Shape: shape, 'Color Temperature': white }) => ({
      number: `L${shape.replace(/ 4 ft/, '')}-${white.slice(0, 2)}`,
      name: `${shape} LED Lamp, ${white}`,
      price: lamps[shape],
      minimum: /^T/.test(shape) ? 25 : 1,
      multiple: /^T/.test(shape) ? 25 : 1,
    }),
  );
}
