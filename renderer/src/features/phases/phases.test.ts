/*
 * Pins down three behaviours of phases: how weeks are counted, which options a phase picker
 * offers, and what a binding shows while a pick is being stored. The first two are checked as pure
 * functions over tables of cases, the last by rendering the hook with a fixed or changing stored
 * value.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { usePhaseBinding } from './hooks/use-phase-binding';
import { buildPhaseOptions, UNPHASED } from './lib/phase-options';
import { phaseProgressWeeks } from './lib/phase-records';

// Both end days count. 1 to 15 September is 15 days, which makes 3 weeks, and 1 to 14 makes
// exactly 2. The 7th is day 7, still week 1, and the 8th opens week 2. A day before the start
// gives 0, a day after the end stays at the total, and an open end has no total.
it.each([
  ['2026-08-31', '2026-09-15', 0, 3],
  ['2026-09-07', '2026-09-14', 1, 2],
  ['2026-09-08', null, 2, null],
  ['2027-01-01', '2026-09-15', 3, 3],
])('on %s, a phase from 1 September to %s is in week %s of %s', (today, endDate, elapsed, total) =>
  expect(phaseProgressWeeks({ startDate: '2026-09-01', endDate }, today)).toEqual({
    elapsed,
    total,
  }),
);

// `includePast` is false here, yet the ended phase appears when it is the bound one. An id found
// in no list gets the unknown label, and a running one isn't repeated.
it.each([
  ['now', ['active']],
  ['over', ['active', 'past']],
  ['unsynced', ['active', 'unknown']],
])('always offers the bound phase "%s", once', (value, expected) => {
  const phase = (id: string) => ({ id, name: id, intent: 'other' as const });
  const [active, past] = [[phase('now')], [phase('over')]];
  const labels = {
    unphased: UNPHASED,
    unknown: 'unknown',
    // Constant labels make the result show which group an option came from.
    active: () => 'active',
    upcoming: () => 'upcoming',
    past: () => 'past',
  };
  const options = buildPhaseOptions({
    active,
    upcoming: [],
    past,
    all: [...active, ...past],
    value,
    includePast: false,
    labels,
  });
  expect(options.map(({ label }) => label)).toEqual([UNPHASED, ...expected]);
});

it("shows a pick until it is stored, refused or overtaken by somebody else's", async () => {
  const onSave = async (id: string | null) => {
    if (id === 'refused') throw new Error('No');
  };
  const { result, rerender } = renderHook((stored) => usePhaseBinding(stored, onSave), {
    initialProps: 'old',
  });
  await act(() => result.current.pick('refused'));
  expect(result.current.shown).toBe('old');
  // Null is a pick of its own (no phase) and must not be mistaken for "nothing picked", which
  // would show 'old' again.
  await act(() => result.current.pick(null));
  expect(result.current.shown).toBeNull();
  rerender('theirs');
  expect(result.current.shown).toBe('theirs');
});

it('drops a pick that was rolled back before the page saw it stored', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  // The save resolves but the stored value stays 'old', so the pick is held until a timer gives it
  // up. Fake timers make that wait immediate.
  const { result } = renderHook(() => usePhaseBinding('old', async () => {}));
  await act(() => result.current.pick('new'));
  expect(result.current.shown).toBe('new');
  act(() => void vi.runAllTimers());
  expect(result.current.shown).toBe('old');
});
