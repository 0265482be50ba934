/*
 * Checks what the week's row says when there is no figure to show. Each case gives the same
 * outcomes to a workout, a diary and a supplement event on Friday, and expects the matching reason
 * beside doses and calories, but a plain dash beside the training days.
 */
import { render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { ok, stubBridge } from '@/test/page-bridge';
import { withCache } from '@/test/with-cache';
import type { DayOutcome } from '../lib/calendar-event';
import { WeekSummaryRow } from './week-summary-row';

const MONDAY = '2026-08-03';
const FRIDAY = '2026-08-07';

it.each<[string, DayOutcome[] | undefined, string]>([
  ['a plan that begins on Friday', ['pending'], '—'],
  ['a week that was skipped', ['excused'], 'ausgelassen'],
  ['nothing', [], 'nichts geplant'],
  ['days that were not read', undefined, '—'],
])('says of %s why nothing is counted', async (_, outcomes, reason) => {
  // The nulls and the zero are what lead the row to look for a reason; with real counts it would
  // print figures instead.
  const group = {
    start: MONDAY,
    end: FRIDAY,
    sessionsPlannedIncludingToday: null,
    kcalHitDays: null,
    supplementScheduledIncludingToday: 0,
  };
  stubBridge({ clientActivityPeriodGroups: async () => ok({ groups: [group] }) });
  const events = (['workout', 'nutrition', 'supplement'] as const).map((category) => ({
    id: category,
    category,
    source: 'plan' as const,
    dayKey: FRIDAY,
    title: category,
    entityId: category,
    outcomes: outcomes ?? [],
  }));
  // An empty list of outcomes is truthy, so that case still passes a map of days. Only `undefined`
  // leaves `days` out, which stands for days that were not read.
  render(
    <WeekSummaryRow
      clientId="client"
      range={{ from: MONDAY, to: '2026-08-09' }}
      monday={MONDAY}
      days={outcomes && new Map([[FRIDAY, { events, tone: null }]])}
    />,
    withCache(),
  );
  // Waits for the stubbed read to arrive; the figures appear together, so the lines after it can
  // query at once.
  expect(await screen.findByText('Dosen')).toHaveTextContent(reason);
  expect(screen.getByText('Eingetragene Tage im Kalorienziel').textContent).toContain(reason);
  // As in the client's overview, which asks for nothing between two contracts.
  expect(screen.getByText('Fällige Trainingstage').textContent).toBe('Fällige Trainingstage —');
});
