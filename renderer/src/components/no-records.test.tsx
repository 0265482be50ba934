/*
 * Sets the time of the last fetch and checks whether the caller's empty text appears for a single
 * day.
 */
import { addDays } from '@shared/days/civil-day';
import { todayInZone } from '@shared/days/client-day';
import { render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { useSyncStore } from '@/stores/sync-store';
import { signedIn } from '@/test/signed-in';
import { NoRecords } from './no-records';

signedIn();

it.each([
  ['the day before the outage', 4, -5, true],
  ['yesterday, after an outage', 4, -1, false],
  ['today, after an outage', 4, 0, false],
  ['tomorrow, after an outage', 4, 1, true],
  ['today, online', 0, 0, true],
])('claims that nothing was logged %s: fetched %i days ago, day %i', (_, ago, day, isClaimed) => {
  const today = todayInZone('UTC');
  // With a fetch 4 days ago, day -5 lies before it and days -1 and 0 after it. Tomorrow is claimed
  // as empty all the same.
  useSyncStore.getState().setSyncState({ recordsFetchedAt: `${addDays(today, -ago)}T12:00:00Z` });
  render(<NoRecords clientId="c" from={addDays(today, day)} title="Nothing logged" />);
  // queryAllByText gives an empty list when nothing matches, so one assertion serves both
  // outcomes.
  expect(screen.queryAllByText('Nothing logged')).toHaveLength(isClaimed ? 1 : 0);
});
