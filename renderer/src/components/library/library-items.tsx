import type { ReactNode } from 'react';
import type { PageNavigationState } from '@/hooks/use-paged-entity';
import { PageNavigation } from '../ui/page-navigation';
import { LibraryDescription } from './library-description';
import type { TemplateFolders } from './use-template-folders';

export interface LibraryItem {
  readonly id: string;
  readonly name: string;
  readonly description?: string | null | undefined;
}

export interface LibraryItemsProps<Item extends LibraryItem> {
  folders: TemplateFolders;
  items: readonly Item[];
  renderItem: (item: Item) => ReactNode;
  paging?: PageNavigationState | undefined;
}

/** The templates among the entries of a folder's list. */
export const LibraryItems = <Item extends LibraryItem>({
  folders,
  items,
  renderItem,
  paging,
}: LibraryItemsProps<Item>) => (
  <>
    {items.map((item) => (
      <li key={item.id} {...folders.itemDragProps(item.id, item.name)}>
        <LibraryDescription description={item.description}>{renderItem(item)}</LibraryDescription>
      </li>
    ))}
    <li className="px-2 empty:hidden">
      <PageNavigation paging={paging} />
    </li>
  </>
);
