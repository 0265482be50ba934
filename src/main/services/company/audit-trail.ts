import type {
  AuditEntry,
  AuditPage,
  AuditQuery,
  AuditRow,
} from '@shared/bridge/members/audit-trail';
import { isOneOf, textOrNull } from '@shared/core/guards';
import { jsonRecord } from '@shared/core/json-column';
import { WITHHELD_VALUE } from '@shared/sdk/health-consent';
import { z } from 'zod';
import type { MirrorReader } from '../persistence/reader/mirror-reader';
import { clientOf, nameOf } from '../sdk/offline/change/row-defaults';

const TEXT = z.object({ text: z.string() });

/** Of an update only what changed is logged: these rows tell whom it concerns. */
const RECORDS = [
  'client_contracts',
  'client_goals',
  'client_notes',
  'client_trainer_assignments',
  'manager_trainer_assignments',
  'user_company_roles',
] as const;

/** Adds to a change whom and what it concerns: from the log, and from the record as it is now. */
function withSubject(reader: MirrorReader, row: AuditRow): AuditEntry {
  const read = (table: string, id: string) =>
    isOneOf(RECORDS, table) ? { ...reader.get(table, id) } : null;
  const table = row.table_name ?? '';
  const id = textOrNull(jsonRecord(row.primary_key).id) ?? '';
  if (table === 'profiles') return { ...row, personId: id, title: null };
  const record = { ...jsonRecord(row.row_old), ...jsonRecord(row.row_new), ...read(table, id) };
  const title = nameOf(record, read);
  return {
    ...row,
    // Of a supervision, whose trainer it is about.
    personId: clientOf(table, record, read) ?? textOrNull(record.trainer_id),
    title: title === WITHHELD_VALUE ? null : title,
  };
}

export function readAuditPage(
  reader: MirrorReader,
  company_id: string,
  { since, before, userId, table, offset = 0, limit = -1 }: AuditQuery,
): AuditPage {
  const where = {
    company_id,
    changed_at: { gte: since, lt: before },
    ...(userId && { changed_by: userId }),
    ...(table && { table_name: table }),
  };
  const ids = reader
    .aggregate({
      from: { audit_log: where },
      sql: 'SELECT id AS text FROM audit_log ORDER BY changed_at DESC, id LIMIT ? OFFSET ?',
      values: [limit, offset],
      row: TEXT,
    })
    .map(({ text }) => text);
  const rows = reader.byIds('audit_log', ids);

  // Hops through the index from one value to the next; DISTINCT would visit every row.
  const valuesOf = (column: 'changed_by' | 'table_name') =>
    reader
      .aggregate({
        from: { audit_log: { company_id } },
        sql: `WITH RECURSIVE hops(text) AS (
            SELECT ''
            UNION ALL
            SELECT (SELECT min(${column}) FROM audit_log WHERE ${column} > text)
            FROM hops WHERE text IS NOT NULL
          )
          SELECT text FROM hops WHERE text > ''`,
        row: TEXT,
      })
      .map(({ text }) => text);

  return {
    items: ids.flatMap((id) => {
      const row = rows.get(id);
      return row ? withSubject(reader, row) : [];
    }),
    total: reader.count('audit_log', { where }),
    userIds: valuesOf('changed_by'),
    tables: valuesOf('table_name'),
  };
}

/** Every logged change of a contract and of its goals, in no order. */
export function readContractChanges(
  reader: MirrorReader,
  company_id: string,
  contractId: string,
): AuditRow[] {
  const ids = reader
    .aggregate({
      from: {
        audit_log: { company_id, table_name: { in: ['client_contracts', 'client_goals'] } },
        client_goals: { contract_id: contractId },
      },
      // The key arrives as an object or as text, and the text need not be JSON.
      sql: `SELECT id AS text FROM audit_log
        WHERE iif(json_valid(primary_key), primary_key ->> 'id', NULL)
          IN (SELECT ? UNION ALL SELECT id FROM client_goals)`,
      values: [contractId],
      row: TEXT,
    })
    .map(({ text }) => text);
  return [...reader.byIds('audit_log', ids).values()];
}
