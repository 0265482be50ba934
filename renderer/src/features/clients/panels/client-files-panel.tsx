/*
 * Lists a client's files and lets permitted users upload and remove them. The reading and both
 * changes come from one hook, while the table permission decides which controls are offered. The
 * upload button stands outside ReadView, so it does not depend on the state of the list.
 */
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { Button, EmptyState, UIcon } from '@/components/ui';
import type { PanelProps } from '@/features/contribution';
import { useTablePermission } from '@/hooks/use-table-permission';
import { FileRow } from '../components/file-row';
import { useClientFiles } from '../hooks/use-client-files';

export function ClientFilesPanel({ clientId }: PanelProps) {
  const { t } = useTranslation();
  // These flags only decide what is shown: without canCreate there is no upload button, and
  // without canDelete a row gets no onDelete.
  const { canCreate, canDelete } = useTablePermission('file_uploads');
  // The upload is started without an argument, so obtaining the file is left to the hook. The
  // removal hands its promise to the row, which can wait for it or notice a failure.
  const { files, upload, remove } = useClientFiles(clientId);
  return (
    <div className="max-w-160">
      {canCreate && (
        <Button
          variant="secondary"
          size="sm"
          loading={upload.isPending}
          onClick={() => upload.mutate()}
          className="mb-2 ml-auto flex"
        >
          <UIcon name="plus" size={14} />
          {t('clients.files.upload')}
        </Button>
      )}
      <ReadView read={files}>
        {(items) =>
          items.length === 0 ? (
            <EmptyState
              icon="folder"
              title={t('clients.files.empty')}
              description={t('clients.files.emptyHint')}
            />
          ) : (
            <ul className="divide-y divide-hairline">
              {items.map((file) => (
                <FileRow
                  key={file.id}
                  file={file}
                  onDelete={canDelete ? () => remove.mutateAsync(file) : undefined}
                />
              ))}
            </ul>
          )
        }
      </ReadView>
    </div>
  );
}
