/*
 * Turns nightly readings into three components (duration, bedtime consistency, efficiency), a
 * sleep debt over 14 nights and a single score for last night. `sleepBlock` reads the minutes
 * asleep once and passes them on to the helpers, while `sleepScore` stands apart and feeds the
 * wearable block. A component without readings is left out of the list, not shown as zero.
 */
import { sum } from '@shared/core/numbers';
import { startOfZonedDay } from '@shared/days/zoned-clock';
import {
  type InsightsSleepBlock,
  type InsightsSleepComponent,
  SLEEP_COMPONENT_CONSISTENCY,
  SLEEP_COMPONENT_EFFICIENCY,
  SLEEP_STATE_CALIBRATING,
  type WearableEntry,
} from '@shared/insights/recovery';
import { METRIC_BAND_RULE, metricBandAt, metricBandPlacement } from '@shared/metrics/band';
import { dayKeyFnFor } from '@shared/metrics/day-keys';
import { known, meanOf, share } from './figures';
import type { ByDay, Subject } from './subject';

const ASLEEP = 'sleep_asleep_min';
const NIGHTS = 14;
const MIN_ONSETS = 5;
const FULL_NIGHT_MIN = 480;

function efficiencies(subject: Subject, asleep: ByDay): ByDay {
  // The two readings are separate, so 450 minutes asleep in a bed time of 440 would exceed 100
  // percent; hence the cap. A night without a share drops out.
  return new Map(
    [...subject.daily('sleep_in_bed_min')].flatMap(([day, inBed]) =>
      known([share(asleep.get(day), inBed)]).map((pct) => [day, Math.min(100, pct)] as const),
    ),
  );
}

/** The newest night against the client's own band. */
function bandedComponent(component: string, unit: string, nights: ByDay): InsightsSleepComponent[] {
  // Takes the entry inserted last, so `nights` must be filled oldest first.
  const [day, value] = [...nights].at(-1) ?? [];
  if (day === undefined || value === undefined) return [];
  const band = metricBandAt(nights, day);
  return [
    {
      component,
      value,
      unit,
      reference: band.centre ?? 0,
      reference_kind: 'median',
      band_lower: band.lower ?? 0,
      band_upper: band.upper ?? 0,
      state: metricBandPlacement(value, band) ?? SLEEP_STATE_CALIBRATING,
      values_used: band.valuesUsed,
      values_needed: Math.max(0, METRIC_BAND_RULE.minValues - band.valuesUsed),
    },
  ];
}

/** How far the recent bedtimes are from their mean, in minutes from the midnight of each night. */
function consistency(subject: Subject): InsightsSleepComponent[] {
  const nightOf = dayKeyFnFor(ASLEEP, subject.zone);
  // Later entries of a Map replace earlier ones. With the newest reading first, the earliest of
  // each night is written last and stays as the bedtime. An onset before the night's midnight is
  // negative, so 23:30 and 00:30 become -30 and 30 and average to midnight.
  const onsets = new Map(
    subject
      .readings(ASLEEP)
      .reverse()
      .map(({ measured_at }) => {
        const night = nightOf(String(measured_at)) ?? '';
        return [
          night,
          (Date.parse(String(measured_at)) - Number(startOfZonedDay(night, subject.zone))) / 60_000,
        ];
      }),
  );
  const recent = known(subject.lastDays(NIGHTS).map((day) => onsets.get(day)));
  // The value is the mean absolute distance from this mean: onsets of -30, 0 and 30 have a mean of
  // 0 and a value of 20. Being only three, they still need 2 more and are marked as calibrating.
  const usual = meanOf(recent);
  if (usual === null) return [];
  const needed = Math.max(0, MIN_ONSETS - recent.length);
  return [
    {
      component: SLEEP_COMPONENT_CONSISTENCY,
      value: meanOf(recent.map((onset) => Math.abs(onset - usual))) ?? 0,
      unit: 'min',
      reference: needed > 0 ? 0 : usual,
      reference_kind: 'usual_onset',
      band_lower: 0,
      band_upper: 0,
      state: needed > 0 ? SLEEP_STATE_CALIBRATING : 'measured',
      values_used: recent.length,
      values_needed: needed,
    },
  ];
}

export function sleepBlock(subject: Subject): InsightsSleepBlock {
  const asleep = subject.daily(ASLEEP);
  // Today's median is the yardstick for all 14 nights. With a centre of 450, 400 minutes leave a
  // deficit of 50, and 480 leave 0: a long night doesn't pay back a short one. A night without a
  // reading has a null deficit, not 0.
  const { centre } = metricBandAt(asleep, subject.today);
  const series = subject.lastDays(NIGHTS).map((day) => {
    const minutes = asleep.get(day) ?? null;
    return {
      day,
      asleep: minutes,
      deficit: minutes === null || centre === null ? null : Math.max(0, centre - minutes),
    };
  });
  const deficits = known(series.map(({ deficit }) => deficit));
  return {
    components: [
      ...bandedComponent('duration', 'min', asleep),
      ...consistency(subject),
      ...bandedComponent(SLEEP_COMPONENT_EFFICIENCY, 'pct', efficiencies(subject, asleep)),
    ],
    debt: {
      present: deficits.length > 0,
      minutes: sum(deficits),
      nights: NIGHTS,
      nights_with_value: deficits.length,
      reference_kind: 'median',
      series,
    },
    consistency_nights: NIGHTS,
  };
}

/** Last night's efficiency, scaled down by what its length lacks of a full night. */
export function sleepScore(subject: Subject): WearableEntry {
  const day = subject.today;
  const asleep = subject.daily(ASLEEP);
  const [minutes, efficiency] = [asleep.get(day), efficiencies(subject, asleep).get(day)];
  if (!minutes || !efficiency) return { day, reason: 'no_sleep' };
  // 420 minutes at 90 percent efficiency score 90 * 0.875 = 78.75; sleeping beyond 480 minutes
  // adds nothing.
  return { day, score: efficiency * Math.min(1, minutes / FULL_NIGHT_MIN) };
}
