import { metricDisplayFor } from '@shared/metrics/display';

/** By step; null for a scale that shows numbers. */
export function metricScaleWords(key: string, language: string): Record<number, string> | null {
  const scale = metricDisplayFor(key)?.scale;
  const words = language.startsWith('de') ? scale?.wordsDe : scale?.wordsEn;
  const first = scale?.min ?? null;
  if (!words || first === null) return null;
  return Object.fromEntries(words.map((word, index) => [first + index, word]));
}

/** Null for a mean between two steps: no word was ever chosen for it. */
export const metricScaleWordFor = (key: string, language: string, value: number): string | null =>
  metricScaleWords(key, language)?.[value] ?? null;
