/*
 * Loads one template by the id in the page's parameters and edits it in the phase form. A submit
 * reaches `save`, which hands `updatePhase` the form together with its state before the edit.
 * Until a template has been seen, loading and errors take the whole page; after that, an error or
 * a deletion is shown above the form, and the input stays.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { PageFrame } from '@/components/layout/page-frame';
import { ErrorState } from '@/components/ui';
import { LoadingState } from '@/components/ui/loading-state';
import type { PageProps } from '@/features/contribution';
import { useEditorTabTitle } from '@/hooks/use-editor-tab-title';
import { useRetained } from '@/hooks/use-retained';
import { enumLabel } from '@/lib/enum-label';
import { showSuccessToast } from '@/lib/feedback';
import { friendlyError } from '@/lib/friendly-error';
import { PhaseForm } from '../components/phase-form';
import { useUpdatePhase } from '../hooks/use-phase-writes';
import { usePhaseDetail } from '../hooks/use-phases';
import type { PhaseFormData } from '../lib/phase-records';

export function PhaseTemplateEditorPage({ params: { templateId = '' } }: PageProps) {
  const { t } = useTranslation();
  const { phase: stored, isLoading, isFetching, error, refetch } = usePhaseDetail(templateId);
  // What is typed outlives a template that a colleague deletes meanwhile.
  const seen = useRetained(stored);
  // The retained phase can still be that of the template shown before. Without this check its
  // contents would appear, and could be saved, under the new id.
  const phase = seen?.id === templateId ? seen : null;
  const { updatePhase } = useUpdatePhase();
  const [isSaving, setSaving] = useState(false);
  useEditorTabTitle(phase?.name);

  async function save(form: PhaseFormData, before: PhaseFormData): Promise<void> {
    setSaving(true);
    try {
      const isWhole = await updatePhase(templateId, form, before);
      // False means that a colleague's values stand in some places, so no success is announced.
      if (isWhole) showSuccessToast(t('phases.editor.saved'));
    } catch (failure) {
      toast.error(t('phases.editor.saveFailed'));
      // Thrown on because the form takes a resolved submit for a finished save and would drop the
      // edit.
      throw failure;
    } finally {
      setSaving(false);
    }
  }

  // Also serves as the form's cancel, which reads the template afresh.
  const retry = { onRetry: () => void refetch(), retryDisabled: isFetching };
  if (isLoading) return <LoadingState />;
  if (!phase) {
    // Without an error the query has ended with no row, so the template is reported as gone.
    const message = error ? friendlyError(error) : t('phases.editor.templateNotFound');
    return <ErrorState title={t('phases.editor.loadFailedTitle')} message={message} {...retry} />;
  }
  const intent = enumLabel(t, 'phaseIntent', phase.intent);
  return (
    <PageFrame
      title={phase.name || t('phases.editor.untitled')}
      subtitle={isSaving ? `${intent} · ${t('phases.editor.saving')}` : intent}
      className="max-w-172 gap-6"
    >
      {error && <ErrorState variant="compact" error={error} {...retry} />}
      {!stored && !error && <p role="status">{t('editorNotice.deleted')}</p>}
      <PhaseForm
        key={phase.id}
        initial={phase}
        submitLabel={t('common.save')}
        busy={isSaving}
        submitDisabled={!stored}
        guardUnsavedChanges
        showTemplateToggle
        onSubmit={save}
        onCancel={retry.onRetry}
      />
    </PageFrame>
  );
}
