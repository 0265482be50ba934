/*
 * Describes a ten-week half marathon plan as plain data, built by small helpers that turn days,
 * minutes and distances into workouts. Days count from 0 within a week, and `weeks` count from 1
 * within their phase. The phases last 4, 4 and 2 weeks, and the race sits on the last day of the
 * last one, which the race date anchor relies on.
 */
import type { LocalizedText, ProgramTemplate, TemplateWorkout } from '../program-template';

const run = (
  key: string,
  day: number,
  name: LocalizedText,
  sets: readonly object[],
): TemplateWorkout => ({
  key,
  day,
  name,
  entries: [{ key: 'run', activity_type: 'running', prescription: { sets } }],
});

/**
 * Takes minutes but stores seconds: 35 becomes 2100.
 */
const easyMinutes = (minutes: number) => ({ duration_seconds: minutes * 60, hr_zone: 2 });

/**
 * The day is part of the key, so two easy runs in one phase stay distinct.
 */
const easyRun = (day: number, minutes: number) =>
  run(`easy-${day}`, day, { en: 'Easy run', de: 'Lockerer Lauf' }, [easyMinutes(minutes)]);

/**
 * The key and day are fixed, so a phase can hold this workout only once. `intervals(5, 1000)`
 * gives six sets: a ten-minute warm-up and five runs of 1000 m.
 */
const intervals = (count: number, distance_m: number) =>
  run('intervals', 3, { en: 'Intervals', de: 'Intervalle' }, [
    { ...easyMinutes(10), is_warmup: true },
    ...Array(count).fill({ distance_m, hr_zone: 4, rest_seconds: 120 }),
  ]);

/** One for each week, on the weekday of the race. */
const longRuns = (...kilometres: number[]): TemplateWorkout[] =>
  kilometres.map((km, index) => ({
    ...run(`long-${index + 1}`, 6, { en: `Long run, ${km} km`, de: `Langer Lauf, ${km} km` }, [
      { distance_m: km * 1000, hr_zone: 2 },
    ]),
    weeks: [index + 1],
  }));

/**
 * It shares day 6 with the long runs. The taper therefore has a long run for week 1 only and
 * places the race in week 2.
 */
const race = run('race', 6, { en: 'Race day', de: 'Wettkampf' }, [{ distance_m: 21_097.5 }]);

export const halfMarathon: ProgramTemplate = {
  id: 'half-marathon',
  content_version: 1,
  name: { en: 'Half marathon', de: 'Halbmarathon' },
  description: {
    en: 'Ten weeks with three runs each, counted back from race day.',
    de: 'Zehn Wochen mit je drei Läufen, vom Wettkampftag zurückgerechnet.',
  },
  anchor: 'race_date',
  phases: [
    {
      key: 'base',
      name: { en: 'Endurance', de: 'Grundlagenausdauer' },
      weeks: 4,
      workouts: [easyRun(1, 35), easyRun(3, 45), ...longRuns(8, 10, 12, 9)],
    },
    {
      key: 'build',
      name: { en: 'Race pace', de: 'Wettkampftempo' },
      weeks: 4,
      workouts: [easyRun(1, 45), intervals(5, 1000), ...longRuns(14, 16, 13, 18)],
    },
    {
      key: 'taper',
      name: { en: 'Taper', de: 'Tapering' },
      weeks: 2,
      workouts: [easyRun(1, 30), intervals(4, 400), ...longRuns(12), { ...race, weeks: [2] }],
    },
  ],
};
