/*
 * Checks that the panel offers only the suggestions that fit the entry as it is now. All three
 * belong to the same workout entry, so its ID alone can't tell them apart.
 */
import { render, screen } from '@testing-library/react';
import { beforeAll, expect, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { ok } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { ProgressionRulesPanel } from './progression-rules-panel';

signedIn();
beforeAll(() => showLanguage('en'));

const suggestion = {
  workout_exercise_id: 'entry',
  action: 'increase',
  old_weight: 100,
  was_automatic: true,
  was_accepted: false,
};

it('offers a suggestion only for the exercise and the working sets that it was made for', async () => {
  // The first was made for another exercise. The third starts from 60, which only the warm-up set
  // has. The second fits: it is for the curl and starts from 100, the weight that the working set
  // holds among its custom metrics.
  const items = [
    { ...suggestion, id: 'a', exercise_id: 'squat', new_weight: 102.5 },
    { ...suggestion, id: 'b', exercise_id: 'curl', new_weight: 101 },
    { ...suggestion, id: 'c', exercise_id: 'curl', old_weight: 60, new_weight: 62.5 },
  ];
  vi.stubGlobal('api', {
    entity: (name: string) => {
      // Any other entity is answered with an empty page.
      const found = name === 'progressionHistory' ? items : [];
      return { getPageAdvanced: async () => ok({ items: found, total: found.length }) };
    },
  });
  const entry = { workoutExerciseId: 'entry', exerciseId: 'curl', exerciseName: 'Curl' };
  // The engine itself may have written the second one.
  const sets = [{ weightKg: 60, isWarmup: true }, { customMetrics: { weight: 100 } }];
  render(<ProgressionRulesPanel planId="plan" {...entry} sets={sets} />, withCache());
  // Has to come first: before the history is loaded, the check that 102 is missing would pass
  // without proving anything.
  await screen.findByText(/101/);
  expect(screen.queryByText(/102/)).toBeNull();
  expect(screen.getAllByRole('button', { name: 'Accept' })).toHaveLength(1);
});
