import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { Button, ConfirmDialog, EmptyState, UIcon } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import type { PanelProps } from '@/features/contribution';
import { useTablePermission } from '@/hooks/use-table-permission';
import { fileIcon } from '@/lib/file-icon';
import { formatDate, formatNumber } from '@/lib/format';
import { type ClientFile, fileName, useClientFiles } from '../hooks/use-client-files';

const KB = 1024;
const MB = KB * KB;

function sizeText(bytes: number | null | undefined): string {
  if (!bytes) return '';
  if (bytes < KB) return `${bytes} B`;
  return bytes < MB ? `${formatNumber(bytes / KB, 1)} KB` : `${formatNumber(bytes / MB, 1)} MB`;
}

export function ClientFilesPanel({ clientId }: PanelProps) {
  const { t } = useTranslation();
  const { canCreate, canDelete } = useTablePermission('file_uploads');
  const { files, upload, download, remove } = useClientFiles(clientId);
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
                <li key={file.id} className="group flex h-13 items-center gap-3">
                  <UIcon name={fileIcon(file.mime_type)} className="text-foreground-muted" />
                  <div className="min-w-0 flex-1">
                    <p title={fileName(file)} className="truncate font-medium">
                      {fileName(file)}
                    </p>
                    <p className="figures text-2xs text-foreground-muted">
                      {[sizeText(file.file_size), formatDate(file.uploaded_at, '')]
                        .filter(Boolean)
                        .join(' · ')}
                    </p>
                  </div>
                  <div className="flex gap-1 opacity-0 focus-within:opacity-100 group-hover:opacity-100 has-aria-busy:opacity-100">
                    <GlyphButton
                      icon="download"
                      label={t('clients.files.download')}
                      loading={download.isPending && download.variables.id === file.id}
                      onClick={() => download.mutate(file)}
                    />
                    {canDelete && (
                      <GlyphButton
                        icon="trash"
                        label={t('common.delete')}
                        onClick={() => setDoomed(file)}
                      />
                    )}
                  </div>
                </li>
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
