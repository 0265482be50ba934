/*
 * Renders inputs for the quantities that a programme's targets refer to, such as a maximum in kg
 * or a pace. The unit decides between a clock-style field and a plain number field, and both
 * report a cleared value as undefined. The list version keeps a record of values by reference key
 * and hands a new record to its caller on a change.
 */
import type { StudioReference } from '@shared/programs/studio-source';
import { useTranslation } from 'react-i18next';
import { NumberInput } from '@/components/number-input';
import { clockReader, formatStudioQuantity } from '../lib/studio-values';
import { TimeInput } from './time-input';

interface ProgramReferenceInputProps {
  label: string;
  unit: StudioReference['unit'];
  /**
   * Undefined stands for no value, which is different from 0.
   */
  value: number | undefined;
  onChange: (value: number | undefined) => void;
  hint?: string;
}

export function ProgramReferenceInput({
  label,
  unit,
  value,
  onChange,
  hint,
}: ProgramReferenceInputProps) {
  const { t } = useTranslation();
  // Both units are held in seconds but written in different notations, so the label names the
  // notation. The key remounts the field when the unit changes, otherwise text typed in the old
  // notation could stay in it.
  if (unit === 's' || unit === 's/km') {
    const notation = t(unit === 's' ? 'programStudio.timeInput' : 'programStudio.paceInput');
    return (
      <TimeInput
        key={unit}
        label={`${label} · ${notation}`}
        hint={hint}
        seconds={value}
        read={clockReader(unit === 's' ? 'duration_seconds' : 'pace')}
        onChange={onChange}
      />
    );
  }
  // A count, an RPE or a zone shows its bare label, while a label "Max" in kg becomes "Max (kg)".
  // Weights and RPE accept fractions, the other units step by 1.
  return (
    <NumberInput
      label={['count', 'rpe', 'zone'].includes(unit) ? label : `${label} (${unit})`}
      hint={hint}
      min={0}
      step={unit === 'kg' || unit === 'rpe' ? 'any' : 1}
      value={value}
      onChange={(number) => onChange(number ?? undefined)}
    />
  );
}

type Values = Record<string, number>;

interface ReferenceValuesProps {
  references: readonly StudioReference[];
  values: Values;
  onChange: (values: Values) => void;
}

/** A client's own values. Where one is missing, the example is used. */
export function ReferenceValues({ references, values, onChange }: ReferenceValuesProps) {
  const { t } = useTranslation();
  return references.map(({ key, label, unit, example_value }) => (
    <ProgramReferenceInput
      key={key}
      label={label}
      unit={unit}
      hint={t('programStudio.exampleHint', { value: formatStudioQuantity(example_value, unit) })}
      value={values[key]}
      onChange={(value) => {
        // A cleared value loses its key instead of being stored as undefined. Clearing max in {
        // max: 200, row: 90 } leaves { row: 90 }, and the example counts for max again.
        const { [key]: _, ...others } = values;
        onChange(value === undefined ? others : { ...others, [key]: value });
      }}
    />
  ));
}
