import { metricUnitFor } from '@shared/metrics/catalogue';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { metricStepFor, unitScale } from '@/lib/format';
import { NumberInput, type NumberInputProps } from './number-input';

interface MetricValueInputProps extends Omit<NumberInputProps, 'unit' | 'step'> {
  metricKey: string;
}

/** A metric's value, read and typed in the user's units. Outside it is always the stored one. */
export function MetricValueInput({ metricKey, value, onChange, ...field }: MetricValueInputProps) {
  const unit = unitScale(metricUnitFor(metricKey), useUnitSystem());
  return (
    <NumberInput
      {...field}
      {...(unit.label && { unit: unit.label })}
      step={metricStepFor(metricKey)}
      value={typeof value === 'number' ? unit.toShown(value) : value}
      onChange={(shown) => onChange(shown === null ? null : unit.toStored(shown))}
    />
  );
}
