/*
 * Plays the life of one client against the real main service, a test store and a server that
 * accepts everything. What the phone or the server wrote goes straight into the store, while the
 * trainer's actions pass through the stubbed bridge and the service's repositories into the same
 * store. Time stands still except when a method moves it on, so rows written in one step share a
 * moment. A life starts with begin and has to be closed with end, or its stopped clock and stubbed
 * bridge would outlast it.
 */
import { eventSender } from '@main/services/broadcast';
import { applyAdvancedQuery } from '@main/services/persistence/query/memory-query';
import { deletedRowsOf } from '@main/services/persistence/query/page-query';
import { isShown } from '@main/services/persistence/query/shown-rows';
import {
  MirrorReader,
  RECORDS_FETCHED_MARK,
} from '@main/services/persistence/reader/mirror-reader';
import type { MirrorRow, SdkStorageService } from '@main/services/persistence/sdk-storage';
import { openTestStore } from '@main/services/persistence/testing/open-test-store';
import { MainSdkService } from '@main/services/sdk/main-sdk-service';
import type { Mutation } from '@main/services/sdk/mutations';
import { offlineDependencies } from '@main/services/sdk/offline/dependencies';
import { QuorvandelSDK, type SdkConfig } from '@main/services/sdk/quorvandel-sdk';
import { BaseTableClient } from '@main/services/sdk/table-client';
import { writeTogether } from '@main/services/sdk/write-together';
import { startWaitingPlans } from '@main/services/sync/start-waiting-plans';
import { testId } from '@main/testing/test-id';
import type { EntityWrite } from '@shared/bridge/entity-access';
import { addDays, DAY_MS } from '@shared/days/civil-day';
import { todayInZone } from '@shared/days/client-day';
import { unknownDays } from '@shared/days/unknown-days';
import type { PageQuery } from '@shared/mirror/page-query';
import { tableOfEntity } from '@shared/sdk/entity-channels';
import type { TableName } from '@shared/sdk/schema/tables';
import type { TableRow } from '@shared/sdk/table-row';
import { vi } from 'vitest';
import { loadTexts } from '@/i18n';
import { useAuthStore } from '@/stores/auth-store';

export const [CLIENT, COMPANY, TRAINER] = [testId(1), testId(2), testId(3)];
export const ZONE = 'Europe/Berlin';

const ok = <T>(data: T) => ({ success: true, data });

/** Stops the clock. The mocked one of the tests would take half the time of a simulation. */
function stopClock(at: string) {
  let now = Date.parse(at);
  const stopped = new Proxy(Date, {
    // A call without arguments gives the stopped moment, and one with arguments gives the date
    // asked for. The target is passed on so that the result keeps the prototype of whatever was
    // constructed.
    construct: (RealDate, args, target) =>
      Reflect.construct(RealDate, args.length > 0 ? args : [now], target),
    // Everything but now, such as parse and UTC, still comes from the real Date.
    get: (RealDate, name) => (name === 'now' ? () => now : Reflect.get(RealDate, name)),
  });
  vi.stubGlobal('Date', stopped);
  return (ms: number) => {
    now += ms;
  };
}

/** Takes whatever it is sent, and hands out once what other applications have written. */
class WillingServer extends QuorvandelSDK {
  constructor(
    config: SdkConfig,
    private readonly written: MirrorRow[],
  ) {
    super(config);
  }

  /**
   * Keeps a real table client but replaces the two methods through which rows come and go.
   */
  override getTableClient(tableName: string): BaseTableClient {
    return Object.assign(new BaseTableClient({ ...this.config, tableName }), {
      // Taking the rows out hands them over once. They aren't sorted by table, so the next table
      // to sync gets them all; changeElsewhere therefore pulls its own table at once.
      sync: async () => ({ data: this.written.splice(0) }),
      // Confirms each mutation by its id and returns its payload as the stored row, so no write of
      // the trainer is refused.
      pushBatch: async (mutations: readonly Mutation[]) => ({
        successes: mutations.map(({ id }) => ({ id })),
        data: mutations.map(({ payload }) => payload),
      }),
    });
  }
}

