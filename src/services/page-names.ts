import type { InputSignalWithTransform, Type } from '@angular/core';

/** Every page that is built, with its loader. `app/pages.ts` fills it. */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type
export interface BuiltPages {}

/** Pages that links lead to before they are built, with their parameters. `app/pages.ts` fills it. */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type
export interface PlannedPages {}

export type PageName = keyof BuiltPages & string;
/** What a link may name. `has` tells whether the page is built. */
export type LinkName = PageName | (keyof PlannedPages & string);

/** A name that `has` has found in the table; a mark for the compiler only. */
export interface Offered<Name> {
  readonly offered: Name;
}
export type Openable<Name extends LinkName> = (Name extends PageName ? Name : never) | Offered<Name>;

type Page<Name extends PageName> = BuiltPages[Name] extends () => Promise<Type<infer Instance>> ? Instance : never;

type InputTypes<Member> =
  Member extends InputSignalWithTransform<infer Held, infer Given> ? { held: Held; given: Given } : never;
type InputsOf<Instance> = {
  [Key in keyof Instance as InputTypes<Instance[Key]> extends never ? never : Key]: InputTypes<Instance[Key]>['given'];
};
type OptionalKeys<Inputs> = { [Key in keyof Inputs]: undefined extends Inputs[Key] ? Key : never }[keyof Inputs];
type WithOptional<Inputs> = [keyof Inputs] extends [never]
  ? Record<string, never>
  : Omit<Inputs, OptionalKeys<Inputs>> & Partial<Pick<Inputs, OptionalKeys<Inputs>>>;

/** The parameters of a page: its inputs. One that takes undefined can be left out. */
export type ParamsOf<Name extends LinkName> = Name extends PageName
  ? WithOptional<InputsOf<Page<Name>>>
  : Name extends keyof PlannedPages
    ? PlannedPages[Name]
    : never;

// eslint-disable-next-line @typescript-eslint/no-empty-object-type
type NeedsParams<Name extends LinkName> = Name extends LinkName ? ({} extends ParamsOf<Name> ? never : Name) : never;
/** The arguments after a page's name: its parameters, which can be left out where none is needed, and `More`. */
export type PageArgs<Name extends LinkName, More extends unknown[] = []> = [NeedsParams<Name>] extends [never]
  ? [params?: ParamsOf<Name>, ...more: More]
  : [params: ParamsOf<Name>, ...more: More];

/** The pages that open without parameters, as a tab or a row of a menu does it. */
export type PlainLinkName = { [Name in LinkName]: NeedsParams<Name> extends never ? Name : never }[LinkName];

/** What a page closes with: the type of its member `closesWith`. Nothing where it has none. */
export type ResultOf<Name extends LinkName> = Name extends PageName
  ? Page<Name> extends { readonly closesWith: infer Result }
    ? Result
    : undefined
  : unknown;
