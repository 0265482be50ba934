import { isText, isUuid } from '@shared/core/guards';
import type { ServerRow } from '@shared/sdk/change-set';
import type { ColumnKind } from '@shared/sdk/generated/table-definition';
import type { Column } from '@shared/sdk/generated/tables';

export interface SchemaIssue {
  readonly path: readonly string[];
  readonly code: 'missing' | 'invalid_type' | 'too_big';
}

export type ParsedRow =
  | { readonly success: true; readonly data: ServerRow }
  | { readonly success: false; readonly issues: readonly SchemaIssue[] };

class RowSchemaError extends Error {
  override readonly name = 'RowSchemaError';
  readonly issues: readonly SchemaIssue[];

  constructor(issues: readonly SchemaIssue[]) {
    super(issues.map(({ path, code }) => `${path.join('.')}: ${code}`).join(', '));
    this.issues = issues;
  }
}

const ACCEPTS: Readonly<Record<ColumnKind, (value: unknown) => boolean>> = {
  uuid: isUuid,
  text: isText,
  instant: isText,
  day: isText,
  number: (value) => typeof value === 'number' && !Number.isNaN(value),
  decimal: (value) => !Number.isNaN(Number(value)),
  boolean: (value) => typeof value === 'boolean',
  list: Array.isArray,
  json: () => true,
};

const JSON_TYPES: Readonly<Record<ColumnKind, Readonly<Record<string, string>>>> = {
  uuid: { type: 'string', format: 'uuid' },
  text: { type: 'string' },
  instant: { type: 'string' },
  day: { type: 'string' },
  number: { type: 'number' },
  decimal: { type: 'number' },
  boolean: { type: 'boolean' },
  list: { type: 'array' },
  json: {},
};

/** Whether a query may return another value of this column than the mirror stores. */
const coerces = ({ kind }: Column): boolean => kind === 'decimal';

interface Field extends Column {
  readonly faultOf: (value: unknown) => SchemaIssue['code'] | undefined;
}

function fieldOf(column: Column): Field {
  const { kind, maxLength } = column;
  const accepts = ACCEPTS[kind];
  const faultOf: Field['faultOf'] =
    maxLength === undefined
      ? (value) => (accepts(value) ? undefined : 'invalid_type')
      : (value) =>
          isText(value) ? (value.length > maxLength ? 'too_big' : undefined) : 'invalid_type';
  return { ...column, faultOf };
}

/**
 * The fields of one table's rows. Every query of the mirror passes here, so a row that has nothing
 * to convert or to drop is returned itself instead of a copy.
 */
export class RowSchema {
  readonly fields: ReadonlyMap<string, Field>;
  private readonly required: readonly string[];

  constructor(columns: readonly Column[]) {
    this.fields = new Map(columns.map((column) => [column.name, fieldOf(column)]));
    this.required = columns.filter(({ required }) => required).map(({ name }) => name);
  }

  safeParse(row: ServerRow): ParsedRow {
    const issues: SchemaIssue[] = [];
    for (const name of this.required) {
      if (row[name] === undefined || row[name] === null)
        issues.push({ path: [name], code: 'missing' });
    }
    let converted: Record<string, unknown> | undefined;
    let foreign = false;
    for (const name in row) {
      const column = this.fields.get(name);
      const value = row[name];
      if (!column) {
        foreign = true;
      } else if (value !== null && value !== undefined) {
        const code = column.faultOf(value);
        if (code) {
          issues.push({ path: [name], code });
        } else if (coerces(column) && typeof value !== 'number') {
          converted ??= { ...row };
          converted[name] = Number(value);
        }
      }
    }
    if (issues.length > 0) return { success: false, issues };
    const data = converted ?? row;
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
      const type = { ...JSON_TYPES[kind], ...(maxLength !== undefined && { maxLength }) };
      return [name, required || kind === 'json' ? type : { anyOf: [type, { type: 'null' }] }];
    });
    return {
      type: 'object',
      properties: Object.fromEntries(properties),
      required: this.required,
      additionalProperties: false,
    };
  }

  private withoutForeign(row: ServerRow): ServerRow {
    const kept: Record<string, unknown> = {};
    for (const name in row) if (this.fields.has(name)) kept[name] = row[name];
    return kept;
  }
}
