import type { LibraryFolders } from '@shared/library/template-folders';
import { type FormEvent, useId } from 'react';
import { useTranslation } from 'react-i18next';
import { ACTION_FIELDS } from '@/lib/library/folder-actions';
import { existingFolder, folderOptions, liesInFolder, ROOT } from '@/lib/library/folder-tree';
import { Button } from '../ui/button';
import { Dialog } from '../ui/dialog';
import { Input } from '../ui/input';
import { SearchableSelect } from '../ui/searchable-select';
import type { FolderChange } from './use-folder-change';

/** The form of whichever folder action is open. */
export function FolderActionDialog({
  tree,
  change,
}: {
  tree: LibraryFolders;
  change: FolderChange;
}) {
  const { t } = useTranslation();
  const formId = useId();
  const { draft, alert, isSaving } = change;
  if (!draft) return null;

  const { action, name } = draft;
  const fields = ACTION_FIELDS[action];
  const isDelete = action === 'delete_folder';
  const isComplete = !fields.name || name.trim() !== '';
  // A colleague may have deleted the target while the form was open.
  const parentId = existingFolder(tree, draft.parentId);
  const targets = [
    { value: ROOT, label: t('templateFolders.root') },
    ...folderOptions(tree).filter(({ value }) => !liesInFolder(tree, value, draft.id)),
  ];
  const close = () => change.open(null);
  const submit = (event: FormEvent) => {
    event.preventDefault();
    if (isComplete && !isSaving) void change.submit({ ...draft, parentId });
  };

  return (
    <Dialog
      open
      hideClose
      onClose={close}
      dismissable={!isSaving}
      role={isDelete ? 'alertdialog' : 'dialog'}
      title={t(`templateFolders.actions.${action}`)}
      description={!fields.name && !isDelete && name}
      footer={
        <>
          <Button type="button" variant="ghost" onClick={close} disabled={isSaving}>
            {t('common.cancel')}
          </Button>
          <Button
            type="submit"
            form={formId}
            variant={isDelete ? 'danger' : 'primary'}
            loading={isSaving}
            disabled={!isComplete}
          >
            {t(`templateFolders.submit.${action}`)}
          </Button>
        </>
      }
    >
      <form id={formId} onSubmit={submit} className="flex flex-col gap-4">
        {isDelete && (
          <p className="text-foreground-muted">{t('templateFolders.deleteMessage', { name })}</p>
        )}
        {fields.name && (
          <Input
            label={t('templateFolders.name')}
            value={name}
            readOnly={isSaving}
            onFocus={(event) => event.target.select()}
            onChange={(event) => change.edit({ ...draft, name: event.target.value })}
          />
        )}
        {fields.target && (
          <SearchableSelect
            label={t('templateFolders.target')}
            options={targets}
            value={parentId}
            disabled={isSaving}
            onChange={(target) => change.edit({ ...draft, parentId: target })}
          />
        )}
        {alert && (
          <p role="alert" className="text-danger-ink">
            {alert}
          </p>
        )}
      </form>
    </Dialog>
  );
}
