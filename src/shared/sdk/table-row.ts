import type { DayKey, InstantText } from '../days/civil-day';
import type { EntityName } from './entity-channels';
import type { ColumnKind } from './schema/table-definition';
import type { TableDefinitions, TableName } from './schema/tables';

/** What a column of each kind holds. Queries pass on the decimal text of an invalid row. */
interface Values {
  uuid: string;
  text: string;
  instant: InstantText;
  day: DayKey;
  number: number;
  decimal: number | string;
  boolean: boolean;
  list: readonly unknown[];
  json: unknown;
}

type Bare<Word extends string> = Word extends `${infer Name}\n`
  ? Bare<Name>
  : Word extends `${infer Name}!` | `${infer Name}:${string}`
    ? Name
    : Word;

/** The column names in a group of the catalogue. */
type Names<Text, Found extends string = never> = Text extends `${infer Word} ${infer Rest}`
  ? Names<Rest, Found | Bare<Word>>
  : Text extends string
    ? Exclude<Found | Bare<Text>, ''>
    : never;

type Columns<Groups> = {
  readonly [K in keyof Groups & ColumnKind as Names<Groups[K]>]?: Values[K] | null;
};

/**
 * A newer server may send words that aren't listed. Rules compare with the listed ones; what is shown
 * looks a word up in a table by `string`, where the compiler asks for a value for all others.
 */
type Worded<Words> = {
  readonly [K in keyof Words]?: (Words[K] extends readonly (infer Word)[] ? Word : never) | null;
};

interface Stamps {
  readonly id: string;
  readonly created_at?: InstantText | null;
  readonly updated_at?: InstantText | null;
  readonly deleted_at?: InstantText | null;
}

/** A row of a server table, as mirror queries return it. */
export type TableRow<T extends TableName> = Stamps &
  (TableDefinitions[T] extends { readonly columns: infer Groups }
    ? Columns<Groups>
    : { readonly [column: string]: unknown }) &
  (TableDefinitions[T] extends { readonly words: infer Words } ? Worded<Words> : unknown);

/** The rows behind the entity names: `EntityRows['clientNotes']`. */
export type EntityRows = { readonly [T in TableName as EntityName<T>]: TableRow<T> };

/** The values of some columns of one row, in the order of the list of names. */
export type FieldValues<T extends TableName, Names extends readonly (keyof TableRow<T>)[]> = {
  readonly [Place in keyof Names]: TableRow<T>[Names[Place]];
};

/** The columns of a table that a rule reads, so that callers may pass a projection. */
export type RowFields<T extends TableName, Column extends keyof TableRow<T>> = Pick<
  TableRow<T>,
  Column
>;
