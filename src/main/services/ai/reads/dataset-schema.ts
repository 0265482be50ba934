/*
 * Describes the tables behind a domain for an assistant: the columns that the identity's roles may
 * view, and the links between tables. Where the registry has no schema for a table, its fields
 * stay empty and it is marked 'partial', which makes the whole answer 'partial'.
 */
import { DOMAIN_SOURCES } from '@shared/ai/domain-sources';
import { asRecord } from '@shared/core/guards';
import { PermissionChecker } from '@shared/sdk/permission-checker';
import { tableSchemaRegistry } from '../../persistence/schema/row-schemas';
import type { AiDeps } from '../ai-deps';
import { sanitizeAiData } from '../sanitize';

/**
 * One role must meet both conditions by itself. A role that sees the table but not the column
 * gains nothing from another that is only unrestricted on the column.
 */
const mayView = (roles: readonly string[], table: string, column: string) =>
  roles.some(
    (role) =>
      PermissionChecker.hasPermission(table, role, 'view') &&
      !PermissionChecker.isColumnRestricted(table, role, column),
  );

export const datasetSchema: AiDeps['datasetSchema'] = ({ identity }, domain, { records }) => {
  const sources = DOMAIN_SOURCES[domain];
  // Tables found in the records are added to the configured ones, so a domain without configured
  // sources is described too.
  const names = new Set([...sources, ...records].map(({ table }) => table));
  const tables = [...names].map((table) => {
    const schema = tableSchemaRegistry.get(table)?.toJsonSchema();
    const fields = Object.entries(asRecord(schema?.properties)).filter(([column]) =>
      mayView(identity.roles, table, column),
    );
    return {
      table,
      fields: sanitizeAiData(Object.fromEntries(fields)),
      relations: sources.find((source) => source.table === table)?.links ?? [],
      schema_status: schema ? 'declared' : 'partial',
    };
  });
  // `every` is true of an empty list, so without the length check a domain with no tables would
  // count as declared.
  const isDeclared = tables.length > 0 && tables.every((each) => each.schema_status === 'declared');
  return {
    tables,
    schema_status: isDeclared ? 'declared' : 'partial',
    upstream_rows_per_table: 50_000,
  };
};
