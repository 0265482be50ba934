import { CHAT_UPLOAD_MIME_BY_EXTENSION } from '@shared/chat/media';
import { useTranslation } from 'react-i18next';
import { Button, UIcon } from '@/components/ui';
import { useCachedMedia } from '@/hooks/use-cached-media';
import { showErrorToast } from '@/lib/feedback';
import { ipc } from '@/lib/ipc';
import { unwrap } from '@/lib/ipc/unwrap';
import { toCacheableMediaRef } from '@/lib/media-address';
import { openExternal } from '@/lib/open-external';

interface FileLineProps {
  url: string | null | undefined;
  name: string | undefined;
  mimeType?: string | undefined;
}

/** An answer names no type, and without one the system can't choose a program. */
const typeByName = (name = '') =>
  CHAT_UPLOAD_MIME_BY_EXTENSION.get(name.slice(name.lastIndexOf('.') + 1).toLowerCase());

/** A file that can be opened once its local copy is there. One that lies elsewhere is a link. */
export function FileLine({ url, name, mimeType = typeByName(name) }: FileLineProps) {
  const { t } = useTranslation();
  const { cachedUrl, link } = useCachedMedia(toCacheableMediaRef(url).hookInput);
  const label = name ?? t('surveys.form.file');
  function open(): void {
    if (link) openExternal(link);
    if (cachedUrl) ipc.chat.openCachedMedia(cachedUrl, mimeType).then(unwrap).catch(showErrorToast);
  }
  return (
    <div className="flex h-7 items-center gap-2">
      <UIcon name="file" size={14} className="text-foreground-muted" />
      <span className="truncate" title={label}>
        {label}
      </span>
      {(cachedUrl || link) && (
        <Button variant="ghost" size="sm" title={link ?? undefined} onClick={open}>
          <UIcon name="external-link" size={14} />
          {t('surveys.form.openFile')}
        </Button>
      )}
    </div>
  );
}
