import { finiteOrNull } from '@shared/core/numbers';
import { formatUpTo, NO_VALUE, type NumberValue } from './numbers';

/** What the viewer reads and types; stored are kilograms, centimetres and metres. */
export type UnitSystem = 'metric' | 'imperial';

const KG_PER_LB = 0.45359237;
const CM_PER_INCH = 2.54;
const METRES_PER_MILE = 1609.344;

const toNearestHalf = (value: number): number => Math.round(value * 2) / 2;
const isImperial = (system?: UnitSystem): boolean => system === 'imperial';

export const weightUnitLabel = (system?: UnitSystem): string => (isImperial(system) ? 'lb' : 'kg');
export const lengthUnitLabel = (system?: UnitSystem): string => (isImperial(system) ? 'in' : 'cm');

export const kgToDisplayWeight = (kg: number, system?: UnitSystem): number =>
  isImperial(system) ? toNearestHalf(kg / KG_PER_LB) : kg;
export const cmToDisplayLength = (cm: number, system?: UnitSystem): number =>
  isImperial(system) ? toNearestHalf(cm / CM_PER_INCH) : cm;

/** What a field for a weight begins with. */
export const kgToInputWeight = kgToDisplayWeight;

/** Not rounded, so that a typed weight shows as typed when it's read again. */
export const displayWeightToKg = (value: number, system?: UnitSystem): number =>
  isImperial(system) ? value * KG_PER_LB : value;
export const displayLengthToCm = (value: number, system?: UnitSystem): number =>
  isImperial(system) ? value * CM_PER_INCH : value;

/** How the viewer reads and types amounts of a stored unit; others than kg and cm stay. */
export function unitScale(unit: string | null | undefined, system?: UnitSystem) {
  if (unit === 'kg') {
    return {
      label: weightUnitLabel(system),
      toShown: (kg: number) => kgToDisplayWeight(kg, system),
      toStored: (shown: number) => displayWeightToKg(shown, system),
    };
  }
  if (unit === 'cm') {
    return {
      label: lengthUnitLabel(system),
      toShown: (cm: number) => cmToDisplayLength(cm, system),
      toStored: (shown: number) => displayLengthToCm(shown, system),
    };
  }
  const same = (value: number) => value;
  return { label: unit ?? '', toShown: same, toStored: same };
}

/** 82,5 kg, 220,5 lb */
export function formatWeight(
  kg: NumberValue,
  decimals = 1,
  fallback = NO_VALUE,
  system?: UnitSystem,
): string {
  return formatMetricValue(kg, 'kg', decimals, fallback, system);
}

/** 82,5 kg × 6. What is measured by distance or time, such as a sled, has a weight without repetitions. */
export const formatLift = (kg: number, reps: number, system: UnitSystem): string =>
  `${formatWeight(kg, 1, NO_VALUE, system)} × ${reps || '?'}`;

/** 181 cm, 71,5 in */
export const formatHeight = (cm: NumberValue, fallback = NO_VALUE, system?: UnitSystem): string =>
  formatMetricValue(cm, 'cm', 1, fallback, system);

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
  const { label, toShown } = unitScale(unit, system);
  const decimals = stepFor(unit) === 1 ? 0 : digits;
  return [formatUpTo(toShown(number), decimals, locale), label].filter(Boolean).join(' ');
}
