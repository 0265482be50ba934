/*
 * Serves the pulls by which a client keeps its copy of a table up to date. `page` checks the
 * table, the role and the parameters, reads the rows after the cursor that the caller may see, and
 * adds older rows that were handed over to them meanwhile. `present` then shapes the rows for the
 * reader, and the reply carries the cursor for the next pull. `metadata` tells when each table
 * last had something new.
 */
import { mostPermissiveRole, PermissionChecker } from '@shared/sdk/permission-checker';
import { isServerTable, serverTables, type TableName } from '@shared/sdk/schema/tables';
import { asSeenBy } from '../chat/archiving';
import { instantOf, later } from '../clock';
import { badRequest, forbidden, notFound } from '../http/refusal';
import { json, type Reply } from '../http/reply';
import type { Call } from '../http/routes';
import type { Caller } from '../people/caller';
import { type Database, isLive } from '../tables/database';
import type { RowAccess } from '../tables/row-access';
import type { Row } from '../tables/stored-table';
import { readCursor, takePage, writeCursor } from './cursor';
import { hasFeed, withEmbeddedRows } from './embedded-rows';
import type { Handovers } from './handovers';
import { isSensorOption, type SensorOption, sensorPolicy } from './sensor-options';

const DEFAULT_LIMIT = 1000;
const PARAMETERS: ReadonlySet<string> = new Set(['cursor', 'limit', 'include_deleted']);

export interface PullSettings {
  /** Rows younger than this are held back from pulls. */
  watermarkMs: number;
  /** Most rows of a page, whatever the client asks for. */
  largestPage: number;
  /** Sensor options that this server doesn't know. */
  readonly unknownOptions: Set<SensorOption>;
}

export class Pulls {
  readonly settings: PullSettings = {
    watermarkMs: 0,
    largestPage: 1000,
    unknownOptions: new Set(),
  };

  constructor(
    private readonly database: Database,
    private readonly access: RowAccess,
    private readonly handovers: Handovers,
  ) {}

  metadata(caller: Caller): Reply {
    const tables = serverTables.map((name) => ({
      name,
      last_modified:
        later(this.database.latest(name) ?? '', this.handovers.latest(caller, name) ?? '') || null,
    }));
    return json({ tables });
  }

  page({ request: { query }, caller }: Call, table: string): Reply {
    const { watermarkMs, largestPage, unknownOptions } = this.settings;
    // A table that travels only inside its parents gets the same answer as an unknown one.
    if (!isServerTable(table) || !hasFeed(table)) throw notFound(`Table ${table}`);
    const role = mostPermissiveRole(caller.roles);
    if (!PermissionChecker.hasPermission(table, role, 'view')) {
      throw forbidden(`${role} may not read ${table}`);
    }
    assertParameters(table, query);
    const { clock } = this.database;
    const now = clock.now();
    const { keeps, echo } = sensorPolicy(query, unknownOptions, now);
    const cursor = readCursor(query.get('cursor'));
    const from = { ...cursor, instant: clock.past(cursor.instant) };
    const mayRead = this.access.reader(caller, table);
    const withDeleted = query.get('include_deleted') === 'true';
    const shown = (row: Row) => (withDeleted || isLive(row)) && mayRead(row) && keeps(row);
    // Rows are filtered before they are counted, so the limit applies to rows the caller gets. A
    // request for 5000 with `largestPage` at 1000 is cut to 1000. A watermark of 0 holds nothing
    // back.
    const page = takePage(filtered(this.database.table(table).after(from.instant), shown), from, {
      limit: Math.min(readLimit(query.get('limit')), largestPage),
      until: watermarkMs > 0 ? instantOf(now - watermarkMs) : null,
      now: instantOf(now),
    });
    clock.handedOut(page.end.instant);
    // Uses the same span as the page, so a handover falls due between these two cursors and not
    // again after the new one. The call also registers the caller as a reader, without which later
    // handovers would go unnoticed.
    const history = this.handovers
      .rowsDue(caller, table, from.instant, page.end.instant)
      .filter(shown);
    // Handed-over rows come on top of the limit and are counted too: from 2000, a page of 1000
    // with 3 such rows ends at 3003.
    const end = writeCursor({ ...page.end, count: page.end.count + history.length });
    return json({
      data: this.present(table, caller, [...history, ...page.rows]),
      cursor: end,
      next_cursor: end,
      has_more: page.hasMore,
      ...echo,
    });
  }

  /** Rows as the caller sees them. */
  present(table: TableName, { userId, roles }: Caller, rows: readonly Row[]): readonly Row[] {
    const role = mostPermissiveRole(roles);
    const own = table === 'chat_conversations' ? rows.map((row) => asSeenBy(userId, row)) : rows;
    // Children are embedded before the columns are filtered, so the filter receives the complete
    // rows.
    const whole = withEmbeddedRows(this.database, table, own);
    return PermissionChecker.filterRestrictedColumnsArray(table, role, whole);
  }
}

/**
 * Works lazily: once `takePage` stops, no further rows are tested.
 */
function* filtered(rows: Iterable<Row>, keeps: (row: Row) => boolean): Generator<Row> {
  for (const row of rows) if (keeps(row)) yield row;
}

/** A misspelt parameter would otherwise pass as one that was left out. */
function assertParameters(table: TableName, query: URLSearchParams): void {
  const strange = [...query.keys()].find(
    (name) => !PARAMETERS.has(name) && !(table === 'metric_entries' && isSensorOption(name)),
  );
  if (strange !== undefined) throw badRequest(`${table} takes no parameter "${strange}"`);
  if ((query.get('include_deleted') ?? 'true') !== 'true') {
    throw badRequest('"include_deleted" is "true" or left out', { field: 'include_deleted' });
  }
}

function readLimit(text: string | null): number {
  if (text === null) return DEFAULT_LIMIT;
  // An empty text becomes 0 and is refused, as is 2.5; "1e3" passes as 1000.
  const limit = Number(text);
  if (!Number.isInteger(limit) || limit < 1)
    throw badRequest('Malformed limit', { field: 'limit' });
  return limit;
}
