/*
 * Renders a comparison of two responses and checks in which timezone the earlier one's time is
 * given.
 */
import { render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { useLookupStore } from '@/stores/lookup-store';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { ResponseDiffView } from './response-diff-view';

signedIn();

it("names the previous answer's time on the client's clock, as the list does", () => {
  vi.stubEnv('TZ', 'Europe/Berlin');
  // The profile's id matches the entry's userId, which is how the view finds the timezone.
  useLookupStore.getState().updateProfile({ id: 'aylin', timezone: 'America/New_York' });
  const answered = (submittedAt: string) => ({
    ...{ id: submittedAt, submittedAt, answers: { sleep: submittedAt } },
    metadata: { schema: { hash: 'a', questions: { sleep: { type: 'text' } } } },
  });
  const entry = {
    ...{ userId: 'aylin', previousId: null, nextId: null },
    ...{ ordinal: 2, total: 2, changedCount: null },
    response: answered('2031-01-08T02:00:00Z'),
    previous: answered('2031-01-01T02:00:00Z'),
  };
  render(<ResponseDiffView entry={entry} schema={null} previousSchema={null} />, withCache());
  // 02:00 UTC on 1 January is 21:00 on 31 December in New York but 03:00 on 1 January in Berlin,
  // so a wrong timezone would change even the date.
  expect(screen.getByTitle('31.12.2030, 21:00')).toBeVisible();
});
