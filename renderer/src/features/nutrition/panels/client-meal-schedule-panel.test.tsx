/*
 * Renders the meal schedule for a client in another time zone than the trainer and checks which
 * day counts as today. The profile's time zone, the clock and the stubbed records must be in place
 * before the render.
 */
import { render, screen } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { i18n } from '@/i18n';
import { useLookupStore } from '@/stores/lookup-store';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { ClientMealSchedulePanelWrapper } from './client-meal-schedule-panel';

signedIn();

it("calls the client's day today, which a trainer abroad may skip", async () => {
  vi.stubEnv('TZ', 'America/New_York');
  // This moment is 20:30 on the 1st in New York, but 02:30 on the 2nd in Berlin. Only Date is
  // faked, as the waiting in findByText needs real timers.
  vi.useFakeTimers({ now: new Date('2031-01-02T02:30+01:00'), toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers().unstubAllEnvs());
  useLookupStore.getState().updateProfile({ id: 'anna', timezone: 'Europe/Berlin' });
  const meal = (scheduled_date: string) => ({ id: scheduled_date, scheduled_date });
  const contract = { id: 'k', client_id: 'anna', start_date: '2030-01-01', status: 'active' };
  const rows: Record<string, object[]> = {
    clientContracts: [contract],
    mealSchedules: [meal('2031-01-01'), meal('2031-01-02')],
  };
  stubBridge({ getClientContracts: async () => ok([contract]) });
  vi.stubGlobal('api', {
    entity: (name: string) => ({
      get: async () => ok(rows[name]?.[0] ?? null),
      getPageAdvanced: async () => ok({ items: rows[name] ?? [], total: rows[name]?.length ?? 0 }),
    }),
  });
  render(<ClientMealSchedulePanelWrapper clientId="anna" />, withCache());
  await screen.findByText(i18n.t('nutrition.mealSchedule.today'));
  // The single heading is the 2nd; by the trainer's clock the 1st would not be over yet.
  expect(screen.getAllByRole('heading')).toHaveLength(1);
});
