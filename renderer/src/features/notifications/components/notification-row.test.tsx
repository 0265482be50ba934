/*
 * Lets midnight pass under a mounted row and expects its day label to follow.
 */
import { act, render, screen } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { overrideEntry } from '../lib/notification-entries';
import { fromLocalNotification } from '../lib/notification-feed';
import { NotificationRow } from './notification-row';

it('no longer calls a skipped day "tomorrow" on the next morning', () => {
  // Months count from zero, so this is 18:00 on 1 February, the evening before the skipped day.
  vi.useFakeTimers({ now: new Date(2027, 1, 1, 18) });
  onTestFinished(() => void vi.useRealTimers());
  const skip = { feature: 'workout', mode: 'skip', override_date: '2027-02-02' };
  const entry = overrideEntry({ id: 'a', user_id: 'anna', ...skip }, 'me');
  if (!entry) throw new Error('An entry');
  const item = fromLocalNotification({ ...entry, id: 'a', timestamp: Date.now(), read: false });
  const nothing = () => {};
  render(<NotificationRow item={item} density="full" onClick={nothing} onMarkRead={nothing} />);
  screen.getByText('Morgen');
  // Twelve hours later it is 06:00 on 2 February. `act` has React apply the resulting update
  // before the text is read.
  act(() => void vi.advanceTimersByTime(12 * 3_600_000));
  screen.getByText('Heute');
  expect(screen.queryByText('Morgen')).toBeNull();
});
