/*
 * Opens a nutrition template or a client's plan in the same editor. Two tab components turn route
 * parameters into props, a keyed wrapper ties the state to one record, and the inner component
 * loads the draft and chooses between editor, error, missing and loading.
 */
import { useTranslation } from 'react-i18next';
import { EmptyState, ErrorState } from '@/components/ui';
import { LoadingState } from '@/components/ui/loading-state';
import type { PageProps } from '@/features/contribution';
import { useActorScope } from '@/hooks/use-actor-scope';
import { type PlanEditorMode, usePlanEditorTabTitle } from '@/hooks/use-editor-tab-title';
import { NutritionEditor } from '../components/editor/nutrition-editor';
import { useNutritionDraft } from '../hooks/use-nutrition-draft';

interface NutritionTemplateEditorPageProps {
  /** In the mode "plan", the id of the plan. */
  templateId: string;
  mode?: PlanEditorMode;
  clientId?: string | undefined;
  contractId?: string | undefined;
  /** The page around it does the scrolling. */
  embedded?: boolean;
}

export function NutritionTemplateEditorPage(props: NutritionTemplateEditorPageProps) {
  // A new key remounts the content, so a draft never carries over to another record or actor. The
  // mode is part of it because a template and a plan are told apart by mode, not by id; left out,
  // it joins as an empty string.
  const key = [useActorScope(), props.mode, props.templateId].join(':');
  return <NutritionTemplateEditorContent key={key} {...props} />;
}

export const NutritionTemplateTab = ({ params: { templateId = '' } }: PageProps) => (
  <NutritionTemplateEditorPage templateId={templateId} />
);

export const NutritionPlanTab = ({
  params: { templateId = '', clientId, clientContractId },
}: PageProps) => (
  <NutritionTemplateEditorPage
    mode="plan"
    templateId={templateId}
    clientId={clientId}
    contractId={clientContractId}
  />
);

function NutritionTemplateEditorContent({
  templateId,
  mode = 'template',
  clientId,
  contractId,
  embedded = false,
}: NutritionTemplateEditorPageProps) {
  const { t } = useTranslation();
  const editor = useNutritionDraft(mode, templateId);
  const { value, plan, error } = editor;
  // An id given by the caller wins; otherwise the loaded plan names its client, so this may be
  // undefined until the plan is there.
  const ownerId = clientId ?? plan?.userId;
  usePlanEditorTabTitle('nutrition', mode, editor.savedName, ownerId);

  // The draft is checked before the error, so a read that fails later doesn't take the editor and
  // its unsaved edits off the screen.
  if (value)
    return (
      <NutritionEditor
        editor={editor}
        draft={value}
        clientId={ownerId}
        contractId={contractId ?? plan?.clientContractId}
        embedded={embedded}
      />
    );
  if (error) return <ErrorState error={error} onRetry={editor.refetch} />;
  return editor.parentMissing ? (
    <EmptyState icon="carrot" title={t('nutrition.templateEditor.missing')} />
  ) : (
    <LoadingState />
  );
}
