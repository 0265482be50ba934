/*
 * Checks that a change which writes several rows is complete before the editors of a window count
 * as saved. Each case starts its change against a stubbed bridge, and `saveAllWindowEditors` must
 * then resolve to true with all three writes already made.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { usePhaseBoundPlans } from '@/features/clients/hooks/use-phase-rollover';
import { persistKBReorder } from '@/features/knowledge-base/lib/kb-order';
import { useClientMetricFocus } from '@/features/metrics/hooks/use-client-metric-focus';
import { saveAllWindowEditors } from '@/lib/editors/save-editors';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';

signedIn();

type Write = (...args: readonly unknown[]) => Promise<unknown>;

const FOCUS = new Map([
  ['weight', 1],
  ['sleep', 2],
] as const);
const PLANS = ['a', 'b', 'c'].map((id) => ({ id, kind: 'workout_plan', phaseId: 'next' }) as const);
const LESSONS = ['a', 'b', 'c'].map((id, sort_order) => ({ id, sort_order }));

// Each case is a hook body that returns the change to run. Only the lessons are handed `write`;
// the other two reach it through the stubs.
it.each<[string, (write: Write) => () => Promise<unknown>]>([
  [
    'an exchange of focus metrics',
    () => {
      const { setFocus } = useClientMetricFocus('contract', FOCUS);
      return () => setFocus('sleep', 1);
    },
  ],
  [
    'a move of plans into the next phase',
    () => {
      const { rebindPlans } = usePhaseBoundPlans('kim');
      return () => rebindPlans(PLANS);
    },
  ],
  ['a new order of lessons', (write) => () => persistKBReorder(LESSONS, 2, 0, write)],
])('ends %s before its window closes', async (_, useChange) => {
  const write = vi.fn(async () => {
    // Keeps each write pending for a while, so a save that didn't wait would return too early.
    await new Promise((resolve) => setTimeout(resolve, 5));
    return ok({});
  });
  stubBridge({ getClientContracts: async () => ok([]), updateClientMetricSetting: write });
  const getPageAdvanced = async () => ok({ items: [], total: 0 });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced, update: write }) });
  const { result } = renderHook(() => useChange(write), withCache());
  await act(async () => {
    // Not awaited yet: the save has to be asked for while the change is still under way.
    const changing = result.current();
    expect(await saveAllWindowEditors()).toBe(true);
    expect(write).toHaveBeenCalledTimes(3);
    await changing;
  });
});
