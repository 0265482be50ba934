/*
 * Shows either the list of contract templates or the editor of one, with a panel beside it that
 * applies the template to a client. `useTemplateSelection` decides what is open, whether it has
 * unsaved changes and whether the user is being asked about discarding them; the query supplies
 * the stored templates. The editor reports its state back through the selection, which in turn
 * blocks applying while there are unsaved changes. Header, search and body all follow from the one
 * value `editor`.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { ConfirmDialog } from '@/components/ui';
import { AdminPageShell } from '@/features/admin/components/admin-kit';
import type { PageProps } from '@/features/contribution';
import { useContractTemplates } from '@/hooks/use-contract-templates';
import { ApplyTemplatePanel } from '../components/apply-template-panel';
import { ContractTemplateEditor } from '../components/contract-template-editor';
import { ContractTemplateList } from '../components/contract-template-list';
import { useTemplateSelection } from '../hooks/use-template-selection';

export function ContractTemplatesPage({ params }: PageProps) {
  const { t } = useTranslation();
  const query = useContractTemplates();
  const selection = useTemplateSelection(params);
  // Kept here and not in the list, so the search text is still there when the user returns from
  // the editor.
  const [search, setSearch] = useState('');
  // Taken out of `query` because the effect depends on it. The query object changes with each
  // result, so depending on that would fetch again and again.
  const { refetch } = query;
  const shownId = selection.shown?.id;
  // The server makes a contract from its own version, whatever is shown here.
  useEffect(() => {
    // With `cancelRefetch: false`, a fetch that is already running is shared rather than cancelled
    // and restarted, as when the page opens directly on a template. A new template has no id and
    // fetches nothing.
    if (shownId) void refetch({ cancelRefetch: false });
  }, [refetch, shownId]);
  // Undefined for the list, for a new template, which has no id yet, and for one that has been
  // deleted. The heading then falls back to the text for a new template, and the apply panel is
  // left out.
  const template = query.data?.find(({ id }) => id === selection.shown?.id);
  // A template that was deleted meanwhile leads back to the list, unless it has unsaved changes.
  const editor = template || !selection.shown?.id || selection.isDirty ? selection.shown : null;

  // The two keys differ on purpose: `editor.key` comes from the selection and decides when the
  // form starts anew, while the panel restarts only for another template id. The dialog stands
  // outside `ReadView`, so it does not depend on the state of the query.
  return (
    <AdminPageShell
      title={t('contracts.templates.title')}
      subtitle={
        editor
          ? (template?.name ?? t('contracts.templates.new'))
          : t('contracts.templates.subtitle')
      }
      icon="file-signature"
      {...(editor
        ? {
            secondaryActions: [
              {
                id: 'back',
                label: t('contracts.templates.back'),
                icon: 'arrow-left',
                onClick: selection.close,
              },
            ],
          }
        : {
            primaryAction: {
              label: t('contracts.templates.new'),
              icon: 'plus',
              onClick: selection.open,
            },
            search: { value: search, onChange: setSearch },
          })}
    >
      <ReadView read={query}>
        {(templates) =>
          editor ? (
            <div className="flex flex-wrap items-start gap-8 pt-6">
              <ContractTemplateEditor
                key={editor.key}
                template={template}
                onDirtyChange={selection.setDirty}
                onSaved={selection.saved}
                onDiscard={selection.discard}
              />
              {template && (
                <ApplyTemplatePanel
                  key={template.id}
                  template={template}
                  isBlocked={selection.isDirty}
                />
              )}
            </div>
          ) : (
            <ContractTemplateList templates={templates} search={search} onOpen={selection.open} />
          )
        }
      </ReadView>
      <ConfirmDialog
        open={selection.isLeavingDraft}
        title={t('contracts.templates.discardTitle')}
        message={t('contracts.templates.discardMessage')}
        confirmLabel={t('common.discard')}
        onConfirm={selection.discard}
        onCancel={selection.stay}
      />
    </AdminPageShell>
  );
}
