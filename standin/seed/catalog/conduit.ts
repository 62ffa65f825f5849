/*
 * Registers conduit, flexible coils and fittings through the add callback, by trade size. The
 * local helpers pipe, coil and fitting each wrap one add call for families that differ in little
 * but name, number prefix and price. A family gives its price for the smallest size, and scale
 * multiplies it up for the others. code turns the size into the last part of the number, or the
 * part before the length for coils.
 */
import type { AddFamily } from './family';

/**
 * Parallel to growth by position: a size added or moved here needs the same change there. scale
 * gives undefined for a size that is not listed, and the price becomes NaN.
 */
const sizes = ['1/2"', '3/4"', '1"', '1-1/4"', '1-1/2"', '2"', '2-1/2"', '3"', '3-1/2"', '4"'];
const growth = [1, 1.75, 2.9, 4.4, 5.5, 7, 12.5, 16, 20.5, 23.5];
const scale = (size: string) => growth[sizes.indexOf(size)];
/** The size in the way catalog numbers write it: 1-1/4" is 125. */
const code = (size: string) => {
  // A whole number counts only when a hyphen or inch mark follows, so the 1 of 1/2" is left for
  // the fraction. The defaults fill in what is absent: 1-1/4" is 1 + 1/4, thus 125; 3/4" is 0 +
  // 3/4, padded to 075; 1" is 1 + 0/1, thus 100. Every part of the pattern is optional, so text it
  // cannot read gives 000.
  const [, whole = '0', numerator = '0', denominator = '1'] = /^(?:(\d+)(?:-|"))?(?:(\d)\/(\d))?/.exec(size) ?? [];
  return String(Math.round((Number(whole) + Number(numerator) / Number(denominator)) * 100)).padStart(3, '0');
};

export function conduit(add: AddFamily): void {
  // Length has one value, so it adds an attribute without multiplying the products. EMT at 3/4"
  // becomes EMT-075 at 62 * 1.75 = 108.5. The cart seed finds it by that number.
  const pipe = (name: string, kind: string, price: number, about: string, image: string) =>
    add(
      { maker: 'PELG', category: ['Conduit & Fittings', 'Conduit', name], about, unspsc: '39131706', image, unit: 'C' },
      { 'Trade Size': sizes, Length: ['10 ft'] },
      ({ 'Trade Size': size }) => ({
        number: `${kind}-${code(size)}`,
        name: `${size} ${name}, 10 ft`,
        price: price * scale(size),
        minimum: 10,
        multiple: 10,
      }),
    );
  pipe(
    'EMT Conduit',
    'EMT',
    62,
    'Galvanized steel electrical metallic tubing with a smooth inside for easy pulls.',
    'pipe',
  );
  pipe(
    'Rigid Steel Conduit',
    'GRC',
    215,
    'Hot-dip galvanized rigid conduit, threaded both ends, with a coupling.',
    'pipe',
  );
  pipe('IMC Conduit', 'IMC', 172, 'Intermediate metal conduit, threaded both ends, lighter than rigid.', 'pipe');
  pipe('Rigid Aluminum Conduit', 'ARC', 245, 'Corrosion-resistant aluminum conduit, threaded both ends.', 'pipe');
  pipe(
    'PVC Schedule 40 Conduit',
    'PVC40',
    48,
    'Bell-end PVC conduit for underground and exposed runs, sunlight resistant.',
    'pipe-pvc',
  );
  pipe('PVC Schedule 80 Conduit', 'PVC80', 76, 'Heavy-wall PVC conduit for places where it may be hit.', 'pipe-pvc');

  // Coils stop at 2", the sixth size. The quantity step is the coil's length, as parseInt reads 25
  // from "25 ft", so only whole coils fit. Both lengths have the same unit price: Liquidtight
  // Conduit at 1-1/4" costs 132 * 4.4 = 580.8 either way.
  const coil = (name: string, kind: string, price: number, about: string) =>
    add(
      {
        maker: 'PELG',
        category: ['Conduit & Fittings', 'Flexible Conduit', name],
        about,
        unspsc: '39131706',
        image: 'flex',
        unit: 'C',
      },
      { 'Trade Size': sizes.slice(0, 6), Length: ['25 ft', '100 ft'] },
      ({ 'Trade Size': size, Length: length }) => ({
        number: `${kind}-${code(size)}-${length.replace(' ft', '')}`,
        name: `${size} ${name}, ${length} Coil`,
        price: price * scale(size),
        minimum: Number.parseInt(length),
        multiple: Number.parseInt(length),
      }),
    );
  coil('Flexible Metal Conduit', 'FMC', 58, 'Reduced-wall steel flexible conduit for the last feet to equipment.');
  coil('Liquidtight Conduit', 'LFMC', 132, 'Steel core with a PVC jacket that keeps out water and oil.');
  coil('Non-Metallic Liquidtight', 'LFNC', 88, 'All-PVC liquidtight conduit, light and easily cut.');

  // Coupling is written K because Connector already has the C. A steel set screw connector at 3/4"
  // is SSCS-075 at 44 * 1.75 * 1.2 = 92.4, another number the cart seed relies on.
  add(
    {
      maker: 'FRNT',
      category: ['Conduit & Fittings', 'Fittings', 'EMT Fittings'],
      about: 'Joins EMT to boxes or to the next length; concrete tight when taped.',
      unspsc: '39131708',
      image: 'fitting',
      unit: 'C',
    },
    {
      'Trade Size': sizes,
      Type: ['Connector', 'Coupling'],
      Fastening: ['Set Screw', 'Compression'],
      Material: ['Steel', 'Die Cast Zinc'],
    },
    ({ 'Trade Size': size, Type: type, Fastening: fastening, Material: material }) => ({
      number: `${fastening === 'Set Screw' ? 'SS' : 'CP'}${type === 'Connector' ? 'C' : 'K'}${material[0]}-${code(size)}`,
      name: `${size} EMT ${fastening} ${type}, ${material}`,
      price: 44 * scale(size) * (fastening === 'Compression' ? 1.35 : 1) * (material === 'Steel' ? 1.2 : 0.8),
      ...box(size),
    }),
  );
  // Type and material hold one value each, so a call makes one product per size. The number has
  // only kind and size in it, so each call needs a kind of its own. The material joins the name
  // unless the type already says it: "PVC Coupling" stays as it is, while "Locknut" becomes
  // "Locknut, Steel".
  const fitting = (
    category: string,
    type: string,
    kind: string,
    material: string,
    price: number,
    about: string,
    image = 'fitting',
  ) =>
    add(
      {
        maker: 'FRNT',
        category: ['Conduit & Fittings', 'Fittings', category],
        about,
        unspsc: '39131708',
        image,
        unit: 'C',
      },
      { 'Trade Size': sizes, Type: [type], Material: [material] },
      ({ 'Trade Size': size }) => ({
        number: `${kind}-${code(size)}`,
        name: `${size} ${type}${type.includes(material) ? '' : `, ${material}`}`,
        price: price * scale(size),
        ...box(size),
      }),
    );
  fitting('Elbows', 'EMT 90° Elbow', 'E90', 'Steel', 390, 'Factory bend with a standard radius.', 'elbow');
  fitting('Elbows', 'EMT 45° Elbow', 'E45', 'Steel', 345, 'Factory bend with a standard radius.', 'elbow');
  fitting('Elbows', 'PVC 90° Elbow', 'PE90', 'PVC', 185, 'Schedule 40 sweep, bell end.', 'elbow');
  fitting('PVC Fittings', 'PVC Coupling', 'PCK', 'PVC', 38, 'Solvent-weld coupling for schedule 40 and 80.');
  fitting(
    'PVC Fittings',
    'PVC Male Terminal Adapter',
    'PMA',
    'PVC',
    46,
    'From PVC conduit into a box or a threaded hub.',
  );
  fitting('PVC Fittings', 'PVC Female Adapter', 'PFA', 'PVC', 52, 'From PVC conduit onto a threaded end.');
  fitting('Bushings & Locknuts', 'Locknut', 'LN', 'Steel', 18, 'Holds a threaded end in a knockout.');
  fitting(
    'Bushings & Locknuts',
    'Insulating Bushing',
    'IB',
    'Plastic',
    22,
    'Protects conductors at a threaded conduit end.',
  );
  fitting(
    'Bushings & Locknuts',
    'Grounding Bushing',
    'GB',
    'Malleable Iron',
    410,
    'Bonds the conduit, with a lay-in lug.',
  );
  fitting('Straps & Hangers', 'EMT One-Hole Strap', 'S1', 'Steel', 19, 'Snap-on strap for surface runs.', 'strap');
  fitting('Straps & Hangers', 'EMT Two-Hole Strap', 'S2', 'Steel', 24, 'Fastened on both sides.', 'strap');
  fitting(
    'Straps & Hangers',
    'Conduit Hanger with Bolt',
    'CH',
    'Steel',
    96,
    'Hangs conduit from threaded rod.',
    'strap',
  );
  // Five shapes in two materials give ten families. The A or P after the shape keeps their numbers
  // apart, as in LBA-050 and LBP-050.
  for (const [shape, where] of Object.entries({ LB: 'back', LL: 'left', LR: 'right', C: 'end', T: 'side' })) {
    const about = `Conduit body with its opening at the ${where}, cover and gasket included.`;
    fitting('Conduit Bodies', `Type ${shape} Conduit Body`, `${shape}A`, 'Aluminum', 980, about, 'conduit-body');
    fitting('Conduit Bodies', `Type ${shape} PVC Conduit Body`, `${shape}P`, 'PVC', 420, about, 'conduit-body');
  }
}

/** Small fittings are sold by the box. */
function box(size: string) {
  // Goes by position in sizes: 1/2" and 3/4" come in 25s, 1" to 1-1/2" in 5s, and 2" and up
  // singly. Inserting a size shifts these limits.
  const count = sizes.indexOf(size) < 2 ? 25 : sizes.indexOf(size) < 5 ? 5 : 1;
  return { minimum: count, multiple: count };
}
