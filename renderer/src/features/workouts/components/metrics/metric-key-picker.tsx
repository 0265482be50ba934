/*
 * Lets the user choose which metrics are tracked in a set and in which order. Chips switch a key
 * on or off, a text box adds a key of one's own, and a numberless list moves a key one place
 * forward. The selection belongs to the parent: each change goes out through onChange as a whole
 * new array, and only the typed text and the refusal flag are kept here.
 */
import { arrayMove } from '@dnd-kit/sortable';
import { listAvailableMetricFields, metricFieldDef } from '@shared/training/metric-fields';
import {
  isUsableMetricKey,
  normalizeMetricKey,
  resolveMetricFields,
} from '@shared/training/metric-schema';
import type { ExercisePrescription } from '@shared/training/prescription';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui';
import { FIELD_BOX } from '@/components/ui/field';
import { FilterChip, FilterChips } from '@/components/ui/filter-chips';
import { GlyphButton } from '@/components/ui/glyph-button';
import { cn } from '@/lib/cn';
import { enumLabel } from '@/lib/enum-label';
import { toggled } from '@/lib/toggled';

export interface MetricKeyPickerProps {
  selected: readonly string[];
  /** `named` holds what was typed for a metric of one's own, since its key keeps no umlauts. */
  onChange: (keys: string[], named?: ExercisePrescription['metricFieldDefs']) => void;
  /** Names the custom metrics. */
  schema?: unknown;
}

/** Chooses what is tracked in a set. It holds no form, so it can be inside one. */
export function MetricKeyPicker({ selected, onChange, schema }: MetricKeyPickerProps) {
  const { t } = useTranslation();
  const [typed, setTyped] = useState('');
  const [isRefused, setRefused] = useState(false);
  // Fields from the list come before those from the schema, and find takes the first match, so for
  // a key that is in both the listed field gives the label.
  const named = [...listAvailableMetricFields(), ...resolveMetricFields(schema)];
  const labelOf = (key: string) =>
    enumLabel(t, 'metricField', key, named.find((field) => field.key === key)?.label);
  // Selected keys without a built-in definition get a chip of their own, or there would be no way
  // to switch them off. The chip is there only as long as the key is selected.
  const custom = selected.filter((key) => !metricFieldDef(key));
  const toggle = (key: string) => onChange(toggled(selected, key));

  function addTyped(): void {
    const key = normalizeMetricKey(typed);
    // Set on each try, so a usable entry also clears an earlier refusal. A refused text stays in
    // the box to be corrected.
    setRefused(!isUsableMetricKey(key));
    if (!isUsableMetricKey(key)) return;
    // A key that is already selected is not added twice; the box is just emptied. For a key of
    // one's own the typed text goes along as its label, while typing the name of a built-in metric
    // passes an empty object, as that one has its definition already.
    if (!selected.includes(key))
      onChange([...selected, key], metricFieldDef(key) ? {} : { [key]: { label: typed.trim() } });
    setTyped('');
  }

  return (
    <div className="flex flex-col gap-2">
      <FilterChips>
        {[...listAvailableMetricFields().map(({ key }) => key), ...custom].map((key) => (
          <FilterChip key={key} pressed={selected.includes(key)} onClick={() => toggle(key)}>
            {labelOf(key)}
          </FilterChip>
        ))}
      </FilterChips>
      <div className="flex flex-wrap items-center gap-2">
        <input
          aria-label={t('workouts.metricPicker.custom')}
          aria-invalid={isRefused}
          placeholder={t('workouts.metricPicker.custom')}
          value={typed}
          onChange={({ target }) => setTyped(target.value)}
          onKeyDown={(event) => {
            if (event.key !== 'Enter') return;
            // Enter in a text input would otherwise submit a form around the picker.
            event.preventDefault();
            addTyped();
          }}
          className={cn(FIELD_BOX, 'h-7 w-44')}
        />
        <Button
          type="button"
          variant="secondary"
          size="sm"
          disabled={!typed.trim()}
          onClick={addTyped}
        >
          {t('workouts.metricPicker.add')}
        </Button>
        <ol
          aria-label={t('workouts.metricPicker.order')}
          className="ml-2 flex flex-wrap items-center gap-1 text-2xs text-foreground-muted"
        >
          {selected.map((key, index) => (
            <li key={key} className="flex items-center gap-1">
              {index > 0 && (
                <GlyphButton
                  icon="swap"
                  label={t('workouts.metricPicker.moveEarlier', { metric: labelOf(key) })}
                  onClick={() => onChange(arrayMove([...selected], index, index - 1))}
                />
              )}
              {labelOf(key)}
            </li>
          ))}
        </ol>
      </div>
      {isRefused && (
        <p role="alert" className="text-2xs text-danger-ink">
          {t('workouts.metricPicker.refused')}
        </p>
      )}
    </div>
  );
}
