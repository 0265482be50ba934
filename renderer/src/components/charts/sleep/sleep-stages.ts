/*
 * Defines the sleep stages, their colours and how the minutes of a night are stacked. The order of
 * SLEEP_STAGES decides which layer lies on which.
 */
import { isFiniteNumber } from '@shared/core/guards';

/** In the order of a stack, from the bottom. */
export const SLEEP_STAGES = ['deep', 'light', 'rem', 'awake'] as const;

export type SleepStage = (typeof SLEEP_STAGES)[number];

export const SLEEP_STAGE_COLOR: Readonly<Record<SleepStage, string>> = {
  deep: 'var(--color-chart-sleep-deep)',
  light: 'var(--color-chart-sleep-light)',
  rem: 'var(--color-chart-sleep-rem)',
  awake: 'var(--color-chart-sleep-awake)',
};

export type StageMinutes = Readonly<Partial<Record<SleepStage, number | null>>>;

export interface StageStack {
  /** Only the stages that have minutes. */
  readonly layers: readonly { stage: SleepStage; from: number; to: number }[];
  readonly total: number;
}

export function stackStages(minutes: StageMinutes): StageStack {
  let total = 0;
  const layers = SLEEP_STAGES.flatMap((stage) => {
    const length = minutes[stage];
    // Missing, null, zero and negative minutes add no layer and leave no gap.
    if (!isFiniteNumber(length) || length <= 0) return [];
    const from = total;
    total += length;
    // Deep 80, light 240 and rem 80 become 0 to 80, 80 to 320 and 320 to 400.
    return { stage, from, to: total };
  });
  return { layers, total };
}
