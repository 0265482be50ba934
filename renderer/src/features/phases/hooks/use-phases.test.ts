/*
 * Checks the order of phases and the merging of outcomes against stubbed entity calls. Phases with
 * the same start must come out in the order of their ids, and an update from the form must keep
 * stored outcomes that the form cannot hold.
 */
import { act, renderHook, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { emptyPhaseForm } from '../lib/phase-records';
import { useUpdatePhase } from './use-phase-writes';
import { usePhasesForUser } from './use-phases';

signedIn();

it('has one order, whichever of two phases that begin together this computer knew first', async () => {
  // Equal start dates make the first comparison a tie, so the id decides: Base before Cut in both
  // passes.
  const phases = ['Cut', 'Base'].map((id) => ({ id, name: id, start_date: '2026-03-02' }));
  stubBridge();
  for (const items of [phases, phases.toReversed()]) {
    const getPageAdvanced = async () => ok({ items, total: items.length });
    vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
    const { result } = renderHook(() => usePhasesForUser('kim'), withCache());
    await waitFor(() => expect(result.current.phases.map(({ id }) => id)).toEqual(['Base', 'Cut']));
  }
});

it('keeps the outcomes that its form does not show', async () => {
  // `squat` holds text, so the form drops it and the write has to take it from the stored row.
  const target_outcomes = { weight: 80, squat: 'Deep' };
  const update = vi.fn(async () => ok({}));
  const get = async () => ok({ id: 'cut', start_date: '2026-03-02', target_outcomes });
  vi.stubGlobal('api', { entity: () => ({ get, update }) });
  const { result } = renderHook(useUpdatePhase, withCache());
  const form = (value: number) => ({
    ...emptyPhaseForm('2026-03-02'),
    targetOutcomes: [{ key: 'weight', value }],
  });
  await act(() => result.current.updatePhase('cut', form(78), form(80)));
  // The outcomes are one column and are sent whole: without the merge, `squat` would be lost when
  // weight goes from 80 to 78.
  expect(update).toHaveBeenCalledWith('cut', { target_outcomes: { weight: 78, squat: 'Deep' } });
});
