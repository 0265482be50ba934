import { createDailyHealthAccumulator, type DailyPoint, type DailySample } from './daily-fold';
import { bareMetricKey } from './keys';
import { METRIC_DISPLAY_PAGES } from './pages';

const STAGE_KEYS: ReadonlySet<string> = new Set(
  METRIC_DISPLAY_PAGES.sleep.stageKeys.map(bareMetricKey),
);

export const isNightStageKey = (key: string): boolean => STAGE_KEYS.has(bareMetricKey(key));

type StageFolds = Map<string, ReturnType<typeof createDailyHealthAccumulator>>;

/**
 * Folds the stages of sleep together. Two apps divide one night differently: taken from both, its
 * stages would add up to more than the night. So each night is that of the app that recorded most of
 * it. Returns the daily fold of one stage.
 */
export function createNightStages(zone: string | null) {
  const sources = new Map<string | null, StageFolds>();

  function chosenNights(): ReadonlyMap<string, ReadonlyMap<string, DailyPoint>> {
    const nights = new Map<string, { minutes: number; stages: Map<string, DailyPoint> }>();
    for (const folds of sources.values()) {
      const own: typeof nights = new Map();
      for (const [key, fold] of folds) {
        for (const point of fold.points()) {
          const night = own.get(point.day) ?? { minutes: 0, stages: new Map() };
          own.set(point.day, night);
          night.minutes += point.value;
          night.stages.set(key, point);
        }
      }
      for (const [day, night] of own)
        if (night.minutes > (nights.get(day)?.minutes ?? -1)) nights.set(day, night);
    }
    return new Map([...nights].map(([day, { stages }]) => [day, stages]));
  }

  return (key: string) => ({
    add(sample: DailySample | null): void {
      if (!sample) return;
      const folds: StageFolds = sources.get(sample.sourceId) ?? new Map();
      sources.set(sample.sourceId, folds);
      const fold = folds.get(key) ?? createDailyHealthAccumulator(key, zone);
      folds.set(key, fold);
      fold.add(sample);
    },
    points: (): DailyPoint[] =>
      [...chosenNights().values()]
        .flatMap((stages) => stages.get(key) ?? [])
        .sort((a, b) => (a.day < b.day ? -1 : 1)),
  });
}
