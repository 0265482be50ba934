import { isOneOf } from '@shared/core/guards';
import { clamp } from '@shared/core/numbers';
import {
  PROGRAM_STUDIO_METRICS,
  type StudioEntry,
  type StudioSource,
} from '@shared/programs/studio-source';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { NumberInput } from '@/components/number-input';
import { Input, Select } from '@/components/ui';
import { CustomSelect } from '@/components/ui/custom-select';
import { entriesOf, isSwimming, metricsOf } from '../lib/studio-structure';
import { TargetEditor } from './target-editor';

interface EntryFieldsProps {
  source: StudioSource;
  entry: StudioEntry;
  /** An exception holds only sets and targets. */
  isException: boolean;
  onChange: (part: Partial<StudioEntry>) => void;
}

export function EntryFields({ source, entry, isException, onChange }: EntryFieldsProps) {
  const { t } = useTranslation();
  const { targets, exercise_id, activity_type, id } = entry;
  const lines = useMemo(() => {
    const alike = entriesOf(source.blocks).filter(
      (other) =>
        other.id === id ||
        (other.exercise_id === exercise_id && other.activity_type === activity_type),
    );
    return [...new Map(alike.map(({ track_id, label }) => [track_id, label]))].map(
      ([value, label], index) => ({ value, label: `${index + 1}. ${label}` }),
    );
  }, [source, id, exercise_id, activity_type]);

  return (
    <>
      <div className="grid grid-cols-[3fr_1fr_2fr] items-start gap-2">
        <Input
          label={t('programStudio.label')}
          disabled={isException}
          value={entry.label}
          onChange={({ target }) => onChange({ label: target.value })}
        />
        <NumberInput
          autoFocus
          label={t('programStudio.sets')}
          min={1}
          step={1}
          value={entry.sets}
          onChange={(sets) => onChange({ sets: clamp(Math.round(sets ?? 1), 1, 100) })}
        />
        <Select
          label={t('programStudio.line')}
          disabled={isException}
          value={entry.track_id}
          options={lines}
          onChange={({ target }) => onChange({ track_id: target.value })}
        />
      </div>
      {metricsOf(targets).map((metric) => {
        const { [metric]: target, ...others } = targets;
        return (
          target && (
            <TargetEditor
              key={metric}
              metric={metric}
              target={target}
              swimming={isSwimming(entry)}
              references={source.references}
              isException={isException}
              onChange={(next) => onChange({ targets: { ...targets, [metric]: next } })}
              onRemove={() => onChange({ targets: others })}
            />
          )
        );
      })}
      <div className="w-48">
        <CustomSelect
          value=""
          aria-label={t('programStudio.addTarget')}
          placeholder={t('programStudio.addTarget')}
          options={PROGRAM_STUDIO_METRICS.filter((metric) => !targets[metric]).map((value) => ({
            value,
            label: t(`programStudio.metric_${value}`),
          }))}
          onChange={(metric) =>
            isOneOf(PROGRAM_STUDIO_METRICS, metric) &&
            onChange({ targets: { ...targets, [metric]: { mode: 'fixed', value: 0 } } })
          }
        />
      </div>
      <Input
        label={t('programStudio.notes')}
        disabled={isException}
        value={entry.notes ?? ''}
        onChange={({ target }) => onChange({ notes: target.value || undefined })}
      />
    </>
  );
}
