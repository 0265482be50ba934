import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { Button, ConfirmDialog, EmptyState, UIcon } from '@/components/ui';
import type { PanelProps } from '@/features/contribution';
import { useTablePermission } from '@/hooks/use-table-permission';
import { FileRow } from '../components/file-row';
import { type ClientFile, fileName, useClientFiles } from '../hooks/use-client-files';

export function ClientFilesPanel({ clientId }: PanelProps) {
  const { t } = useTranslation();
  const { canCreate, canDelete } = useTablePermission('file_uploads');
  const { files, upload, remove } = useClientFiles(clientId);
  const [doomed, setDoomed] = useState<ClientFile>();
  const close = () => setDoomed(undefined);
  return (
    <div className="max-w-160">
      {canCreate && (
        <Button
          variant="secondary"
          size="sm"
          loading={upload.isPending}
          onClick={() => upload.mutate()}
          className="mb-2"
        >
          <UIcon name="plus" size={14} />
          {t('clients.files.upload')}
        </Button>
      )}
      <ReadView read={files}>
        {({ items }) =>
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
                  onDelete={canDelete ? () => setDoomed(file) : undefined}
                />
              ))}
            </ul>
          )
        }
      </ReadView>
      <ConfirmDialog
        open={doomed !== undefined}
        title={t('clients.files.deleteQuestion')}
        message={doomed && fileName(doomed)}
        confirmLabel={t('common.delete')}
        loading={remove.isPending}
        onCancel={close}
        onConfirm={() => doomed && remove.mutate(doomed, { onSuccess: close })}
      />
    </div>
  );
}
