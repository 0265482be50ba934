import { useTranslation } from 'react-i18next';
import { GlyphButton } from '../ui/glyph-button';
import { LibraryNotice } from './library-notice';
import type { FolderChange } from './use-folder-change';

interface LibraryNoticesProps {
  change: FolderChange;
  isUnavailable: boolean;
  onRetry: () => void;
}

/** Why a library's folders can't be changed, and why the last change failed. */
export function LibraryNotices({ change, isUnavailable, onRetry }: LibraryNoticesProps) {
  const { t } = useTranslation();
  return (
    <>
      {isUnavailable && (
        <LibraryNotice
          role="status"
          action={<GlyphButton icon="refresh" label={t('common.retry')} onClick={onRetry} />}
        >
          {t('templateFolders.unavailable')}
        </LibraryNotice>
      )}
      {change.alert && !change.draft && (
        <LibraryNotice
          role="alert"
          action={
            <GlyphButton icon="close" label={t('common.close')} onClick={() => change.open(null)} />
          }
        >
          {change.alert}
        </LibraryNotice>
      )}
    </>
  );
}
