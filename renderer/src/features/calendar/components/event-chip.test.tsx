import { render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import type { DayOutcome } from '../lib/calendar-event';
import { EventChip } from './event-chip';

it.each<[DayOutcome, string]>([
  ['hit', 'bg-success-surface'],
  ['miss', 'bg-warning-surface'],
  ['pending', 'text-foreground-muted'],
])('a diary with the outcome %s is drawn in %s', (outcome, tint) => {
  const comparison = { actual: 464, planned: 2100, isMet: outcome === 'hit' };
  const event = { id: 'e', category: 'nutrition', source: 'actual', entityId: 'e' } as const;
  render(
    <EventChip
      event={{ ...event, dayKey: '2026-08-03', title: 'kcal', comparison, outcomes: [outcome] }}
      actions={{ onOpen: () => {}, onDetail: () => {} }}
      showTime={false}
    />,
  );
  expect(screen.getByRole('button').className).toContain(tint);
});
