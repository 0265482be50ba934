import { tableColumns } from '@shared/sdk/generated/tables';
import { RowSchema } from './row-schema';

/** The row schema of every server table whose columns are known in full. */
export const tableSchemaRegistry: ReadonlyMap<string, RowSchema> = new Map(
  [...tableColumns].map(([table, columns]) => [table, new RowSchema(columns)]),
);
