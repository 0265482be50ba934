/*
 * Plays random runs of renewing, closing and waiting against one client's contracts, held in
 * memory, and demands that no step changes which of them covered the days already past. Closing
 * writes what the change functions decide, and the check reads the rows back as contract terms.
 * Coverage is taken before and after a step, both times up to the day on which the step began.
 */
import fc from 'fast-check';
import { it } from 'vitest';
import { addDays, eachDay } from '../days/civil-day';
import { coversDay } from '../days/day-term';
import { contractChanges, contractToReopen, isClosed, withRenewals } from './contract-changes';
import { type ContractFields, contractStates, contractTerms } from './contract-life';

const FIRST = '2026-06-01';

/** What trainers and the passing of time do to one client's contracts. */
class Contracts {
  all: readonly ContractFields[] = [];
  today = FIRST;
  #minutes = 0;

  /** Two minutes later: renewing stores an end and a beginning in the same moment. */
  #now(): string {
    // Waiting doesn't reset the counter. Two minutes exceed the 60,000 ms within which an end and
    // a renewal count as one act, so closing right after renewing reads as a closing of its own.
    this.#minutes += 2;
    return `${this.today}T12:${String(this.#minutes % 60).padStart(2, '0')}:00Z`;
  }

  #store(id: string, columns: Partial<ContractFields>): void {
    this.all = this.all.map((row) => (row.id === id ? { ...row, ...columns } : row));
  }

  add(start_date: string, days: number, columns: Partial<ContractFields> = {}): void {
    // No row is ever removed, so the length gives an unused id: c0, then c1.
    const [id, end_date] = [`c${this.all.length}`, addDays(start_date, days)];
    this.all = [...this.all, { id, status: 'active', start_date, end_date, ...columns }];
  }

  renew({ id }: ContractFields, start: string, days: number): void {
    // One stamp for both rows: a difference of 0 ms marks the old contract as archived by its
    // renewal, so it may bind until the day before the new start.
    const now = this.#now();
    this.#store(id, { status: 'archived', ended_at: now });
    this.add(start, days, { renewed_from_id: id, renewed_at: now });
  }

  /** With the renewals that would follow, the latest first. */
  close(contract: ContractFields): void {
    const states = contractStates(this.all, this.today);
    const listed = this.all.map((row) => ({ ...row, state: states.get(row.id) }));
    const chosen = listed.filter(({ id }) => id === contract.id);
    for (const { id } of [...withRenewals(chosen, listed)].reverse()) {
      // Read again, since an earlier round may have reopened this row.
      const stored = this.all.find((row) => row.id === id) ?? contract;
      const edit = { status: 'terminated' } as const;
      const reopened = contractToReopen(stored, edit, this.today, this.all);
      this.#store(id, contractChanges(stored, edit, this.#now(), this.today, this.all));
      if (reopened) this.#store(reopened.id, { status: 'active', ended_at: null });
    }
  }

  /** Which of the contracts covered each day before `until`, as one learns on `today`. */
  past(until: string, today = until): string {
    // The second date decides what is known, the first only where the days stop. A day without a
    // contract leaves an empty entry.
    const terms = contractTerms(this.all, today);
    return eachDay(addDays(FIRST, -10), addDays(until, -1))
      .map((day) => [...terms].flatMap(([id, term]) => (coversDay(term, day) ? [id] : [])).join())
      .join(' ');
  }
}

const step = fc.record({
  does: fc.constantFrom('renew', 'close', 'wait'),
  which: fc.nat(3),
  ahead: fc.integer({ min: 1, max: 20 }),
  days: fc.integer({ min: 1, max: 40 }),
});

it('neither renewing and closing contracts nor waiting changes which of them a past day had', () => {
  fc.assert(
    fc.property(fc.array(step, { maxLength: 7 }), (steps) => {
      const client = new Contracts();
      client.add(addDays(FIRST, -10), 40);
      for (const { does, which, ahead, days } of steps) {
        const { today, all } = client;
        const before = client.past(today);
        // The remainder keeps the pick in range: with two contracts, 3 gives c1.
        const contract = all[which % all.length];
        const state = contract && contractStates(all, today).get(contract.id);
        const start = addDays(today, ahead);
        if (does === 'wait') client.today = start;
        else if (!contract || isClosed({ state })) continue;
        else if (does === 'close') client.close(contract);
        else if (
          contract.status !== 'archived' &&
          start > (contract.start_date ?? '') &&
          all.every(({ renewed_from_id }) => renewed_from_id !== contract.id)
        )
          client.renew(contract, start, days);
        // After a wait from 2026-06-01 to 2026-06-05 this still compares the days up to
        // 2026-05-31, now as seen on the later date.
        if (client.past(today, client.today) !== before)
          throw new Error(`${does} rewrites ${before} as ${client.past(today, client.today)}`);
      }
    }),
    { numRuns: 2000 },
  );
});
