import { finiteOrNull } from '@shared/core/numbers';
import { isKilogramDenominated } from '@shared/training/load-units';
import { formatUpTo, NO_VALUE, type NumberValue } from './numbers';

/** What the viewer reads and types; stored are kilograms, centimetres and metres. */
export type UnitSystem = 'metric' | 'imperial';

const METRES_PER_MILE = 1609.344;

const isImperial = (system?: UnitSystem): boolean => system === 'imperial';

/** What is typed isn't rounded, so that it shows as typed when it's read again. */
const scale = (label: string, size: number, stepsPerUnit: number, decimals = 1) => ({
  label,
  decimals,
  toShown: (stored: number) => Math.round((stored / size) * stepsPerUnit) / stepsPerUnit,
  toStored: (shown: number) => shown * size,
});

const KG_PER_LB = 0.45359237;
const MEASURED = new Map([
  ['kg', scale('lb', KG_PER_LB, 10)],
  // Tapes show quarters of an inch.
  ['cm', scale('in', 2.54, 100, 2)],
]);
/** As plates weigh. */
const LIFTED = scale('lb', KG_PER_LB, 2);
const same = (value: number) => value;

/** How the viewer reads and types amounts of a stored unit; others than kg and cm stay. */
export const unitScale = (unit: string | null | undefined, system?: UnitSystem) =>
  (isImperial(system) && MEASURED.get(unit ?? '')) || {
    label: unit ?? '',
    decimals: 1,
    toShown: same,
    toStored: same,
  };

/** The same for the load of an exercise. */
export const liftScale = (system?: UnitSystem) =>
  isImperial(system) ? LIFTED : unitScale('kg', system);

/** The same on a machine, whose plates or levels are positions on a scale, and never converted. */
export const loadScale = (loadUnit: string | null | undefined, system?: UnitSystem) =>
  isKilogramDenominated(loadUnit) ? liftScale(system) : unitScale('');

export const weightUnitLabel = (system?: UnitSystem) => unitScale('kg', system).label;

export const kgToDisplayWeight = (kg: number, system?: UnitSystem) =>
  unitScale('kg', system).toShown(kg);
/** What a field for a load begins with. */
export const kgToInputWeight = (kg: number, system?: UnitSystem) => liftScale(system).toShown(kg);
export const displayWeightToKg = (value: number, system?: UnitSystem) =>
  unitScale('kg', system).toStored(value);

/** The load of an exercise: 82,5 kg, 220,5 lb */
export function formatWeight(
  kg: NumberValue,
  decimals = 1,
  fallback = NO_VALUE,
  system?: UnitSystem,
): string {
  const number = finiteOrNull(kg);
  const { label, toShown } = liftScale(system);
  return number === null ? fallback : `${formatUpTo(toShown(number), decimals)} ${label}`;
}

/** 82,5 kg × 6. What is measured by distance or time, such as a sled, has a weight without repetitions. */
export const formatLift = (kg: number, reps: number, system: UnitSystem): string =>
  `${formatWeight(kg, 1, NO_VALUE, system)} × ${reps || '?'}`;

/** 800 m, 12,5 km, 7,8 mi */
export function formatDistanceMeters(metres: number, system?: UnitSystem, locale?: string): string {
  if (isImperial(system)) return `${formatUpTo(metres / METRES_PER_MILE, 1, locale)} mi`;
  const whole = Math.round(metres);
  return whole < 1000
    ? `${formatUpTo(whole, 0, locale)} m`
    : `${formatUpTo(metres / 1000, 1, locale)} km`;
}

/** Nobody cares for a tenth of a kilocalorie or a millilitre. */
const WHOLE_UNITS: ReadonlySet<string> = new Set(['kcal', 'mL']);

/** The step of a number field for amounts in this unit. */
export const stepFor = (unit: string | null | undefined): 1 | 'any' =>
  unit && WHOLE_UNITS.has(unit) ? 1 : 'any';

/** The value with its unit, both in the viewer's system; other units than kg and cm stay. */
export function formatMetricValue(
  value: NumberValue,
  unit: string | null | undefined,
  digits = 1,
  fallback = NO_VALUE,
  system?: UnitSystem,
  locale?: string,
): string {
  const number = finiteOrNull(value);
  if (number === null) return fallback;
  const { label, decimals, toShown } = unitScale(unit, system);
  const shown = stepFor(unit) === 1 ? 0 : digits && Math.max(digits, decimals);
  return [formatUpTo(toShown(number), shown, locale), label].filter(Boolean).join(' ');
}
