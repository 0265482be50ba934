import type {
  AuditEntry,
  AuditPage,
  AuditQuery,
  AuditRow,
} from '@shared/bridge/members/audit-trail';
import { textOrNull, type UnknownRecord } from '@shared/core/guards';
import { jsonRecord } from '@shared/core/json-column';
import { WITHHELD_VALUE } from '@shared/sdk/health-consent';
import { z } from 'zod';
import type { MirrorReader } from '../persistence/reader/mirror-reader';

const TEXT = z.object({ text: z.string() });

/** Their updates, of which only the changes are logged, don't tell whom they concern. */
const RECORDS = [
  'client_contracts',
  'client_goals',
  'client_notes',
  'client_trainer_assignments',
  'manager_trainer_assignments',
  'user_company_roles',
] as const;

const contractIdOf = ({ client_contract_id, contract_id }: UnknownRecord) =>
  textOrNull(client_contract_id ?? contract_id) ?? '';

/** Adds to each change whom and what it concerns: from the log, and from the record as it is now. */
function withSubjects(reader: MirrorReader, rows: readonly AuditRow[]): AuditEntry[] {
  const idOf = ({ primary_key }: AuditRow) => textOrNull(jsonRecord(primary_key).id) ?? '';
  const stored = new Map<string, object>(
    RECORDS.flatMap((table) => [
      ...reader.byIds(table, rows.filter(({ table_name }) => table_name === table).map(idOf)),
    ]),
  );
  const records = rows.map((row): UnknownRecord => {
    const logged = { ...jsonRecord(row.row_old), ...jsonRecord(row.row_new) };
    return { ...logged, ...stored.get(idOf(row)) };
  });
  const contracts = reader.byIds('client_contracts', records.map(contractIdOf));
  return rows.map((row, index) => {
    const record = records[index] ?? {};
    const { client_id, user_id, manager_id, trainer_id } = record;
    const client = contracts.get(contractIdOf(record))?.client_id ?? client_id ?? user_id;
    const person =
      row.table_name === 'profiles' ? idOf(row) : (client ?? (manager_id && trainer_id));
    const title = textOrNull(record.title ?? record.name);
    return {
      ...row,
      personId: textOrNull(person),
      title: title === WITHHELD_VALUE ? null : title,
    };
  });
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
    items: withSubjects(
      reader,
      ids.flatMap((id) => rows.get(id) ?? []),
    ),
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
