import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useAction } from '@/hooks/use-action';
import { ConfirmDialog } from '../ui';
import { LibraryCard } from './library-card';
import type { LibraryItem } from './library-items';
import type { TemplateFolders } from './use-template-folders';

interface LibraryCardsProps<Item extends LibraryItem> {
  folders: TemplateFolders;
  items: readonly Item[];
  /** Badges, counts and dates. */
  facts: (item: Item) => ReactNode;
  deleteLabel: string;
  /** What deleting the template of this name means. */
  deleteMessage: (name: string) => string;
  onOpen: (item: Item) => void;
  onDelete: (id: string) => Promise<unknown>;
}

/** The templates of a list page, each to be opened, filed in a folder, and deleted after a question. */
export function LibraryCards<Item extends LibraryItem>({
  folders,
  items,
  facts,
  deleteLabel,
  deleteMessage,
  onOpen,
  onDelete,
}: LibraryCardsProps<Item>) {
  const { t } = useTranslation();
  const [doomed, setDoomed] = useState<Item>();
  const { run, isBusy } = useAction();
  return (
    <>
      <div className="grid grid-cols-[repeat(auto-fill,minmax(316px,1fr))] gap-3">
        {items.map((item) => (
          <div key={item.id} {...folders.itemDragProps(item.id, item.name)}>
            <LibraryCard
              title={item.name}
              description={item.description}
              deleteLabel={deleteLabel}
              libraryActions={folders.templateActions(item.id, item.name)}
              onOpen={() => onOpen(item)}
              onDelete={() => setDoomed(item)}
            >
              {facts(item)}
            </LibraryCard>
          </div>
        ))}
      </div>
      <ConfirmDialog
        open={doomed !== undefined}
        title={deleteLabel}
        message={doomed && deleteMessage(doomed.name)}
        confirmLabel={t('common.delete')}
        loading={isBusy}
        onCancel={() => setDoomed(undefined)}
        onConfirm={() => doomed && run(() => onDelete(doomed.id).then(() => setDoomed(undefined)))}
      />
    </>
  );
}
