/*
 * Checks that editing one date sends both when the stored start has moved in the meantime.
 */
import { renderHook } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { withCache } from '@/test/with-cache';
import { toPhaseForm } from '../lib/phase-records';
import { useUpdatePhase } from './use-phase-writes';

afterEach(() => vi.unstubAllGlobals());

it('never mixes the dates of two versions, which could end a phase before it begins', async () => {
  const stored = { id: 'p', name: 'Base', start_date: '2026-03-02', end_date: '2026-03-29' };
  const before = toPhaseForm(stored);
  // The stored start is now 23 March. Writing only the edited end, 15 March, would leave a phase
  // that ends eight days before it begins.
  const get = async () => ({ success: true, data: { ...stored, start_date: '2026-03-23' } });
  const update = vi.fn(async () => ({ success: true, data: stored }));
  vi.stubGlobal('api', { entity: () => ({ get, update }) });
  const { result } = renderHook(useUpdatePhase, withCache());
  const isAsWanted = await result.current.updatePhase(
    'p',
    { ...before, endDate: '2026-03-15' },
    before,
  );
  expect(isAsWanted).toBe(false);
  const wanted = { start_date: '2026-03-02', end_date: '2026-03-15' };
  // The second argument stays empty: both dates travel together in the third, including the start
  // that was not edited.
  expect(update).toHaveBeenCalledWith('p', {}, wanted);
});
