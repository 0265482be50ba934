import { type AiDomain, DOMAIN_SOURCES } from '@shared/ai/domain-sources';
import type { AiClientContext, AiIdentity } from '@shared/ai/records';
import { isText, type UnknownRecord } from '@shared/core/guards';
import {
  type ClientDay,
  type Instant,
  resolveClientZone,
  todayInZone,
} from '@shared/days/client-day';
import type { TableName } from '@shared/sdk/schema/tables';
import type { Language } from '@shared/text/language';
import type { Where } from '../../persistence/reader/query';
import { sharesBody } from './body-access';

export interface AiRecord {
  readonly table: string;
  readonly row: UnknownRecord;
}

export interface FreshTable {
  readonly rows: readonly UnknownRecord[];
  /** A read that doesn't reach the table's end fails. */
  readonly complete: true;
}

export interface AiDataset {
  readonly records: readonly AiRecord[];
  readonly status: 'complete' | 'partial';
  /** For the assistant. */
  readonly notes?: readonly string[];
}

export interface ReadDeps {
  identity(): AiIdentity;
  /** That of the screens. */
  language(): Language;
  /** All rows that meet the condition. */
  readTable(table: string, includeDeleted?: boolean, where?: Where<TableName>): Promise<FreshTable>;
  /** Returns the client's profile. */
  verifyClient(ctx: AiClientContext): Promise<UnknownRecord>;
  specialDomain(domain: AiDomain, reads: AiReadSession): Promise<AiDataset>;
}

export const asRecords = (table: string, rows: readonly UnknownRecord[]): AiRecord[] =>
  rows.map((row) => ({ table, row }));

export const rowsOf = ({ records }: Pick<AiDataset, 'records'>, table: string): UnknownRecord[] =>
  records.filter((record) => record.table === table).map(({ row }) => row);

const contractOf = ({ table, row }: AiRecord): unknown =>
  table === 'client_contracts' ? row.id : (row.client_contract_id ?? row.contract_id);

/** False for a row that names another company or another contract. */
export function isInScope(record: AiRecord, ctx: AiClientContext): boolean {
  const { company_id } = record.row;
  const contract = contractOf(record);
  return (
    (!company_id || company_id === ctx.identity.companyId) &&
    (!contract || contract === ctx.contractId)
  );
}

/** Habits, for one, go on after a renewal: without this, an assistant would say that there are none. */
export const OTHER_CONTRACTS =
  'Der Klient hat hier noch Einträge unter anderen Verträgen, etwa einem früheren, die weiter gelten können. Sie gehören nicht zu dieser Freigabe und fehlen.';

const parentIds = (parent: string, records: readonly AiRecord[]) =>
  parent === 'definitions'
    ? rowsOf({ records }, 'custom_field_values').map((row) => row.field_definition_id)
    : rowsOf({ records }, parent).map((row) => row.id);

/** Failures are kept too, so that one request sees one state of each source. */
export function once<Key, Value>(cache: Map<Key, Value>, key: Key, read: () => Value): Value {
  const value = cache.get(key) ?? read();
  cache.set(key, value);
  return value;
}

/** What one request reads. Each table and domain is read once. */
export class AiReadSession {
  readonly #tables = new Map<string, Promise<FreshTable>>();
  readonly #datasets = new Map<AiDomain, Promise<AiDataset>>();
  #profile: Promise<UnknownRecord> | undefined;

  constructor(
    readonly deps: ReadDeps,
    readonly context: AiClientContext,
  ) {}

  /** All rows that the trainer may see, of every client. Narrow them before handing them out. */
  table(name: string, includeDeleted = false): Promise<FreshTable> {
    return once(this.#tables, `${name} ${includeDeleted}`, () =>
      this.deps.readTable(name, includeDeleted),
    );
  }

  dataset(domain: AiDomain): Promise<AiDataset> {
    return once(this.#datasets, domain, () =>
      DOMAIN_SOURCES[domain].length > 0
        ? this.#gather(domain)
        : this.deps.specialDomain(domain, this),
    );
  }

  /** The client's own time zone, if the profile has one. */
  async timeZone(): Promise<string | undefined> {
    this.#profile ??= this.deps.verifyClient(this.context);
    const { timezone } = await this.#profile;
    return typeof timezone === 'string' && timezone ? timezone : undefined;
  }

  /** Where the client lives it may be another day than here. */
  async clientDay(at: Instant = Date.now()): Promise<ClientDay> {
    const { timezone: timeZone } = resolveClientZone(await this.timeZone());
    return { today: todayInZone(timeZone, at), timeZone };
  }

  async #gather(domain: AiDomain): Promise<AiDataset> {
    const { clientId } = this.context;
    const { rows: all } = await this.table('client_contracts');
    const contracts = all.filter((row) => row.client_id === clientId);
    const own = { client: [clientId], contract: contracts.map(({ id }) => id) };
    let records: AiRecord[] = [];
    let hasOthers = false;
    for (const { table, links } of DOMAIN_SOURCES[domain]) {
      const anyOf = links.map((link) => {
        const ids = link.kind === 'parent' ? parentIds(link.parent, records) : own[link.kind];
        return { [link.column]: { in: ids.map(String) } };
      });
      const where = anyOf.length > 1 ? { anyOf } : anyOf[0];
      const { rows } = await this.deps.readTable(table, false, where);
      const found = asRecords(table, rows).filter((record) => isInScope(record, this.context));
      hasOthers ||= found.length < rows.length;
      records = [...records, ...found];
    }
    const notes = [
      hasOthers && OTHER_CONTRACTS,
      domain === 'profile' &&
        !sharesBody(this.context) &&
        'Größe und Gewicht sind nicht freigegeben.',
      domain === 'metrics' && 'Was Geräte messen, steht in qv_read_metric_series.',
    ];
    return { records, status: 'complete', notes: notes.filter(isText) };
  }
}
