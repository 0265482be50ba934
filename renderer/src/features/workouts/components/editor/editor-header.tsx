/*
 * Fills the common header of plan editors with what a workout needs: its name, its description and
 * a button for dictation. Name and description are read from the structure, and edits of them go
 * back through the scope's operations. When read-only, the fields stay visible but dictation is
 * left out.
 */
import { useTranslation } from 'react-i18next';
import { NameField } from '@/components/name-field';
import { Textarea } from '@/components/ui';
import { PlanEditorHeader } from '@/features/plans/components/plan-editor-header';
import { toWorkoutPlanView } from '@/features/plans/hooks/use-client-workout-plans';
import type { WorkoutStructure } from '../../lib/structure-operations';
import { DictationButton } from '../dictation/dictation-button';
import { type EditedWorkout, useEditorScope } from './editor-scope';

interface EditorHeaderProps extends EditedWorkout {
  structure: WorkoutStructure;
  /**
   * Gets the ids of the entries that dictation has added.
   */
  onDictated: (entryIds: readonly string[]) => void;
}

/** The fields of the template or plan itself, and the dictation of new entries. */
export function EditorHeader({ mode, editor, plan, structure, onDictated }: EditorHeaderProps) {
  const { t } = useTranslation();
  const { operations, readOnly } = useEditorScope();
  const { name, description, days } = structure;
  // A description that was emptied is stored as null and shown as a blank text again. The
  // dictation button gets the editor's flush, the same call with which a failed save is tried
  // again.
  return (
    <PlanEditorHeader
      mode={mode}
      name={editor.template?.name ?? ''}
      clientId={plan?.user_id}
      plan={plan && toWorkoutPlanView(plan)}
      description={description}
      metadataLabel={t('workouts.editor.details')}
      nameField={
        <NameField
          aria-label={t('workouts.templateList.name')}
          name={name}
          readOnly={readOnly}
          onRename={operations.rename}
          className="field-sizing-content w-auto min-w-[min(100%,20rem)] max-w-full font-semibold text-sm"
        />
      }
      metadata={
        <Textarea
          label={t('workouts.templateList.description')}
          readOnly={readOnly}
          value={description ?? ''}
          onChange={({ target }) => operations.describe(target.value || null)}
          className="max-w-160"
        />
      }
      actions={
        !readOnly && <DictationButton days={days} flush={editor.flush} onAdded={onDictated} />
      }
    />
  );
}
