import type { V2ContractTemplate } from '@shared/contracts/contract-types';
import { containsText } from '@shared/text/contains-text';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { LibraryCard } from '@/components/library/library-card';
import { LibraryFolderBar } from '@/components/library/library-folder-bar';
import { useTemplateFolders } from '@/components/library/use-template-folders';
import { ConfirmDialog, EmptyState } from '@/components/ui';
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
  const remove = useDeleteContractTemplate();
  const [doomed, setDoomed] = useState<V2ContractTemplate>();
  const { tree } = folders;
  const isSearching = search.trim() !== '';
  const shown = templates.filter(({ id, name }) =>
    isSearching
      ? containsText(search, name)
      : all || !tree || folderOf(tree, id) === existingFolder(tree, folder),
  );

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
      <div className="grid grid-cols-[repeat(auto-fill,minmax(316px,1fr))] gap-3">
        {shown.map((template) => {
          const { id, name, description, duration_days, goal_seeds = [] } = template;
          return (
            <div key={id} {...folders.itemDragProps(id, name)}>
              <LibraryCard
                title={name}
                description={description}
                deleteLabel={t('contracts.templates.delete')}
                libraryActions={folders.templateActions(id, name)}
                onOpen={() => onOpen(id)}
                onDelete={() => setDoomed(template)}
              >
                {duration_days
                  ? t('contracts.templates.days', { count: duration_days })
                  : t('contracts.engagement.open')}
                {' · '}
                {t('contracts.templates.goalCount', { count: goal_seeds.length })}
              </LibraryCard>
            </div>
          );
        })}
      </div>
      <ConfirmDialog
        open={doomed !== undefined}
        title={t('contracts.templates.delete')}
        message={t('contracts.templates.deleteMessage', { name: doomed?.name })}
        confirmLabel={t('common.delete')}
        loading={remove.isPending}
        onCancel={() => setDoomed(undefined)}
        onConfirm={() =>
          doomed && remove.mutate(doomed.id, { onSettled: () => setDoomed(undefined) })
        }
      />
    </div>
  );
}
