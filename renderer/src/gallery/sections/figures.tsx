/*
 * Shows the components that present numbers: tiles, bars, gauges, tables, avatars and trends. The
 * sample rows are constants, each mapped to one component, and the set mixes normal values with
 * null or absent ones so that the fallback looks appear too. Exercises and Trends both pass their
 * changes through changeOf, which builds the comparison object for the chip. No component here
 * holds state, so the sheet is the same on each render.
 */
import type { ComparisonValue } from '@shared/analytics/comparison';
import { Avatar } from '@/components/ui/avatar';
import { BandBar } from '@/components/ui/band-bar';
import { DayGauge } from '@/components/ui/day-gauge';
import { DeltaChip, DeltaIndicator } from '@/components/ui/delta';
import { KpiTile } from '@/components/ui/kpi-tile';
import { PercentGauge } from '@/components/ui/percent-gauge';
import { Sparkline } from '@/components/ui/sparkline';
import { type StatColumn, StatTable } from '@/components/ui/stat-table';
import { Specimen } from '../specimen';

export function Figures() {
  return (
    <>
      <div className="col-span-2 flex flex-col gap-7">
        <Tiles />
        <Nutrients />
        <Exercises />
      </div>
      <div className="flex flex-col gap-7">
        <Adherence />
        <Days />
      </div>
      <div className="flex flex-col gap-7">
        <People />
        <Trends />
      </div>
    </>
  );
}

/**
 * Adds English thousands separators, so 2050 becomes "2,050". It doesn't round: 1.5 would stay
 * "1.5". The locale is fixed to keep the output independent of the machine.
 */
const whole = (value: number): string => value.toLocaleString('en');

const Tiles = () => (
  <Specimen name="KpiTile">
    <div className="grid grid-cols-4 *:pr-4">
      <KpiTile
        icon="users"
        label="Active clients"
        value={40}
        trailing={<DeltaIndicator current={40} previous={37} />}
        sub="3 new this month"
      />
      <KpiTile
        icon="pulse"
        tone="success"
        label="Training adherence"
        value="78%"
        trailing={<DeltaIndicator current={78} previous={75} />}
        sub="412 of 528 days"
      />
      <KpiTile
        icon="alert-triangle"
        tone="warning"
        label="Clients that need attention"
        value={6}
        sub="2 since yesterday"
      />
      <KpiTile
        icon="file-signature"
        tone="danger"
        label="Contracts ending within 14 days"
        value={3}
        sub="first on 15.09.2026"
      />
    </div>
  </Specimen>
);

/**
 * Covers the cases around a target: 141 of 140 g is 0.7% above and inside the 3% of the label, 212
 * of 190 is 12% above, 48 of 62 is 23% below. The last two lack a value or a target.
 */
const NUTRIENTS = [
  { label: 'Protein', value: 141, target: 140 },
  { label: 'Carbs', value: 212, target: 190 },
  { label: 'Fat', value: 48, target: 62 },
  { label: 'Fibre', value: null, target: 30 },
  { label: 'Sugar', value: 38, target: null },
];

const Nutrients = () => (
  <Specimen name="BandBar">
    {NUTRIENTS.map((nutrient) => (
      <BandBar
        key={nutrient.label}
        {...nutrient}
        unit="g"
        format={whole}
        bandLabel="Within 3% of the target"
      />
    ))}
  </Specimen>
);

/**
 * The optional fields are for exercises without a load, such as the plank: their cells stay blank
 * instead of showing a zero.
 */
interface Exercise {
  name: string;
  sets: number;
  best?: string;
  volume?: string;
  rpe: number;
  change?: number;
}

/**
 * Wraps a bare difference in the shape the chip takes. Current, previous and percentage are null
 * because the samples know only the difference; baseline 'present' tells this apart from the
 * 'none' that Trends uses for a missing one.
 */
const changeOf = (delta: number): ComparisonValue => ({
  kind: 'absolute',
  current: null,
  previous: null,
  delta,
  pctChange: null,
  baseline: 'present',
  unit: null,
});

const COLUMNS: readonly StatColumn<Exercise>[] = [
  {
    id: 'name',
    header: 'Exercise',
    cell: ({ name }) => name,
    className: 'font-medium',
  },
  { id: 'sets', header: 'Sets', align: 'right', cell: ({ sets }) => sets },
  { id: 'best', header: 'Best set', align: 'right', cell: ({ best }) => best },
  { id: 'volume', header: 'Volume', align: 'right', cell: ({ volume }) => volume },
  { id: 'rpe', header: 'RPE', align: 'right', cell: ({ rpe }) => rpe },
  {
    id: 'change',
    header: 'Change',
    align: 'right',
    // Compares with undefined because 0 is a real result: the deadlift has a change of 0 and gets
    // a chip, for which format returns "0" without a unit. The plank has no change, so the cell is
    // false, which React renders as nothing.
    cell: ({ change }) =>
      change !== undefined && (
        <DeltaChip
          value={changeOf(change)}
          better="up"
          emptyLabel=""
          format={(kg) => (kg ? `${kg} kg` : '0')}
        />
      ),
  },
];

