/** The roster of 5,000 clients: a typed letter, and the load that follows a write to the mirror. */
import { setImmediate as nextTurn } from 'node:timers/promises';
import { ClientRosterService } from '@main/services/clients/client-roster-service';
import { installHealthProtection } from '@main/services/persistence/health/install';
import { StateBook } from '@main/services/persistence/health/state-book';
import { sdkStorage } from '@main/services/persistence/sdk-storage';
import type { Figure } from './measuring/figure';
import { onStandInDesktop } from './measuring/on-stand-in-desktop';
import { uuid } from './measuring/sample-values';
import { longestStall, median, milliseconds } from './measuring/times';

const CLIENTS = 5_000;
const TRAINERS = 12;
const SYLLABLES = ['ber', 'Ö', 'mann', 'li', 'sch', 'an', 'ka', 'ro', 'zel', 'dt', 'mi'];

const [companyId, userId] = [uuid(9, 0), uuid(8, 0)];

/**
 * Reads `n` as a number in base 11, lowest digit first, with a syllable for each digit: 22 has the
 * digits 0, 2, 0 and becomes "bermannber". After 1,331 numbers the names repeat, so several
 * clients share one.
 */
const nameOf = (n: number) =>
  [1, 11, 121].map((step) => SYLLABLES[Math.floor(n / step) % SYLLABLES.length]).join('');

/**
 * `kind` keeps the ids of the tables apart, and `n` links them: assignment 7 belongs to contract
 * 7, which belongs to client 7.
 */
function store(table: string, kind: number, columns: (n: number) => object): void {
  const row = (_: unknown, n: number) => ({
    id: uuid(kind, n),
    company_id: companyId,
    ...columns(n),
  });
  sdkStorage.storeRows(table, Array.from({ length: CLIENTS }, row));
}

/** The median of the measured times as a share of its budget. */
async function budgeted(name: string, budget: number, measure: (round: number) => Promise<number>) {
  const times: number[] = [];
  for (let round = 0; round < 15; round++) {
    times.push(await measure(round));
    // Gives queued callbacks a turn between two rounds, outside the measured time.
    await nextTurn();
  }
  const time = median(times);
  // A median of 75 ms against a budget of 100 ms gives 0.75; a ratio above 1 is over the limit.
  return { name, ratio: time / budget, limit: 1, note: `${time.toFixed(1)} ms of ${budget} ms` };
}

export const run = (): Promise<readonly Figure[]> =>
  onStandInDesktop(async () => {
    await sdkStorage.initialize();
    sdkStorage.bindOwner(userId);
    store('profiles', 1, (n) => ({
      first_name: nameOf(n * 7),
      last_name: nameOf(n),
      email: `${n}@mail.example`,
    }));
    store('client_contracts', 2, (n) => ({ client_id: uuid(1, n), status: 'active' }));
    // The signed-in user is `uuid(8, 0)`, the first of the 12 trainers, and so has clients 0, 12,
    // 24 and so on, 417 of the 5,000.
    store('client_trainer_assignments', 3, (n) => ({
      client_contract_id: uuid(2, n),
      trainer_id: uuid(8, n % TRAINERS),
    }));
    store('client_group_memberships', 4, (n) => ({
      client_id: uuid(1, n),
      group_id: uuid(5, n % 4),
    }));
    // In a company of this size somebody has always withdrawn a consent.
    installHealthProtection();
    const book = new StateBook(sdkStorage);
    // The state is read and spread first, so that only the denied media change and the rest of it
    // is kept.
    book.save(userId, { ...book.read(userId), deniedMedia: [uuid(7, 0)] });
    const identity = () => ({ userId, companyId, roles: ['trainer'] });
    const roster = new ClientRosterService(sdkStorage, identity, Date.now);
    const read = (search = '') => roster.getRoster({ search, limit: 50 });
    const load = () => {
      // Without this, later rounds would measure the cache instead of a load. The typed letters
      // call `read` directly and leave the cache as it is.
      roster.clearCache();
      return read();
    };
    const loadDuringSync = () => {
      // The same id each time, so the writes keep touching one task instead of adding ever more
      // rows.
      const write = () =>
        sdkStorage.storeRows('tasks', [{ id: uuid(6, 0), title: `${Date.now()}` }]);
      const sync = setInterval(write, 5);
      // Stops the writes even when the load fails; otherwise they would go on into the next figure
      // and past the closing of the store.
      return load().finally(() => clearInterval(sync));
    };
    // The last figure types "b", "be" and so on up to "bermann" in seven rounds, then starts
    // again. These prefixes match generated last names, so the search has rows to return.
    const figures = [
      await budgeted('loading the roster of 5,000 clients', 100, () => milliseconds(load)),
      await budgeted('longest stall during that load', 50, () => longestStall(load)),
      await budgeted('and while a sync keeps writing', 50, () => longestStall(loadDuringSync)),
      await budgeted('a letter typed into that roster', 16, (round) =>
        milliseconds(() => read('bermann'.slice(0, 1 + (round % 7)))),
      ),
    ];
    sdkStorage.close();
    return figures;
  });
