/*
 * Draws one editor for two kinds of record, a supplement template or a client's supplement plan.
 * The mode picks a thin wrapper that reads the record with its own hook, and both wrappers hand
 * the result to the same editor body. That body binds the header fields to an autosaved draft and
 * passes the record on to the item list. Loading, a failed read and a missing record take over the
 * whole page only while no name has ever been read; later they appear as notices inside it, so
 * that the fields stay mounted with what was typed.
 */
import { useTranslation } from 'react-i18next';
import { EmptyState, ErrorState, Input, Textarea } from '@/components/ui';
import { LoadingState } from '@/components/ui/loading-state';
import { useAiChatViewDetails } from '@/features/ai/hooks/use-ai-chat-view-details';
import { PlanEditorHeader } from '@/features/plans/components/plan-editor-header';
import { useActorScope } from '@/hooks/use-actor-scope';
import { type PlanEditorMode, usePlanEditorTabTitle } from '@/hooks/use-editor-tab-title';
import { usePlanEditorUsage } from '@/hooks/use-plan-editor-usage';
import { useRetained } from '@/hooks/use-retained';
import { cn } from '@/lib/cn';
import { type EditorRecord, usePlanRecord, useTemplateRecord } from '../hooks/use-editor-record';
import { useHeaderDraft } from '../hooks/use-header-draft';
import { MAX_DESCRIPTION_LENGTH, MAX_NOTES_LENGTH } from '../lib/supplement-forms';
import type { SupplementPlanDetail } from '../lib/supplement-records';
import { SupplementItemList } from './supplement-item-list';

/**
 * With embedded set, the page drops its own borders and page padding and indents itself to fit
 * into a row.
 */
interface SupplementTemplateEditorPageProps {
  /** In the mode "plan", the plan's id. */
  data: { readonly templateId: string };
  mode?: PlanEditorMode;
  embedded?: boolean;
}

/** Edits a template or a client's plan, in a tab of its own or in the plan's row. */
export function SupplementTemplateEditorPage({
  data: { templateId },
  mode = 'template',
  embedded = false,
}: SupplementTemplateEditorPageProps) {
  // The choice falls between components, not hooks. Each component calls one fixed set of hooks,
  // so a changed mode mounts the other editor instead of changing the hook order within one.
  const Editor = mode === 'plan' ? PlanEditor : TemplateEditor;
  // A change of the actor scope or of the id remounts the editor. Without the key, the retained
  // name, the drafts and an open item form would pass over to the next record.
  return <Editor key={useActorScope() + templateId} id={templateId} embedded={embedded} />;
}

interface EditorProps {
  id: string;
  embedded: boolean;
}

/**
 * The hook call in the prop still belongs to this component, so it runs on each of its renders. No
 * plan is passed, which leaves the parts of RecordEditor that concern a client undefined.
 */
const TemplateEditor = ({ id, embedded }: EditorProps) => (
  <RecordEditor record={useTemplateRecord(id)} embedded={embedded} />
);

/**
 * Keeps the plan apart from the record, because the general record type has no client or contract.
 * Both ids are undefined until the plan has been read, and a null id is turned into undefined,
 * too.
 */
function PlanEditor({ id, embedded }: EditorProps) {
  const record = usePlanRecord(id);
  const plan = record.stored;
  useAiChatViewDetails('supplement_plan', {
    clientId: plan?.userId ?? undefined,
    contractId: plan?.clientContractId ?? undefined,
  });
  return <RecordEditor record={record} embedded={embedded} plan={plan} />;
}

interface RecordEditorProps {
  record: EditorRecord;
  embedded: boolean;
  /**
   * Undefined for a template, null for a plan that is not read yet or is gone.
   */
  plan?: SupplementPlanDetail | null;
}

/**
 * Works from two views of the record: the retained name decides whether the editor is shown at
 * all, while the current stored value decides whether the notice of a missing record appears.
 */
function RecordEditor({ record, embedded, plan }: RecordEditorProps) {
  const { t } = useTranslation();
  const { id, mode, read, stored, header } = record;
  const isPlan = mode === 'plan';
  const usage = usePlanEditorUsage('supplement', isPlan ? 'client_plan' : 'template', id);
  const field = useHeaderDraft(record, usage);
  // Gets the current stored name and not the retained one, so the name passed here is undefined
  // while nothing is stored.
  usePlanEditorTabTitle('supplement', mode, stored?.name, plan?.userId);
  // A record that vanishes under the editor must not take the drafts with it.
  const name = useRetained(stored)?.name;

  // Only undefined counts as never read; an empty name still opens the editor. The error is tested
  // before the loading state, and what is neither failed nor loading is reported as gone.
  if (name === undefined) {
    if (read.error) return <ErrorState error={read.error} onRetry={read.refetch} />;
    return read.isLoading ? (
      <LoadingState />
    ) : (
      <EmptyState icon="flask" title={t(`supplements.editor.gone.${mode}`)} />
    );
  }
  // One key selects the draft field, the description in the header and, with the same condition,
  // the length limit. It has to match the header that the record's hook builds: notes for a plan,
  // description for a template.
  const textName = isPlan ? 'notes' : 'description';
  const textLabel = t(isPlan ? 'supplements.plan.notes' : 'common.description');
  return (
    <div className={cn('flex flex-col gap-4', embedded ? 'p-3 pl-8.5' : 'pb-6')}>
      <div className={cn(!embedded && 'border-hairline border-b px-6 py-2.5')}>
        <PlanEditorHeader
          mode={mode}
          name={name}
          clientId={plan?.userId}
          plan={plan}
          nameField={
            isPlan ? (
              <h2 className="truncate font-semibold">{name}</h2>
            ) : (
              <Input
                {...field('name')}
                aria-label={t('supplements.editor.templateName')}
                className="field-sizing-content w-auto min-w-[min(100%,20rem)] max-w-full font-semibold text-sm"
              />
            )
          }
          metadataLabel={textLabel}
          description={header?.[textName]}
          metadata={
            <Textarea
              {...field(textName)}
              label={textLabel}
              maxLength={isPlan ? MAX_NOTES_LENGTH : MAX_DESCRIPTION_LENGTH}
              className="max-w-160"
            />
          }
        />
      </div>
      <div className={cn('flex flex-col gap-4', !embedded && 'max-w-240 px-6')}>
        {read.error && <ErrorState variant="compact" error={read.error} onRetry={read.refetch} />}
        {!stored && !read.error && (
          <p role="alert" className="text-warning-ink">
            {t(`supplements.editor.gone.${mode}`)}
          </p>
        )}
        <SupplementItemList record={record} usage={usage} />
      </div>
    </div>
  );
}
