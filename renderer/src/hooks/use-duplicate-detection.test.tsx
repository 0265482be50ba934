/*
 * Runs both look-up hooks on fake timers against a stubbed bridge, with a signed-in account and a
 * cache. The tests count the requests that typing causes, and check when matches of an earlier
 * look-up may still be shown while the next one runs. For that, some look-ups are left without an
 * answer.
 */
import { act, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { useAuthStore } from '@/stores/auth-store';
import { stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import {
  useClientDuplicateDetection,
  useExerciseDuplicateDetection,
} from './use-duplicate-detection';

signedIn();
beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

/**
 * 400 ms outlast the typing pause of 300 ms. The look-up can start only once the first `act` has
 * rendered the settled text, so a second step lets its answer arrive.
 */
async function settle() {
  await act(() => vi.advanceTimersByTimeAsync(400));
  await act(() => vi.advanceTimersByTimeAsync(1));
}

const answer = (matchedValue: string) => ({
  success: true,
  data: {
    hasPotentialDuplicates: true,
    matches: [{ entity: {}, similarity: 0.9, matchedField: 'name', matchedValue }],
  },
});

it('looks an exercise up once for each pause in typing', async () => {
  const duplicates = vi.fn(async ({ queryName }) => answer(`${queryName}s`));
  stubBridge({ exerciseCatalogDuplicates: duplicates });
  const { result, rerender } = renderHook(
    ({ name }) => useExerciseDuplicateDetection(name, { excludeId: 'own' }),
    { initialProps: { name: 'S' }, wrapper: withCache().wrapper },
  );
  await settle();
  expect(duplicates).not.toHaveBeenCalled();

  // No time passes between these names, so each one cancels the timer of the one before, and only
  // "Squat" settles. The single "S" above was too short to look up.
  for (const name of ['Sq', 'Squ', 'Squat']) rerender({ name });
  await settle();
  const request = { actorId: ACCOUNT.userId, companyId: ACCOUNT.companyId, language: 'de' };
  expect(duplicates.mock.calls).toEqual([[{ ...request, queryName: 'Squat', excludeId: 'own' }]]);
  expect(result.current.matches[0]?.matchedValue).toBe('Squats');
});

it('never takes an exercise for a duplicate of itself when another one is edited', async () => {
  // The first look-up is answered and later ones stay open, which is when matches of the text
  // before could linger.
  const duplicates = vi.fn(async (): Promise<object> => new Promise(() => {}));
  duplicates.mockResolvedValueOnce(answer('Squats'));
  stubBridge({ exerciseCatalogDuplicates: duplicates });
  const { result, rerender } = renderHook(
    ({ name, excludeId }) => useExerciseDuplicateDetection(name, { excludeId }),
    { initialProps: { name: 'Squat', excludeId: 'squat' }, wrapper: withCache().wrapper },
  );
  await settle();
  expect(result.current.hasPotentialDuplicates).toBe(true);

  // The match "Squats" is now the edited exercise itself. The new `excludeId` makes it another
  // occasion, so the former matches go although no answer has come.
  rerender({ name: 'Squats', excludeId: 'squats' });
  await settle();
  expect(result.current.matches).toEqual([]);
});

it('never shows one company the people of another', async () => {
  const pending: ((answered: object) => void)[] = [];
  const duplicates = vi.fn(() => new Promise((resolve) => pending.push(resolve)));
  stubBridge({ profileDuplicates: duplicates });
  const { result, rerender } = renderHook(
    ({ enabled }) => useClientDuplicateDetection('', 'mara@mail.test', { enabled }),
    { initialProps: { enabled: false }, wrapper: withCache().wrapper },
  );
  await settle();
  expect(duplicates).not.toHaveBeenCalled();

  // The address settled while the hook was disabled, so the look-up starts with this render and
  // `pending[0]` exists in the next step.
  rerender({ enabled: true });
  await act(async () => pending[0]?.(answer('maro@mail.test')));
  await settle();
  expect(result.current.hasPotentialDuplicates).toBe(true);

  // Only the company changes. Its own look-up is still open, so the matches have to vanish because
  // the occasion differs, not because a new answer replaced them.
  act(() => useAuthStore.getState().setAuth({ ...ACCOUNT, companyId: 'company-2' }));
  expect(result.current.hasPotentialDuplicates).toBe(false);
  expect(duplicates).toHaveBeenLastCalledWith({
    actorId: ACCOUNT.userId,
    companyId: 'company-2',
    name: '',
    email: 'mara@mail.test',
  });
});
