/*
 * Generates a company with the demo's own fill functions and writes it straight into the local
 * mirror. Generated rows first gather in a waiting map; rows derived from them are worked out
 * there, and then the map is stored table by table and emptied. The constructor does this for the
 * first clients, and `grow` repeats the gathering and storing for the rest with a narrower choice
 * of rows. The store must be open beforehand, because the constructor binds its owner and writes
 * to it.
 */
import { sdkStorage } from '@main/services/persistence/sdk-storage';
import { slices } from '@shared/core/slices';
import { sensorKeys } from '@shared/metrics/catalogue';
import { Documents } from '../../demo/company/documents';
import * as care from '../../demo/data/care.data';
import * as chat from '../../demo/data/chat.data';
import {
  type Client,
  type DataContext,
  type People,
  rowAdder,
  SIZES,
} from '../../demo/data/demo-data';
import * as exercises from '../../demo/data/exercises.data';
import * as measurements from '../../demo/data/measurements.data';
import * as nutrition from '../../demo/data/nutrition.data';
import { addPeople } from '../../demo/data/people';
import * as plans from '../../demo/data/plans.data';
import { Seed } from '../../demo/data/seed';
import * as sessions from '../../demo/data/sessions.data';
import * as supplements from '../../demo/data/supplements.data';
import * as surveys from '../../demo/data/surveys.data';
import { DERIVED } from '../../demo/derived';
import { type RowSource, seedDerived } from '../../demo/tables/derived-rows';
import type { Row } from '../../demo/tables/stored-table';

type Fill = { readonly fill: (context: DataContext) => void };
/**
 * Decides row by row what reaches the mirror; a row it turns down is dropped before it is queued.
 */
type Keep = (table: string, row: Row) => boolean;

/** The mirror gets these as daily values, and only for a client who is looked at. */
const SENSED: ReadonlySet<unknown> = new Set(sensorKeys);
/**
 * The tables that the rollup figures read; `grow` leaves out whatever its fill functions add to
 * others.
 */
const COUNTED = [
  'workout_sessions',
  'workout_session_exercises',
  'chat_messages',
  'survey_completions',
];

/** Fills the mirror with the demo's large company, in which every client is as busy as its first two. */
export class BusyCompany {
  readonly seed = new Seed('bench', new Date());
  readonly people: People;
  /**
   * Names of the tables stored so far, from which the bench takes its parsing yardstick. It is
   * complete only after `#store` has run.
   */
  readonly tables = new Set<string>();
  readonly #later: readonly Client[];
  /**
   * Rows by table that have been generated but not stored yet.
   */
  readonly #waiting = new Map<string, Row[]>();

  /** Starts with the first clients and their whole history. */
  constructor(count: number) {
    const { seed } = this;
    const companyId = seed.id('company');
    const founders = { ...SIZES.large, clients: count };
    this.people = addPeople(seed, founders, companyId, this.#adder());
    // Builds the full list of people while discarding their rows, just to learn who comes after
    // the first `count`. This relies on the same seed naming the same clients in the same order
    // for both sizes. With 500 of 5,000, the last 4,500 are left for `grow`.
    const everybody = addPeople(seed, SIZES.large, companyId, () => {});
    this.#later = everybody.clients.slice(count);

    const { owner, clients } = this.people;
    sdkStorage.bindOwner(owner.id);
    this.#fill(clients, [exercises, care]);
    // The fill functions receive two clients at a time, so each pair stands at the head of its
    // list and gets the full activity reserved for the first two.
    for (const pair of slices(clients, 2)) {
      const history = [plans, sessions, nutrition, supplements, measurements, surveys, chat];
      this.#fill(
        pair,
        history,
        (table, row) => table !== 'metric_entries' || !SENSED.has(row.metric_key),
      );
    }
    // Looks up rows in the waiting map, not in the database, so the derived rows must be seeded
    // before `#store` empties it.
    const source: RowSource = {
      find: (table, fits) => (this.#waiting.get(table) ?? []).filter(fits),
      get: (table, key) => this.#waiting.get(table)?.find(({ id }) => id === key),
    };
    seedDerived(DERIVED, source, seed, this.#adder());
    this.#store();
    // In a real company, some client has always withdrawn a consent.
    const sharingDenied = ['body', 'activity', 'vitals'].map(
      (scope) => `${clients[0]?.id}/${scope}`,
    );
    // Denies three scopes for the first client, each written as the client's id, a slash and the
    // scope. The health panel below is opened for the second client instead.
    sdkStorage.storeRows('_legal_health_state', [{ id: owner.id, sharingDenied }]);
    this.#openHealthPanel(clients[1]?.id ?? '');
  }

  /** Adds the other clients, with a month of the rows that the rollups count. */
  grow(): void {
    addPeople(this.seed, SIZES.large, this.people.companyId, this.#adder());
    const since = this.seed.day(-30);
    // Compares text, which works for ISO dates: a timestamp on the cut-off day is longer than the
    // bare date and sorts after it, so that day is included.
    const keep: Keep = (table, row) => COUNTED.includes(table) && String(row.created_at) >= since;
    for (const pair of slices(this.#later, 2)) this.#fill(pair, [sessions, surveys, chat], keep);
    this.#store();
  }

  /** Once anybody's daily values are cached, all measurements are read through a view. */
  #openHealthPanel(clientId: string): void {
    // The same scope object serves as the account source and as the scope of the installed values,
    // and the source is set before the installation.
    const scope = { actorId: this.people.owner.id, companyId: this.people.companyId };
    const [from, to] = [this.seed.day(-1), this.seed.day(0)];
    sdkStorage.setAccountSource(() => scope);
    sdkStorage.installMetricDailyMirror(
      scope,
      clientId,
      {
        from,
        to,
        subject_timezone: 'UTC',
        as_of: new Date().toISOString(),
        withheld: [],
        days: {
          steps: [
            {
              day: from,
              value: 9000,
              lastValue: null,
              count: 1,
              sourceId: null,
              sourceType: 'device',
              sourceTypes: ['device'],
            },
          ],
        },
      },
      sdkStorage.getAnalyticsInputRevision(clientId) ?? '',
      sdkStorage.getAnalyticsScopeRevision(),
    );
  }

  /**
   * Returns an add function that queues rows instead of writing them. The array is put into the
   * map before the row is pushed, so a table's first row is not lost.
   */
  #adder(keep: Keep = () => true) {
    return rowAdder((table, row) => {
      if (!keep(table, row)) return;
      const rows = this.#waiting.get(table) ?? [];
      this.#waiting.set(table, rows);
      rows.push(row);
    }, this.seed.id('company'));
  }

  /**
   * Hands the fill functions a context whose client list is only the given slice, while the size
   * still describes the large company. Files they add are ignored.
   */
  #fill(clients: readonly Client[], parts: readonly Fill[], keep?: Keep): void {
    const context = {
      seed: this.seed,
      size: SIZES.large,
      people: { ...this.people, clients },
      add: this.#adder(keep),
      addFile: () => {},
      documents: new Documents(),
    };
    for (const { fill } of parts) fill(context);
  }

  /** A table at a time: many small commits would take minutes. */
  #store(): void {
    for (const [table, rows] of this.#waiting) {
      sdkStorage.storeRows(table, rows);
      this.tables.add(table);
    }
    // Without this, `grow` would store the first clients' history a second time.
    this.#waiting.clear();
    // Moves the write-ahead log into the database file and empties it, so the measured reads do
    // not have to search a long log.
    sdkStorage.connection?.pragma('wal_checkpoint(TRUNCATE)');
  }
}
