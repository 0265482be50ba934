import { roundTo } from '@shared/core/numbers';
import { driftClass, signed } from '../lib/pack-format';

/** A signed figure in the tone of its direction. */
export function Drift({
  value,
  decimals = 1,
  unit = '',
}: {
  value: number | null;
  decimals?: number;
  unit?: string;
}) {
  return (
    <span className={driftClass(value && roundTo(value, decimals))}>
      {signed(value, decimals)}
      {value !== null && unit}
    </span>
  );
}
