import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { EmptyState, ErrorState, PageHeader } from '@/components/ui';
import type { PageProps } from '@/features/contribution';
import { useEditorTabTitle } from '@/hooks/use-editor-tab-title';
import { HabitFields } from '../components/habit-fields';
import { useHabitTemplateDraft } from '../hooks/use-habit-template-draft';

export const HabitTemplateEditorPage = ({ params: { templateId = '' } }: PageProps) => (
  <Editor key={templateId} templateId={templateId} />
);

function Editor({ templateId }: { templateId: string }) {
  const { t } = useTranslation();
  const { read, form, problem, saveError, change, commit } = useHabitTemplateDraft(templateId);
  useEditorTabTitle(read.template?.name);
  return (
    <ReadView read={read}>
      {(template) =>
        template ? (
          <div className="flex max-w-172 flex-col gap-6 p-6">
            <PageHeader
              variant="compact"
              title={template.name}
              subtitle={t('habits.editor.subtitle')}
            />
            {saveError !== null && (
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
          </div>
        ) : (
          <EmptyState icon="flag" title={t('habits.editor.templateNotFound')} />
        )
      }
    </ReadView>
  );
}