/** One client on the machine of a trainer who is offline, and a page beside it. */
export class ClientLife {
  readonly reader: MirrorReader;
  /** What happened so far, a line a step. */
  readonly history: string[] = [];
  /** As the contracts say, whatever became of their rows. */
  readonly terms: { readonly id: string; start: string; end: string }[] = [];
  /** While the client is being prepared, the contract that waits for them. */
  prepared: string | null = null;
  readonly excused = new Set<string>();
  /**
   * The first generated row gets testId(1001), well clear of the three fixed ids above.
   */
  #lastId = 1000;
  #lastName = 0;

  private constructor(
    private readonly store: SdkStorageService,
    private readonly service: MainSdkService,
    private readonly writtenElsewhere: MirrorRow[],
    private readonly advance: (ms: number) => void,
  ) {
    this.reader = new MirrorReader(store);
  }

  /** On a Monday. */
  static async begin(): Promise<ClientLife> {
    await loadTexts('en');
    // This must come before the service is built: Date.now is handed over below as a plain
    // function, and taken any earlier it would be that of the real clock.
    const advance = stopClock('2026-03-02T10:00:00Z');
    const store = await openTestStore();
    const writtenElsewhere: MirrorRow[] = [];
    const service = new MainSdkService({
      ...offlineDependencies,
      now: Date.now,
      serverNow: Date.now,
      // Work that is put off is dropped and never runs, so nothing happens on its own between two
      // steps.
      after: () => () => undefined,
      isPackaged: () => false,
      language: () => 'en',
      store,
      health: { snapshot: () => ({}), assertIntent: () => undefined },
      broadcast: eventSender(() => undefined),
      // Every connection shares the one list, so a row that changeElsewhere adds later is seen by
      // a server made now.
      connect: (config) => new WillingServer(config, writtenElsewhere),
      refreshToken: async () => false,
    });
    service.setUserId(TRAINER);
    service.setCompanyId(COMPANY);
    await service.initialize({ userRoles: ['trainer'] });
    // The page keeps its own idea of who is signed in, which has to agree with the user and
    // company set on the service.
    useAuthStore.getState().setAuth({ userId: TRAINER, companyId: COMPANY, role: 'trainer' });
    const life = new ClientLife(store, service, writtenElsewhere, advance);
    // The page reaches the repositories through this stub, which needs the finished life and so
    // comes after it.
    vi.stubGlobal('api', { entity: (name: string) => life.#entity(tableOfEntity(name)) });
    vi.stubGlobal('desktopApi', {
      writeTogether: async (writes: readonly EntityWrite[]) =>
        ok(writeTogether(service, store, writes)),
    });
    // The row brings its own id, which replaces the generated one and ties the profile to CLIENT.
    life.add('profiles', { id: CLIENT, full_name: 'Mia', timezone: ZONE });
    return life;
  }

  end(): void {
    this.service.clear();
    this.store.close();
    // Gives back the real Date and removes both bridges, so the next life can stub them afresh.
    vi.unstubAllGlobals();
  }

  /**
   * The client's day, not that of UTC: at 23:30 UTC on 2 March it is already 3 March in Berlin.
   */
  get today(): string {
    return todayInZone(ZONE);
  }

  /**
   * Follows from the last mark and from today, so it changes when either moves.
   */
  get unknownDays(): readonly string[] {
    return unknownDays(this.reader.recordsFetchedAt(), this.today, ZONE);
  }

  day(offset: number): string {
    return addDays(this.today, offset);
  }

  rows<Table extends TableName>(table: Table): TableRow<Table>[] {
    return this.reader.rows(table, {});
  }

  /** As a pass over the server's tables does at its end. */
  markRecordsFetched(): void {
    this.store.setSyncCursor(RECORDS_FETCHED_MARK, new Date().toISOString());
  }

  endDay(): void {
    // The clock starts at 11:00 in Berlin, so 24 hours lead to exactly the next date, even when
    // the clocks change, provided the minutes let pass in between stay well short of midnight.
    this.advance(DAY_MS);
  }

  /** The trainer does one thing after the other. */
  letMinutesPass(minutes = 5): void {
    // Moves updated_at on between two actions, for without it the latest of two rows couldn't be
    // told by its stamp.
    this.advance(minutes * 60_000);
  }

  /** The client keeps a diary, and does nothing else that was asked for. */
  async letDaysPass(days: number): Promise<void> {
    for (let passed = 0; passed < days; passed++) {
      // The entry is written before the day ends and belongs to that day. After two days there are
      // two entries, and none yet for the new today.
      this.add('nutrition_entries', { user_id: CLIENT, entry_date: this.today, calories: 2000 });
      this.endDay();
      // Runs once the date has changed, so that a plan due to start on the new day can do so.
      await startWaitingPlans(this.service.getOfflineRepo('nutrition_plans'));
    }
  }

  note(line: string): void {
    this.history.push(`${this.today}: ${line}`);
  }

  /** One that nothing else has, so that whatever is shown twice is seen. */
  newName(kind: string): string {
    this.#lastName += 1;
    return `${kind} ${this.#lastName}`;
  }

  /** What the client's phone or the server wrote. */
  add(table: TableName, row: object): string {
    const now = new Date().toISOString();
    this.#lastId += 1;
    const stamps = { created_at: now, updated_at: now, deleted_at: null };
    // The row comes last in the spread, so a caller can set its own id, company or stamps.
    const added = { id: testId(this.#lastId), company_id: COMPANY, ...stamps, ...row };
    this.store.storeRows(table, [added]);
    return added.id;
  }

  change(table: TableName, id: string, columns: object): void {
    const row = this.store.getRowById(table, id);
    // Columns that aren't named keep their values, and updated_at is the present moment even if
    // the caller passes another.
    this.store.storeRows(table, [{ ...row, ...columns, updated_at: new Date().toISOString() }]);
  }

  /** What another application writes comes with a pull. */
  async changeElsewhere(table: TableName, id: string, columns: object): Promise<void> {
    const repo = this.service.getOfflineRepo(table);
    // Sends the trainer's pending changes first, so that none of them stands against the row that
    // the pull brings.
    await repo.flushPendingChanges();
    const stored = this.store.getRawRowById(table, id);
    this.writtenElsewhere.push({ ...stored, ...columns, updated_at: new Date().toISOString() });
    await repo.pullFromServer();
  }

  isUnderContract(day: string): boolean {
    // A client being prepared counts as under contract from tomorrow on, whatever the terms say,
    // but not today.
    const isAhead = this.prepared !== null && day > this.today;
    // Dates are compared as text, which works for year, month and day in this order. Both ends
    // belong to the term: one from 2 to 31 March covers the 31st.
    return isAhead || this.terms.some(({ start, end }) => start <= day && day <= end);
  }

  #entity(table: string) {
    const repo = this.service.getOfflineRepo(table);
    return {
      create: async (row: MirrorRow) => ok(await repo.create(row)),
      get: async (id: string) => ok(await repo.getById(id)),
      getPageAdvanced: async (query: PageQuery) => {
        const deleted = deletedRowsOf(query);
        // Which deleted rows may be seen depends on the query. They are sorted out before it is
        // applied, so that its paging counts shown rows alone.
        const rows = this.store.getRows(table, true).filter((row) => isShown(row, deleted));
        return ok(applyAdvancedQuery(rows, query, table));
      },
      update: async (id: string, columns: MirrorRow) => ok(await repo.update(id, columns)),
      delete: async (id: string) => ok(await repo.delete(id)),
    };
  }
}
