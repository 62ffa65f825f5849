import type { InputSignalWithTransform, Type } from '@angular/core';

/** Every page, with its loader. `app/pages.ts` fills it. */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type
export interface BuiltPages {}

export type PageName = keyof BuiltPages & string;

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
export type ParamsOf<Name extends PageName> = Name extends PageName ? WithOptional<InputsOf<Page<Name>>> : never;

// eslint-disable-next-line @typescript-eslint/no-empty-object-type
type NeedsParams<Name extends PageName> = Name extends PageName ? ({} extends ParamsOf<Name> ? never : Name) : never;
/** The arguments after a page's name: its parameters, which can be left out where none is needed, and `More`. */
export type PageArgs<Name extends PageName, More extends unknown[] = []> = [NeedsParams<Name>] extends [never]
  ? [params?: ParamsOf<Name>, ...more: More]
  : [params: ParamsOf<Name>, ...more: More];

/** The pages that open without parameters, as a tab or a row of a menu does it. */
export type PlainPageName = { [Name in PageName]: NeedsParams<Name> extends never ? Name : never }[PageName];

/** What a page closes with: the type of its member `closesWith`. Nothing where it has none. */
export type ResultOf<Name extends PageName> = Name extends PageName
  ? Page<Name> extends { readonly closesWith: infer Result }
    ? Result
    : undefined
  : never;
