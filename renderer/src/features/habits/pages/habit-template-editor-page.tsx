/*
 * Shows one habit template for editing. The draft hook supplies the read state, the form, a
 * problem and the save error, and the fields hand edits back through change and commit. What
 * appears depends on which of the template and the form still exists: both, only the form after a
 * deletion, or neither.
 */
import { useTranslation } from 'react-i18next';
import { PageFrame } from '@/components/layout/page-frame';
import { ReadView } from '@/components/read-view';
import { EmptyState, ErrorState } from '@/components/ui';
import type { PageProps } from '@/features/contribution';
import { useEditorTabTitle } from '@/hooks/use-editor-tab-title';
import { HabitFields } from '../components/habit-fields';
import { useHabitTemplateDraft } from '../hooks/use-habit-template-draft';

/**
 * The key gives each template id its own Editor, so neither a draft nor a save error carries over
 * when the id changes.
 */
export const HabitTemplateEditorPage = ({ params: { templateId = '' } }: PageProps) => (
  <Editor key={templateId} templateId={templateId} />
);

function Editor({ templateId }: { templateId: string }) {
  const { t } = useTranslation();
  const { read, form, problem, saveError, change, commit } = useHabitTemplateDraft(templateId);
  useEditorTabTitle(read.template?.name);
  // A deleted template also hides the save error with its retry, but leaves the typed fields under
  // a notice.
  return (
    <ReadView read={read}>
      {(template) =>
        // What is typed outlives a template that a colleague deletes meanwhile.
        template || form ? (
          <PageFrame
            title={template?.name ?? form?.name}
            subtitle={t('habits.editor.subtitle')}
            className="max-w-172 gap-6"
          >
            {!template && <p role="status">{t('editorNotice.deleted')}</p>}
            {template && saveError !== null && (
              <ErrorState
                variant="compact"
                title={t('common.saveFailed')}
                error={saveError}
                onRetry={commit}
              />
            )}
            {form && (
              <HabitFields form={form} problem={problem} onChange={change} onCommit={commit} />
            )}
          </PageFrame>
        ) : (
          <EmptyState icon="flag" title={t('habits.editor.templateNotFound')} />
        )
      }
    </ReadView>
  );
}