const EXERCISES: readonly Exercise[] = [
  { name: 'Back squat', sets: 4, best: '5 × 92.5 kg', volume: '1,760 kg', rpe: 8, change: 2.5 },
  {
    name: 'Romanian deadlift',
    sets: 3,
    best: '8 × 70 kg',
    volume: '1,680 kg',
    rpe: 7.5,
    change: 0,
  },
  { name: 'Leg press', sets: 3, best: '12 × 140 kg', volume: '4,920 kg', rpe: 8, change: 10 },
  { name: 'Plank', sets: 3, rpe: 6 },
];

const Exercises = () => (
  <Specimen name="StatTable">
    <StatTable
      columns={COLUMNS}
      rows={EXERCISES}
      rowKey={({ name }) => name}
      empty="No exercises"
    />
  </Specimen>
);

/**
 * Percentage and detail are typed separately and have to agree: 11 of 12 is 92%, 9 of 14 is 64%, 4
 * of 13 is 31%. The null gauge has nothing planned.
 */
const Adherence = () => (
  <Specimen name="PercentGauge">
    <div className="grid grid-cols-4">
      <PercentGauge pct={92} label="Training" detail="11 of 12" />
      <PercentGauge pct={64} label="Nutrition" detail="9 of 14" />
      <PercentGauge pct={31} label="Doses" detail="4 of 13" />
      <PercentGauge pct={null} label="Habits" emptyDetail="none planned" />
    </div>
  </Specimen>
);

/**
 * One day 730 below its target, one 190 above it, one without a target and one without a value.
 * The captions serve as React keys, so they must differ.
 */
const DAYS = [
  { value: 1320, target: 2050, caption: 'Today' },
  { value: 2240, target: 2050, caption: 'Yesterday' },
  { value: 1890, target: null, caption: 'No plan covers this day' },
  { value: null, target: 2050, caption: 'Nothing logged' },
];

const Days = () => (
  <Specimen name="DayGauge">
    <div className="grid grid-cols-2 gap-x-8 gap-y-5">
      {DAYS.map((day) => (
        <DayGauge
          key={day.caption}
          {...day}
          unit="kcal"
          remainingLabel="left"
          overLabel="over"
          noTargetLabel="logged"
          format={whole}
        />
      ))}
    </div>
  </Specimen>
);

const People = () => (
  <Specimen name="Avatar">
    <div className="flex items-center gap-3">
      <Avatar name="Clara Engel" size="xs" />
      <Avatar name="Felix Hartmann" size="sm" />
      <Avatar name="Sofia Moretti" />
      <Avatar name="Emil Nowak" size="lg" />
      <Avatar fallbackIcon="user-group-2" />
    </div>
  </Specimen>
);

/**
 * as const gives each row its own type, which is what lets the "in" checks in Trends narrow it.
 * Leaving out delta, better or format is therefore meaningful; a key set to undefined would still
 * count as present.
 */
const TRENDS = [
  {
    label: 'Body weight',
    values: [69, 68.8, 68.85, 68.6, 68.65, 68.3, 68.2],
    shown: '68.2 kg',
    delta: -0.6,
    format: (kg: number) => `${kg} kg`,
  },
  {
    label: 'Adherence',
    values: [69, 69, 75, 75, 81, 78, 81],
    shown: '81%',
    delta: 12,
    better: 'up',
  },
  {
    label: 'Sleep',
    values: [7.4, 7, null, 6.4, 6.6, null, 6.9],
    shown: '6h 48m',
    delta: -21,
    // Puts the minutes behind a fixed zero hour, so 21 gives "0:21". It suits only two-digit
    // values below an hour.
    format: (minutes: number) => `0:${minutes}`,
  },
  { label: 'Waist', values: [null, null, null, null, null, null, 74], shown: '74 cm' },
] as const;

/**
 * The rest object holds whichever of delta, better and format the row has. Without a delta, as for
 * the waist, the chip gets baseline 'none' and a null delta. The conditional spreads leave a prop
 * out completely when its key is absent, because spreading false adds nothing.
 */
const Trends = () => (
  <Specimen name="Sparkline · DeltaChip">
    {TRENDS.map(({ label, values, shown, ...change }) => (
      <div key={label} className="flex h-7 items-center">
        <span className="w-25 text-foreground-muted">{label}</span>
        <Sparkline
          values={values}
          label={label}
          className={'better' in change ? 'text-success-ink' : 'text-foreground-muted'}
        />
        <span className="figures flex-1 text-right font-medium">{shown}</span>
        <span className="w-22 text-right">
          <DeltaChip
            value={'delta' in change ? changeOf(change.delta) : { baseline: 'none', delta: null }}
            emptyLabel="no baseline"
            {...('better' in change && { better: change.better })}
            {...('format' in change && { format: change.format })}
          />
        </span>
      </div>
    ))}
  </Specimen>
);
