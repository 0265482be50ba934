/*
 * Checks rows against the columns of their table and converts stored values into the form that
 * callers read. The constructor ties each column to the reader of its kind; safeParse runs these
 * readers over a row and collects issues, and parse turns the same issues into an exception. The
 * JSON schema is built from the same columns, so it describes rows after conversion. An instance
 * doesn't change once built, and the row passed in is never written to.
 */
import { isText, isUuid } from '@shared/core/guards';
import { decodedDocument } from '@shared/core/json-column';
import type { ServerRow } from '@shared/sdk/change-set';
import type { ColumnKind } from '@shared/sdk/schema/table-definition';
import type { Column } from '@shared/sdk/schema/tables';

/**
 * Holds a column name and a code but no value, so it can be logged without showing the row's data.
 */
export interface SchemaIssue {
  readonly path: readonly string[];
  readonly code: 'missing' | 'invalid_type' | 'too_big';
}

/** A row with issues keeps their columns as stored, and those that the schema doesn't name. */
export type ParsedRow =
  | { readonly success: true; readonly data: ServerRow }
  | {
      readonly success: false;
      readonly data: ServerRow;
      readonly issues: readonly SchemaIssue[];
    };

/**
 * The message joins all issues, for example "unit_system: missing, title: too_big".
 */
class RowSchemaError extends Error {
  override readonly name = 'RowSchemaError';
  readonly issues: readonly SchemaIssue[];

  constructor(issues: readonly SchemaIssue[]) {
    super(issues.map(({ path, code }) => `${path.join('.')}: ${code}`).join(', '));
    this.issues = issues;
  }
}

/**
 * Makes a reader that returns the very value it was given, which is how safeParse sees that
 * nothing was converted.
 */
const ifAccepted =
  (accepts: (value: unknown) => boolean) =>
  (value: unknown): unknown =>
    accepts(value) ? value : undefined;

/**
 * Number turns '181.5' into 181.5 and empty text into 0; text such as 'abc' gives NaN and so
 * undefined.
 */
function decimalOf(value: unknown): number | undefined {
  const number = Number(value);
  return Number.isNaN(number) ? undefined : number;
}

/**
 * Refuses blank text, which Number would read as 0. So '' is an invalid number, but a decimal of
 * 0.
 */
const isNumeric = (value: unknown): boolean =>
  typeof value === 'number' || (isText(value) && value.trim() !== '');

/** Of each kind: what a query returns for a stored value, undefined when it doesn't fit, and its type. */
const KINDS: Readonly<
  Record<ColumnKind, readonly [read: (value: unknown) => unknown, jsonType: Record<string, string>]>
> = {
  uuid: [ifAccepted(isUuid), { type: 'string', format: 'uuid' }],
  text: [ifAccepted(isText), { type: 'string' }],
  instant: [ifAccepted(isText), { type: 'string' }],
  day: [ifAccepted(isText), { type: 'string' }],
  number: [(value) => (isNumeric(value) ? decimalOf(value) : undefined), { type: 'number' }],
  decimal: [decimalOf, { type: 'number' }],
  boolean: [ifAccepted((value) => typeof value === 'boolean'), { type: 'boolean' }],
  list: [(value) => ifAccepted(Array.isArray)(decodedDocument(value)), { type: 'array' }],
  json: [decodedDocument, {}],
};

interface Field extends Column {
  readonly read: (value: unknown) => unknown;
}

/**
 * The fields of one table's rows. Every query of the mirror passes here, so a row that has nothing
 * to convert or to drop is returned itself instead of a copy.
 */
export class RowSchema {
  readonly fields: ReadonlyMap<string, Field>;
  private readonly required: readonly string[];

  constructor(columns: readonly Column[]) {
    this.fields = new Map(
      columns.map((column) => [column.name, { ...column, read: KINDS[column.kind][0] }]),
    );
    this.required = columns.filter(({ required }) => required).map(({ name }) => name);
  }

  safeParse(row: ServerRow): ParsedRow {
    const issues: SchemaIssue[] = [];
    // Required columns are checked on their own, because a column that is absent never comes up in
    // the loop over the row's names.
    for (const name of this.required) {
      if (row[name] === undefined || row[name] === null)
        issues.push({ path: [name], code: 'missing' });
    }
    // It may be no row of this table at all.
    if (issues.length > 0) return { success: false, data: row, issues };
    // Stays undefined until a value really changes, so that an unchanged row can be returned
    // itself and a changed one is a copy.
    let converted: Record<string, unknown> | undefined;
    let foreign = false;
    for (const name in row) {
      const column = this.fields.get(name);
      const value = row[name];
      if (!column) {
        // Only noted here: foreign columns are dropped at the end, and only from a row without
        // issues.
        foreign = true;
      } else if (value !== null && value !== undefined) {
        // A reader must return undefined solely for a value that doesn't fit, since that result is
        // reported as invalid_type.
        const read = column.read(value);
        if (read === undefined) {
          issues.push({ path: [name], code: 'invalid_type' });
        } else if (column.maxLength && isText(value) && value.length > column.maxLength) {
          issues.push({ path: [name], code: 'too_big' });
        } else if (read !== value) {
          converted ??= { ...row };
          converted[name] = read;
        }
      }
    }
    const data = converted ?? row;
    // The other columns are converted even so: with a title that is too long, a height_cm of '181'
    // still becomes 181.
    if (issues.length > 0) return { success: false, data, issues };
    return { success: true, data: foreign ? this.withoutForeign(data) : data };
  }

  /** The row in its normal form; throws when it doesn't fit. */
  parse(row: ServerRow): ServerRow {
    const parsed = this.safeParse(row);
    if (!parsed.success) throw new RowSchemaError(parsed.issues);
    return parsed.data;
  }

  toJsonSchema(): Readonly<Record<string, unknown>> {
    const properties = [...this.fields.values()].map(({ name, kind, required, maxLength }) => {
      const type = { ...KINDS[kind][1], ...(maxLength !== undefined && { maxLength }) };
      // An optional column may also be null. The json kind has no type restriction, so it accepts
      // null already.
      return [name, required || kind === 'json' ? type : { anyOf: [type, { type: 'null' }] }];
    });
    return {
      type: 'object',
      properties: Object.fromEntries(properties),
      required: this.required,
      additionalProperties: false,
    };
  }

  /**
   * Builds a new object instead of deleting names, since the row may still be the caller's own.
   */
  private withoutForeign(row: ServerRow): ServerRow {
    const kept: Record<string, unknown> = {};
    for (const name in row) if (this.fields.has(name)) kept[name] = row[name];
    return kept;
  }
}
