/*
 * Checks which classes `EventChip` puts on its button for different facts about an event. Each
 * case lays a few fields over one shared diary entry, renders the chip and looks for a single
 * class that stands for the expected look.
 */
import { render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import type { CalendarEvent, DayOutcome } from '../lib/calendar-event';
import { EventChip } from './event-chip';

const event: CalendarEvent = {
  id: 'e',
  category: 'nutrition',
  source: 'actual',
  dayKey: '2026-08-03',
  title: '464 kcal',
  entityId: 'e',
};

/**
 * Only 'hit' sets `isMet`. 'unasked' and 'pending' therefore also carry a comparison that was not
 * met, and their cases fail if `lookOf` judges the comparison before it looks at the outcomes.
 */
const logged = (outcome: DayOutcome): Partial<CalendarEvent> => ({
  comparison: { actual: 464, planned: 2100, isMet: outcome === 'hit' },
  outcomes: [outcome],
});

it.each<[string, Partial<CalendarEvent>, string]>([
  ['a diary on target', logged('hit'), 'bg-success-surface'],
  ['a diary off target', logged('miss'), 'bg-warning-surface'],
  ['a diary without a plan', { outcomes: [] }, 'bg-surface-2'],
  ['a diary without a contract', logged('unasked'), 'bg-surface-2'],
  ['doses without a plan', { category: 'supplement', outcomes: [] }, 'bg-surface-2'],
  ['a workout on another day than planned', { category: 'workout', outcomes: [] }, 'bg-surface-2'],
  ["today's diary", logged('pending'), 'text-foreground-muted'],
  ['a cancelled appointment', { category: 'workout', status: 'cancelled' }, 'line-through'],
])('the look of %s', (_, facts, look) => {
  render(
    <EventChip
      event={{ ...event, ...facts }}
      actions={{ onOpen: () => {}, onDetail: () => {} }}
      showTime={false}
    />,
  );
  expect(screen.getByRole('button').className).toContain(look);
});
