/*
 * Shows one dictated entry in the review list: its exercise or activity, a summary of its sets,
 * and badges for what needs a look. The resolved exercise id decides how the name appears, and the
 * user can switch to another candidate, search for a different exercise, or remove the entry.
 * These choices are dispatched as actions with the entry's id; only whether the picker is open is
 * kept here.
 */
import {
  activityTypeLabel,
  canonicalActivityType,
  catalogLanguage,
} from '@shared/training/activity-catalogue';
import type { DictationEntry } from '@shared/training/dictation-draft';
import { type Dispatch, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, InlineSelect } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { RemoveButton } from '@/components/ui/remove-button';
import { ExercisePickerModal } from '@/features/exercises/components/picker/exercise-picker-modal';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { enumLabel } from '@/lib/enum-label';
import { formatRpe } from '@/lib/format';
import { resolvedExerciseId } from '../../lib/dictation/apply-plan';
import type { DictationAction } from '../../lib/dictation/dictation-state';
import { summarizeSets } from '../../lib/dictation/summarize-sets';

interface ReviewEntryProps {
  entry: DictationEntry;
  /** The day that is extended has this exercise already, and gets it a second time. */
  isThere: boolean;
  /**
   * Takes precedence over the ambiguous status, so a row never shows both badges.
   */
  isUnresolved: boolean;
  dispatch: Dispatch<DictationAction>;
}

export function ReviewEntry({ entry, isThere, isUnresolved, dispatch }: ReviewEntryProps) {
  const { t, i18n } = useTranslation();
  const [isPicking, setPicking] = useState(false);
  const {
    id: entryId,
    spoken_name: spoken,
    resolution: { status, candidates },
  } = entry;
  // Null while no exercise is settled; the row then falls back to the spoken name.
  const exerciseId = resolvedExerciseId(entry);
  // Activities are named from the catalogue in the current language, exercises from the candidate
  // with the resolved id. If no candidate has that id the name is undefined, and the spoken words
  // are shown instead.
  const name =
    entry.kind === 'activity'
      ? activityTypeLabel(
          canonicalActivityType(entry.activity_type),
          catalogLanguage(i18n.language),
        )
      : candidates.find((each) => each.exercise_id === exerciseId)?.name;
  // The summary gets its words and units from here, so it needs no translation function itself.
  // One of these values comes from the hook useUnitSystem, so this call must run on each render
  // and must not move behind a condition. An empty summary is shown as default sets.
  const summary = summarizeSets(
    entry.sets,
    {
      rest: (seconds) => t('workouts.dictation.review.rest', { seconds }),
      rpe: (value) => `RPE ${formatRpe(value)}`,
      warmup: enumLabel(t, 'setType', 'warmup'),
      amrap: enumLabel(t, 'setType', 'amrap'),
      units: useUnitSystem(),
    },
    entry.kind,
  );
  // The dropdown needs a resolved id and at least two candidates: with one candidate there is
  // nothing to choose, and without an id there is no value to select. An unresolved entry
  // therefore shows plain text and is settled through the search button, which only entries of
  // kind exercise have. The dictated source text is the tooltip of the name.
  return (
    <li className="flex min-h-8 items-center gap-2">
      <div title={entry.source_text} className="w-56 shrink-0">
        {exerciseId && candidates.length > 1 ? (
          <InlineSelect
            aria-label={t('workouts.dictation.review.exerciseFor', { spoken })}
            value={exerciseId}
            options={candidates.map((each) => ({ value: each.exercise_id, label: each.name }))}
            onChange={({ target }) =>
              dispatch({ type: 'candidate_chosen', entryId, exerciseId: target.value })
            }
          />
        ) : (
          <p className="truncate font-medium">{name ?? spoken}</p>
        )}
      </div>
      <p className="min-w-0 flex-1 text-foreground-muted">
        {[summary || t('workouts.dictation.review.defaultSets'), entry.notes]
          .filter(Boolean)
          .join(' · ')}
      </p>
      {isUnresolved && <Badge variant="danger">{t('workouts.dictation.review.unmatched')}</Badge>}
      {!isUnresolved && status === 'ambiguous' && (
        <Badge variant="warning">{t('workouts.dictation.review.ambiguous', { spoken })}</Badge>
      )}
      {isThere && <Badge variant="warning">{t('workouts.dictation.review.isThere')}</Badge>}
      {entry.kind === 'exercise' && (
        <GlyphButton
          icon="search"
          label={t('workouts.dictation.review.pick')}
          onClick={() => setPicking(true)}
        />
      )}
      <RemoveButton
        icon="trash"
        label={t('workouts.editor.removeEntry')}
        onClick={() => dispatch({ type: 'entry_removed', entryId })}
      />
      {isPicking && (
        <ExercisePickerModal
          onCancel={() => setPicking(false)}
          onSelect={(pick) => {
            // The name goes along with the id because the exercise picked need not be among the
            // candidates, which is where this row looks up names.
            dispatch({
              type: 'exercise_picked',
              entryId,
              exerciseId: pick.exerciseId,
              name: pick.exerciseName,
            });
            // The picker is mounted only while this flag is true, so clearing it closes the picker
            // after a choice.
            setPicking(false);
          }}
        />
      )}
    </li>
  );
}
