import { act, renderHook, waitFor } from '@testing-library/react';
import { afterAll, expect, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { withCache } from '@/test/with-cache';
import { useMetricDisplayNames } from './use-metric-display-names';

const rows: Readonly<Record<string, object[]>> = {
  progressMetrics: [
    { id: '1', metric_key: 'body_weight', name: 'Morning weight', unit: 'kg' },
    { id: '2', metric_key: 'steps', name: ' ' },
  ],
  progressMetricTranslations: [
    { id: 'a', metric_id: '1', language_code: 'DE-at', name: 'Gewicht am Morgen' },
    { id: 'b', metric_id: '1', language_code: 'en', name: '' },
  ],
};

afterAll(() => showLanguage('de'));

it('names metrics as the company does, then as the catalogue does, never by their key', async () => {
  const getPage = (items: object[] = []) => ({
    success: true,
    data: { items, total: items.length },
  });
  vi.stubGlobal('api', {
    entity: (name: string) => ({ getPage: async () => getPage(rows[name]) }),
  });
  const { result } = renderHook(useMetricDisplayNames, withCache());
  const names = () =>
    ['body_weight', 'health.steps', 'metric_grip_left'].map(result.current.nameFor);
  await waitFor(() => expect(names()).toEqual(['Gewicht am Morgen', 'Schritte', 'Grip left']));
  expect(result.current.entryFor('body_weight')?.unit).toBe('kg');
  await act(() => showLanguage('en'));
  expect(names()).toEqual(['Morning weight', 'Steps', 'Grip left']);
  vi.unstubAllGlobals();
});
