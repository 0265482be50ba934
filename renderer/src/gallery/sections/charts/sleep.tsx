/*
 * Draws the sleep charts on sample nights, once for each state of the data. EveryFill hands a fill
 * to a render function, nightsOf turns it into nights, and phasesOf and segmentsOf derive the
 * stage rows and the timeline from those. Day and length come from a fixed date and a fixed wave,
 * so nothing depends on the clock.
 */
import { formatHoursMinutes } from '@shared/text/clock-text';
import { useState } from 'react';
import {
  Hypnogram,
  type HypnogramSegment,
  NightMiniChart,
  SLEEP_STAGES,
  type SleepNight,
  type SleepPhaseRow,
  type SleepStage,
  StackedNightChart,
  useChartScrubber,
} from '@/components/charts';
import { formatTime } from '@/lib/format';
import { EveryFill, type Fill, isMissing, lastDays, wobble } from './samples';

/**
 * Starts on Monday because the seven sample days end on TODAY, which falls on a Sunday; moving
 * TODAY to another weekday would make these labels wrong.
 */
const WEEKDAYS = ['Mo', 'Tu', 'We', 'Th', 'Fr', 'Sa', 'Su'];
const STAGE_NAMES = { deep: 'Deep', light: 'Light', rem: 'REM', awake: 'Awake' };
/**
 * Minutes in a usual night, 430 in sum; phasesOf relies on that sum when it divides by 4.3 to get
 * a percentage.
 */
const USUAL = { deep: 80, light: 230, rem: 95, awake: 25 };
const CYCLE: readonly SleepStage[] = ['light', 'deep', 'rem', 'awake'];
const CYCLES = [0, 1, 2, 3];

function nightsOf(fill: Fill, length = 7): SleepNight[] {
  return lastDays(length).map((x, n) => {
    // One of the gaps knows its time in bed.
    if (isMissing(fill, n))
      return { x, minutes: {}, inBed: fill !== 'empty' && n === 3 ? 400 : null };
    // wobble stays between -1 and 1, so a night has 85% to 115% of the usual minutes: deep sleep
    // runs from 68 to 92.
    const share = 1 + wobble(n) * 0.15;
    const minutes = Object.fromEntries(SLEEP_STAGES.map((stage) => [stage, USUAL[stage] * share]));
    return { x, minutes, inBed: 460 * share };
  });
}

/**
 * The value follows the night, share and range only the fill. Deep sleep gets 80 / 4.3 = 18.6%,
 * and a range of 56 to 96 minutes when filled.
 */
function phasesOf(fill: Fill, night: SleepNight | undefined): SleepPhaseRow[] {
  return SLEEP_STAGES.map((stage) => ({
    stage,
    label: STAGE_NAMES[stage],
    value: night?.minutes[stage] ?? null,
    sharePct: fill === 'empty' ? null : USUAL[stage] / 4.3,
    lower: fill === 'filled' ? USUAL[stage] * 0.7 : null,
    upper: fill === 'filled' ? USUAL[stage] * 1.2 : null,
    counterLabel: fill === 'empty' ? '10 to go' : '5 to go',
  }));
}

/**
 * Lays the stages end to end from 22:30 on the evening before x. Light sleep of 230 minutes
 * becomes four blocks of 57.5; a stage without minutes has no length and is dropped, so a missing
 * night gives an empty list.
 */
function segmentsOf({ x, minutes }: SleepNight): HypnogramSegment[] {
  let toMs = new Date(`${x}T00:00`).getTime() - 90 * 60_000;
  return CYCLES.flatMap(() => CYCLE).flatMap((stage) => {
    const fromMs = toMs;
    toMs += ((minutes[stage] ?? 0) / CYCLES.length) * 60_000;
    return toMs > fromMs ? { stage, fromMs, toMs } : [];
  });
}

function SleepWeek({ fill }: { fill: Fill }) {
  const nights = nightsOf(fill);
  const { activeIndex, setActiveIndex } = useChartScrubber(fill);
  const [selected, setSelected] = useState(6);
  const night = nights[selected];
  // With no segments, as for a night in a gap, both ends of the time axis fall back to 0.
  const segments = night ? segmentsOf(night) : [];
  return (
    <div className="flex flex-col gap-4">
      <StackedNightChart
        nights={nights}
        phases={phasesOf(fill, nights.at(-1))}
        highlightStage={fill === 'with gaps' ? 'deep' : null}
        todayIndex={6}
        labelAt={(index) => WEEKDAYS[index] ?? null}
        formatValue={formatHoursMinutes}
        activeIndex={activeIndex}
        onScrub={setActiveIndex}
        onSelectNight={setSelected}
        ariaLabel={`Sleep, ${fill}`}
      />
      <Hypnogram
        segments={segments}
        startMs={segments[0]?.fromMs ?? 0}
        endMs={segments.at(-1)?.toMs ?? 0}
        formatClock={(ms) => formatTime(new Date(ms))}
        stageLabel={(stage) => STAGE_NAMES[stage]}
        ariaLabel={`The night to ${WEEKDAYS[selected]}`}
      />
    </div>
  );
}

export function SleepCharts() {
  return (
    <>
      <EveryFill name="StackedNightChart and Hypnogram">
        {(fill) => <SleepWeek fill={fill} />}
      </EveryFill>
      <EveryFill name="StackedNightChart in plain mode">
        {(fill) => (
          <StackedNightChart
            mode="plain"
            nights={nightsOf(fill, 26)}
            height={140}
            todayIndex={25}
            labelAt={(index) => `W${index + 12}`}
            formatValue={formatHoursMinutes}
            ariaLabel={`Half a year of sleep, ${fill}`}
          />
        )}
      </EveryFill>
      <EveryFill name="NightMiniChart">
        {(fill) => (
          <NightMiniChart
            bars={nightsOf(fill).map(({ minutes, inBed }, n) => ({
              label: WEEKDAYS[n] ?? '',
              minutes,
              unstagedMinutes: inBed,
              isAnchor: n === 6,
            }))}
            meanMinutes={fill === 'empty' ? null : 425}
            ariaLabel={`Seven nights, ${fill}`}
            className="w-56"
          />
        )}
      </EveryFill>
    </>
  );
}
