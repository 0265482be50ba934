/*
 * Lists contract templates as library cards with a folder bar above them. The folder choice comes
 * from the library navigation store and the search text from the parent; together they decide
 * which templates are shown. Opening a card reports its id to the parent, while deleting is
 * handled here.
 */
import type { V2ContractTemplate } from '@shared/contracts/contract-types';
import { containsText } from '@shared/text/contains-text';
import { useTranslation } from 'react-i18next';
import { LibraryCards } from '@/components/library/library-cards';
import { LibraryFolderBar } from '@/components/library/library-folder-bar';
import { useTemplateFolders } from '@/components/library/use-template-folders';
import { EmptyState } from '@/components/ui';
import { existingFolder, folderOf } from '@/lib/library/folder-tree';
import { useLibraryNavigation } from '@/stores/library-store';
import { useDeleteContractTemplate } from '../hooks/use-contracts';

interface ContractTemplateListProps {
  templates: readonly V2ContractTemplate[];
  search: string;
  onOpen: (id: string) => void;
}

export function ContractTemplateList({ templates, search, onOpen }: ContractTemplateListProps) {
  const { t } = useTranslation();
  const folders = useTemplateFolders('contract');
  const { all, folder } = useLibraryNavigation('contract');
  const deleteTemplate = useDeleteContractTemplate().mutateAsync;
  const { tree } = folders;
  // Text made up only of spaces doesn't count as a search, so the folder selection stays in force.
  const isSearching = search.trim() !== '';
  // A search looks at names in all folders and ignores the selected one. Otherwise everything is
  // shown if `all` is set or there is no folder tree yet, and only then does the template's folder
  // have to match.
  const shown = templates.filter(({ id, name }) =>
    isSearching
      ? containsText(search, name)
      : all || !tree || folderOf(tree, id) === existingFolder(tree, folder),
  );

  // A duration of null or 0 days reads as open-ended, and a template without goal seeds counts as
  // having 0 goals.
  return (
    <div className="flex flex-col gap-4">
      <LibraryFolderBar folders={folders} searchActive={isSearching} />
      {shown.length === 0 && (
        <EmptyState
          icon="file-signature"
          title={t(isSearching ? 'common.nothingFound' : 'contracts.templates.emptyTitle')}
          description={t('contracts.templates.emptyBody')}
        />
      )}
      <LibraryCards
        folders={folders}
        items={shown}
        deleteLabel={t('contracts.templates.delete')}
        deleteMessage={(name) => t('contracts.templates.deleteMessage', { name })}
        facts={({ duration_days: days, goal_seeds: goals = [] }) => (
          <>
            {days ? t('contracts.templates.days', { count: days }) : t('contracts.engagement.open')}
            {' · '}
            {t('contracts.templates.goalCount', { count: goals.length })}
          </>
        )}
        onOpen={({ id }) => onOpen(id)}
        onDelete={deleteTemplate}
      />
    </div>
  );
}
