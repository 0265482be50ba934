/*
 * Edits what sets off a triggered generator: the trigger type, its thresholds and the cooldown.
 * Choosing a type loads its defaults from the trigger registry into the draft form, and the type's
 * `thresholdFields` then decide which threshold inputs are drawn. Each threshold input keeps the
 * raw text for itself while typing and passes only clamped numbers up to the draft.
 */
import { DAY_MS, MINUTE_MS } from '@shared/days/civil-day';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Input } from '@/components/ui';
import { SearchableSelect } from '@/components/ui/searchable-select';
import { formatUpTo } from '@/lib/format';
import {
  clampThreshold,
  getTriggerType,
  TRIGGER_CATEGORIES,
  TRIGGER_TYPES,
  type TriggerThresholdField,
} from '../../lib/trigger-registry';
import { type GeneratorDraft, numberField } from './generator-fields';

export function TriggerFields({ form: { values, change, errorOf } }: { form: GeneratorDraft }) {
  const { t } = useTranslation();
  function choose(key: string) {
    const type = getTriggerType(key);
    // Picking the current trigger again must not go on, because the defaults below would replace
    // thresholds and a cooldown that were already edited. A key that the registry doesn't know is
    // ignored too.
    if (!type || key === values.trigger_type) return;
    change({
      trigger_type: key,
      trigger_thresholds: type.defaultThreshold,
      trigger_cooldown_minutes: type.defaultCooldownMinutes,
    });
  }
  // The cooldown is stored in minutes and repeated in days as a hint once it reaches a full day:
  // 2160 minutes read as 1.5 days, while 720 give 0.5 and show no hint.
  const cooldownDays = ((values.trigger_cooldown_minutes ?? 0) * MINUTE_MS) / DAY_MS;
  // The trigger type is part of each threshold's key, so a field of the same name under another
  // trigger starts as a new input without the text typed before. A threshold change copies the
  // object, which leaves the registry's default object unmodified.
  return (
    <>
      <SearchableSelect
        label={t('taskGenerators.trigger')}
        error={errorOf('trigger_type')}
        value={values.trigger_type}
        onChange={choose}
        groups={TRIGGER_CATEGORIES.map((key) => ({
          key,
          label: t(`taskGenerators.categories.${key}`),
        }))}
        options={TRIGGER_TYPES.map(({ key, category, implemented }) => ({
          value: key,
          group: category,
          label: t(`taskGenerators.triggers.${key}`),
          disabled: !implemented,
          hint: implemented ? undefined : t('taskGenerators.notEvaluated'),
        }))}
      />
      <div className="grid grid-cols-2 gap-3">
        {getTriggerType(values.trigger_type)?.thresholdFields.map((field) => (
          <ThresholdInput
            key={`${values.trigger_type} ${field.name}`}
            field={field}
            value={values.trigger_thresholds?.[field.name]}
            onChange={(value) =>
              change({ trigger_thresholds: { ...values.trigger_thresholds, [field.name]: value } })
            }
          />
        ))}
        <Input
          label={t('taskGenerators.cooldown')}
          unit={t('taskGenerators.units.minutes')}
          hint={
            cooldownDays >= 1 &&
            `${formatUpTo(cooldownDays, 1)} ${t('taskGenerators.units.days', { count: cooldownDays })}`
          }
          min={0}
          error={errorOf('trigger_cooldown_minutes')}
          {...numberField(values.trigger_cooldown_minutes, (minutes) =>
            change({ trigger_cooldown_minutes: minutes }),
          )}
        />
      </div>
    </>
  );
}

interface ThresholdInputProps {
  field: TriggerThresholdField;
  value: number | undefined;
  onChange: (value: number) => void;
}

/** Shows what is typed until the focus leaves, then the clamped value that will be saved. */
function ThresholdInput({ field, value, onChange }: ThresholdInputProps) {
  const { t } = useTranslation();
  // Undefined means that the saved number is shown. An empty string counts as typed text, so the
  // input can be cleared without the old number jumping back.
  const [typed, setTyped] = useState<string>();
  return (
    <Input
      type="number"
      label={t(`taskGenerators.thresholdFields.${field.name}`)}
      unit={t(`taskGenerators.units.${field.unit}`, { count: value ?? 0 })}
      min={field.min}
      max={field.max}
      step={field.step}
      value={typed ?? value ?? ''}
      onChange={({ target }) => {
        // The raw text is kept before any check, so that clamping can't rewrite the input in the
        // middle of typing: with a minimum of 10, the 1 of "15" would otherwise turn into 10 at
        // once.
        setTyped(target.value);
        // Nonsense leaves the number as it was.
        if (!target.validity.badInput) onChange(clampThreshold(field, target.valueAsNumber));
      }}
      onBlur={() => setTyped(undefined)}
    />
  );
}
