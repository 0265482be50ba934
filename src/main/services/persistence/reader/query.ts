import type { TableName } from '@shared/sdk/schema/tables';
import type { TableRow } from '@shared/sdk/table-row';
import type { DeletedRows } from '../query/shown-rows';

export type ColumnOf<T extends TableName> = keyof TableRow<T> & string;

export type Scalar = string | number | boolean;

/** Every operator given must hold. An undefined one is skipped, which suits optional bounds. */
export interface Operators<Value = Scalar> {
  readonly in?: readonly Value[];
  /** Like `not`, this also matches rows that have no value. */
  readonly notIn?: readonly Value[];
  readonly not?: Value | null;
  readonly gt?: Value;
  readonly gte?: Value;
  readonly lt?: Value;
  readonly lte?: Value;
}

/** A bare value tests for equality; null matches a null or absent value. */
export type Condition<Value = Scalar> = Value | null | Operators<Value>;

/** Decimals may be stored as text but always compare as numbers. */
type Comparable<Value> = unknown extends Value
  ? Scalar
  : number extends Value
    ? number
    : Extract<Value, Scalar>;

/**
 * Conditions by column, all of which must hold. A `YYYY-MM-DD` value on a day column matches the
 * whole day, whether the row stores a bare day or a midnight instant.
 */
export type Where<T extends TableName> = {
  readonly [C in ColumnOf<T>]?:
    | Condition<Comparable<TableRow<T>[C]>>
    // A table without listed columns has an index signature, which must admit `anyOf` too.
    | (string extends C ? readonly Where<T>[] : never);
} & { readonly anyOf?: readonly Where<T>[] };

/** Neighbouring rows of a table, by their numbers. */
export interface Part {
  readonly after: number;
  readonly upTo: number;
}

export interface Selection<T extends TableName> extends DeletedRows {
  readonly where?: Where<T>;
  /** As `inParts` hands it out. */
  readonly part?: Part;
}

export interface RowQuery<T extends TableName> extends Selection<T> {
  /** In the order written. Missing values come last, ties go by id. Default: insertion order. */
  readonly orderBy?: { readonly [C in ColumnOf<T>]?: 'asc' | 'desc' };
  /** There is no default: without a limit, every match is returned. */
  readonly limit?: number;
}

/** The same shapes without their column types, as the SQL builders take them. */
export type AnyWhere = Readonly<Record<string, unknown>>;

export interface AnySelection extends DeletedRows {
  readonly where?: AnyWhere;
  readonly part?: Part;
}
