import type { Product } from '../../records';

/** What all products of a family share. */
interface Family {
  maker: Maker;
  category: [string, string, string];
  about: string;
  unspsc: string;
  image: string;
  unit?: Product['priceUnit'];
}
/** What each product of a family has of its own. */
interface Item {
  number: string;
  name: string;
  /** The contractor's price for the family's unit. */
  price: number;
  minimum?: number;
  multiple?: number;
}
export type Choices = Record<string, readonly string[]>;
export type Chosen<C extends Choices> = { [Name in keyof C]: string };

/** Adds one product for each combination of the choices, which become its attributes; `item` skips one by giving nothing. */
export type AddFamily = <C extends Choices>(
  family: Family,
  choices: C,
  item: (chosen: Chosen<C>) => Item | undefined,
) => void;

export const makers = {
  CRVN: 'Corvane Wire & Cable',
  PELG: 'Pellgrove Conduit',
  FRNT: 'Ferrantine Fittings',
  BXWR: 'Boxworthy Steel',
  OSTV: 'Ostravane Power',
  KLVR: 'Kelvarro Electric',
  LMNF: 'Lumenfell Lighting',
  HRTS: 'Hartsomer Devices',
  GRPL: 'Gripperton Tools',
  ANKB: 'Ankerby Fastening',
  RLYM: 'Relaymoor Controls',
  PTCH: 'Patchlin Networks',
} as const;
type Maker = keyof typeof makers;

/** How catalog numbers and labels write a color. */
export const colorCodes: Record<string, string> = {
  Black: 'BLK',
  White: 'WHT',
  Red: 'RED',
  Blue: 'BLU',
  Green: 'GRN',
  Yellow: 'YEL',
  Orange: 'ORN',
  Brown: 'BRN',
  Purple: 'PUR',
  Gray: 'GRY',
  Ivory: 'IVY',
  'Light Almond': 'LAL',
};
export const code = (color: string) => colorCodes[color];
