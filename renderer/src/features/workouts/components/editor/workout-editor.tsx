/*
 * Shows a plan or template for editing, or the state that stands in for it: an error, a notice
 * that it no longer exists, or a spinner. Once there is a structure, the loaded editor builds the
 * scope that the header, days and muscle column share through context. It also holds the chosen
 * day and the list of dictated entries, which the header reports and the entries display as a
 * badge.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { EditorNotice } from '@/components/layout/editor-notice';
import { EmptyState, ErrorState } from '@/components/ui';
import { LoadingState } from '@/components/ui/loading-state';
import { useAiChatViewDetails } from '@/features/ai/hooks/use-ai-chat-view-details';
import { useEditorTabType } from '@/hooks/use-editor-tab-title';
import { cn } from '@/lib/cn';
import { useChosenDay } from '../../hooks/use-chosen-day';
import type { WorkoutStructure } from '../../lib/structure-operations';
import { EditorDays } from './editor-days';
import { EditorHeader } from './editor-header';
import { type EditedWorkout, EditorScopeContext, useNewEditorScope } from './editor-scope';
import { MuscleLoadColumn } from './muscle-load-column';

export function WorkoutEditor(props: EditedWorkout) {
  const { t } = useTranslation();
  const { structure, parentMissing, error, refetch } = props.editor;
  // The structure is tested before the error, so a failed read doesn't take away an editor that
  // already has content. Only with neither of them does `parentMissing` decide between the notice
  // and the spinner.
  if (structure) return <LoadedEditor edited={props} structure={structure} />;
  if (error) {
    const title = t(
      props.mode === 'plan'
        ? 'workouts.editor.planLoadFailedTitle'
        : 'workouts.editor.loadFailedTitle',
    );
    return <ErrorState title={title} error={error} onRetry={refetch} />;
  }
  return parentMissing ? (
    <EmptyState icon="clipboard" title={t('workouts.editor.missing')} />
  ) : (
    <LoadingState />
  );
}

interface LoadedEditorProps {
  edited: EditedWorkout;
  structure: WorkoutStructure;
}

/**
 * A component of its own so that its hooks run only with a structure at hand; they could not
 * follow the early returns above.
 */
function LoadedEditor({ edited, structure }: LoadedEditorProps) {
  const { editor, plan } = edited;
  const { days } = structure;
  const isOwnTab = useEditorTabType() === 'workout-template';
  const chosen = useChosenDay(days, plan?.user_id);
  // Lives only as long as this editor is mounted and only grows, so the badges of earlier
  // dictations stay when another one is added.
  const [dictatedIds, setDictatedIds] = useState<readonly string[]>([]);
  const scope = useNewEditorScope(edited, structure, dictatedIds);
  // Tells the AI chat which client, contract and day are in view. For a template the first two are
  // undefined.
  useAiChatViewDetails(plan ? 'workout_plan' : 'workout_template', {
    clientId: plan?.user_id ?? undefined,
    contractId: plan?.client_contract_id ?? undefined,
    workoutId: chosen.day?.id,
  });

  // Marks the new entries and moves to the day of the first one. An empty list changes neither the
  // marks nor the chosen day.
  function showDictated(entryIds: readonly string[]): void {
    setDictatedIds((ids) => [...ids, ...entryIds]);
    if (entryIds[0]) chosen.choose({ entryId: entryIds[0] });
  }

  // In its own tab the editor fills the full height and has wider side padding; elsewhere it takes
  // the height of its content.
  const inset = isOwnTab ? 'px-6' : 'px-4';
  return (
    <EditorScopeContext value={scope}>
      <div className={cn('@container flex flex-col', isOwnTab && 'h-full')}>
        <div className={cn('border-hairline border-b py-2.5', inset)}>
          <EditorHeader {...edited} structure={structure} onDictated={showDictated} />
        </div>
        <EditorNotice editor={editor} />
        <div className="flex min-h-0 flex-1 @min-[1000px]:flex-row flex-col @max-[1000px]:overflow-y-auto">
          <div className="flex min-w-0 @min-[1000px]:flex-1 flex-col">
            <EditorDays days={days} chosen={chosen} isOwnTab={isOwnTab} inset={inset} />
          </div>
          <MuscleLoadColumn days={days} />
        </div>
      </div>
    </EditorScopeContext>
  );
}
