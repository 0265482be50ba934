/*
 * Edits one target of an exercise: what it is based on, its value, its weekly step and its
 * rounding. The value field changes with the target, between a percentage, a number and a clock
 * time, and converts between what is shown and what is stored. Changes leave as functions from the
 * latest target to a new one, so the caller can apply the same edit to weeks whose targets differ.
 */
import { roundTo } from '@shared/core/numbers';
import { withBasis } from '@shared/programs/studio-preview';
import type { StudioMetric, StudioReference, StudioTarget } from '@shared/programs/studio-source';
import { metricFieldDef } from '@shared/training/metric-fields';
import { useTranslation } from 'react-i18next';
import { NumberInput } from '@/components/number-input';
import { Select } from '@/components/ui';
import { RemoveButton } from '@/components/ui/remove-button';
import { clockReader, clockScale, isClockMetric, STUDIO_UNITS } from '../lib/studio-values';
import { TimeInput } from './time-input';

interface TargetValueInputProps {
  metric: StudioMetric;
  target: StudioTarget;
  swimming: boolean;
  onValue: (value: number) => void;
}

/**
 * A share is stored as a fraction and typed as a percentage: 0.7 shows as 70, and 80 is stored as
 * 0.8. Rounding to three places hides the noise of floating point, as 0.07 * 100 gives
 * 7.000000000000001. A cleared field counts as 0.
 */
export function TargetValueInput({ metric, target, swimming, onValue }: TargetValueInputProps) {
  const { t } = useTranslation();
  if (target.mode === 'reference') {
    return (
      <NumberInput
        step="any"
        label={t('programStudio.percentage')}
        value={roundTo(target.value * 100, 3)}
        onChange={(percent) => onValue((percent ?? 0) / 100)}
      />
    );
  }
  if (!isClockMetric(metric)) {
    // The limits come from the shared definitions of training fields, where the expected RPE is
    // listed as rpe. A metric without a definition may be 0 or more, with no upper limit.
    const { min = 0, max } = metricFieldDef(metric === 'expected_rpe' ? 'rpe' : metric) ?? {};
    return (
      <NumberInput
        min={min}
        max={max}
        step={metric === 'weight_kg' || metric === 'expected_rpe' ? 'any' : 1}
        label={t('programStudio.targetValue')}
        unit={STUDIO_UNITS[metric]}
        value={target.value}
        onChange={(value) => onValue(value ?? 0)}
      />
    );
  }
  // The scale turns the stored value into the seconds on display, and typing multiplies by it
  // again. Both directions must use the same scale, or a value would drift when it is edited.
  const scale = clockScale(metric, swimming);
  const notation = metric !== 'pace' ? 'timeInput' : swimming ? 'swimPaceInput' : 'paceInput';
  // When the field reports no time, nothing is passed on and the target keeps its last value.
  return (
    <TimeInput
      label={t(`programStudio.${notation}`)}
      seconds={target.value / scale}
      read={clockReader(metric)}
      onChange={(seconds) => seconds !== undefined && onValue(seconds * scale)}
    />
  );
}

interface TargetEditorProps extends Omit<TargetValueInputProps, 'onValue'> {
  /** As the client has them. */
  references: readonly StudioReference[];
  /** An exception states one week's value: it has no increment, and can't take a metric away. */
  isException: boolean;
  /** Its value is about to be typed. */
  isNew: boolean;
  /** Takes only what was typed, because it may be meant for weeks with other values. */
  onChange: (change: (target: StudioTarget) => StudioTarget) => void;
  /**
   * Separate from onChange, because a function from target to target can't express that the target
   * is gone.
   */
  onRemove: () => void;
}

/** The menu that added the target keeps the focus otherwise. */
const enterValue = (fields: HTMLFieldSetElement | null) => fields?.querySelector('input')?.focus();

export function TargetEditor({
  references,
  isException,
  isNew,
  onChange,
  onRemove,
  ...input
}: TargetEditorProps) {
  const { t } = useTranslation();
  const { metric, target } = input;
  // Names the whole group as well as its first select, which is how the weight's fields are told
  // apart from another metric's.
  const name = t(`programStudio.metric_${metric}`);
  /** Steps are typed in the unit that the value is shown in: a swimmer's per 100 m. */
  const step = (field: 'weekly_increment' | 'round_to', unit = STUDIO_UNITS[metric]) => {
    // A step in percent is stored as a fraction: 2.5 typed is kept as 0.025 and shown as 0.025 /
    // 0.01 = 2.5. Passing undefined as the unit falls back to the metric's own.
    const scale = unit === '%' ? 0.01 : clockScale(metric, input.swimming);
    // A missing step stays undefined and leaves the field empty. The hint about seconds appears
    // for clock metrics that have no unit to show.
    return {
      step: 'any' as const,
      unit,
      hint: isClockMetric(metric) && !unit ? t('programStudio.inSeconds') : undefined,
      value: target[field] && roundTo(target[field] / scale, 6),
      // Clearing the field removes the step, it does not set it to 0.
      onChange: (typed: number | null) =>
        onChange((latest) => ({ ...latest, [field]: typed === null ? undefined : typed * scale })),
    };
  };
  // Mode and reference are written together with a typed value, because the number means nothing
  // without them: 0.7 is a share of a reference in one mode and a plain amount in the other. A
  // week that had another basis takes over this one along with the value.
  const { mode, reference_key, increment_mode } = target;
  // The empty string stands for a fixed value in the select and is passed to withBasis as such.
  // The focus callback is defined outside the component, so it is the same function on each
  // render; an inline one would be called again each time and pull the focus back while somebody
  // types elsewhere.
  return (
    <fieldset
      ref={isNew ? enterValue : undefined}
      aria-label={name}
      className="grid grid-cols-[4fr_3fr_3fr_3fr_auto] items-start gap-2"
    >
      <Select
        label={name}
        value={mode === 'fixed' ? '' : reference_key}
        options={[
          { value: '', label: t('programStudio.fixed') },
          ...references.map(({ key, label }) => ({ value: key, label })),
        ]}
        onChange={({ target: { value: key } }) =>
          onChange((latest) => withBasis(latest, key, references))
        }
      />
      <TargetValueInput
        {...input}
        onValue={(value) => onChange((latest) => ({ ...latest, mode, reference_key, value }))}
      />
      <NumberInput
        label={t('programStudio.weeklyIncrement')}
        disabled={isException}
        {...step('weekly_increment', increment_mode === 'percent' ? '%' : undefined)}
      />
      <NumberInput label={t('programStudio.roundTo')} min={0} {...step('round_to')} />
      <div className="mt-7">
        <RemoveButton
          icon="trash"
          label={t('programStudio.removeTarget')}
          disabled={isException}
          onClick={onRemove}
        />
      </div>
    </fieldset>
  );
}
