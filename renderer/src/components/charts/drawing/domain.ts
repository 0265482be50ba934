import { isFiniteNumber } from '@shared/core/guards';

export interface Domain {
  readonly min: number;
  readonly max: number;
  /** The round distance between grid lines. */
  readonly step: number;
}

export interface DomainOptions {
  readonly includeZero?: boolean;
  /** The ends of a fixed scale. A value beyond them stretches the domain; none is clamped. */
  readonly floor?: number;
  readonly ceil?: number;
  /** At most so many steps; no fewer than two. */
  readonly intervals?: number;
  readonly minStep?: number;
  /** Values closer together than this don't fill the axis. */
  readonly minSpan?: number;
  /** Steps are round in this unit: 60 gives whole hours on an axis of minutes. */
  readonly unit?: number;
}

/** Without the noise of binary fractions: 0.1 * 3 is 0.3. */
const exact = (value: number): number => Number(value.toPrecision(12)) + 0;

/** 1, 2, 5, 10, 20 … at any magnitude, ascending from the first that reaches `least`. */
function* roundSteps(least: number): Generator<number, never> {
  for (let power = 10 ** Math.floor(Math.log10(least)); ; power *= 10) {
    yield* [1, 2, 5].map((factor) => exact(factor * power)).filter((step) => step >= least);
  }
}

/** The lowest and highest value, pulled apart when they are the same. */
function extent(
  values: readonly number[],
  { includeZero = false, minSpan = 0 }: DomainOptions,
): [low: number, high: number] {
  if (values.length === 0) return [0, 1];
  const low = values.reduce((a, b) => Math.min(a, b), includeZero ? 0 : Infinity);
  const high = values.reduce((a, b) => Math.max(a, b), includeZero ? 0 : -Infinity);
  const missing = minSpan - (high - low);
  if (missing > 0) return [low - missing / 2, high + missing / 2];
  if (exact(high) > exact(low)) return [low, high];
  const margin = Math.max(1, Math.abs(low) / 100);
  return low === 0 ? [0, 1] : [low - margin, high + margin];
}

/** The tightest domain with round ends that contains every value. */
export function niceDomain(values: readonly number[], options: DomainOptions = {}): Domain {
  const { floor, ceil, minStep = 0, unit = 1 } = options;
  const intervals = Math.max(2, options.intervals ?? 5);
  const [low, high] = extent([...values, floor, ceil].filter(isFiniteNumber), options);
  const steps = roundSteps(exact(Math.max((high - low) / intervals, minStep) / unit));
  for (;;) {
    const step = steps.next().value * unit;
    const first = Math.floor(exact(low / step));
    const last = Math.ceil(exact(high / step));
    if (last - first > intervals) continue;
    return {
      min: low === floor ? floor : exact(first * step),
      max: high === ceil ? ceil : exact(last * step),
      step,
    };
  }
}

/** Ascending: every `pinned` value, and the domain's ends and steps unless they crowd one. */
export function gridTicks({ min, max, step }: Domain, pinned: readonly number[] = []): number[] {
  const ticks = [...new Set(pinned)];
  const candidates = [min, max];
  for (let n = Math.ceil(min / step); n * step < max; n += 1) candidates.push(exact(n * step));
  for (const candidate of candidates) {
    if (ticks.every((tick) => Math.abs(tick - candidate) > step / 2)) ticks.push(candidate);
  }
  return ticks.sort((a, b) => a - b);
}
