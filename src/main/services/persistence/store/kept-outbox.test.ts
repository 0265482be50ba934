/*
 * Work that was not sent must survive a forced end of the session, return to its own author alone
 * and make room once it is too old. Tests fill the queues through `work` and wipe the mirror
 * through `forceEnd`, or put rows aside directly, and then read what was kept. The clock stands
 * still unless a test moves it, because the ids, the order and the age of kept rows all come from
 * it.
 */
import { DAY_MS } from '@shared/days/civil-day';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { MirrorRow } from '../sdk-storage';
import { eachTestStore } from '../testing/each-test-store';

const test = eachTestStore();

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2026-01-01T00:00:00Z'), toFake: ['Date'] });
});

afterEach(() => {
  vi.useRealTimers();
});

const changes = (...list: MirrorRow[]) => JSON.stringify(list);

/** The unsent work of one account: two queued changes, a parked one, a program not yet sent. */
function work(owner: string): void {
  test.store.setMirrorOwner(owner);
  // Only `client_notes` has something to send here: the list of `tasks` is empty and that of
  // `epics` can't be parsed, so neither row is kept.
  test.store.storeRows('_pending_changes', [
    { id: 'client_notes', changes: changes({ id: 'n1' }, { id: 'n2' }) },
    { id: 'tasks', changes: changes() },
    { id: 'epics', changes: 'no JSON' },
  ]);
  test.store.storeRows('_unsent_changes', [{ id: 'parked', table: 'tasks' }]);
  test.store.storeRows('_program_adoptions', [
    { id: 'sent', status: 'acknowledged' },
    { id: 'waiting', status: 'pending' },
  ]);
}

function forceEnd(owner: string): void {
  test.store.clearAll({ keepOutboxFor: owner });
  // The time is part of a kept row's id. Without this step a second end would fall on the same
  // millisecond and replace the first copies.
  vi.advanceTimersByTime(1000);
}

it('keeps what was not sent and counts every change of it', () => {
  work('anna');
  forceEnd('anna');
  // Three rows remain: `client_notes`, `parked` and `waiting`. As work they count 2 + 1 + 1 = 4,
  // since a queue row counts once per change.
  expect(test.store.countKeptOutboxRows('anna')).toBe(3);
  expect(test.store.countKeptWorkFor('anna')).toBe(4);
  expect(test.store.countKeptWorkFor('ben')).toBe(0);
});

it('returns kept work until its queues have stored it', () => {
  work('anna');
  forceEnd('anna');
  work('anna');
  forceEnd('anna');
  const { rows, discarded } = test.store.takeKeptOutbox('anna');
  expect(discarded).toBe(0);
  expect(rows).toHaveLength(6);
  expect(rows.map(({ keptAt }) => keptAt)).toEqual(rows.map(({ keptAt }) => keptAt).sort());

  const parked = rows.filter(({ source }) => source === '_unsent_changes');
  // Taking leaves readable rows in the table, so only the two copies of `parked` go and the other
  // four are returned again.
  test.store.releaseKeptRows(parked);
  expect(test.store.takeKeptOutbox('anna').rows).toEqual(
    rows.filter((row) => !parked.includes(row)),
  );
});

it("restores one account's work for nobody else, whoever uses the computer meanwhile", () => {
  work('anna');
  forceEnd('anna');
  for (const other of ['', 'ben'])
    expect(test.store.takeKeptOutbox(other)).toEqual({ rows: [], discarded: 0 });
  work('ben');
  forceEnd('ben');
  work('ben');
  // Without `keepOutboxFor`, the wipe also gives up what an earlier forced end had kept for this
  // account.
  test.store.clearAll();
  expect(test.store.countKeptOutboxRows('ben')).toBe(0);
  // Signed in over without a sign-out.
  work('clara');
  // A change of owner puts the queues of the previous one aside, just as a forced end does.
  test.store.bindOwner('ben');
  for (const author of ['anna', 'clara'])
    expect(test.store.takeKeptOutbox(author).rows).toHaveLength(3);
});

it('keeps words that a pull hands back, with the reason that they have already', () => {
  const { pageItems } = test.store;
  const keep = (reason: string) => pageItems.keepWords('anna', { Halb: reason });
  test.store.atomicWrite(() => keep('Deleted'));
  // The second keep comes with another reason, and the one stored first has to win.
  keep('');
  expect(Object.values(pageItems.read('anna'))).toEqual(['Deleted']);
});

it('gives up work whose author has not come back for half a year', () => {
  for (const owner of ['anna', 'clara']) {
    work(owner);
    test.store.pageItems.keepWords(owner, { Halb: '' });
    forceEnd(owner);
  }
  const wordsAfterColleague = () => {
    test.store.pageItems.endSession('ben', false);
    return Object.keys(test.store.pageItems.read('clara')).length;
  };
  // 180 days are below the limit of 183, so a colleague's visit deletes nothing yet; ten more days
  // pass it.
  vi.advanceTimersByTime(180 * DAY_MS);
  test.store.takeKeptOutbox('ben');
  expect(test.store.countKeptOutboxRows()).toBe(6);
  expect(wordsAfterColleague()).toBe(1);
  vi.advanceTimersByTime(10 * DAY_MS);
  expect(wordsAfterColleague()).toBe(0);
  // Age counts only against other owners: this call deletes clara's three rows and still returns
  // anna's, which are just as old.
  expect(test.store.takeKeptOutbox('anna').rows).toHaveLength(3);
  expect(test.store.countKeptOutboxRows()).toBe(3);
});

it('filters until the result is stable, because one dropped row can take others along', () => {
  test.store.filterKeptRowsFor('anna', () => null);
  test.store.keepRowsFor('anna', '_pending_changes', [{ id: 'child' }, { id: 'free', n: 1 }]);
  test.store.keepRowsFor('anna', '_program_adoptions', [{ id: 'program' }]);
  const seen: unknown[] = [];
  let programGone = false;
  // The program comes first and is dropped, so `child` goes in the same pass, while `free` changes
  // to `n: 2`. A second pass sees only `free`, gets the same text back and ends the loop.
  test.store.filterKeptRowsFor('anna', (source, row) => {
    seen.push(row.id);
    if (row.id === 'child') return programGone ? null : row;
    if (source === '_pending_changes') return { ...row, n: 2 };
    programGone = true;
    return null;
  });
  expect(seen[0]).toBe('program');
  expect(test.store.takeKeptOutbox('anna').rows.map(({ row }) => row)).toEqual([
    { id: 'free', n: 2 },
  ]);
});
