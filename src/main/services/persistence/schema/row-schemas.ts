import { type ServerTable, tableColumns } from '@shared/sdk/schema/tables';
import { RowSchema } from './row-schema';

/** The row schema of every server table whose columns are known in full. */
export const tableSchemaRegistry: ReadonlyMap<string, RowSchema> = new Map(
  [...tableColumns].map(([table, columns]) => [table, new RowSchema(columns)]),
);

function schemaOf(table: ServerTable): RowSchema {
  const schema = tableSchemaRegistry.get(table);
  if (!schema) throw new Error(`The columns of ${table} are not known`);
  return schema;
}

/** Measurements also arrive outside the mirror, where a row that doesn't fit is refused. */
export const MetricEntriesRowSchema = schemaOf('metric_entries');
