import { useTranslation } from 'react-i18next';
import { EmptyState } from '../ui/empty-state';
import type { NoticeStateProps } from '../ui/notice-state';
import type { TemplateFolders } from './use-template-folders';

interface EmptyLibraryProps extends NoticeStateProps {
  folders: TemplateFolders;
  /** The list shows what a search or filter finds in the whole library. */
  isNarrowed: boolean;
}

/** Stands for an empty list of templates. An empty folder isn't an empty library. */
export function EmptyLibrary({ folders, isNarrowed, ...whole }: EmptyLibraryProps) {
  const { t } = useTranslation();
  if (isNarrowed || !folders.showsPart) return <EmptyState {...whole} />;
  return (
    <EmptyState
      icon="folder-open"
      title={t('templateFolders.emptyHere')}
      description={t('templateFolders.emptyHereHint')}
    />
  );
}
