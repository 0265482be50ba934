/*
 * Shows one file of a client with its name, size and upload date, and offers its download and,
 * where the caller allows it, its removal. The buttons appear on hover, on keyboard focus and
 * while one of them is marked as busy, so a running download keeps them in sight.
 */
import { useTranslation } from 'react-i18next';
import { DeleteButton } from '@/components/delete-button';
import { UIcon } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { formatDate, formatNumber } from '@/lib/format';
import { type ClientFile, fileName, useFileDownload } from '../hooks/use-client-files';
import { fileIcon } from '../lib/file-icon';

const KB = 1024;
const MB = KB * KB;

/**
 * Picks the unit by size: 512 stays "512 B", 1536 is divided by 1024 and shown as 1.5 in KB, and
 * from 1,048,576 on the result is in MB. A size that is null, undefined or 0 gives an empty
 * string, which the row then leaves out.
 */
function sizeText(bytes: number | null | undefined): string {
  if (!bytes) return '';
  if (bytes < KB) return `${bytes} B`;
  return bytes < MB ? `${formatNumber(bytes / KB, 1)} KB` : `${formatNumber(bytes / MB, 1)} MB`;
}

interface FileRowProps {
  file: ClientFile;
  /**
   * Undefined leaves out the delete button altogether.
   */
  onDelete: (() => Promise<unknown>) | undefined;
}

export function FileRow({ file, onDelete }: FileRowProps) {
  const { t } = useTranslation();
  const { start, isRunning, percent } = useFileDownload(file);
  // The percentage is compared with undefined because 0 is a valid start of a download and must
  // still be shown. Empty strings and false are filtered out before the join.
  const facts = [
    sizeText(file.file_size),
    formatDate(file.uploaded_at, ''),
    percent !== undefined && t('clients.files.downloading', { percent }),
  ];
  return (
    <li className="group flex h-13 items-center gap-3">
      <UIcon name={fileIcon(file.mime_type)} className="text-foreground-muted" />
      <div className="min-w-0 flex-1">
        <p title={fileName(file)} className="truncate font-medium">
          {fileName(file)}
        </p>
        <p className="figures text-2xs text-foreground-muted">
          {facts.filter(Boolean).join(' · ')}
        </p>
      </div>
      <div className="flex gap-1 opacity-0 focus-within:opacity-100 group-hover:opacity-100 has-aria-busy:opacity-100">
        <GlyphButton
          icon="download"
          label={t('clients.files.download')}
          loading={isRunning}
          onClick={start}
        />
        {onDelete && (
          <DeleteButton
            name={fileName(file)}
            title={t('clients.files.removeQuestion', { name: fileName(file) })}
            message={t('clients.files.mayRemain')}
            confirmLabel={t('common.remove')}
            onDelete={onDelete}
          />
        )}
      </div>
    </li>
  );
}
