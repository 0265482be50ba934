/*
 * Renders the top line of one entry in a workout day: its name, status badges, note field and,
 * unless the editor is read-only, its buttons. The entry arrives as a finished view, while the
 * operations and the read-only flag come from the editor scope. Note edits, a new activity type
 * and removal go straight to `operations` with the day id and entry id; a superset change goes to
 * the parent's callback instead. The one piece of state kept here is whether the activity picker
 * is open.
 */
import { cycleSupersetId, SUPERSET_LABELS } from '@shared/training/supersets';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { DeleteButton } from '@/components/delete-button';
import { Badge, UIcon } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { cn } from '@/lib/cn';
import type { WorkoutExerciseInTemplate } from '../../lib/entry-view';
import { supersetInk } from '../../lib/superset-ink';
import { NoteField } from '../note-field';
import { ActivityPickerDialog } from './activity-picker-dialog';
import { useEditorScope } from './editor-scope';

interface EntryHeadProps {
  dayId: string;
  view: WorkoutExerciseInTemplate;
  /**
   * Affects only the badge; whether an entry counts as progressed is decided by the parent.
   */
  hasProgressed: boolean;
  /** Missing where the entry's prescription can't be changed. */
  onSupersetChange?: (supersetId: string | undefined) => void;
}

/**
 * Superset handling has three cases. Without a `supersetId` there is no badge and the button
 * offers to mark the entry; with one, the same button moves on to whatever `cycleSupersetId`
 * returns, which may be undefined. An id that `SUPERSET_LABELS` lacks still gets its badge, with
 * an empty label. A note that is cleared is passed on as null, not as an empty string.
 */
export function EntryHead({ dayId, view, hasProgressed, onSupersetChange }: EntryHeadProps) {
  const { t } = useTranslation();
  const { operations, readOnly, exercises, dictatedIds } = useEditorScope();
  const [isRetyping, setRetyping] = useState(false);
  const {
    id,
    exerciseId,
    exerciseName: name,
    prescription: { supersetId },
  } = view;
  const isActivity = view.kind === 'activity';
  // An entry with a null `exerciseId` never counts as loading, as there is no id to look up. The
  // heading is made invisible rather than left out, so the badges beside it don't jump when the
  // name arrives. Once loading has ended, an id that is still unknown shows the name the view
  // carries.
  const isNameLoading =
    exercises.isLoading && exerciseId !== null && !exercises.names.has(exerciseId);
  return (
    <header className="group/head flex items-start gap-2 py-0.5 pl-7">
      <div className="flex h-6 min-w-0 shrink-0 items-center gap-2">
        <h4
          title={name}
          className={cn('max-w-72 truncate font-semibold', isNameLoading && 'invisible')}
        >
          {name}
        </h4>
        {isActivity && (
          <Badge>
            <UIcon name="run" size={12} />
            {t('workouts.editor.activity')}
          </Badge>
        )}
        {supersetId && (
          <Badge className={supersetInk(supersetId)}>
            {t('workouts.editor.superset', { label: SUPERSET_LABELS[supersetId] ?? '' })}
          </Badge>
        )}
        {hasProgressed && (
          <Badge variant="success">
            <UIcon name="trending-up" size={12} />
            {t('workouts.editor.progressed')}
          </Badge>
        )}
        {dictatedIds.includes(id) && (
          <Badge variant="secondary">{t('workouts.editor.dictated')}</Badge>
        )}
      </div>
      <NoteField
        aria-label={t('workouts.editor.entryNote', { name })}
        placeholder={t('workouts.editor.addNote')}
        readOnly={readOnly}
        value={view.notes ?? ''}
        onChange={({ target }) => operations.updateExerciseNotes(dayId, id, target.value || null)}
        className="not-focus:not-group-hover/head:placeholder:text-transparent"
      />
      {!readOnly && (
        <div className="flex">
          {isActivity && (
            <GlyphButton
              icon="swap"
              label={t('workouts.editor.changeActivity')}
              onClick={() => setRetyping(true)}
            />
          )}
          {onSupersetChange && (
            <GlyphButton
              icon="link"
              className={supersetId && supersetInk(supersetId)}
              label={t(
                supersetId ? 'workouts.editor.nextSuperset' : 'workouts.editor.markSuperset',
              )}
              onClick={() => onSupersetChange(cycleSupersetId(supersetId))}
            />
          )}
          <DeleteButton
            name={name}
            label={t('workouts.editor.removeEntry')}
            aria-label={`${t('workouts.editor.removeEntry')}: ${name}`}
            message={t('workouts.editor.removeEntryMessage', { name })}
            confirmLabel={t('common.remove')}
            onDelete={() => operations.removeExercise(dayId, id)}
          />
        </div>
      )}
      {isRetyping && (
        <ActivityPickerDialog
          onCancel={() => setRetyping(false)}
          onSelect={(type) => {
            // The change goes out first and the picker closes after it; cancelling closes it
            // without any operation.
            operations.setActivityType(dayId, id, type);
            setRetyping(false);
          }}
        />
      )}
    </header>
  );
}
