/*
 * Serves metrics and their translations page by page from a stubbed bridge, then checks the names
 * the hook gives, first in German and then in English.
 */
import type { PageQuery } from '@shared/mirror/page-query';
import { act, renderHook, waitFor } from '@testing-library/react';
import { afterAll, expect, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { withCache } from '@/test/with-cache';
import { useMetricDisplayNames } from './use-metric-display-names';

/**
 * The hook asks for 1000 rows at a time and the fillers use up exactly that many, so the two real
 * metrics arrive only if a second page is read.
 */
const rows: Readonly<Record<string, object[]>> = {
  progressMetrics: [
    // Those that matter are beyond the first page.
    ...Array(1000).fill({ id: '0' }),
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
  const page = (all: object[] = [], { offset = 0, limit = 0 }: PageQuery) => ({
    success: true,
    data: { items: all.slice(offset, offset + limit), total: all.length },
  });
  vi.stubGlobal('api', {
    entity: (name: string) => ({
      getPageAdvanced: async (query: PageQuery) => page(rows[name], query),
    }),
  });
  const { result } = renderHook(useMetricDisplayNames, withCache());
  const names = () =>
    ['body_weight', 'health.steps', 'metric_grip_left'].map(result.current.nameFor);
  // The tag `DE-at` counts as `de`. A blank name leaves `steps` to the catalogue, and an unknown
  // key is turned into readable text.
  await waitFor(() => expect(names()).toEqual(['Gewicht am Morgen', 'Schritte', 'Grip left']));
  expect(result.current.entryFor('body_weight')?.unit).toBe('kg');
  await act(() => showLanguage('en'));
  // The English translation is empty, so the metric's own name shows.
  expect(names()).toEqual(['Morning weight', 'Steps', 'Grip left']);
  vi.unstubAllGlobals();
});
