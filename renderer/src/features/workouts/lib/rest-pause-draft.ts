/*
 * Turns a stored rest-pause configuration into the texts of a form, and those texts back into a
 * configuration or the name of the first error. Between the two, the draft may hold anything that
 * can be typed. Its signature tells whether two drafts differ in what would be read.
 */
import { isWhole } from '@shared/core/guards';
import { sum } from '@shared/core/numbers';
import { readRest } from '@shared/training/activity-units';
import {
  defaultRestPauseConfig,
  REST_PAUSE_LIMITS,
  type RestPauseConfig,
} from '@shared/training/rest-pause';

const { maxRestSeconds, maxMiniSets, maxTotalReps } = REST_PAUSE_LIMITS;

/** A rest-pause configuration as typed. Targets beyond `count` are kept for when it rises again. */
export interface RawConfig {
  readonly seconds: string;
  readonly count: number;
  readonly targets: readonly string[];
}

export type RestPauseError = 'invalidRest' | 'invalidTarget' | 'totalLimit' | 'sourceChanged';

export function toRawConfig(stored: RestPauseConfig | null): RawConfig {
  const { restSeconds, targetReps } = stored ?? defaultRestPauseConfig();
  // Padded to `maxMiniSets`, with '' for a set without a target.
  return {
    seconds: String(restSeconds),
    count: targetReps.length,
    targets: Array.from({ length: maxMiniSets }, (_, index) => String(targetReps[index] ?? '')),
  };
}

/**
 * Targets beyond `count` don't make a draft differ.
 */
export const rawSignature = ({ seconds, count, targets }: RawConfig): string =>
  JSON.stringify([seconds, count, targets.slice(0, count)]);

const isCount = (text: string, max: number) =>
  /^\d+$/.test(text) && Number(text) >= 1 && Number(text) <= max;

export function readRawConfig({
  seconds,
  count,
  targets,
}: RawConfig): RestPauseConfig | RestPauseError {
  const restSeconds = readRest(seconds);
  if (!isWhole(restSeconds, 1, maxRestSeconds)) return 'invalidRest';
  const typed = targets.slice(0, count).map((text) => text.trim());
  if (typed.some((text) => text && !isCount(text, maxTotalReps))) return 'invalidTarget';
  // A blank counts as 0 here, since `Number('')` is 0, and becomes null below.
  if (sum(typed.map(Number)) > maxTotalReps) return 'totalLimit';
  return {
    restSeconds,
    targetReps: typed.map((text) => (text ? Number(text) : null)),
  };
}
