import { isFiniteNumber } from '@shared/core/guards';
import { clamp } from '@shared/core/numbers';
import { type Domain, type DomainOptions, gridTicks, niceDomain } from './domain';

const MIN_TICK_DISTANCE = 28;
const MAX_COARSENINGS = 4;

export interface AxisTick {
  readonly value: number;
  readonly label: string | null;
}

export interface ValueAxis {
  readonly domain: Domain;
  readonly ticks: readonly AxisTick[];
}

export interface ValueAxisOptions extends Omit<DomainOptions, 'intervals'> {
  /** Pixels. */
  readonly length: number;
  readonly format?: (value: number) => string;
  /** Exactly these values get a tick. */
  readonly steps?: readonly number[];
}

/** An axis that holds the values. With nothing to hold it has lines, but claims no numbers. */
export function valueAxis(values: readonly number[], options: ValueAxisOptions): ValueAxis {
  const { length, steps, floor, ceil } = options;
  const bounds = [floor, ceil].filter(isFiniteNumber);
  const format = values.length + bounds.length > 0 ? options.format : undefined;
  const intervals = clamp(Math.floor(length / MIN_TICK_DISTANCE), 3, 5);

  for (let round = 0, { minStep } = options; ; round += 1) {
    const domain = niceDomain(values, { ...options, intervals, minStep });
    const ticks = (steps ?? gridTicks(domain, bounds)).map((value) => ({
      value,
      label: format?.(value) ?? null,
    }));
    // Steps finer than the format would put one number on two lines.
    const repeats = format && new Set(ticks.map(({ label }) => label)).size < ticks.length;
    if (!repeats || steps || round === MAX_COARSENINGS) return { domain, ticks };
    minStep = domain.step * 2;
  }
}
