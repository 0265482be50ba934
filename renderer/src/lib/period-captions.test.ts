/*
 * Pins the exact captions in German and English, including the dashes, the spaces around them and
 * the fallback for a date that can't be read.
 */
import { expect, it } from 'vitest';
import { formatDayRange, formatNumber, formatVolumeKg } from './period-captions';

it.each([
  ['2026-08-07', '2026-08-07', '07.08.', 'Aug 7'],
  ['2026-08-01', '2026-08-07', '01.–07.08.', 'Aug 1–7'],
  ['2026-06-30', '2026-07-06', '30.06.–06.07.', 'Jun 30 – Jul 6'],
  ['2025-12-28', '2026-12-03', '28.12.2025–03.12.2026', 'Dec 28, 2025 – Dec 3, 2026'],
  ['not-a-date', '2026-08-07', 'not-a-date–2026-08-07', 'not-a-date–2026-08-07'],
])('writes the range %s to %s', (start, end, german, english) => {
  // The oddly cased "DE-de" must still count as German; without a locale the caption is English.
  expect([formatDayRange(start, end, 'DE-de'), formatDayRange(start, end)]).toEqual([
    german,
    english,
  ]);
});

it('writes numbers and volumes in the given language', () => {
  expect([formatNumber(2110, 'de'), formatNumber(2110), formatNumber(0.5, 'de', 2)]).toEqual([
    '2.110',
    '2,110',
    '0,50',
  ]);
  expect([940, -3100].map((kg) => formatVolumeKg(kg, 'de'))).toEqual(['940 kg', '-3,1 t']);
  // 1667 kg are about 3675.1 lb, grouped with the German dot.
  expect(formatVolumeKg(1667, 'de', 'imperial')).toBe('3.675 lb');
});
