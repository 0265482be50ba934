/*
 * Renders two records without a server name against a catalogue that knows only the first
 * exercise. The known one must show its catalogue name, and the raw id of the other must not reach
 * the page.
 */
import { render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { PrFeedCard } from './progress-cards';

signedIn();

it('names an exercise that the server left unnamed as the library does, never by its id', async () => {
  const [known, gone] = ['1', '2'].map((digit) => `10000000-0000-4000-a000-00000000000${digit}`);
  stubBridge({
    exerciseCatalogNames: async () => ({ success: true, data: { [String(known)]: 'Squat' } }),
  });
  const record = {
    day: '2026-03-02',
    weight_kg: 100,
    reps: 5,
    e1rm: 116,
    quality: '',
    exercise_name: '',
  };
  const records = [known, gone].map((id) => ({ ...record, exercise_id: String(id) }));
  render(<PrFeedCard records={records} />, withCache());
  // The names arrive asynchronously, so this wait ensures the lookup has answered before the
  // absence of the id is checked.
  await screen.findByText('Squat');
  expect(document.body.textContent).not.toContain(String(gone));
});
