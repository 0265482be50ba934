import { planAnchorDay } from '@shared/analytics/planned-days';
import type { TableRow } from '@shared/sdk/table-row';
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { EditorNotice } from '@/components/layout/editor-notice';
import { PlanEditorHeader } from '@/components/layout/plan-editor-header';
import { EmptyState, ErrorState, Textarea } from '@/components/ui';
import { LoadingState } from '@/components/ui/loading-state';
import { useAiChatViewDetails } from '@/features/ai/hooks/use-ai-chat-view-details';
import { currentActorScope, useActorScope } from '@/hooks/use-actor-scope';
import {
  type PlanEditorMode,
  useEditorTabTitle,
  useEditorTabType,
} from '@/hooks/use-editor-tab-title';
import { useTablePermission } from '@/hooks/use-table-permission';
import { cn } from '@/lib/cn';
import { useChosenDay } from '../../hooks/use-chosen-day';
import { useEntryExercises } from '../../hooks/use-entry-exercises';
import type {
  PlanStructureEditor,
  TemplateStructureEditor,
} from '../../hooks/use-structure-editor';
import type { WorkoutStructure } from '../../lib/structure-operations';
import { DictationButton } from '../dictation/dictation-button';
import { EditorDays } from './editor-days';
import { type EditorScope, EditorScopeContext } from './editor-scope';
import { MuscleLoadColumn } from './muscle-load-column';
import { NameField } from './name-field';

interface WorkoutEditorProps {
  id: string;
  mode: PlanEditorMode;
  editor: TemplateStructureEditor | PlanStructureEditor;
  plan: TableRow<'workout_plans'> | null;
}

export function WorkoutEditor(props: WorkoutEditorProps) {
  const { t } = useTranslation();
  const { structure, template, parentMissing, error, refetch } = props.editor;
  useEditorTabTitle(useEditorTabType() === 'workout-template' ? template?.name : undefined);
  if (structure) return <LoadedEditor {...props} structure={structure} />;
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

function LoadedEditor({
  id,
  mode,
  editor,
  plan,
  structure,
}: WorkoutEditorProps & { structure: WorkoutStructure }) {
  const { t } = useTranslation();
  const { operations, readBlocked } = editor;
  const { days, rules } = structure;
  const actor = useActorScope();
  const isOwnTab = useEditorTabType() === 'workout-template';
  const { canEdit } = useTablePermission(plan ? 'workout_plans' : 'workout_templates');
  const readOnly = readBlocked || !canEdit;
  const exercises = useEntryExercises(days);
  const [dictatedIds, setDictatedIds] = useState<readonly string[]>([]);
  const chosen = useChosenDay(days);
  const [clientId, contractId] = [plan?.user_id ?? null, plan?.client_contract_id ?? null];
  const firstDay = plan && planAnchorDay(plan);

  const scope = useMemo<EditorScope>(
    () => ({
      operations,
      readOnly,
      exercises,
      dictatedIds,
      templateRules: rules,
      draftRecovery: {
        sourceId: `${actor}:${id}`,
        unavailable: readBlocked,
        isCurrent: () => currentActorScope() === actor,
      },
      plan: mode === 'plan' ? { id, clientId, contractId, firstDay } : null,
    }),
    [
      operations,
      readOnly,
      readBlocked,
      exercises,
      dictatedIds,
      rules,
      actor,
      id,
      mode,
      clientId,
      contractId,
      firstDay,
    ],
  );
  useAiChatViewDetails(plan ? 'workout_plan' : 'workout_template', {
    clientId: clientId ?? undefined,
    contractId: contractId ?? undefined,
    workoutId: chosen.day?.id,
  });

  const inset = isOwnTab ? 'px-6' : 'px-4';

  return (
    <EditorScopeContext value={scope}>
      <div className={cn('@container flex flex-col', isOwnTab && 'h-full')}>
        <div className={cn('border-hairline border-b py-2.5', inset)}>
          <PlanEditorHeader
            mode={mode}
            name={editor.template?.name ?? ''}
            clientId={clientId}
            description={structure.description}
            metadataLabel={t('workouts.editor.details')}
            nameField={
              <NameField
                aria-label={t('workouts.templateList.name')}
                name={structure.name}
                readOnly={readOnly}
                onRename={operations.rename}
                className="field-sizing-content w-auto min-w-[min(100%,20rem)] max-w-full font-semibold text-sm"
              />
            }
            metadata={
              <Textarea
                label={t('workouts.templateList.description')}
                readOnly={readOnly}
                value={structure.description ?? ''}
                onChange={({ target }) => operations.describe(target.value || null)}
                className="max-w-160"
              />
            }
            actions={
              !readOnly && (
                <DictationButton
                  days={days}
                  flush={editor.flush}
                  onAdded={(entryIds) => {
                    setDictatedIds((ids) => [...ids, ...entryIds]);
                    if (entryIds[0]) chosen.choose({ entryId: entryIds[0] });
                  }}
                />
              )
            }
          />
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
