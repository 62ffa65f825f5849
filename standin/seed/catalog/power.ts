/*
 * Describes breakers, load centers, disconnects, fuses and motor controls by handing `add` shared
 * fields, an option table and a builder for each family. A builder gets one chosen value per
 * option and returns the item, or undefined where that combination is not offered. Amperages are
 * option text such as `20 A`, and `parseInt` reads the leading number for limits, item numbers and
 * prices. Two loops repeat a family for several makers or fuse classes, and their builders close
 * over the loop values. The motor control families at the end share `control`, and two of them
 * share `coils`.
 */
import { code } from './family';
import type { AddFamily } from './family';

export function power(add: AddFamily): void {
  // Surcharge by kind of protection; the keys are also the option values. Standard adds 0, so the
  // price formula needs no special case.
  const protection: Record<string, number> = { Standard: 0, GFCI: 78, 'Arc-Fault': 41, 'Dual Function': 49 };
  // Both makers get the same breakers at the same prices; only the maker, the number prefix and
  // the name in the description differ.
  for (const [maker, line] of [
    ['OSTV', 'OB'],
    ['KLVR', 'KV'],
  ] as const) {
    add(
      {
        maker,
        category: ['Breakers & Panels', 'Circuit Breakers', 'Plug-On Breakers'],
        about: `Plug-on breaker for ${line} load centers, 10 kA.`,
        unspsc: '39121601',
        image: 'breaker',
      },
      {
        Amperage: ['15 A', '20 A', '25 A', '30 A', '40 A', '50 A', '60 A', '70 A', '100 A'],
        Poles: ['1 Pole', '2 Pole'],
        Protection: Object.keys(protection),
      },
      ({ Amperage: amperage, Poles: poles, Protection: kind }) => {
        const amps = Number.parseInt(amperage);
        const single = poles === '1 Pole';
        // One pole stops at 50 A, or at 20 A with any protection. Two poles carry Standard up to
        // 100 A and GFCI up to 50 A, but neither Arc-Fault nor Dual Function. That leaves 27 of
        // the 72 combinations for each maker.
        if (
          (single && amps > 50) ||
          (kind !== 'Standard' && amps > (single ? 20 : 50)) ||
          (!single && /Arc|Dual/.test(kind))
        )
          return undefined;
        // Amps are padded to three digits so the numbers keep one width before the protection
        // letter. Standard has no letter; the other kinds differ in their first. 20 A, 1 Pole,
        // GFCI under OB gives OB1020G at 6.2 + 1.6 + 78 = 85.8.
        return {
          number: `${line}${poles[0]}${String(amps).padStart(3, '0')}${kind === 'Standard' ? '' : kind[0]}`,
          name: `${amperage} ${poles} ${kind === 'Standard' ? '' : `${kind} `}Circuit Breaker, Plug-On`,
          price: (single ? 6.2 : 14.5) + amps * 0.08 + protection[kind],
        };
      },
    );
  }
  // One pole ends at 60 A. The power binds before the multiplication, so poles cost more than in
  // proportion: 1 Pole 20 A is 17 + 6 = 23, while 3 Pole 100 A is about 98.6 + 30 = 128.6. The OBB
  // prefix keeps these numbers apart from the plug-on OB ones.
  add(
    {
      maker: 'OSTV',
      category: ['Breakers & Panels', 'Circuit Breakers', 'Bolt-On Breakers'],
      about: 'Bolt-on breaker for panelboards, 22 kA at 240 V.',
      unspsc: '39121601',
      image: 'breaker',
    },
    {
      Amperage: ['15 A', '20 A', '30 A', '40 A', '50 A', '60 A', '70 A', '80 A', '90 A', '100 A', '125 A'],
      Poles: ['1 Pole', '2 Pole', '3 Pole'],
    },
    ({ Amperage: amperage, Poles: poles }) =>
      poles === '1 Pole' && Number.parseInt(amperage) > 60
        ? undefined
        : {
            number: `OBB${poles[0]}${Number.parseInt(amperage)}`,
            name: `${amperage} ${poles} Circuit Breaker, Bolt-On`,
            price: 17 * Number(poles[0]) ** 1.6 + Number.parseInt(amperage) * 0.3,
          },
  );
  // 42 spaces are offered from 150 A up; 100 A and 125 A stop at 30. A 200 A main breaker panel
  // with 42 spaces for outdoors is OLB200-42O at 38 + 100 + 92.4 + 34 + 41 = 305.4.
  add(
    {
      maker: 'OSTV',
      category: ['Breakers & Panels', 'Load Centers', 'Load Centers'],
      about: 'Load center with copper bus, cover and ground bar, 120/240 V single phase.',
      unspsc: '39121102',
      image: 'panel',
    },
    {
      Main: ['Main Breaker', 'Main Lug'],
      Amperage: ['100 A', '125 A', '150 A', '200 A', '225 A'],
      Spaces: ['12', '20', '30', '42'],
      Location: ['Indoor', 'Outdoor'],
    },
    ({ Main: main, Amperage: amperage, Spaces: spaces, Location: location }) =>
      Number(spaces) > 30 && Number.parseInt(amperage) < 150
        ? undefined
        : {
            number: `OL${main === 'Main Lug' ? 'L' : 'B'}${Number.parseInt(amperage)}-${spaces}${location[0]}`,
            name: `${amperage} ${main} Load Center, ${spaces} Spaces, ${location}`,
            price:
              38 +
              Number.parseInt(amperage) * 0.5 +
              Number(spaces) * 2.2 +
              (main === 'Main Breaker' ? 34 : 0) +
              (location === 'Outdoor' ? 41 : 0),
          },
  );
  // Every combination is built, and the surcharges multiply instead of adding. 60 A, Fusible, 240
  // V, NEMA 3R gives KDF6023R: (144 + 20) * 1.3 * 1.15 = 245.18. `slice(5)` cuts `NEMA ` and
  // leaves 1 or 3R.
  add(
    {
      maker: 'KLVR',
      category: ['Breakers & Panels', 'Disconnects', 'Safety Switches'],
      about: 'Visible-blade switch with a lockable handle.',
      unspsc: '39122205',
      image: 'disconnect',
    },
    {
      Amperage: ['30 A', '60 A', '100 A', '200 A', '400 A'],
      Fusing: ['Fusible', 'Non-Fusible'],
      Voltage: ['240 V', '600 V'],
      Rating: ['NEMA 1', 'NEMA 3R'],
    },
    ({ Amperage: amperage, Fusing: fusing, Voltage: voltage, Rating: rating }) => ({
      number: `KD${fusing[0]}${Number.parseInt(amperage)}${voltage[0]}${rating.slice(5)}`,
      name: `${amperage} ${fusing} Safety Switch, 3 Pole, ${voltage}, ${rating}`,
      price:
        (Number.parseInt(amperage) * 2.4 + 20) *
        (voltage === '600 V' ? 1.5 : 1) *
        (rating === 'NEMA 3R' ? 1.3 : 1) *
        (fusing === 'Fusible' ? 1.15 : 1),
    }),
  );
  const ratings = ['1 A', '3 A', '5 A', '10 A', '15 A', '20 A', '30 A', '40 A', '60 A', '100 A', '200 A', '400 A'];
  // Each row holds the class, its highest amperage, which is still included, and its base price.
  for (const [type, most, price] of [
    ['CC', 30, 9],
    ['J', 400, 16],
    ['RK5', 400, 8],
  ] as const) {
    // All classes get the full `ratings` list, and the builder turns away what exceeds `most`: CC
    // keeps 1 A to 30 A, and its 30 A fuse is FCC-30 at 9 + 15 = 24. Class has a single value, so
    // the builder reads `type` from the loop instead.
    add(
      {
        maker: 'KLVR',
        category: ['Breakers & Panels', 'Fuses', `Class ${type} Fuses`],
        about: 'Time-delay, current-limiting fuse, 600 V, 200 kA.',
        unspsc: '39121604',
        image: 'fuse',
      },
      { Class: [type], Amperage: ratings },
      ({ Amperage: amperage }) =>
        Number.parseInt(amperage) > most
          ? undefined
          : {
              number: `F${type}-${Number.parseInt(amperage)}`,
              name: `${amperage} Class ${type} Time-Delay Fuse`,
              price: price + Number.parseInt(amperage) * 0.5,
            },
    );
  }

  // Contactors and motor starters keep this image; the later families set their own after the
  // spread.
  const control = { maker: 'RLYM', unspsc: '39122304', image: 'contactor' } as const;
  const coils = ['24 V AC', '120 V AC', '240 V AC', '24 V DC'];
  // The pattern strips spaces and the letters A and V, so `24 V AC` becomes 24C and `24 V DC`
  // becomes 24DC; the two 24 V coils stay apart. A 9 A contactor with the AC one is RC9-24C at
  // 52.9.
  add(
    {
      ...control,
      category: ['Motor Controls', 'Contactors & Starters', 'Contactors'],
      about: 'IEC contactor for DIN rail, with one auxiliary contact.',
    },
    { Amperage: ['9 A', '12 A', '18 A', '25 A', '32 A', '40 A', '50 A', '65 A', '80 A'], Coil: coils },
    ({ Amperage: amperage, Coil: coil }) => ({
      number: `RC${Number.parseInt(amperage)}-${coil.replace(/\W|[AV]/g, '')}`,
      name: `${amperage} Contactor, 3 Pole, ${coil} Coil`,
      price: 34 + Number.parseInt(amperage) * 2.1,
    }),
  );
  // Dropping the dot, space and A but keeping the hyphen makes 1.6-2.5 A into RM-16-25. The price
  // is the same for every range.
  add(
    {
      ...control,
      category: ['Motor Controls', 'Contactors & Starters', 'Motor Starters'],
      about: 'Manual starter with overload protection in one housing.',
    },
    {
      'Current Range': [
        '0.6-1 A',
        '1-1.6 A',
        '1.6-2.5 A',
        '2.5-4 A',
        '4-6.3 A',
        '6-10 A',
        '9-14 A',
        '13-18 A',
        '20-25 A',
      ],
    },
    ({ 'Current Range': range }) => ({
      number: `RM-${range.replace(/[. A]/g, '')}`,
      name: `Manual Motor Starter, ${range}`,
      price: 82,
    }),
  );
  // Only digits survive in the number: 1/2 HP gives 12 and 7-1/2 HP gives 712, so 1/2 HP at 230 V
  // is RV2-12.
  add(
    {
      ...control,
      category: ['Motor Controls', 'Drives', 'Variable Frequency Drives'],
      about: 'Compact drive with keypad, for fans, pumps and conveyors.',
      image: 'drive',
    },
    {
      Horsepower: ['1/2 HP', '1 HP', '2 HP', '3 HP', '5 HP', '7-1/2 HP', '10 HP', '15 HP', '20 HP'],
      Voltage: ['230 V', '460 V'],
    },
    ({ Horsepower: horsepower, Voltage: voltage }) => ({
      number: `RV${voltage[0]}-${horsepower.replace(/\D/g, '')}`,
      name: `${horsepower} Variable Frequency Drive, ${voltage}, 3 Phase`,
      price: 190 + Number.parseInt(horsepower) * 62,
    }),
  );
  // The capitals of the type plus its second letter form the number: Flush Push Button gives FPBL,
  // Pilot Light PLI. The price pattern picks out the two types that light up.
  add(
    {
      ...control,
      category: ['Motor Controls', 'Pilot Devices', 'Push Buttons & Lights'],
      about: '22 mm pilot device with a metal bezel.',
      image: 'button',
    },
    {
      Type: ['Flush Push Button', 'Mushroom Button', 'Pilot Light', 'Illuminated Button', 'Selector Switch'],
      Color: ['Red', 'Green', 'Yellow', 'Blue', 'White', 'Black'],
    },
    ({ Type: type, Color: color }) => ({
      number: `RP${type.replace(/[^A-Z]/g, '')}${type[1].toUpperCase()}-${code(color)}`,
      name: `22 mm ${type}, ${color}`,
      price: /Light|Ill/.test(type) ? 31 : 22,
    }),
  );
  // Unlike the contactor pattern, this one keeps the A, so DPDT with a 24 V AC coil is RRD-24AC.
  // The 12 V DC coil is added for relays alone, leaving `coils` unchanged.
  add(
    {
      ...control,
      category: ['Motor Controls', 'Relays & Timers', 'Control Relays'],
      about: 'Plug-in ice cube relay with a test button and an indicator.',
      image: 'relay',
    },
    { Contacts: ['DPDT', '3PDT', '4PDT'], Coil: [...coils, '12 V DC'] },
    ({ Contacts: contacts, Coil: coil }) => ({
      number: `RR${contacts[0]}-${coil.replace(/\W|V/g, '')}`,
      name: `${contacts} Control Relay, ${coil} Coil, 10 A`,
      price: 11.4,
    }),
  );
}
