import type { HTMLAttributes, ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView, type ReadViewProps } from '@/components/read-view';
import { Button, EmptyState, PageHeader, SearchInput, UIcon } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { useTablePermission } from '@/hooks/use-table-permission';
import { DeleteButton } from './delete-button';

interface CardPageProps<Item> {
  title: string;
  /** Its rights decide which controls are offered. */
  table: string;
  createLabel: string;
  search: string;
  onSearch: (text: string) => void;
  read: ReadViewProps<readonly Item[]>['read'];
  nameOf: (item: Item) => string;
  /** An item that this user may not change, whatever the table allows. */
  isLocked?: (item: Item) => boolean;
  renderBody: (item: Item) => ReactNode;
  cardProps?: (item: Item) => HTMLAttributes<HTMLElement>;
  /** Called with null for a new item. */
  onEdit: (item: Item | null) => void;
  onDelete: (id: string) => Promise<unknown>;
  children?: ReactNode;
}

/** A searchable grid of cards that can be created, edited and deleted. */
export function CardPage<Item extends { id: string; description?: string | null }>(
  props: CardPageProps<Item>,
) {
  const { t } = useTranslation();
  const { canCreate, canEdit, canDelete } = useTablePermission(props.table);
  const { nameOf, onEdit } = props;
  const needle = props.search.trim().toLowerCase();
  const found = (item: Item) =>
    [nameOf(item), item.description].some((text) => text?.toLowerCase().includes(needle));
  return (
    <div className="flex flex-col gap-4 p-6">
      <PageHeader
        variant="compact"
        title={props.title}
        subtitle={!canCreate && t('tasks.form.readOnlyHint')}
        actions={
          canCreate && (
            <Button onClick={() => onEdit(null)}>
              <UIcon name="plus" size={14} />
              {props.createLabel}
            </Button>
          )
        }
      />
      <SearchInput
        value={props.search}
        onChange={props.onSearch}
        placeholder={t('common.search')}
        className="max-w-80"
      />
      {props.children}
      <ReadView read={props.read}>
        {(items) =>
          items.some(found) ? (
            <div className="grid grid-cols-[repeat(auto-fill,minmax(316px,1fr))] gap-3">
              {items.filter(found).map((item) => (
                <article
                  key={item.id}
                  {...props.cardProps?.(item)}
                  className="flex flex-col gap-2 rounded-card border border-hairline p-4"
                >
                  <header className="flex items-center gap-1">
                    <h2 className="flex-1 truncate font-medium" title={nameOf(item)}>
                      {nameOf(item)}
                    </h2>
                    {canEdit && !props.isLocked?.(item) && (
                      <GlyphButton
                        icon="pencil"
                        label={t('common.edit')}
                        onClick={() => onEdit(item)}
                      />
                    )}
                    {canDelete && !props.isLocked?.(item) && (
                      <DeleteButton name={nameOf(item)} onDelete={() => props.onDelete(item.id)} />
                    )}
                  </header>
                  {item.description && (
                    <p className="line-clamp-2 text-foreground-muted">{item.description}</p>
                  )}
                  <div className="mt-auto flex flex-wrap items-center gap-2 text-2xs text-foreground-muted">
                    {props.renderBody(item)}
                  </div>
                </article>
              ))}
            </div>
          ) : (
            <EmptyState
              icon="check-square"
              title={t(needle ? 'common.nothingFound' : 'tasks.form.empty')}
            />
          )
        }
      </ReadView>
    </div>
  );
}
