/*
 * Checks that the longevity summaries combine typed values with those of a device, using one day
 * on which both exist for the resting pulse.
 */
import { addDays } from '@shared/days/civil-day';
import { todayInZone } from '@shared/days/client-day';
import { renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { ipc } from '@/lib/ipc';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { useLongevity } from './use-longevity';

signedIn();

it('knows a VO₂ max that was typed, beside what a watch measured', async () => {
  stubBridge();
  const yesterday = addDays(todayInZone('UTC'), -1);
  const typed = (metric_key: string, value_number: number) => ({
    ...{ id: metric_key, metric_key, value_number, source_type: 'manual' },
    measured_at: `${yesterday}T12:00:00Z`,
  });
  const items = [typed('vo2_max', 43), typed('resting_hr_bpm', 70)];
  // The same page answers for whatever entity and filters are asked, so the test does not cover
  // the filtering.
  const getPageAdvanced = async () => ok({ items, total: items.length });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  const latest = { day: yesterday, value: 52, sampleCount: 1 };
  // The watch reports 52 for the very day on which 70 was typed, which forces a choice between the
  // two.
  const pulse = { metricKey: 'resting_hr_bpm', daily: [latest], latest, sources: [], unit: null };
  vi.spyOn(ipc.clients, 'healthPanel').mockResolvedValue(
    ok({
      series: [{ ...pulse, category: 'vitals' as const }],
      ...{ nightDaily: {}, nightLatest: null, sources: [], withheld: [], incomplete: false },
    }),
  );
  const { result } = renderHook(() => useLongevity('client'), withCache());
  const current = () =>
    Object.fromEntries(result.current.summaries.map(({ key, current }) => [key, current]));
  // VO₂ max was only typed, so 43 stands; for the pulse the watch's 52 beats the typed 70; steps
  // come from neither source and give null.
  await expect.poll(current).toMatchObject({ vo2_max: 43, resting_hr_bpm: 52, steps_daily: null });
});
