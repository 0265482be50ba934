/*
 * Renders the fields of one entry: name, sets, line, targets and notes. It holds no copy of the
 * entry; each change goes up as a function of the latest entry. Targets are stored by metric, one
 * at most for each, so the menu for adding offers only the metrics not yet in use. For an
 * exception the name, line and notes are disabled, while sets and targets stay open.
 */
import { isOneOf } from '@shared/core/guards';
import { clamp } from '@shared/core/numbers';
import {
  PROGRAM_STUDIO_METRICS,
  type StudioEntry,
  type StudioMetric,
  type StudioReference,
  type StudioSource,
} from '@shared/programs/studio-source';
import { joinFacts } from '@shared/text/join-facts';
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { NumberInput } from '@/components/number-input';
import { Input, Select } from '@/components/ui';
import { CustomSelect } from '@/components/ui/custom-select';
import type { EntryChange } from '../lib/studio-entry-edit';
import { isSameExercise, isSwimming, metricsOf, standsOf } from '../lib/studio-structure';
import { TargetEditor } from './target-editor';

interface EntryFieldsProps {
  source: StudioSource;
  /**
   * Passed through to the target editors.
   */
  references: readonly StudioReference[];
  entry: StudioEntry;
  /** An exception holds only sets and targets. */
  isException: boolean;
  /**
   * Gets a function, not a new entry. The caller has to run it on its latest entry, so that
   * changes following each other quickly don't undo one another.
   */
  onChange: (change: EntryChange) => void;
}

export function EntryFields({
  source,
  references,
  entry,
  isException,
  onChange,
}: EntryFieldsProps) {
  const { t } = useTranslation();
  // The metric added last, whose editor is told that it is new. Adding another one moves the mark.
  const [added, setAdded] = useState<StudioMetric>();
  const { targets, label, track_id, exercise_id, activity_type } = entry;
  // The lines this entry can belong to, one for each `track_id` used by the same exercise anywhere
  // in the program. The numbers in front keep lines with equal names apart.
  const lines = useMemo(() => {
    const alike = standsOf(source.blocks, (other) =>
      isSameExercise(other, { exercise_id, activity_type }),
    );
    // A Map keeps a key at its first position but takes its last value. With the tracks A, B, A
    // there are two lines: A is number 1 and is named after its later place, B is number 2.
    const names = new Map(
      alike.map(({ entry, session }) => [entry.track_id, joinFacts(entry.label, session.name)]),
    );
    // An exercise that was just put in another's place begins a line of its own.
    if (!names.has(track_id)) names.set(track_id, label);
    return [...names].map(([value, name], index) => ({ value, label: `${index + 1}. ${name}` }));
  }, [source, track_id, label, exercise_id, activity_type]);
  // Merges into the latest entry, not the rendered one, so fields it doesn't name keep their
  // newest values.
  const set = (part: Partial<StudioEntry>) => onChange((latest) => ({ ...latest, ...part }));
  // The same for targets: the function gets the latest targets and returns the whole new set.
  const setTargets = (change: (targets: StudioEntry['targets']) => StudioEntry['targets']) =>
    onChange((latest) => ({ ...latest, targets: change(latest.targets) }));

  // Sets are kept a whole number from 1 to 100: an empty field gives 1, 2.6 gives 3 and 250 gives
  // 100. Emptied notes are stored as undefined, not as ''.
  return (
    <>
      <div className="grid grid-cols-[3fr_1fr_2fr] items-start gap-2">
        <Input
          label={t('common.name')}
          disabled={isException}
          value={entry.label}
          onChange={({ target }) => set({ label: target.value })}
        />
        <NumberInput
          autoFocus
          label={t('programStudio.sets')}
          min={1}
          step={1}
          value={entry.sets}
          onChange={(sets) => set({ sets: clamp(Math.round(sets ?? 1), 1, 100) })}
        />
        <Select
          label={t('programStudio.line')}
          disabled={isException}
          value={entry.track_id}
          options={lines}
          onChange={({ target }) => set({ track_id: target.value })}
        />
      </div>
      {metricsOf(targets).map((metric) => {
        // Changes start from the latest target of this metric, or from this rendered one if the
        // latest entry has none. Removing drops the key itself, which puts the metric back in the
        // menu.
        const target = targets[metric];
        return (
          target && (
            <TargetEditor
              key={metric}
              metric={metric}
              target={target}
              swimming={isSwimming(entry)}
              references={references}
              isException={isException}
              isNew={metric === added}
              onChange={(change) =>
                setTargets((latest) => ({ ...latest, [metric]: change(latest[metric] ?? target) }))
              }
              onRemove={() => setTargets(({ [metric]: _removed, ...others }) => others)}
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
          onChange={(metric) => {
            // The menu reports a plain string; this check narrows it to a metric and ignores
            // anything else.
            if (!isOneOf(PROGRAM_STUDIO_METRICS, metric)) return;
            setAdded(metric);
            // A new target starts as a fixed 0. The menu's own value stays '', so it shows its
            // placeholder again and is ready for the next metric.
            setTargets((latest) => ({ ...latest, [metric]: { mode: 'fixed', value: 0 } }));
          }}
        />
      </div>
      <Input
        label={t('common.notes')}
        disabled={isException}
        value={entry.notes ?? ''}
        onChange={({ target }) => set({ notes: target.value || undefined })}
      />
    </>
  );
}
